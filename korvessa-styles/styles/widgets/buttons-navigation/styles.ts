import {
  backgroundOf,
  boxOf,
  columnSidesOf,
  contentBoxOf,
  fontFor,
} from "korvessa-styles/styles/building-blocks";
import { maxLayoutWidth, minLayoutWidth, touchFeedback } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { url } from "korvessa-styles/styles/utils/url";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import {
  BUTTON_NAVIGATION_DECORATION_TYPES as DECORATIONS,
  BUTTON_NAVIGATION_GRAPHIC_SIZE_TYPES as SIZES,
  BUTTON_NAVIGATION_LAYOUT_TYPES as LAYOUTS,
  BUTTON_NAVIGATION_SHAPE_TYPES as SHAPES,
} from "korvessa-utilities/constants/widgets";
import variables from "korvessa-styles/styles/variables";
import { isDark } from "korvessa-utilities/common/color";
import { rgba } from "korvessa-vendor/polished";

/** An icon is as high as it is wide; a picture keeps its own form inside that square. */
const graphic = (edge: number): Rule => ({
  "& .nav-icon": { fontSize: edge },
  "& .nav-img img": { width: edge, height: edge, objectFit: "contain" },
});

/**
 * Rows of two are made for phones. On wide screens two of them share a line, and so does a last button that has no
 * neighbour. What a row leaves free its buttons take.
 */
const WIDE: Rule = {
  flexGrow: 1,
  '&[style*="width: 50%"], &[style*="width: 100%"]:last-child:nth-child(odd):not(:only-child)': {
    width: "25% !important",
  },
};

/** A square that has its row to itself would be as high as the row is wide. */
const SHAPED = 300;

/** Large buttons in rows; the view gives each its share of the row. */
function buttonsNavigation(context: StyleContext): SheetDefinition {
  const { settings, userSettings, theme } = context;
  // The theme's trace of black would not be seen on a dark button.
  const ground = settings.buttonBackgroundColor ?? theme.colors.backgroundColor ?? variables.colors.white;
  const color = smartColor(context, "buttonColor", {
    baseColor: settings.buttonBackgroundColor,
    colorThemeSetting: settings.buttonColor,
  });
  const hasOwnColor = Boolean(userSettings.buttonColor ?? context.userInheritedSettings.buttonColor);
  // Where buttons touch, neighbours share a line.
  const overlap = Number.parseFloat(settings.buttonGap ?? "0")
    ? "0px"
    : (settings.buttonBorderWidth ?? "0px");
  const decorated = (borderRadius: string): Rule => ({
    "& .nav-icon, & .nav-img": { padding: "0.6em", borderRadius, backgroundColor: rgba(color, 0.08) },
    // Icons are of different widths.
    "& .nav-icon > i": { width: "1.25em", lineHeight: "1.25em", textAlign: "center" },
  });
  const button: Rule = {
    ...touchFeedback(color),
    flex: "1 1 auto",
    display: "flex",
    flexDirection: "column",
    alignItems: "center",
    justifyContent: "center",
    gap: 8,
    boxSizing: "border-box",
    minWidth: 0,
    minHeight: settings.buttonHeight ?? 44,
    margin: `calc(-1 * ${overlap}) 0 0 calc(-1 * ${overlap})`,
    paddingTop: settings.buttonPaddingTop,
    paddingRight: settings.buttonPaddingRight,
    paddingBottom: settings.buttonPaddingBottom,
    paddingLeft: settings.buttonPaddingLeft,
    backgroundColor: settings.buttonBackgroundColor,
    backgroundImage: url(settings.buttonBackgroundImage),
    backgroundPosition: "center",
    backgroundSize: "cover",
    borderWidth: settings.buttonBorderWidth,
    borderStyle: settings.buttonBorderStyle,
    borderColor: isDark(ground)
      ? (userSettings.buttonBorderColor ?? "var(--line)")
      : settings.buttonBorderColor,
    borderRadius: settings.buttonBorderRadius,
    ...fontFor("button", settings),
    // A button with a ground of its own says what can be read there.
    color: hasOwnColor ? color : `var(--button-ink, ${color})`,
    textAlign: settings.alignment,
    textDecoration: "none",
    "&:focus-visible": { outline: "2px solid currentColor", outlineOffset: -2 },
    "& .nav-icon, & .nav-img": { flex: "none", display: "flex", lineHeight: "1" },
    "& .nav-icon": { fontSize: 30 },
    "& .nav-img img": { width: settings.imageWidth, height: settings.imageHeight, maxWidth: "100%" },
    "& .nav-name": { minWidth: 0, maxWidth: "100%", overflowWrap: "anywhere" },
    [`&.${LAYOUTS.LEFT}`]: { flexDirection: "row", justifyContent: "flex-start", textAlign: "left" },
    [`&.${LAYOUTS.RIGHT}`]: {
      flexDirection: "row-reverse",
      justifyContent: "flex-start",
      textAlign: "right",
    },
    [`&.${SIZES.SMALL}`]: graphic(24),
    [`&.${SIZES.MEDIUM}`]: graphic(40),
    [`&.${SIZES.LARGE}`]: graphic(64),
    [`&.${DECORATIONS.CIRCLE}`]: decorated("50%"),
    [`&.${DECORATIONS.SQUARE}`]: decorated("5px"),
    [`&.${SHAPES.SQUARE}, &.${SHAPES.CIRCLE}`]: { aspectRatio: "1", maxWidth: SHAPED },
    [`&.${SHAPES.CIRCLE}`]: { borderRadius: "50%", "&:after": { borderRadius: "50%" } },
  };
  return {
    "@global": { ".group-layout": {} },
    section: {
      ...backgroundOf(settings),
      ...boxOf(settings),
      ...columnSidesOf(context),
      marginTop: context.userSettings.marginTop ?? "var(--space-5)",
    },
    list: {
      ...contentBoxOf(settings),
      display: "flex",
      flexWrap: "wrap",
      boxSizing: "border-box",
      padding: `${overlap} 0 0 ${overlap}`,
      listStyle: "none",
    },
    item: {
      display: "flex",
      justifyContent: "center",
      boxSizing: "border-box",
      padding: settings.buttonGap,
      // A row of many goes on in the next line before its names break between letters.
      ...maxLayoutWidth(variables.mediaSizes.mobile, { flexGrow: 1, minWidth: 72 }),
      "& .nav-button": button,
      ...minLayoutWidth(variables.mediaSizes.tabletM, WIDE),
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(buttonsNavigation);
