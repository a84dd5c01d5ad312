export { default as TableWidget } from "./table";
