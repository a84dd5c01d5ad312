import type { Rule } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import variables from "korvessa-styles/styles/variables";

/** A list in rendered rich text, so deep inside others. */
export const lists = (_context: unknown, level: number): Rule => ({
  marginLeft: calc(`${level} * 25px`),
  listStyle: "inherit",
  listStylePosition: "outside",
  "&.ordered-list-node": { listStyleType: "decimal" },
  "&.unordered-list-node": { listStyleType: "disc" },
  [`& > ${variables.editor.li}`]: { display: "list-item", marginBottom: 8 },
});
