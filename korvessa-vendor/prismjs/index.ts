export { default } from "prismjs";
