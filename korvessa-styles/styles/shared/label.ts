/*
 * Draws a tag as a pill whose line height equals its height, which centres its one line of text.
 * Both are in em, so they shrink with the font: at 12px, 2.25em is 27px.
 */
import type { SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";

/** A tag. Its colours are those of the label that it shows. */
const label = ({ settings: { fontSize } }: Pick<StyleContext, "settings">): SheetWith<"label"> => ({
  label: {
    display: "inline-block",
    padding: "0 1em",
    borderWidth: 1,
    borderStyle: "solid",
    borderRadius: "50px",
    fontSize: calc(`${fontSize} - 3`),
    fontWeight: "600",
    textTransform: "uppercase",
    height: "2.25em",
    lineHeight: "2.25em",
    "&.m-compact": { fontSize: calc(`${fontSize} - 4`), height: "2.05em", lineHeight: "1.95em" },
  },
});

export default label;
