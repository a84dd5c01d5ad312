import { boxOf, contentWidthOf, frameOf } from "korvessa-styles/styles/building-blocks";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** A wall of posts, cut off at the widget's border. Where only its largest height is set, it is that high. */
const wallIo = (context: StyleContext): SheetDefinition => ({
  section: { ...boxOf(context.settings), display: "flex", justifyContent: "center" },
  container: {
    ...contentWidthOf(context.settings),
    ...frameOf(context),
    position: "relative",
    minHeight: context.settings.minHeight ?? context.settings.maxHeight ?? "initial",
    maxHeight: context.settings.maxHeight,
    overflow: "hidden",
  },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(wallIo);
