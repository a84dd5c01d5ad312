export { default as create } from "./create";
export { default as update } from "./update";
export { default as upsert } from "./upsert";
