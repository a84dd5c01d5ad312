export { default } from "korvessa-collections/collections/users/users";
