/*
 * Sets the values this widget starts from, the same on phones as on wide screens because no
 * context is read.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(() => ({
  ...width(),
  ...padding("45px", "20px"),
  ...margin("0"),
  headingFontSize: "22px",
  alignment: "left",
}));
