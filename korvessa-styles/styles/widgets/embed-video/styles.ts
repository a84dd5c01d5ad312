/*
 * Draws a video frame whose height follows its width. An empty block before the content gives the
 * container its height, and the video is laid over it absolutely, filling it with the iframe. Text
 * colour and weight come from the theme, set after fontOf so that they win over the settings.
 */
import { backgroundOf, boxOf, contentBoxOf, fontOf } from "korvessa-styles/styles/building-blocks";
import { clearfix, minWidth } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import variables from "korvessa-styles/styles/variables";

/**
 * A wide page can match several of these minimum widths at once, and the later rule wins, so they
 * have to be applied from the narrowest up. The 56.25% padding is 9/16 of the width: 800 pixels
 * wide gives 450 high.
 */
const { laptop, smallDesktop, desktop } = variables.mediaSizes;

/** One video, which keeps its proportion at every width. */
const embedVideo = ({ settings, theme }: StyleContext): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  section: {
    ...clearfix(),
    ...backgroundOf(settings),
    ...fontOf(settings),
    ...boxOf(settings),
    height: "auto",
    color: theme.colors.fontColor,
    fontWeight: theme.fontWeight,
    ...minWidth(laptop, { fontSize: "14px" }),
    ...minWidth(smallDesktop, { fontSize: "16px" }),
    ...minWidth(desktop, { fontSize: "18px" }),
  },
  container: {
    ...contentBoxOf(settings),
    position: "relative",
    boxSizing: "border-box",
    "&:before": { content: '""', display: "block", width: "100%", paddingTop: "56.25%" },
  },
  video: {
    position: "absolute",
    top: 0,
    left: 0,
    width: "100%",
    height: "100%",
    "& iframe": { width: "100%", height: "100%" },
  },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(embedVideo);
