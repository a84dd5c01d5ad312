/*
 * Computes the style values of a widget or of a whole community and turns them into a sheet.
 * Sources are first completed by lookups, then user, ancestor, community and default layers are
 * merged, and the resulting context goes to a builder chosen by type and theme. Inherited and
 * community-wide results are shared between widgets through a cache whose keys carry document
 * versions, so an edit must come with a new `updatedAt` to be seen there.
 */
import { presetOf, themeChangesOf, themeWith } from "korvessa-styles/styles/community-theme";
import * as globalStyles from "korvessa-styles/styles/global/styles";
import { isRule } from "korvessa-styles/sheets/definition";
import type { RuleValue, SheetDefinition } from "korvessa-styles/sheets/definition";
import { onOwnGround } from "korvessa-styles/styles/look";
import type { StyleBuilder } from "korvessa-styles/styles/style-module";
import { findServerRendered } from "korvessa-ui/composers/with-widget-data/helpers";
import {
  findStyleBuilders,
  getDefaultHierarchyStyles,
  getDefaultStyles,
  getUserHierarchyStyles,
  isGlobal,
  resolveUserStylesByDevice,
} from "korvessa-ui/composers/with-widget-data/styles-helpers";
import { getCollection } from "korvessa-platform/collection/registry";
import { Cache } from "korvessa-utilities/common/cache";
import { _console } from "korvessa-utilities/common/console";
import { logStyleSettings } from "korvessa-utilities/common/logs/style-settings";
import {
  computeStyles,
  findStyledAncestors,
  findStyledCommunity,
  isEmptyLayer,
  omitTransparentValues,
  styleComputation,
} from "korvessa-utilities/common/styles";
import type {
  StyleContext,
  StyledAncestor,
  StyledCommunity,
  StyleOptions,
  StyleSetting,
  StyleValues,
  Theme,
  ThemeChanges,
  WidgetConfig,
} from "korvessa-utilities/common/styles";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { omit, pickBy } from "korvessa-vendor/lodash";

export type StyleSources = Readonly<{
  styleSetting: StyleSetting;
  /** What is missing of the following is looked up. */
  widgetConfig?: WidgetConfig | undefined;
  ancestors?: readonly StyledAncestor[] | undefined;
  globalStyleSetting?: StyleSetting | undefined;
  community?: StyledCommunity | undefined;
  isMobile?: boolean | undefined;
}>;

/**
 * `widgetConfig` stays optional even here: a community-wide setting is not looked up by widget,
 * and the lookup for a widget's setting can find nothing. Code that takes a completed value must
 * still handle its absence.
 */
type Complete = StyleSources &
  Readonly<{
    ancestors: readonly StyledAncestor[];
    globalStyleSetting: StyleSetting;
    community: StyledCommunity;
    isMobile: boolean;
  }>;

/**
 * Logs a warning on each call, whether a widget is found or not, so callers that already hold the
 * widget should pass it in the sources and skip this query.
 */
function findWidgetOf({ _id }: StyleSetting): WidgetConfig | undefined {
  const widgetConfig = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).findOne({ styleSettingId: _id });
  _console.warn(
    `${_id} style setting did not had the widget available, doing a expensive find, widgetConfigId=${widgetConfig?._id}, if widgetConfigId is null it is even worst because this style is not of one widget`,
  );
  return widgetConfig;
}

/**
 * Values already present are kept, so the functions below can hand a completed value to one
 * another without repeating the community and ancestor lookups.
 */
