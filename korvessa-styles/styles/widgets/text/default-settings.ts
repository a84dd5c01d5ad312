/*
 * Gives text widgets their default padding and no minimum height, the same in all four themes.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(() => ({
  ...width(),
  ...padding("0", "15px", "30px", "15px"),
  ...margin("0"),
  minHeight: "0",
}));
