/*
 * Gives the logo widget its starting settings: a shared set for all four themes, and a background
 * of their own for two of them.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(
  ({ theme: { colors } }) => ({
    ...width("180px", "auto"),
    ...padding("15px", "25px"),
    ...margin("0", "auto"),
    backgroundColor: "transparent",
    borderRadius: "3px",
    borderStyle: "solid",
    borderWidth: "0",
    borderColor: colors.primary,
  }),
  {
    // Only the background is named here; the rest is left to the shared set.
    BLUE_ROCK: ({ theme: { colors } }) => ({ backgroundColor: colors.secondary }),
    // The same colour as the shared borderColor, so a border shows here only once one of them
    // changes.
    FUTURE_TECH: ({ theme: { colors } }) => ({ backgroundColor: colors.primary }),
  },
);
