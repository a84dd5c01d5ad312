/*
 * Gives the four themes the same starting values, with the ground and the active colours read from
 * each theme's own palette.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(
  ({ theme: { colors } }) => ({
    ...width(),
    ...padding("15px"),
    ...margin("0"),
    backgroundColor: colors.gray200,
    activeFontColor: colors.secondary,
    activeBackgroundColor: colors.secondary,
  }),
);
