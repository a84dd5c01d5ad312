import { backgroundOf, borderOf, boxOf, contentWidthOf } from "korvessa-styles/styles/building-blocks";
import { clearfix } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** The box around an administrator's own markup, which brings its own styles. */
const customHtml = ({ settings }: StyleContext): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  section: {
    ...clearfix(),
    ...backgroundOf(settings),
    ...boxOf(settings),
    ...borderOf(settings),
    height: "auto",
  },
  container: {
    ...contentWidthOf(settings),
    position: "relative",
    textAlign: "left",
  },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(customHtml);
