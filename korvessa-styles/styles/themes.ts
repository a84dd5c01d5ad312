/*
 * Builds four presets of colours and fonts with one factory and gathers them in a record by theme
 * key. A preset joins five main colours to the shared palette and may add colours of its own,
 * while regular font, size and weight are the same in all four. The fonts are read from variables
 * while this module loads, so variables must not come to import it.
 */
import variables from "korvessa-styles/styles/variables";
import type { Theme } from "korvessa-utilities/common/styles";
import { THEMES } from "korvessa-utilities/constants/themes";
import type { ThemeKey } from "korvessa-utilities/constants/themes";

/**
 * smartColor falls back to gray600 for dark text and to white for light text, so both names must
 * stay.
 */
const palette = {
  black: "#000000",
  white: "#ffffff",
  gray: "#888",
  gray200: "#f9f9f9",
  gray300: "#dedede",
  gray600: "#444",
  orange: "#efa21b",
  green: "#69c200",
  red: "#c32323",
};

type MainColors = Readonly<
  Record<"primary" | "secondary" | "backgroundColor" | "fontColor" | "primaryLight", string>
>;

/**
 * Later spreads win: an entry in further replaces a main or palette colour of the same name.
 */
const preset = (
  name: ThemeKey,
  heading: string,
  { primaryLight, ...main }: MainColors,
  further: Readonly<Record<string, string>> = {},
): Theme => ({
  name,
  colors: { ...main, ...palette, primaryLight, ...further },
  fonts: { heading, regular: variables.fonts.openSans },
  fontSize: "14px",
  fontWeight: 400,
});

const { maven, roboto, bungee, oswald } = variables.fonts;

export const GREENCON = preset(THEMES.GREENCON, maven, {
  primary: "#69c200",
  secondary: "#e4a213",
  backgroundColor: "#ffffff",
  fontColor: "#444444",
  primaryLight: "#e3efd6",
});

export const BIG_BUSINESS = preset(
  THEMES.BIG_BUSINESS,
  roboto,
  {
    primary: "#0079b1",
    secondary: "#e4a213",
    backgroundColor: "#ffffff",
    fontColor: "#444",
    primaryLight: "#deecf3",
  },
  { blue: "#0079b1" },
);

/**
 * Here blue is a shade of its own, while in BIG_BUSINESS it equals primary.
 */
export const BLUE_ROCK = preset(
  THEMES.BLUE_ROCK,
  bungee,
  {
    primary: "#0e1528",
    secondary: "#f1d87d",
    backgroundColor: "#1d2848",
    fontColor: "#ffffff",
    primaryLight: "#2b3348",
  },
  { blue: "#131c36" },
);

export const FUTURE_TECH = preset(
  THEMES.FUTURE_TECH,
  oswald,
  {
    primary: "#f1d87d",
    secondary: "#69c200",
    backgroundColor: "#2d272d",
    fontColor: "#ffffff",
    primaryLight: "#423b42",
  },
  { midnight: "#2d272d" },
);

/** The preset themes by the key that communities store. */
export const THEME_SETTINGS_BY_NAME: Readonly<Record<ThemeKey, Theme>> = {
  GREENCON,
  BIG_BUSINESS,
  BLUE_ROCK,
  FUTURE_TECH,
};
