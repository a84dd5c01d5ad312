/*
 * Styles the box around an embedded timeline from the widget's settings alone. The heights are set
 * after the spreads, so that section and container grow with what they hold whatever height those
 * bring.
 */
import { backgroundOf, boxOf, contentBoxOf } from "korvessa-styles/styles/building-blocks";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** Posts of an outside service, in its own frame. */
const twitterTimeline = ({ settings }: StyleContext): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  section: { ...backgroundOf(settings), ...boxOf(settings), height: "auto" },
  container: {
    ...contentBoxOf(settings),
    position: "relative",
    height: "auto",
    "& > div": { height: "100%" },
  },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(twitterTimeline);
