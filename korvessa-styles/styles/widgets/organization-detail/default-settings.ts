/*
 * Sets the organisation page's default spacing, with the third padding value halved from 60px to
 * 30px on phones.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(({ isMobile }) => ({
  ...width(),
  ...padding("0", "15px", isMobile ? "30px" : "60px", "15px"),
  ...margin("0"),
}));
