/*
 * Gives tables their default spacing, no minimum height and thin solid borders, the same in all
 * four themes.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(() => ({
  ...width("none"),
  ...padding("0"),
  ...margin("0", "auto"),
  minHeight: "0",
  borderWidth: "1px",
  borderStyle: "solid",
}));