function complete(sources: StyleSources): Complete {
  const { styleSetting, isMobile = false } = sources;
  const community = sources.community ?? findStyledCommunity(styleSetting.communityId);
  if (!community) throw new Error(`The community of the style setting "${styleSetting._id}" is not known`);
  // This comes before the ancestors because they are found through the widget. With no widget and
  // no ancestors given, the list is empty and nothing is inherited from surrounding widgets.
  const widgetConfig =
    sources.widgetConfig ?? (isGlobal(styleSetting) ? undefined : findWidgetOf(styleSetting));
  return {
    styleSetting,
    widgetConfig,
    ancestors: sources.ancestors ?? (widgetConfig ? findStyledAncestors(widgetConfig) : []),
    globalStyleSetting: sources.globalStyleSetting ?? community.getGlobalStyleSetting(),
    community,
    isMobile,
  };
}

/** The settings in which a widget, or the whole community, is drawn; the options narrow them to some layers. */
export function computeStylesSettings(
  sources: StyleSources,
  options: Omit<StyleOptions, "inheritanceConfig"> = {},
): StyleValues {
  const { styleSetting, widgetConfig, ancestors, globalStyleSetting, community, isMobile } =
    complete(sources);
  const { widgetType = styleSetting.type } = widgetConfig ?? {};
  logStyleSettings(`computeStylesSettings ${widgetType}`);
  // Giving the theme changes here keeps `getDefaultStyles` from looking them up through a
  // community id, which is not passed.
  const themed = {
    theme: community.theme,
    isMobile,
    userThemeSettings: themeChangesOf(community.theme, globalStyleSetting),
  };
  const defaultStyles = getDefaultStyles({ ...themed, styleSetting });
  const userStyles = resolveUserStylesByDevice(isMobile, styleSetting.mobileStyles, styleSetting.styles);
  let settings: StyleValues;
  // A community-wide setting has no layers around it, so its own values and defaults fill the
  // global layers. Of the options, only `onlyUser` has an effect in this branch.
  if (isGlobal(styleSetting))
    settings = options.onlyUser
      ? userStyles
      : computeStyles({ userGlobalStyles: userStyles, defaultGlobalStyles: defaultStyles });
  else {
    // On a phone, with community `mobileStyles` of `{ alignment: "left" }` and `styles` of `{
    // headingFontSize: "80px" }`, the user's global layer holds the alignment alone. The same
    // values in the widget's own setting go through `resolveUserStylesByDevice`, which merges
    // both.
    const { mobileStyles, styles } = globalStyleSetting;
    const place = { widgetConfig: widgetConfig ?? { _id: "" }, ancestors };
    settings = computeStyles(
      {
        userStyles,
        defaultStyles,
        userHierarchyStyles: getUserHierarchyStyles({ ...place, isMobile }),
        defaultHierarchyStyles: getDefaultHierarchyStyles({ ...place, ...themed }),
        // A community styles phones as a whole, or not at all.
        userGlobalStyles: isMobile && !isEmptyLayer(mobileStyles) ? mobileStyles : styles,
        defaultGlobalStyles: getDefaultStyles({ ...themed, styleSetting: globalStyleSetting }),
      },
      options,
    );
  }
  logStyleSettings(`computeStylesSettings ${widgetType} end`);
  return settings;
}

/** What the widgets of a page have in common is computed once. */
const shared = new Cache<StyleValues>({ keyPrefix: "computeInheritedSettings", ignoreAppSettings: true });

/**
 * The parts are joined with commas, and null or undefined parts become empty text, so the key must
 * hold everything the result depends on, in a fixed order. An empty settings object still counts
 * as known, because objects are truthy. If `compute` throws, nothing is stored and the next call
 * tries again.
 */
function once(key: readonly unknown[], compute: () => StyleValues): StyleValues {
  const text = key.join();
  const known = shared.get(text);
  if (known) return known;
  const settings = compute();
  shared.set(text, settings);
  return settings;
}

/**
 * A setting `around` updated at 2 ms gives `around.2`. Without `updatedAt` the text ends in `NaN`,
 * so later edits to such a document do not change the key.
 */
const versionOf = (document: Readonly<{ _id: string; updatedAt?: Date | undefined }> | undefined): string =>
  document ? `${document._id}.${Number(document.updatedAt)}` : "";

