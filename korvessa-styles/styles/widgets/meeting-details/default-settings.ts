/*
 * Gives the meeting page its starting settings, alike in all four themes; only the padding depends
 * on whether the device is a phone.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(({ isMobile }) => ({
  ...width("100%", "1170px"),
  ...(isMobile ? padding("0", "0", "30px", "0") : padding("60px", "80px")),
  ...margin("0"),
  buttonBorderWidth: "1px",
  buttonBorderStyle: "solid",
}));
