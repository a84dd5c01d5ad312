export { default } from "korvessa-collections/collections/meetings/memberships/memberships";
