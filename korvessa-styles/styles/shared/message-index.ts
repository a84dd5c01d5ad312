/*
 * Styles the list of threads, from the scrolling column down to the parts of each item. Two
 * colours carry it: the one behind the list and the one of the items themselves. Lines, shadows
 * and the blocks for meetings are shades worked out from these two, so they follow the theme
 * without settings of their own. Text sizes are likewise steps up or down from one font size.
 */
import { boxShadow } from "korvessa-styles/styles/mixins";
import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { backgroundUnder, setOff } from "korvessa-styles/styles/utils/helpers";
import { getContrast } from "korvessa-utilities/common/color";
import { darken, lighten } from "korvessa-vendor/polished";

/** The threads of a board as a list beside the one that is open. */
export function messageIndex(context: StyleContext): Rule {
  const { settings, inheritedSettings, theme, isMobile } = context;
  const { fontSize, borderRadius, portraitShape, buttonBackgroundColor } = settings;
  // What lies behind the items: the inherited background, else that of the theme. The pin's icon
  // is drawn in this colour on a patch set off from it.
  const behind = inheritedSettings.backgroundColor ?? theme.colors.backgroundColor;
  // The items' own background. When it falls back to the colour behind, items and page look alike,
  // and the shadow from shade is what still marks their edges.
  const ground = backgroundUnder(context) ?? behind;
  // With a fontSize of 14px, smaller(3) passes "14px - 3" to calc.
  const smaller = (by: number) => calc(`${fontSize} - ${by}`);
  /** A shade that can be told from the items. */
  const shade = (base: string | undefined, darker: number, lighter: number): string | undefined =>
    ground &&
    getContrast(ground, {
      darkColor: darken(darker, base) ?? undefined,
      lightColor: lighten(lighter, base) ?? undefined,
    });
  // Always a square, so that portraitShape can make a true circle of it; "cover" crops a photo of
  // other proportions instead of stretching it.
  const portrait = (edge: number): Rule => ({
    width: edge,
    height: edge,
    borderRadius: portraitShape,
    objectFit: "cover",
  });
  // In a window 900px high the list may take 900 - 245 = 655px; at 500px that would be 255px, so
  // 320px holds. Each item is positioned because its pin is placed from the item's corner. The pin
  // reaches 8 + 18 = 26px inwards, 11px past the padding of 15px, and the margin of 20px on a
  // pinned item's meeting keeps clear of it.
  return {
    // On phones the whole page scrolls. In a low or much enlarged window it does so before the list is one line high.
    "& .index_list": isMobile ? {} : { maxHeight: "max(320px, 100vh - 245px)", overflowY: "auto" },
    "& .index_item": {
      position: "relative",
      display: "block",
      marginBottom: 6,
      padding: 15,
      borderRadius: 3,
      backgroundColor: ground,
      color: "inherit",
      textDecoration: "none",
      ...boxShadow(shade(ground, 0.16, 0.1), "0"),
      "&.m-active": boxShadow(buttonBackgroundColor, "0", "0", "0", "1"),
      "&.m-pinned .index_meeting": { marginRight: 20 },
    },
    "& .index_pin": {
      position: "absolute",
      top: 8,
      right: 8,
      "&:is(i), & i": {
        display: "block",
        width: 18,
        height: 18,
        borderRadius,
        backgroundColor: behind && setOff(behind, 0.5),
        color: behind,
        fontSize: 10,
        lineHeight: "18px",
        textAlign: "center",
      },
    },
    "& .index_author": { display: "flex", alignItems: "center", gap: 10 },
    "& .index_author > :last-child": { minWidth: 0, overflowWrap: "anywhere" },
    "& .index_author-photo": { ...portrait(38), flex: "none" },
    "& .index_author-name": {
      fontSize: smaller(1),
      fontWeight: "bold",
      lineHeight: calc(`${fontSize} + 4`),
    },
    "& .index_author-company": { fontSize: smaller(3), opacity: 0.7 },
    "& .index_subject": { margin: "10px 0 5px", fontSize: calc(`${fontSize} + 1`), fontWeight: "bold" },
    "& .index_message": { margin: "5px 0", overflowWrap: "anywhere" },
    "& .index_reply": {
      margin: "10px 0 10px 20px",
      paddingLeft: 10,
      borderLeft: `5px solid ${shade(behind, 0.16, 0.1)}`,
    },
    "& .index_reply-author-photo": portrait(20),
    "& .index_reply-timestamp": { fontSize: smaller(2), opacity: 0.7 },
    "& .index_participants": {
      display: "none",
      "& img": { ...portrait(20), marginLeft: -8, "&:first-child": { marginLeft: 0 } },
    },
    "& .index_footer": { display: "flow-root", fontSize: smaller(2) },
    "& .index_timestamp": { float: "left", opacity: 0.7 },
    "& .index_replies": { float: "right", opacity: 0.7 },
    "& .index_meeting": {
      position: "relative",
      display: "block",
      marginBottom: 10,
      padding: "5px 10px 5px 15px",
      backgroundColor: shade(behind, 0.07, 0.05),
      fontSize: smaller(2),
    },
    "& .index_meeting-track": {
      position: "absolute",
      top: 0,
      left: 0,
      width: 5,
      height: "100%",
    },
  };
}
