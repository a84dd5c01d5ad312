import { borderOf, boxOf, contentWidthOf } from "korvessa-styles/styles/building-blocks";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** A wall of posts, cut off at the widget's border. Where only its largest height is set, it is that high. */
const wallIo = ({ settings }: StyleContext): SheetDefinition => ({
  section: { ...boxOf(settings), display: "flex", justifyContent: "center" },
  container: {
    ...contentWidthOf(settings),
    ...borderOf(settings),
    position: "relative",
    minHeight: settings.minHeight ?? settings.maxHeight ?? "initial",
    maxHeight: settings.maxHeight,
    overflow: "hidden",
  },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(wallIo);
