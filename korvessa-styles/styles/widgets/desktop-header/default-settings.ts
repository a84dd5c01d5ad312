/*
 * Supplies the header's default settings, the same function for all four themes. Only the colours
 * of the active link depend on the theme; sizes and spacing are fixed.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(
  ({ theme: { colors } }) => ({
    ...width("100%"),
    ...padding("10px", "30px"),
    ...margin("0"),
    lineHeight: "1",
    activeFontColor: colors.fontColor,
    activeBackgroundColor: colors.secondary,
    dropdownFontWeight: "400",
    dropdownHeight: "auto",
    dropdownWidth: "100%",
  }),
);
