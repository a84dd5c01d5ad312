export { default, Files } from "korvessa-collections/collections/files/files";
