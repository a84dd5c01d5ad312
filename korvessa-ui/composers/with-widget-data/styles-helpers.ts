import { presetOf, themeWith } from "korvessa-styles/styles/community-theme";
import { DEFAULT_SETTINGS_BY_THEME } from "korvessa-styles/styles/global/default-settings";
import type { DefaultSettings, StyleBuilder } from "korvessa-styles/styles/style-module";
import { findStyleModule } from "korvessa-styles/styles/widgets/on-demand";
import { Cache } from "korvessa-utilities/common/cache";
import { findStyledAncestors, findStyledCommunity, mergeStyles } from "korvessa-utilities/common/styles";
import type {
  StyledAncestor,
  StyleSetting,
  StyleValues,
  ThemeChanges,
  WidgetConfig,
} from "korvessa-utilities/common/styles";
import { generateWidgetStyleType } from "korvessa-utilities/common/widgets-utils";
import WIDGETS from "korvessa-utilities/constants/widgets";

const WIDGET_STYLE_TYPES: ReadonlySet<string> = new Set(Object.values(WIDGETS).map(generateWidgetStyleType));

export const isGlobal = ({ type }: Pick<StyleSetting, "type">): boolean => !WIDGET_STYLE_TYPES.has(type);

/** By theme, what makes the sheet of a widget type; nothing for a type without styles. */
export const findStyleBuilders = (type: string): Readonly<Record<string, StyleBuilder>> | undefined =>
  findStyleModule(type)?.("styles");

export type ThemedSource = Readonly<{
  theme: string | null | undefined;
  communityId?: string | undefined;
  isMobile?: boolean;
  /** What the community has changed of the theme; looked up when it is not given. */
  userThemeSettings?: ThemeChanges | undefined;
}>;

const findThemeChanges = (communityId: string | undefined): ThemeChanges =>
  findStyledCommunity(communityId)?.getGlobalStyleSetting().theme ?? {};

/** A page asks for the defaults of few types, but for each widget, and for all that lie around it. */
const knownDefaults = new Cache<StyleValues>({ keyPrefix: "getDefaultStyles", ignoreAppSettings: true });

/** The settings that a type has where nobody has set any. */
export function getDefaultStyles({
  styleSetting,
  theme: name,
  communityId,
  isMobile = false,
  userThemeSettings = (isGlobal(styleSetting) && styleSetting.theme) || findThemeChanges(communityId),
}: ThemedSource & Readonly<{ styleSetting: Pick<StyleSetting, "type" | "theme"> }>): StyleValues {
  const { type } = styleSetting;
  const { colors, fonts } = userThemeSettings;
  const changes = [...Object.entries(colors ?? {}), ...Object.entries(fonts ?? {})];
  const key = [type, name, isMobile, ...changes].join();
  const known = knownDefaults.get(key);
  if (known) return known;
  const preset = presetOf(name);
  const defaults: Readonly<Record<string, DefaultSettings>> | undefined = isGlobal(styleSetting)
    ? DEFAULT_SETTINGS_BY_THEME
    : findStyleModule(type)?.();
  const context = { theme: themeWith(preset, userThemeSettings), isMobile, userThemeSettings };
  const settings = defaults?.[preset.name]?.(context) ?? {};
  knownDefaults.set(key, settings);
  return settings;
}

/** What people have set for the device: phones take what is not set for them from the desktop. */
export const resolveUserStylesByDevice = (
  isMobile: boolean,
  mobileStyles: StyleValues | null | undefined,
  styles: StyleValues | null | undefined,
): StyleValues => (isMobile ? mergeStyles(mobileStyles, styles) : (styles ?? {}));

type Place = Readonly<{
  widgetConfig: WidgetConfig;
  /** The widgets around it, when they are known. */
  ancestors?: readonly StyledAncestor[] | undefined;
}>;

/** The defaults of the widgets around a widget, the nearest first. */
export const getDefaultHierarchyStyles = ({
  widgetConfig,
  ancestors = findStyledAncestors(widgetConfig),
  ...source
}: Place & ThemedSource): readonly StyleValues[] =>
  ancestors.map(({ widgetConfig: { widgetType = "" } }) =>
    getDefaultStyles({ ...source, styleSetting: { type: generateWidgetStyleType(widgetType) } }),
  );

/** What people have set for these widgets. */
export const getUserHierarchyStyles = ({
  widgetConfig,
  ancestors = findStyledAncestors(widgetConfig),
  isMobile = false,
}: Place & Readonly<{ isMobile?: boolean }>): readonly StyleValues[] =>
  ancestors.map(({ styleSetting }) =>
    resolveUserStylesByDevice(isMobile, styleSetting?.mobileStyles, styleSetting?.styles),
  );
