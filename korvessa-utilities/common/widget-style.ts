import { isClient } from "korvessa-platform/environment";
import type { SheetDefinition } from "korvessa-styles/sheets/definition";
import { _console } from "korvessa-utilities/common/console";
import { Provided } from "korvessa-utilities/common/provided";
import {
  findStyledAncestors,
  findStyledCommunity,
  findStyleSetting,
  findWidgetConfig,
  type StyledAncestor,
  type StyleDocuments,
} from "korvessa-utilities/common/style-documents";
import type { StyleValues } from "korvessa-utilities/common/style-layers";
import {
  getStyleSettingOrEmpty,
  type StyledCommunity,
  type StyleSetting,
  type ThemeChanges,
  type WidgetConfig,
} from "korvessa-utilities/common/style-setting";
import WIDGETS from "korvessa-utilities/constants/widgets";

/** One of the preset themes, or what a community has made of it. */
export type Theme = Readonly<{
  name: string;
  colors: Readonly<Record<string, string>>;
  fonts: Readonly<{ heading: string; regular: string }>;
  fontSize: string;
  fontWeight: number;
}>;

/** All that the style sheet of a widget is made from. */
export type StyleContext = Readonly<{
  defaultThemeSettings: Theme;
  userThemeSettings: ThemeChanges;
  theme: Theme;
  settings: StyleValues;
  globalSettings: StyleValues;
  inheritedSettings: StyleValues;
  userInheritedSettings: StyleValues;
  defaultSettings: StyleValues;
  userSettings: StyleValues;
  currentTheme: string;
  isMobile: boolean;
}>;

type Drawn = Readonly<{ styleSettingsByType: StyleContext; jssStyles: SheetDefinition }>;

type StyleSources = Readonly<{
  styleSetting: StyleSetting;
  globalStyleSetting: StyleSetting;
  widgetConfig: WidgetConfig;
  /** The widgets around it, the nearest first. */
  ancestors: readonly StyledAncestor[];
  community: StyledCommunity;
  isMobile: boolean;
}>;

export type StyleComputation = Readonly<{
  getStyleSettingsByTypes(sources: StyleSources): StyleContext;
  computeJssStyles(sources: StyleSources & Pick<Drawn, "styleSettingsByType">): SheetDefinition;
  /** What the server has sent along with the page for a sheet. */
  findServerRendered?(sheetKey: string): Partial<Drawn> | undefined;
}>;

/** How styles become a sheet; the style modules hand it in. */
export const styleComputation = new Provided<StyleComputation>("the style computation of widgets");

/** The browser's sheets by style setting. A newer sheet takes the place of the older one. */
const drawnSheets = new Map<string, Drawn & Readonly<{ key: string }>>();

function draw(key: string, sources: StyleSources): Drawn {
  const { getStyleSettingsByTypes, computeJssStyles, findServerRendered } = styleComputation.get();
  const present = drawnSheets.get(sources.styleSetting._id);
  if (present?.key === key) return present;
  const rendered = isClient ? findServerRendered?.(key) : undefined;
  const styleSettingsByType = rendered?.styleSettingsByType ?? getStyleSettingsByTypes(sources);
  const jssStyles = rendered?.jssStyles ?? computeJssStyles({ ...sources, styleSettingsByType });
  const drawn = { styleSettingsByType, jssStyles };
  if (isClient) drawnSheets.set(sources.styleSetting._id, { key, ...drawn });
  return drawn;
}

export type WidgetData = Drawn &
  Omit<StyleSources, "ancestors" | "isMobile"> &
  Readonly<{
    /** Grows with each change of the widget's own style. */
    stylesVersion: number;
    /** Changes with all else that the sheet depends on. */
    stylesScope: string;
  }>;

type WidgetDataOptions = StyleDocuments &
  Readonly<{
    widgetConfigId: string;
    community?: StyledCommunity | null | undefined;
    communityId?: string | undefined;
    isMobile?: boolean | undefined;
    widgetComponentName?: string | undefined;
  }>;

/** Widgets inherit: a change of one that lies around them, or another place, changes their sheets too. */
const keyOfPlace = ([nearest, ...others]: readonly StyledAncestor[]): string =>
  nearest
    ? `-${nearest.widgetConfig._id}.${Math.max(
        ...[nearest, ...others].map(({ styleSetting }) => Number(styleSetting?.updatedAt ?? 0)),
      )}`
    : "";

/** All that a widget's view needs to draw itself; nothing while the community or the widget is not there yet. */
export function computeStyleFromWidgetData({
  widgetConfigId,
  communityId,
  community = findStyledCommunity(communityId),
  isMobile = false,
  widgetConfigs,
  styleSettings,
  widgetComponentName = "",
}: WidgetDataOptions): Partial<WidgetData> {
  if (!community) return {};
  const globalStyleSetting = community.getGlobalStyleSetting();
  const widgetConfig = findWidgetConfig(widgetConfigId, widgetConfigs);
  if (!widgetConfig) {
    _console.warn(
      `withWidgetData of ${widgetComponentName} is blocking the render because it does not have widget config for ${widgetConfigId}`,
    );
    return {};
  }
  const own =
    widgetConfig.widgetType === WIDGETS.LAYOUTS
      ? globalStyleSetting
      : findStyleSetting(widgetConfig.styleSettingId, styleSettings);
  const ancestors = findStyledAncestors(widgetConfig, { widgetConfigs, styleSettings });
  const styleSetting = getStyleSettingOrEmpty({ styleSetting: own, widgetConfig, community });
  const stylesVersion = Number(styleSetting.updatedAt);
  const stylesScope = `${community.theme}-${Number(globalStyleSetting.updatedAt)}${keyOfPlace(ancestors)}${isMobile ? "-M" : ""}`;
  const sources = { styleSetting, globalStyleSetting, widgetConfig, community };
  const sheetKey = `s-${styleSetting._id}_${stylesScope}_${stylesVersion}`;
  return { ...sources, ...draw(sheetKey, { ...sources, ancestors, isMobile }), stylesVersion, stylesScope };
}
