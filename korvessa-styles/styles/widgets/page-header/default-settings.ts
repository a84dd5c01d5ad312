/*
 * Sets the box the page header starts from, with 5px less padding and 10px less margin on phones.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(({ isMobile }) => ({
  ...width(),
  ...padding(isMobile ? "15px" : "20px", "15px", "20px", "15px"),
  ...margin("0", "0", isMobile ? "20px" : "30px", "0"),
}));
