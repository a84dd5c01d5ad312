/*
 * Supplies starting values for navigation buttons that blend into the theme's background. Gap and
 * border width work together: with a gap of 0 the sheet pulls neighbours over each other by the
 * border's 1px, so they share one line.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { buttonPadding, margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(
  ({ theme: { colors } }) => ({
    ...width(),
    ...padding("0"),
    ...margin("0"),
    alignment: "center",
    backgroundColor: colors.backgroundColor,
    backgroundSize: "cover",
    buttonBackgroundColor: colors.backgroundColor,
    buttonBorderWidth: "1px",
    buttonBorderStyle: "solid",
    buttonBorderColor: "rgba(0,0,0,0.07)",
    buttonBorderRadius: "0",
    buttonColor: colors.fontColor,
    buttonFontSize: "13px",
    buttonGap: "0",
    ...buttonPadding("22px", "5px"),
    imageHeight: "auto",
    imageWidth: "auto",
  }),
);
