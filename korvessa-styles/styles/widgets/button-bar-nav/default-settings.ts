/*
 * Supplies the starting values of the bar, which its sheet reads where people have set none. Bar
 * and buttons both take the theme's primary colour, so they look like one surface: #69c200 in
 * GREENCON, #f1d87d in FUTURE_TECH.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { buttonPadding, margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(
  ({ theme: { colors, fonts } }) => ({
    ...width(),
    ...padding("0"),
    ...margin("0"),
    backgroundColor: colors.primary,
    backgroundSize: "cover",
    buttonBackgroundColor: colors.primary,
    buttonBorderWidth: "0",
    buttonBorderStyle: "solid",
    buttonBorderColor: "transparent",
    buttonBorderRadius: "0",
    buttonColor: colors.white,
    buttonFontFamily: fonts.regular,
    buttonFontSize: "9px",
    buttonFontWeight: "400",
    buttonLineHeight: "9px",
    ...buttonPadding("0"),
    fontSize: "13px",
    imageHeight: "40px",
    imageWidth: "40px",
  }),
);
