export { default, parse, stringify } from "postcss";
export type { AtRule, ChildNode, Container, Declaration, Root, Rule } from "postcss";
