export * from "slate";
