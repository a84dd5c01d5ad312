export { default } from "mime";
