/*
 * Builds the frame around an embedded post for four themes, using only the widget's settings.
 */
import { backgroundOf, boxOf } from "korvessa-styles/styles/building-blocks";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/**
 * A child is at most 660px wide and centred by its auto margins: in a content width of 1000px,
 * 170px stay free on either side.
 */
const instagramPost = ({ settings }: StyleContext): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  section: { ...backgroundOf(settings), ...boxOf(settings), height: "auto" },
  container: {
    position: "relative",
    width: settings.contentWidth,
    height: "auto",
    margin: "0 auto",
    // The embed asks to be as wide as it can.
    "& > *": { maxWidth: "660px", height: "100%", margin: "auto" },
  },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(instagramPost);
