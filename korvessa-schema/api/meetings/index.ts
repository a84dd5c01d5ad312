export * as labelSets from "korvessa-schema/api/label-sets";
export * as labels from "korvessa-schema/api/labels";
export { default as create } from "./create";
export * as files from "./files";
export { default as getDays } from "./get-days";
export * as memberships from "./memberships";
export * as roles from "./roles";
export { default as update } from "./update";
