/*
 * Builds the rules of the picture widget from its settings alone, for four themes. The section's
 * "height" stands after boxOf and so wins over one from there. In the picture, "cover" crops
 * instead of distorting, and "verticalAlign" avoids the gap that inline images leave below them.
 */
import { borderOf, boxOf, contentWidthOf, heightsOf } from "korvessa-styles/styles/building-blocks";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** A picture. The border is drawn around it, not around the widget. */
const image = ({ settings }: StyleContext): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  section: {
    ...boxOf(settings),
    display: "inline-block",
    height: "auto",
    backgroundColor: settings.backgroundColor,
  },
  container: { ...contentWidthOf(settings), position: "relative", textAlign: settings.alignment },
  image: {
    ...heightsOf(settings),
    ...borderOf(settings),
    width: settings.imageWidth,
    height: settings.imageHeight,
    objectFit: "cover",
    verticalAlign: "top",
  },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(image);
