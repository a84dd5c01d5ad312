/*
 * Gives the agenda its starting settings, alike in all four themes.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

/**
 * The line height has no unit and so follows the heading's size: 20px on phones (16 × 1.25), 25px
 * elsewhere.
 */
export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(({ isMobile }) => ({
  ...width("none"),
  ...padding("0"),
  ...margin("0"),
  borderWidth: "1px",
  borderStyle: "solid",
  borderRadius: "3px",
  headingFontSize: isMobile ? "16px" : "20px",
  headingLineHeight: "1.25",
  subheadingFontSize: "14px",
  subheadingFontWeight: "600",
}));