/** What reaches a widget from the widgets around it and from the community. */
export function computeInheritedSettings(
  sources: StyleSources,
  { onlyUser = false }: Readonly<{ onlyUser?: boolean }> = {},
): StyleValues {
  const given = complete(sources);
  const compute = () =>
    computeStylesSettings(given, { onlyInherited: true, allInheritAndGlobalRules: true, onlyUser });
  // The editor shows a community's style before it is stored.
  if (isGlobal(given.styleSetting)) return compute();
  const { ancestors, globalStyleSetting, community, isMobile } = given;
  const around = ancestors.flatMap(({ widgetConfig, styleSetting }) => [
    widgetConfig.widgetType,
    versionOf(styleSetting),
  ]);
  // The widget's own setting is not part of the key, so widgets in the same surroundings share one
  // result. This holds only as long as `onlyInherited` keeps the widget's own values out of it. On
  // a desktop, a widget inside one group can have the key
  // `BLUE_ROCK,false,false,all.1,Group,around.2`.
  return once([community.theme, isMobile, onlyUser, versionOf(globalStyleSetting), ...around], compute);
}

/** The same without the defaults. */
export const computeUserInheritedSettings = (sources: StyleSources): StyleValues =>
  computeInheritedSettings(sources, { onlyUser: true });

type ContextSources = StyleSources &
  Readonly<{
    /** In place of the community's own. */
    theme?: string | undefined;
    defaultThemeSettings?: Theme | undefined;
    userThemeSettings?: ThemeChanges | undefined;
  }>;

/** All that a style module is given. */
export function getStyleSettingsByTypes(sources: ContextSources): StyleContext {
  const given = complete(sources);
  const { styleSetting, globalStyleSetting, isMobile } = given;
  const currentTheme = sources.theme ?? given.community.theme;
  const defaultThemeSettings = sources.defaultThemeSettings ?? presetOf(currentTheme);
  // Where the community's setting carries no theme changes, those on the given setting itself are
  // used.
  const userThemeSettings =
    sources.userThemeSettings ??
    themeChangesOf(currentTheme, {
      ...globalStyleSetting,
      theme: globalStyleSetting.theme ?? styleSetting.theme,
    });
  const settings = computeStylesSettings(given);
  // `currentTheme` is the name of the preset, by which `computeJssStyles` picks a builder when its
  // sources name no theme. For a widget, `globalSettings` runs the same computation on the
  // community's setting, under a key that begins with `global` to keep it apart from inherited
  // results.
  return {
    defaultThemeSettings,
    userThemeSettings,
    theme: themeWith(defaultThemeSettings, userThemeSettings),
    settings,
    globalSettings: isGlobal(styleSetting)
      ? settings
      : once(["global", given.community.theme, isMobile, versionOf(globalStyleSetting)], () =>
          computeStylesSettings({ ...given, styleSetting: globalStyleSetting }),
        ),
    inheritedSettings: computeInheritedSettings(given),
    userInheritedSettings: computeUserInheritedSettings(given),
    defaultSettings: getDefaultStyles({ styleSetting, theme: currentTheme, isMobile, userThemeSettings }),
    userSettings: omitTransparentValues(
      resolveUserStylesByDevice(isMobile, styleSetting.mobileStyles, styleSetting.styles),
    ),
    currentTheme: defaultThemeSettings.name,
    isMobile,
  };
}

type Builders = Readonly<Record<string, StyleBuilder>>;

/**
 * The export names of the module serve as theme names, so renaming an export makes `builderFor`
 * throw for that theme.
 */
const globalBuilders: Builders = globalStyles;

/**
 * `computeJssStyles` calls this inside its `try`, so both errors end in the log and an empty sheet
 * instead of reaching the caller.
 */
function builderFor(theme: string, type: string, builders: Builders | undefined): StyleBuilder {
  if (!builders) throw new Error(`No styles found for type: ${type}`);
  const builder = builders[theme];
  if (!builder) throw new Error(`No styles found for theme: ${theme}, type: ${type}`);
  return builder;
}

