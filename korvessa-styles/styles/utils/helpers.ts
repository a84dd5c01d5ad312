import type { StyleContext, StyleValues, Theme, ThemeChanges } from "korvessa-utilities/common/styles";
import {
  getCombiningColor,
  getContrast,
  isDark,
  isLight,
  visibleShade,
} from "korvessa-utilities/common/color";
import { darken, lighten, opacify, parseToRgb } from "korvessa-vendor/polished";

type Setting = Exclude<keyof StyleValues, "topSpacing">;
type Colour = string | null | undefined;

/** The widget's own value, from a person or from its type; what it inherits does not count. */
export const localSettings = (
  { userSettings, defaultSettings }: Pick<StyleContext, "userSettings" | "defaultSettings">,
  key: Setting,
): string | undefined => userSettings[key] ?? defaultSettings[key];

const isOpaque = (color: string): boolean => (parseToRgb(color).alpha ?? 1) >= 1;

/** Answers what the function for this kind of colour answers; an absent colour as it is. */
export function whenOpaque<Result = undefined>(
  color: Colour,
  ifOpaque?: () => Result,
  ifTranslucent?: () => Result,
): Result | Colour {
  if (!color) return color;
  return isOpaque(color) ? ifOpaque?.() : ifTranslucent?.();
}

type ColorContext = Readonly<
  Pick<StyleContext, "settings" | "userSettings" | "inheritedSettings" | "userInheritedSettings"> & {
    theme: Pick<Theme, "colors">;
    defaultSettings?: StyleValues;
    userThemeSettings?: ThemeChanges;
  }
>;

/**
 * A setting's colour, set off from the nearest background that there is: darker on an opaque one, less translucent on
 * a translucent one.
 */
export function whenOpaqueDarkenOrOpacify(
  { userSettings, userInheritedSettings, inheritedSettings }: ColorContext,
  key: Setting,
  darkenAmount: number,
  opacifyAmount: number,
): Colour {
  for (const level of [userSettings, userInheritedSettings, inheritedSettings]) {
    const color = level[key];
    const setOff = whenOpaque(
      level.backgroundColor,
      () => darken(darkenAmount, color),
      () => color && opacify(opacifyAmount, color),
    );
    if (setOff) return setOff;
  }
  return inheritedSettings.backgroundColor;
}

/** "rgba(255, 0, 0, 0.5)" as "#ff000080". */
export function rgbaToHex(text: string): string {
  const [red = "", green = "", blue = "", alpha = ""] = text.slice(text.indexOf("(") + 1).split(",");
  const opacity = Number(Number.parseFloat(alpha).toFixed(2));
  return `#${[red, green, blue, Math.round(opacity * 255)]
    .map((channel) => Number.parseInt(String(channel), 10).toString(16).slice(0, 2).padStart(2, "0"))
    .join("")}`;
}

type SmartColorOptions = Readonly<{
  /** The setting of the colour on which the text stands. */
  baseColorSetting?: Setting;
  baseColor?: Colour;
  /** What lies behind a translucent base. */
  behindColor?: Colour;
  /** The colour of which a readable shade is taken. */
  colorThemeSetting?: Colour;
  darkColor?: string;
  lightColor?: string;
}>;

/** The background that is seen. What lies behind a translucent one may be translucent too; the page is not. */
function visible(base: Colour, behind: Colour, page: Colour): string {
  if (!base) return missing("background");
  if (isOpaque(base)) return base;
  const ground = behind ?? missing("colour behind a translucent background");
  return getCombiningColor(base, isOpaque(ground) || !page ? ground : getCombiningColor(ground, page));
}

function missing(what: string): never {
  throw new Error(`There is no ${what}`);
}

const onLight = (color: string): string => (isLight(color) ? darken(0.75, color) : color);
const onDark = (color: string): string => (isDark(color) ? lighten(0.75, color) : color);

/**
 * What people have chosen for all texts around the widget was not meant for a background that only its type brings
 * along: there it gives way to a shade of it when it could not be seen.
 */
function colorFromAround(
  { userSettings, userInheritedSettings, defaultSettings = {} }: ColorContext,
  key: Setting,
  { baseColorSetting = "backgroundColor" }: SmartColorOptions,
): string | undefined {
  const color = userInheritedSettings[key];
  const ground = userSettings[baseColorSetting] ? undefined : defaultSettings[baseColorSetting];
  return color && ground && isOpaque(ground) ? visibleShade(color, ground) : color;
}

/** The colour of a text: what people have chosen, else one that can be read on its background. */
export function smartColor(
  context: ColorContext,
  key: Setting = "fontColor",
  options: SmartColorOptions = {},
): string {
  const { settings, userSettings, inheritedSettings, userThemeSettings } = context;
  const chosen = userSettings[key] ?? colorFromAround(context, key, options);
  if (chosen) return chosen;
  const { colors } = context.theme;
  const {
    baseColorSetting = "backgroundColor",
    baseColor = settings[baseColorSetting] ?? inheritedSettings[baseColorSetting] ?? colors[baseColorSetting],
    behindColor = inheritedSettings[baseColorSetting],
    colorThemeSetting = userThemeSettings?.colors?.fontColor,
    darkColor = colorThemeSetting ? onLight(colorThemeSetting) : colors.gray600,
    lightColor = colorThemeSetting ? onDark(colorThemeSetting) : colors.white,
  } = options;
  return getContrast(visible(baseColor, behindColor, colors.backgroundColor), { darkColor, lightColor });
}

/** Whether the six-digit colour is so light that a shade beside it should be darker. */
export function shouldDarken(color: string): boolean {
  const hex = color.replace("#", "");
  const channel = (at: number): number => Number.parseInt(hex.slice(at, at + 2), 16);
  return (299 * channel(0) + 587 * channel(2) + 114 * channel(4)) / 1000 > 155;
}

/** A shade beside a six-digit colour that can be told from it. */
export const darkenLighten = (color: string): string =>
  shouldDarken(color) ? darken(0.05, color) : lighten(0.05, color);

/** The background on which an element stands: the widget's own, else what lies around it. Its type's default does not count. */
export const backgroundUnder = ({
  userSettings,
  userInheritedSettings,
  inheritedSettings,
}: Pick<StyleContext, "userSettings" | "userInheritedSettings" | "inheritedSettings">): string | undefined =>
  userSettings.backgroundColor ?? userInheritedSettings.backgroundColor ?? inheritedSettings.backgroundColor;

/** A colour beside the base that can be told from it: darker than a light one, lighter than a dark one. */
export const setOff = (base: string, darker: number, lighter = darker): string =>
  getContrast(base, { darkColor: darken(darker, base), lightColor: lighten(lighter, base) });
