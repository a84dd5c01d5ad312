import { isRule } from "korvessa-styles/sheets/definition";
import { fontOf } from "korvessa-styles/styles/building-blocks";
import kit from "korvessa-styles/styles/kit";
import type { Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { backgroundUnder, smartColor } from "korvessa-styles/styles/utils/helpers";
import variables from "korvessa-styles/styles/variables";
import { getCombiningColor, getContrast, isLight, readableShade } from "korvessa-utilities/common/color";
import { lighten, parseToRgb, rgba } from "korvessa-vendor/polished";

type Chosen = Pick<StyleContext, "settings"> &
  Partial<Pick<StyleContext, "userSettings" | "userInheritedSettings">>;

/** Dark texts on a bright accent. Pure black would be harder than all texts around it. */
export const ON_ACCENT = { darkColor: "#1d1f23", lightColor: "#ffffff" };

/** The text of buttons: what people have chosen, else the theme's where it can be read on the button. */
export function buttonTextColor({
  settings,
  userSettings,
  userInheritedSettings,
}: Chosen): string | undefined {
  const chosen = userSettings?.buttonColor ?? userInheritedSettings?.buttonColor;
  const { buttonColor, buttonBackgroundColor: ground } = settings;
  if (chosen || !buttonColor || !ground || parseToRgb(ground).alpha === 0) return chosen ?? buttonColor;
  return readableShade(buttonColor, ground) === buttonColor ? buttonColor : getContrast(ground, ON_ACCENT);
}

/** The nearest shade of a colour that can be read on what is seen behind the widget. */
export function readableThere(context: StyleContext, color: string): string {
  const page = context.theme.colors.backgroundColor ?? variables.colors.white;
  return readableShade(color, getCombiningColor(backgroundUnder(context) ?? page, page));
}

/** The colour of links: what people have chosen, else the nearest shade of the theme's that can be read there. */
export function linkColor(context: StyleContext): string | undefined {
  const { settings, userSettings, userInheritedSettings } = context;
  const { linkFontColor } = settings;
  const chosen = userSettings.linkFontColor ?? userInheritedSettings.linkFontColor;
  return chosen || !linkFontColor ? (chosen ?? linkFontColor) : readableThere(context, linkFontColor);
}

/** What has the focus on a ground of its own has a ring in a colour that is seen there. */
export const focusRing = (color: string): Readonly<Record<"--focus", string>> => ({
  "--focus": `2px solid ${color}`,
});

const raisedOn = (ground: string): string => lighten(0.03, ground);
const fieldOn = (ground: string): string => lighten(0.05, ground);

/**
 * What stands on a ground that people have set for a widget or a group takes its colours from there: texts, fields and
 * menus, and the shades of links and of the colours that mean something.
 */
export function colorsOn(context: StyleContext): Readonly<Record<string, string | undefined>> {
  if (!context.userSettings.backgroundColor) return {};
  const page = context.theme.colors.backgroundColor ?? variables.colors.white;
  const ground = getCombiningColor(backgroundUnder(context) ?? page, page);
  const { green, orange, red } = variables.colors;
  return {
    "--ground": ground,
    "--ink": smartColor(context),
    "--raised": raisedOn(ground),
    "--field": fieldOn(ground),
    "--link": linkColor(context),
    ...focusRing("var(--link)"),
    "--success": readableShade(green, ground),
    "--warning": readableShade(orange, ground),
    "--danger": readableShade(red, ground),
  };
}

/**
 * Texts look like those around the widget, but for what people have set for this very one: a font, a colour, or a ground
 * on which the colour from around might not be read.
 */
export const ownTextOf = (context: StyleContext): Rule => ({
  ...fontOf(context.userSettings),
  color: context.userSettings.fontColor ?? (context.userSettings.backgroundColor && smartColor(context)),
});

const layersOf = ({ extend }: Rule): readonly Rule[] => [extend ?? []].flat().filter(isRule);

const hasGround = (rule: Rule, color: string): boolean =>
  rule["backgroundColor"] === color ||
  // A background of its own covers those that it extends.
  (!rule["background"] && layersOf(rule).some((layer) => hasGround(layer, color)));

const fadedInk = "color-mix(in srgb, var(--ink) 78%, var(--field))";

/** The component kit has the page's colours on each of its elements. There they are those of the ground. */
const kitColors: Rule = {
  "--ant-color-text": "var(--ink)",
  "--ant-color-text-heading": "var(--ink)",
  "--ant-color-text-description": fadedInk,
  "--ant-color-text-placeholder": fadedInk,
  "--ant-color-text-quaternary": fadedInk,
  "--ant-color-icon": fadedInk,
  "--ant-color-bg-container": "var(--field)",
  "--ant-color-bg-elevated": "var(--raised)",
  "--ant-color-border": "var(--line-strong)",
  "--ant-color-border-secondary": "var(--line)",
  "--ant-color-split": "var(--line)",
  "--ant-select-selector-bg": "var(--field)",
  "--ant-select-clear-bg": "var(--field)",
  "--ant-select-multiple-item-bg": "var(--tint-strong)",
  "--ant-steps-wait-icon-color": "var(--ink)",
  "--ant-steps-wait-icon-bg-color": "var(--tint-strong)",
};

/** The outermost element of a widget. */
const SECTIONS = ["section", "notificationsSection"];

/** Has all that stands in a widget follow the ground that people have set for it. Some give it to a box inside them. */
export function onOwnGround(sheet: SheetDefinition, context: StyleContext): SheetDefinition {
  const { backgroundColor } = context.userSettings;
  const name = SECTIONS.find((part) => sheet[part]);
  const section = name && sheet[name];
  if (!section || !backgroundColor || !hasGround(section, backgroundColor)) return sheet;
  const colors = { ...colorsOn(context), color: smartColor(context), [`& ${kit.themed}`]: kitColors };
  return { ...sheet, [name]: { ...section, extend: [colors, ...layersOf(section)] } };
}

/** What the whole page is drawn with, as plain values. */
export type Look = Readonly<{
  isDark: boolean;
  ground: string;
  ink: string;
  /** The ground of dialogs, menus and notices. */
  raised: string;
  /** The ground of what is filled in, and the line around it. */
  field: string;
  line: string;
  /** A line between things. */
  rule: string;
  placeholder: string;
  accent: string;
  onAccent: string;
  /** The accent as a text. */
  link: string;
  danger: string;
  success: string;
  warning: string;
  font: string;
  headingFont: string;
  fontSize: string;
  radius: string;
  /** The corners of people's pictures. */
  portrait: string;
}>;

/** The look that follows from the settings of the whole community. */
export function lookOf(context: StyleContext): Look {
  const { settings, theme, userSettings } = context;
  const { backgroundColor: page = variables.colors.white } = theme.colors;
  const ground = getCombiningColor(settings.backgroundColor ?? page, page);
  const accent = settings.buttonBackgroundColor ?? theme.colors.secondary ?? variables.colors.orange;
  const readable = (color: string): string => readableShade(color, ground);
  const ink = smartColor(context);
  const faded = (alpha: number): string => getCombiningColor(rgba(ink, alpha), ground);
  return {
    isDark: !isLight(ground),
    ground,
    ink,
    raised: raisedOn(ground),
    field: fieldOn(ground),
    line: faded(0.45),
    rule: faded(0.15),
    placeholder: faded(0.78),
    accent,
    onAccent: buttonTextColor(context) ?? getContrast(accent, ON_ACCENT),
    link: userSettings.linkFontColor ?? readable(settings.linkFontColor ?? accent),
    danger: readable(variables.colors.red),
    success: readable(variables.colors.green),
    warning: readable(variables.colors.orange),
    font: settings.fontFamily ?? theme.fonts.regular,
    headingFont: settings.headingFontFamily ?? theme.fonts.heading,
    fontSize: settings.fontSize ?? theme.fontSize,
    radius: settings.borderRadius ?? variables.borderRadius,
    portrait: settings.portraitShape ?? "50%",
  };
}

/** The same as custom properties: the base sheet (`korvessa-styles/base`) says what each is for. */
export const customProperties = (look: Look): Rule => ({
  colorScheme: look.isDark ? "dark" : "light",
  "--ground": look.ground,
  "--ink": look.ink,
  "--raised": look.raised,
  "--field": look.field,
  "--accent": look.accent,
  "--on-accent": look.onAccent,
  "--link": look.link,
  "--danger": look.danger,
  "--success": look.success,
  "--warning": look.warning,
  "--font": look.font,
  "--font-heading": look.headingFont,
  "--font-size": look.fontSize,
  "--radius": look.radius,
  "--portrait": look.portrait,
});
