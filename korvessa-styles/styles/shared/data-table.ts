/*
 * Gives a table its look and its wrapper the sideways scrolling. Lines and the selected row are
 * thin tints of the text or active colour, while the hovered row is set off from the ground under
 * the table.
 */
import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { backgroundUnder, setOff, smartColor } from "korvessa-styles/styles/utils/helpers";
import { rgba } from "korvessa-vendor/polished";

export function dataTableStyles(context: StyleContext): Rule {
  const { settings } = context;
  const ground = backgroundUnder(context);
  const color = smartColor(context);
  // Without a ground the hover has no colour. In the body the hover selector outranks
  // "tr.selected", so a selected row under the pointer shows the hover colour.
  return {
    width: "100%",
    borderCollapse: "collapse",
    color,
    fontFamily: settings.fontFamily,
    fontSize: settings.fontSize,
    textAlign: "left",
    "& th, & td": { padding: 10, borderBottom: `1px solid ${rgba(color, 0.15)}`, verticalAlign: "top" },
    "& th": { fontWeight: "600" },
    "& tbody tr:hover": { backgroundColor: ground && setOff(ground, 0.03, 0.05) },
    "& tr.selected": { backgroundColor: rgba(settings.activeBackgroundColor ?? color, 0.12) },
  };
}

/** Wide tables scroll inside the page, not with it; downwards they go with the page, which then brings their next rows. */
export const dataTableWrapperStyles = ({ settings }: Pick<StyleContext, "settings">): Rule => ({
  maxWidth: "100%",
  overflow: "auto hidden",
  borderRadius: settings.borderRadius,
});
