/*
 * Gives text links their font and colour, and uses the same colour for the focus outline, so that
 * the two agree whatever the settings hold.
 */
import { fontFor } from "korvessa-styles/styles/building-blocks";
import { linkColor } from "korvessa-styles/styles/look";
import type { SheetWith, StyleContext } from "korvessa-styles/styles/style-module";

const link = (context: StyleContext): SheetWith<"link"> => {
  const color = linkColor(context);
  return {
    link: {
      ...fontFor("link", context.settings),
      color,
      "&:focus": { outlineColor: color },
      "&:hover": { textDecoration: "underline" },
    },
  };
};

export default link;
