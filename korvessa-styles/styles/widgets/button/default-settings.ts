/*
 * Gives the button its starting box and 3px corners, with additions for three themes; BLUE_ROCK
 * has none.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(
  () => ({ ...width(), ...padding("30px"), ...margin("0"), buttonBorderRadius: "3px" }),
  {
    GREENCON: ({ theme: { colors } }) => ({
      buttonColor: colors.white,
      buttonBorderColor: colors.secondary,
    }),
    BIG_BUSINESS: () => ({ buttonFontSize: "16px" }),
    // Black text stands on the theme's secondary colour, #69c200.
    FUTURE_TECH: ({ theme: { colors } }) => ({
      buttonColor: colors.black,
      buttonBackgroundColor: colors.secondary,
    }),
  },
);
