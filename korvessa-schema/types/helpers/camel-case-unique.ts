export { camelCaseUnique } from "./domain-slug";
