/*
 * Computes the default sizes, fonts and colours of the phone bar, its menu and its buttons from
 * the theme and from isMobile. Two themes then name only the values in which they differ.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(
  ({ theme: { colors, fonts }, isMobile }) => ({
    ...width(),
    ...padding("30px"),
    ...margin("0"),
    alignment: "left",
    backgroundColor: colors.primary,
    fontColor: colors.white,
    fontSize: "13px",
    headingFontColor: colors.white,
    headingFontSize: "14px",
    subheadingFontColor: colors.white,
    subheadingFontSize: "14px",
    menuFontColor: colors.white,
    menuFontSize: "14px",
    menuFontFamily: fonts.regular,
    menuBackgroundColor: colors.backgroundColor,
    menuBackgroundImage: "none",
    menuBackgroundSize: "auto",
    menuBackgroundRepeat: "no-repeat",
    buttonFontFamily: fonts.regular,
    buttonBackgroundColor: colors.secondary,
    buttonBorderColor: colors.secondary,
    buttonColor: colors.white,
    buttonFontSize: isMobile ? "13px" : "14px",
    buttonHeight: isMobile ? "36px" : "45px",
    buttonBorderRadius: "3px",
    buttonBorderStyle: "solid",
    buttonBorderWidth: "1px",
  }),
  {
    // Bar and menu share one ground here, so both keys are set from the same value.
    GREENCON: ({ theme: { colors }, userThemeSettings }) => {
      // An empty colour counts as none because of ||, and then the theme's text colour becomes the
      // ground.
      const backgroundColor = userThemeSettings.colors?.primary || colors.fontColor;
      return { backgroundColor, menuBackgroundColor: backgroundColor };
    },
    // Only the menu needs a value, since the bar has the primary colour already.
    BIG_BUSINESS: ({ theme: { colors } }) => ({ menuBackgroundColor: colors.primary }),
  },
);
