/*
 * Maps themes to page contents and looks one up, failing loudly instead of giving an empty page.
 */
import { isTheme, type ThemeKey } from "korvessa-utilities/constants/themes";
import type { Factory } from "korvessa-vendor/factory";

export type ContentByTheme = Readonly<Partial<Record<ThemeKey, Factory>>>;

/** The content that a page has in a theme. */
export function getContentFactoryByTheme(factories: ContentByTheme, theme: unknown): Factory {
  // The check also narrows the unknown value to a key that the lookup accepts.
  if (!isTheme(theme)) throw new Error(`The theme "${String(theme)}" is not defined in the THEMES constant`);
  const factory = factories[theme];
  // Possible for a valid theme, since the record is partial.
  if (!factory) throw new Error(`There is no content factory for theme "${theme}".`);
  return factory;
}

/** One content for all themes. */
export const inAllThemes = (factory: Factory): ContentByTheme => ({
  GREENCON: factory,
  BLUE_ROCK: factory,
  BIG_BUSINESS: factory,
  FUTURE_TECH: factory,
});
