import { getCollection } from "korvessa-platform/collection/registry";
import { isClient } from "korvessa-platform/environment";
import { _console } from "korvessa-utilities/common/console";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { Provided } from "korvessa-utilities/common/provided";
import type { StyleValues } from "korvessa-utilities/common/style-layers";
import {
  getStyleSettingOrEmpty,
  type StyledCommunity,
  type StyleSetting,
  type ThemeChanges,
  type WidgetConfig,
} from "korvessa-utilities/common/style-setting";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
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

/** A style sheet in code, by the names of its parts. */
export type Sheet = Readonly<Record<string, unknown>>;

type Drawn = Readonly<{ styleSettingsByType: StyleContext; jssStyles: Sheet }>;

type StyleSources = Readonly<{
  styleSetting: StyleSetting;
  globalStyleSetting: StyleSetting;
  widgetConfig: WidgetConfig;
  community: StyledCommunity;
  isMobile: boolean;
}>;

export type StyleComputation = Readonly<{
  getStyleSettingsByTypes(sources: StyleSources): StyleContext;
  computeJssStyles(sources: StyleSources & Pick<Drawn, "styleSettingsByType">): Sheet;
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

const isStyledCommunity = (record: unknown): record is StyledCommunity =>
  typeof memberOf(record, "getGlobalStyleSetting") === "function";
const isWidgetConfig = (record: unknown): record is WidgetConfig => textOf(record, "_id") !== undefined;
const isStyleSetting = (record: unknown): record is StyleSetting => textOf(record, "type") !== undefined;

/** A document that is at hand, else the stored one. */
function findById<Found>(
  collectionName: string,
  id: string | null | undefined,
  isFound: (record: unknown) => record is Found,
  atHand: Readonly<Record<string, Found | undefined>> = {},
): Found | undefined {
  if (!id) return undefined;
  const found = atHand[id] ?? getCollection(collectionName).findOne(id);
  return isFound(found) ? found : undefined;
}

export type WidgetData = Drawn &
  Omit<StyleSources, "isMobile"> &
  Readonly<{
    /** Grows with each change of the widget's own style. */
    stylesVersion: number;
    /** Changes with all else that the sheet depends on. */
    stylesScope: string;
  }>;

type WidgetDataOptions = Readonly<{
  widgetConfigId: string;
  community?: StyledCommunity | null | undefined;
  communityId?: string | undefined;
  isMobile?: boolean | undefined;
  widgetConfigs?: Readonly<Record<string, WidgetConfig | undefined>> | undefined;
  styleSettings?: Readonly<Record<string, StyleSetting | undefined>> | undefined;
  widgetComponentName?: string | undefined;
}>;

/** All that a widget's view needs to draw itself; nothing while the community or the widget is not there yet. */
export function computeStyleFromWidgetData({
  widgetConfigId,
  communityId,
  community = findById(COLLECTIONS_NAMES.COMMUNITIES, communityId, isStyledCommunity),
  isMobile = false,
  widgetConfigs,
  styleSettings,
  widgetComponentName = "",
}: WidgetDataOptions): Partial<WidgetData> {
  if (!community) return {};
  const globalStyleSetting = community.getGlobalStyleSetting();
  const widgetConfig = findById(
    COLLECTIONS_NAMES.WIDGET_CONFIGS,
    widgetConfigId,
    isWidgetConfig,
    widgetConfigs,
  );
  if (!widgetConfig) {
    _console.warn(
      `withWidgetData of ${widgetComponentName} is blocking the render because it does not have widget config for ${widgetConfigId}`,
    );
    return {};
  }
  const own =
    widgetConfig.widgetType === WIDGETS.LAYOUTS
      ? globalStyleSetting
      : findById(
          COLLECTIONS_NAMES.STYLE_SETTINGS,
          widgetConfig.styleSettingId,
          isStyleSetting,
          styleSettings,
        );
  const styleSetting = getStyleSettingOrEmpty({ styleSetting: own, widgetConfig, community });
  const stylesVersion = Number(styleSetting.updatedAt);
  const stylesScope = `${community.theme}-${Number(globalStyleSetting.updatedAt)}${isMobile ? "-M" : ""}`;
  const sources = { styleSetting, globalStyleSetting, widgetConfig, community };
  const sheetKey = `s-${styleSetting._id}_${stylesScope}_${stylesVersion}`;
  return { ...sources, ...draw(sheetKey, { ...sources, isMobile }), stylesVersion, stylesScope };
}
