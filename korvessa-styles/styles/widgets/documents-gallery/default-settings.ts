/*
 * Supplies the documents gallery's default settings, the same for every theme: left-aligned 14px
 * text and links, the links bolder, under 21px headings, with fixed spacing and button padding.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { buttonPadding, margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(() => ({
  ...width(),
  ...padding("30px", "0"),
  ...margin("0"),
  alignment: "left",
  fontSize: "14px",
  fontWeight: "400",
  linkFontSize: "14px",
  linkFontWeight: "600",
  headingFontWeight: "600",
  headingFontSize: "21px",
  ...buttonPadding("12px", "18px"),
}));
