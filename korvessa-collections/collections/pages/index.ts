export { default } from "korvessa-collections/collections/pages/pages";
