/*
 * Adds a thin solid border in the theme's font colour to the defaults that groups share.
 */
import { groupDefaults } from "korvessa-styles/styles/shared/group";
import { defaultSettings } from "korvessa-styles/styles/style-module";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(
  ({ theme: { colors } }) => ({
    ...groupDefaults(),
    borderColor: colors.fontColor,
    borderWidth: "1px",
    borderStyle: "solid",
  }),
);
