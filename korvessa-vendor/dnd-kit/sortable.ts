export * from "@dnd-kit/sortable";
