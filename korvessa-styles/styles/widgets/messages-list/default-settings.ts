/*
 * Gives the messages list the same fixed width, padding, zero margin and left alignment in all
 * four themes.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(() => ({
  ...width("940px"),
  ...padding("40px", "20px"),
  ...margin("0"),
  alignment: "left",
}));
