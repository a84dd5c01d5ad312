/*
 * Gives the picture widget one set of starting settings for all four themes.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

/**
 * The border needs both a width and a colour before it shows: it starts at 0 and transparent.
 */
export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(() => ({
  ...width("auto", "100%", "auto"),
  ...padding("0"),
  ...margin("0"),
  alignment: "center",
  imageHeight: "auto",
  imageWidth: "100%",
  minHeight: "0",
  borderRadius: "0",
  borderStyle: "solid",
  borderWidth: "0",
  borderColor: "transparent",
}));
