/*
 * Sets the navigation's defaults from the theme's colours. The text keeps one colour at rest,
 * under the pointer and on the active page, so it is the secondary colour as ground that marks the
 * last two.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(
  ({ theme: { colors } }) => ({
    ...width("none"),
    ...padding("0", "18px"),
    ...margin("0"),
    fontColor: colors.fontColor,
    fontColorHover: colors.fontColor,
    activeFontColor: colors.fontColor,
    activeBackgroundColor: colors.secondary,
    backgroundColorHover: colors.secondary,
    fontSize: "14px",
    fontWeight: "400",
    alignment: "right",
    maxHeight: "80px",
    minHeight: "0px",
    dropdownFontWeight: "400",
    dropdownHeight: "auto",
    dropdownWidth: "100%",
  }),
);
