/*
 * Gives the sign-in box its default size, spacing, border and button font size, the same values
 * for all four themes.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(() => ({
  ...width("370px"),
  ...padding("20px", "30px"),
  ...margin("40px", "auto", "0", "auto"),
  borderStyle: "solid",
  borderWidth: "1px",
  buttonFontSize: "15px",
}));
