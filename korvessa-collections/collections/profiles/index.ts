export { default as Attributes } from "korvessa-collections/collections/profiles/attributes";
