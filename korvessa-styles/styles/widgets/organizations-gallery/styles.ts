/*
 * Builds the sheet of the organisations gallery: a section and a container around a wrapping row
 * of tiles. The tiles are a function of their own, which the sheet of the organisations list
 * spreads into its rules too. Both functions take the context and, as parts, what a caller wants
 * to have used instead; without a second argument the context serves as both.
 */
import { backgroundOf, boxOf, contentWidthOf } from "korvessa-styles/styles/building-blocks";
import { ownTextOf } from "korvessa-styles/styles/look";
import { alignToFlex, child, maxLayoutWidth, minLayoutWidth } from "korvessa-styles/styles/mixins";
import standardButton from "korvessa-styles/styles/shared/button";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type {
  Parts,
  Rule,
  SheetDefinition,
  SheetWith,
  StyleContext,
} from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import variables from "korvessa-styles/styles/variables";
import { rgba } from "korvessa-vendor/polished";

const { mobile, tablet } = variables.mediaSizes;

/**
 * The one sheet a caller can hand in ready-made. Without it the viewMore button is built by
 * standardButton from the context.
 */
type Sheets = { button: SheetWith<"button"> };

/** Organisations by their pictures: four in a row, on narrower pages three or two. */
export function organizationTiles(context: StyleContext, parts: Parts<Sheets> = context): SheetDefinition {
  const { alignment, fontSize, subheadingFontSize, itemBgColor } = parts.settings;
  // Read from what people have set, not from the merged settings, so that a colour nobody has
  // chosen falls through to "inherit" in itemName.
  const { subheadingFontColor, subheadingFontFamily } = parts.userSettings;
  // Narrow pages have fewer in a row than was asked for, never more.
  const perRow = (minWidth: string): Rule => child(".galleryItem", { minWidth });
  // The m-per-row classes set a min-width, which wins over flex-basis only when it is larger. With
  // m-per-row-2 a wide page's 25% is raised to 50%, so two stand in a row; with m-per-row-3 a
  // phone keeps its 50%, as 33.333% is less. In galleryItem the 25% has to come after the 33.333%,
  // since above the tablet width both conditions hold and the later rule wins.
  return {
    gallery: {
      display: "flex",
      flexWrap: "wrap",
      justifyContent: "center",
      margin: 0,
      padding: 0,
      listStyle: "none",
      "&.m-left": { justifyContent: "flex-start" },
      "&.m-right": { justifyContent: "flex-end" },
      "&.m-per-row-1": perRow("100%"),
      "&.m-per-row-2": perRow("50%"),
      "&.m-per-row-3": perRow("33.333%"),
    },
    galleryItem: {
      boxSizing: "border-box",
      flex: "0 0 25%",
      textAlign: alignment,
      cursor: "pointer",
      "&:hover": { backgroundColor: itemBgColor ?? rgba(smartColor(parts), 0.04) },
      ...maxLayoutWidth(mobile, { flexBasis: "50%" }),
      ...minLayoutWidth(mobile, { flexBasis: "33.333%" }),
      ...minLayoutWidth(calc(`${tablet} + 1`), { flexBasis: "25%" }),
    },
    itemLink: {
      boxSizing: "border-box",
      display: "block",
      height: "100%",
      padding: 15,
      color: "inherit",
      textDecoration: "none",
      "&:hover": { color: "inherit" },
    },
    itemImage: {
      display: "flex",
      alignItems: "center",
      justifyContent: alignToFlex(alignment) ?? "center",
      height: "80px",
      margin: "0 auto 10px",
      "& img": { maxWidth: "100%", maxHeight: "100%" },
    },
    itemDetails: { fontSize: calc(`${fontSize} - 1`) },
    itemName: {
      margin: 0,
      // Headings have the page's colour otherwise, whatever the widget's ground is.
      color: subheadingFontColor ?? "inherit",
      fontFamily: subheadingFontFamily,
      fontSize: subheadingFontSize,
      overflowWrap: "anywhere",
    },
    itemAttributeSec: { display: "block", color: "var(--quiet)" },
    itemAttribute: { display: "block", opacity: 0.9, "& i": { marginRight: 5 } },
    viewMore: { extend: (parts.button ?? standardButton(context)).button },
  };
}

/**
 * The font size and alignment stand after the spreads, so they win over the same properties from
 * ownTextOf. The tiles get the same parts, so that a caller's settings reach the frame and the
 * tiles alike.
 */
const organizationsGallery = (context: StyleContext, parts: Parts<Sheets> = context): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  section: { ...backgroundOf(parts.settings), ...boxOf(parts.settings) },
  container: {
    ...contentWidthOf(parts.settings),
    ...ownTextOf(context),
    fontSize: parts.settings.fontSize,
    textAlign: parts.settings.alignment,
  },
  ...organizationTiles(context, parts),
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(organizationsGallery);
