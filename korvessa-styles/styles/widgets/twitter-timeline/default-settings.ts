/*
 * Gives the timeline its default width, padding and margin, the same in all four themes.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(() => ({
  ...width("1200px", "80%"),
  ...padding("30px", "0"),
  ...margin("0"),
}));
