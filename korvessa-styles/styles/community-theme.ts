import { THEME_SETTINGS_BY_NAME } from "korvessa-styles/styles/themes";
import { isLight } from "korvessa-utilities/common/color";
import type { StyleSetting, Theme, ThemeChanges } from "korvessa-utilities/common/styles";
import { THEMES } from "korvessa-utilities/constants/themes";
import type { ThemeKey } from "korvessa-utilities/constants/themes";
import { pickBy } from "korvessa-vendor/lodash";
import { parseToRgb } from "korvessa-vendor/polished";

const isThemeKey = (name: string): name is ThemeKey => Object.hasOwn(THEMES, name);

/** The theme of that name; a community that has chosen none has the first. */
export function themeKeyOf(name: string | null | undefined): ThemeKey {
  if (!name) return THEMES.GREENCON;
  if (!isThemeKey(name)) throw new Error(`There is no theme "${name}"`);
  return name;
}

export const presetOf = (name: string | null | undefined): Theme => THEME_SETTINGS_BY_NAME[themeKeyOf(name)];

/** The preset's values with those laid over them that have been set. */
const overlay = <Values extends Readonly<Record<string, string>>>(
  values: Values,
  changes: { [Name in keyof Values]?: string | null | undefined } | null | undefined,
): Values => ({ ...values, ...pickBy(changes ?? {}, Boolean) });

/** The preset with what the community has changed of its colours and fonts. */
export const themeWith = (preset: Theme, { colors, fonts }: ThemeChanges): Theme => ({
  ...preset,
  colors: overlay(preset.colors, colors),
  fonts: overlay(preset.fonts, fonts),
});

/**
 * What a community has changed of its theme. Where people have made its pages dark, or light, only by their own ground,
 * the theme's ground goes along: menus and widgets take theirs from it, and would stay as they were.
 */
export function themeChangesOf(
  name: string | null | undefined,
  { theme, styles }: Partial<Pick<StyleSetting, "theme" | "styles">>,
): ThemeChanges {
  const changes = theme ?? {};
  const page = themeWith(presetOf(name), changes).colors["backgroundColor"];
  const backgroundColor = styles?.backgroundColor;
  if (!page || !backgroundColor || (parseToRgb(backgroundColor).alpha ?? 1) < 1) return changes;
  if (isLight(backgroundColor) === isLight(page)) return changes;
  return { ...changes, colors: { ...changes.colors, backgroundColor } };
}
