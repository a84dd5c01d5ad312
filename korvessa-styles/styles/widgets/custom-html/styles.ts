/*
 * Wraps custom markup in a section with the configured background, box and frame, and a container
 * of the configured content width. In the section height comes after the spreads, so auto replaces
 * any height they bring and the box grows with its markup.
 */
import { backgroundOf, boxOf, contentWidthOf, frameOf } from "korvessa-styles/styles/building-blocks";
import { clearfix } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** The box around an administrator's own markup, which brings its own styles. */
const customHtml = (context: StyleContext): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  section: {
    ...clearfix(),
    ...backgroundOf(context.settings),
    ...boxOf(context.settings),
    ...frameOf(context),
    height: "auto",
  },
  container: {
    ...contentWidthOf(context.settings),
    position: "relative",
    textAlign: "left",
  },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(customHtml);
