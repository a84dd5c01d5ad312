/*
 * Builds the rules of a widget that shows one icon, and passes the builder through inEveryTheme to
 * get its four theme exports. Box, frame and background sit on the section; width, heights and
 * alignment sit on the container within it.
 */
import { boxOf, contentWidthOf, frameOf, heightsOf } from "korvessa-styles/styles/building-blocks";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";

const icon = (context: StyleContext): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  section: {
    ...boxOf(context.settings),
    ...frameOf(context),
    display: "inline-block",
    backgroundColor: context.settings.backgroundColor,
  },
  container: {
    ...contentWidthOf(context.settings),
    ...heightsOf(context.settings),
    position: "relative",
    display: "flex",
    alignItems: "center",
    textAlign: context.settings.alignment,
  },
  icon: {
    flex: "1 1 100%",
    color: smartColor(context),
    fontSize: context.settings.fontSize,
    "& a": { color: context.userSettings.fontColor },
  },
});

/**
 * All four exports come from the same builder, so themes can differ only through the context.
 */
export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(icon);
