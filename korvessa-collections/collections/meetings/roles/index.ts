export { default } from "korvessa-collections/collections/meetings/roles/roles";
