import {
  backgroundOf,
  borderOf,
  boxOf,
  columnSidesOf,
  contentBoxOf,
  fontFor,
  fontOf,
} from "korvessa-styles/styles/building-blocks";
import { linkColor } from "korvessa-styles/styles/look";
import { listsAt, rteTextStyles } from "korvessa-styles/styles/shared/rte-text";
import type { Rule, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import {
  GENERIC_LIST_ICON_SIZE as ICON_SIZES,
  GENERIC_LIST_ITEMS_PER_ROW as PER_ROW,
  GENERIC_LIST_LAYOUT_TYPES as LAYOUTS,
} from "korvessa-utilities/constants/widgets";

const GAP = 30;

/** Rows of that many items. Where an item would get narrower than its text can bear there are fewer. */
const perRow = (count: number): Rule => ({
  gridTemplateColumns: `repeat(auto-fill, minmax(min(100%, max(180px, calc((100% - ${(count - 1) * GAP}px) / ${count}))), 1fr))`,
});

/** Beside a picture the text keeps half of the item. */
const beside = (flexDirection: "row" | "row-reverse"): Rule => ({
  "& > *": { flexDirection, alignItems: "flex-start" },
  "& > * > :first-child:not(:only-child)": { maxWidth: "50%" },
});

/** Items in rows, each a direct child. The view's classes say how many stand in a row, and where their graphics are. */
export const itemGrid: Rule = {
  display: "grid",
  gap: GAP,
  margin: 0,
  padding: 0,
  listStyle: "none",
  "& > *": { display: "flex", gap: 15, minWidth: 0 },
  [`&.${PER_ROW.ONE}`]: perRow(1),
  [`&.${PER_ROW.TWO}`]: perRow(2),
  [`&.${PER_ROW.THREE}`]: perRow(3),
  [`&.${PER_ROW.FOUR}`]: perRow(4),
  [`&.m-${LAYOUTS.LEFT}`]: beside("row"),
  [`&.m-${LAYOUTS.RIGHT}`]: beside("row-reverse"),
  [`&.m-${LAYOUTS.CENTER}`]: {
    textAlign: "center",
    "& > *": { flexDirection: "column", alignItems: "center" },
    ...listsAt("center", "li li *"),
  },
};

type Part =
  | "section"
  | "container"
  | "itemImageLink"
  | "itemImage"
  | "itemIcon"
  | "itemContent"
  | "itemHeading"
  | "itemText";

/** The widget around such items, and what each item holds. */
export function itemParts(context: StyleContext): SheetWith<Part> {
  const { settings } = context;
  return {
    section: {
      ...backgroundOf(settings),
      ...borderOf(context.userSettings),
      ...boxOf(settings),
      ...columnSidesOf(context),
      ...fontOf(settings),
      color: smartColor(context),
    },
    container: { ...contentBoxOf(settings), position: "relative", textAlign: settings.alignment },
    itemImageLink: { flex: "none", maxWidth: "100%", color: "inherit" },
    itemImage: {
      display: "block",
      width: settings.imageWidth,
      height: settings.imageHeight,
      maxWidth: "100%",
      maxHeight: 200,
      objectFit: "contain",
    },
    itemIcon: {
      color: linkColor(context),
      [`&.${ICON_SIZES.NORMAL}`]: { fontSize: 28 },
      [`&.${ICON_SIZES.SMALL}`]: { fontSize: 20 },
      [`&.${ICON_SIZES.LARGE}`]: { fontSize: 48 },
      [`&.${ICON_SIZES.XLARGE}`]: { fontSize: 72 },
    },
    itemContent: { minWidth: 0, maxWidth: "100%", overflowWrap: "break-word" },
    itemHeading: {
      ...fontFor("heading", settings),
      margin: 0,
      color: smartColor(context, "headingFontColor", { colorThemeSetting: settings.headingFontColor }),
    },
    itemText: { extend: rteTextStyles(context), marginTop: 8 },
  };
}
