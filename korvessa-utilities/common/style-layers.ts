import type { StyleAttributes } from "korvessa-schema/models/style-setting";
import {
  INHERITANCE_CONFIG,
  INHERITANCE_RULES,
  type InheritanceRule,
} from "korvessa-utilities/constants/style-setting-inheritance";

/** What only the defaults of some widget types set; nobody can change it. */
type DefaultsOnly =
  | "backgroundColorHover"
  | "buttonGap"
  | "fontColorHover"
  | "itemBgColor"
  | "linkFontColorHover"
  | "maxWidth"
  | "menuBackgroundImage"
  | "menuBackgroundRepeat"
  | "menuBackgroundSize"
  | "notificationHighlight";

/** Values for a style sheet by style property. */
export type StyleValues = Readonly<
  { [Name in keyof StyleAttributes | DefaultsOnly]?: string | undefined } & { topSpacing?: number }
>;
type Layer = StyleValues | null | undefined;

const hasValue = (value: unknown): boolean => value !== undefined && value !== null;

/** The layer's values that a test lets through. Every widget of a page passes here several times. */
function filterStyles(styles: Layer, passes: (name: string, value: unknown) => boolean): StyleValues;
function filterStyles(styles: object | null | undefined, passes: (name: string, value: unknown) => boolean) {
  const kept: Record<string, unknown> = {};
  for (const [name, value] of Object.entries(styles ?? {})) if (passes(name, value)) kept[name] = value;
  return kept;
}

/** Each property has the value of the first layer that gives it one. */
export function mergeStyles(...layers: readonly Layer[]): StyleValues;
export function mergeStyles(...layers: readonly (object | null | undefined)[]) {
  const merged: Record<string, unknown> = {};
  for (const layer of layers)
    for (const [name, value] of Object.entries(layer ?? {})) if (hasValue(value)) merged[name] ??= value;
  return merged;
}

/** Whether a layer gives no property a value. */
export const isEmpty = (layer: object | null | undefined): boolean =>
  !Object.values(layer ?? {}).some(hasValue);

export const omitTransparentValues = (styles: StyleValues): StyleValues =>
  filterStyles(styles, (_name, value) => value !== "transparent");

/** Where a widget's styles come from: from people, and from the theme's defaults. */
export type StyleLayers = Readonly<{
  userStyles?: Layer;
  defaultStyles?: Layer;
  /** Of the widgets around it, the nearest first. */
  userHierarchyStyles?: readonly Layer[] | null | undefined;
  defaultHierarchyStyles?: readonly Layer[] | null | undefined;
  /** Of the whole community. */
  userGlobalStyles?: Layer;
  defaultGlobalStyles?: Layer;
}>;

export type StyleOptions = Readonly<{
  inheritanceConfig?: Readonly<Record<string, InheritanceRule>>;
  /** Only what reaches the widget from outside. */
  onlyInherited?: boolean;
  /** Takes every property from outside, whatever its rule: what lies behind the widget, not what it wears. */
  allInheritAndGlobalRules?: boolean;
  /** Leaves out the defaults. */
  onlyUser?: boolean;
}>;

const { GLOBAL, INHERITED, PARENT } = INHERITANCE_RULES;

/** The styles in which a widget is drawn. */
export function computeStyles(
  {
    userStyles,
    defaultStyles,
    userHierarchyStyles,
    defaultHierarchyStyles,
    userGlobalStyles,
    defaultGlobalStyles,
  }: StyleLayers,
  {
    inheritanceConfig = INHERITANCE_CONFIG,
    onlyInherited = false,
    allInheritAndGlobalRules = false,
    onlyUser = false,
  }: StyleOptions = {},
): StyleValues {
  const only = (styles: Layer, ...rules: readonly InheritanceRule[]): StyleValues =>
    allInheritAndGlobalRules
      ? (styles ?? {})
      : filterStyles(styles, (name) => {
          const rule = inheritanceConfig[name];
          return rule !== undefined && rules.includes(rule);
        });
  const fromParent = (around: readonly Layer[]): StyleValues => only(around[0], PARENT);
  const fromAround = (around: readonly Layer[]): StyleValues => only(mergeStyles(...around), INHERITED);
  // The community's style is that of the outermost layout, so inherited properties end there.
  const fromCommunity = (styles: Layer): StyleValues => only(styles, GLOBAL, INHERITED);

  const defaults = onlyUser
    ? { around: [] }
    : { own: defaultStyles, around: defaultHierarchyStyles ?? [], community: defaultGlobalStyles };
  const around = userHierarchyStyles ?? [];
  if ([userStyles, defaults.own, ...around, ...defaults.around].every(isEmpty))
    return mergeStyles(userGlobalStyles, defaults.community);
  return mergeStyles(
    onlyInherited ? undefined : userStyles,
    fromParent(around),
    fromAround(around),
    fromCommunity(userGlobalStyles),
    fromParent(defaults.around),
    onlyInherited ? undefined : defaults.own,
    fromAround(defaults.around),
    fromCommunity(defaults.community),
  );
}