type SheetOptions = Readonly<{
  /** Leaves out what is meant for the editor's preview. */
  omitPreview?: boolean;
  /** In place of those of the widget's type. */
  stylesToUse?: StyleBuilder | undefined;
}>;

/** The sheet of a style setting. */
export function computeJssStyles(
  sources: ContextSources & Readonly<{ styleSettingsByType?: StyleContext | undefined }>,
  { omitPreview = true, stylesToUse }: SheetOptions = {},
): SheetDefinition {
  const { styleSetting, widgetConfig } = sources;
  const { type } = styleSetting;
  const { widgetType = type } = widgetConfig ?? {};
  logStyleSettings(`computeJssStyles ${widgetType}`);
  // A context that is passed in saves the whole computation. Errors raised here, such as the one
  // for an unknown community, do reach the caller, unlike those of the builder.
  const context = sources.styleSettingsByType ?? getStyleSettingsByTypes(sources);
  // Outside of the `try`: while the code of the styles is on the way, its promise is thrown.
  const builders = isGlobal(styleSetting) ? globalBuilders : findStyleBuilders(type);
  let sheet: SheetDefinition = {};
  try {
    const build = stylesToUse ?? builderFor(sources.theme ?? context.currentTheme, type, builders);
    sheet = onOwnGround(build(context), context);
  } catch (error) {
    // A page with one widget that has no style is better than none.
    _console.error(`Error on build the styles for ${type}.`, error);
  }
  logStyleSettings(`computeJssStyles ${widgetType} end`);
  return omitPreview ? omit(sheet, "@preview") : sheet;
}

/**
 * Zero and `false` count as set.
 */
const isSet = (value: RuleValue | undefined): boolean =>
  value !== undefined && value !== null && value !== "";

/** The value of each setting that the editor shows beside its preview. */
export function computePreviewSettingsWithJss(
  sources: StyleSources,
): Readonly<Record<string, RuleValue | undefined>> {
  const given = complete(sources);
  const sheet = computeJssStyles(given, { omitPreview: false });
  const { extend, ...section } = sheet["section"] ?? {};
  // Later rules win, so the section's own values override those it extends. Unset values are
  // dropped before merging: with an extended `{ color: "red" }` and a section of `{ color: "" }`,
  // `drawn.color` stays `red`.
  const rules = [...(isRule(extend) ? [extend] : (extend ?? [])), section];
  const drawn: Readonly<Record<string, RuleValue | undefined>> = Object.assign(
    {},
    ...rules.map((rule) => pickBy(rule ?? {}, isSet)),
  );
  const { styleSetting, community, globalStyleSetting, isMobile } = given;
  const userThemeSettings = themeChangesOf(community.theme, globalStyleSetting);
  const defaults: Readonly<Record<string, RuleValue | undefined>> = getDefaultStyles({
    styleSetting,
    theme: community.theme,
    isMobile,
    userThemeSettings,
  });
  const inheritedSettings = computeInheritedSettings(given);
  const preview = sheet["@preview"] ?? {};
  const shown: Record<string, RuleValue | undefined> = { ...defaults, ...inheritedSettings, ...preview };
  // The keys come from the defaults, the inherited settings and the preview, so a property that
  // only the section draws is not added. An inherited value remains only where preview, section
  // and defaults have none set: with `right` inherited, a default of `center` and nothing in the
  // other two, `center` is shown.
  for (const key of Object.keys(shown)) {
    const value = [preview[key], drawn[key], defaults[key]].find(isSet);
    if (value !== undefined) shown[key] = value;
  }
  return shown;
}

// Runs when this module is first loaded, so code that gets these functions through
// `styleComputation` depends on the module having been imported.
styleComputation.provide({ getStyleSettingsByTypes, computeJssStyles, findServerRendered });
