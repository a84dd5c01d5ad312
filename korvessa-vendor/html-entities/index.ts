export { decode, encode } from "html-entities";
