/*
 * Supplies the bar's default settings: shared width, padding and margin, and per theme a choice of
 * colours. The choices are names of theme colours, looked up only when the settings function runs,
 * so they follow the theme it is given.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import type { DefaultSettings } from "korvessa-styles/styles/style-module";
import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";

/** Of the theme's colours: the bar's, that of its headings, its button's and the button's text. */
const colored =
  (bar: string, headings: string, button: string, label: string): DefaultSettings =>
  ({ theme: { colors } }) => ({
    backgroundColor: colors[bar],
    headingFontColor: colors[headings],
    subheadingFontColor: colors[headings],
    buttonBackgroundColor: colors[button],
    buttonBorderColor: colors[button],
    buttonColor: colors[label],
  });

/**
 * GREENCON turns the bar's colours round for its button: a white button with primary text on a
 * primary bar. The button's border takes the colour of its background, so it doesn't show as a
 * line.
 */
export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(
  () => ({ ...width(), ...padding("45px", "20px"), ...margin("45px", "0") }),
  {
    GREENCON: colored("primary", "white", "white", "primary"),
    BIG_BUSINESS: colored("primary", "white", "secondary", "white"),
    BLUE_ROCK: colored("secondary", "primary", "primary", "fontColor"),
    FUTURE_TECH: colored("primary", "white", "secondary", "fontColor"),
  },
);
