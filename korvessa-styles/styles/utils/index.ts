export { calc } from "./calc";
export { color } from "./color";
export { url } from "./url";
