export { Files as default, Files } from "korvessa-collections/collections/files/files";
