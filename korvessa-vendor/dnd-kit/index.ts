export * from "@dnd-kit/core";
