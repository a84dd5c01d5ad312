import { groupDefaults } from "korvessa-styles/styles/shared/group";
import { defaultSettings } from "korvessa-styles/styles/style-module";
import type { DefaultSettings } from "korvessa-styles/styles/style-module";

/** What stands in the bar takes its colours from this. In light themes the bar is white. */
const onBlack: DefaultSettings = ({ theme: { colors } }) => ({ backgroundColor: colors.black });

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(groupDefaults, {
  BLUE_ROCK: onBlack,
  FUTURE_TECH: onBlack,
});
