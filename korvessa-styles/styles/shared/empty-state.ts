/*
 * Centres an icon, a heading and a text in a block at least 130 high, which the modifier classes
 * make taller, fill or quieten. The gap of 12 belongs to whatever follows a heading or text, so a
 * part standing alone gets none. The heading's size is handed to calc as a sum, for example "14px
 * + 2".
 */
import type { SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { rgba } from "korvessa-vendor/polished";

/** The block that stands in the place of an empty list. */
export const emptyState = ({ settings }: Pick<StyleContext, "settings">): SheetWith<"emptyState"> => ({
  emptyState: {
    display: "flex",
    flexDirection: "column",
    alignItems: "center",
    justifyContent: "center",
    minHeight: 130,
    textAlign: "center",
    "&.m-transparent": {
      "& .emptyState_heading_icon": { opacity: 0.45 },
      "& .emptyState_heading, & .emptyState_text": { color: "var(--quiet)" },
    },
    "&.m-filled": { backgroundColor: rgba(settings.fontColor, 0.04) },
    "&.m-full-height": { height: "100%" },
    "&.m-tall": { minHeight: 300 },
    "& .emptyState_heading_icon": { display: "block", fontSize: 35 },
    "& .emptyState_heading": {
      fontSize: calc(`${settings.fontSize} + 2`),
      fontWeight: "600",
      textTransform: "capitalize",
    },
    "& .emptyState_heading + *, & .emptyState_text + *": { marginTop: 12 },
  },
});

export default emptyState;
