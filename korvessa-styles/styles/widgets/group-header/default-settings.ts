import { groupDefaults } from "korvessa-styles/styles/shared/group";
import { defaultSettings } from "korvessa-styles/styles/style-module";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(
  ({ theme: { colors } }) => ({
    ...groupDefaults(),
    backgroundColor: colors.primary,
    fontColor: colors.fontColor,
  }),
  {
    // The preset's own primary colour is too strong for a whole bar; one that the community has chosen is meant.
    GREENCON: ({ theme: { colors }, userThemeSettings }) => ({
      backgroundColor: userThemeSettings.colors?.primary || colors.white,
    }),
  },
);
