export { default } from "pluralize";
