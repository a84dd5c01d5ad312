/*
 * Gives survey results their default size, padding and large type, the same values for all four
 * themes.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(() => ({
  ...width("100%"),
  ...padding("60px", "100px"),
  ...margin("0"),
  fontSize: "22px",
  fontWeight: "400",
  headingFontSize: "36px",
  headingFontWeight: "600",
}));
