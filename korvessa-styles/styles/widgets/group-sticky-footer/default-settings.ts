import { groupDefaults } from "korvessa-styles/styles/shared/group";
import { defaultSettings } from "korvessa-styles/styles/style-module";
import type { DefaultSettings } from "korvessa-styles/styles/style-module";

const onBlack: DefaultSettings = ({ theme: { colors } }) => ({ backgroundColor: colors.black });

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(groupDefaults, {
  GREENCON: onBlack,
  BLUE_ROCK: onBlack,
  FUTURE_TECH: onBlack,
});
