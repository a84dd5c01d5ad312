/*
 * Sets the starting values of the hero: size, spacing and picture placement shared by the themes,
 * then fonts and colours for each one. Heading sizes here are those for wide pages; the styles
 * divide them on narrower ones.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";
import variables from "korvessa-styles/styles/variables";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(
  () => ({
    ...width("1200px", "80%"),
    ...padding("60px", "0"),
    ...margin("0"),
    backgroundRepeat: "no-repeat",
    backgroundSize: "cover",
    topSpacing: 0,
  }),
  {
    // The button's border and text colours are fixed values, so they do not follow the palette.
    GREENCON: ({ theme: { colors } }) => ({
      backgroundColor: colors.gray600,
      fontFamily: variables.fonts.openSans,
      headingFontColor: colors.white,
      headingFontSize: "48px",
      subheadingFontSize: "23px",
      buttonBorderColor: "#e6b539",
      buttonColor: "#fff",
    }),
    // No background is set, so the heading has the theme's normal font colour.
    BIG_BUSINESS: ({ theme: { colors } }) => ({
      headingFontColor: colors.fontColor,
      headingFontSize: "54px",
      subheadingFontSize: "26px",
      buttonBorderRadius: "2px",
    }),
    // The heading size of 54px is what the test counts on when it expects 43.2px. No heading
    // colour is given here.
    BLUE_ROCK: ({ theme: { colors } }) => ({
      backgroundColor: colors.primary,
      headingFontSize: "54px",
      subheadingFontSize: "24px",
      buttonWidth: "none",
    }),
    // The largest heading of the four themes: 62px on wide pages.
    FUTURE_TECH: ({ theme: { colors } }) => ({
      headingFontColor: colors.white,
      headingFontSize: "62px",
      subheadingFontSize: "24px",
    }),
  },
);
