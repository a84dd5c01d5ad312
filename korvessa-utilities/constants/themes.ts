/*
 * Ties each theme key to a display name and derives the list of stored keys from that table, while
 * a guard narrows unknown input to a key.
 */
import { selfNamed, storedValuesOf, table } from "./table";

/** The preset themes. A community's `theme` holds one of these keys. */
export const THEMES = selfNamed("GREENCON", "BLUE_ROCK", "BIG_BUSINESS", "FUTURE_TECH");

export type ThemeKey = keyof typeof THEMES;

/**
 * `Object.hasOwn` refuses inherited names, so "toString" is no theme.
 */
export const isTheme = (theme: unknown): theme is ThemeKey =>
  typeof theme === "string" && Object.hasOwn(THEMES, theme);

export const COMMUNITY_THEMES = table({
  GREENCON: { value: THEMES.GREENCON, name: "Default" },
  BLUE_ROCK: { value: THEMES.BLUE_ROCK, name: "Blueberry Bounce" },
  BIG_BUSINESS: { value: THEMES.BIG_BUSINESS, name: "Big Blue" },
  FUTURE_TECH: { value: THEMES.FUTURE_TECH, name: "Corduroy" },
});

export const ALL_COMMUNITY_THEMES_VALUES = storedValuesOf(COMMUNITY_THEMES);
