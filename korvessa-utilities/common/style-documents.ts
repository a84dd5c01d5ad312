/*
 * Finds the records that decide how a widget looks, by id: first among records the caller already
 * holds, then in the named collection. One generic finder is bound to each collection together
 * with a type guard, so a record of the wrong shape comes back as undefined instead of being
 * trusted by its type. The walk over ancestors uses two of these finders to climb from a widget to
 * those that hold it, and pairs each with its own style setting.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import type { StyledCommunity, StyleSetting, WidgetConfig } from "korvessa-utilities/common/style-setting";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import WIDGETS from "korvessa-utilities/constants/widgets";

/**
 * Passes only records that carry the operation itself; plain data with the same fields does not
 * count as a community.
 */
const isStyledCommunity = (record: unknown): record is StyledCommunity =>
  typeof memberOf(record, "getGlobalStyleSetting") === "function";
const isWidgetConfig = (record: unknown): record is WidgetConfig => textOf(record, "_id") !== undefined;
const isStyleSetting = (record: unknown): record is StyleSetting => textOf(record, "type") !== undefined;

type ById<Found> = Readonly<Record<string, Found | undefined>> | undefined;

/** Finds documents that are at hand, else the stored ones. */
const finder =
  <Found>(collectionName: string, isFound: (record: unknown) => record is Found) =>
  (id: string | null | undefined, atHand?: ById<Found>): Found | undefined => {
    if (!id) return undefined;
    // The collection is asked only when the entry at hand is null or undefined. An entry that is
    // there but fails the guard gives undefined, without a second look in the collection.
    const found = atHand?.[id] ?? getCollection(collectionName).findOne(id);
    return isFound(found) ? found : undefined;
  };

export const findStyledCommunity = finder(COLLECTIONS_NAMES.COMMUNITIES, isStyledCommunity);
export const findWidgetConfig = finder(COLLECTIONS_NAMES.WIDGET_CONFIGS, isWidgetConfig);
export const findStyleSetting = finder(COLLECTIONS_NAMES.STYLE_SETTINGS, isStyleSetting);

export type StyleDocuments = Readonly<{
  widgetConfigs?: ById<WidgetConfig>;
  styleSettings?: ById<StyleSetting>;
}>;

export type StyledAncestor = Readonly<{ widgetConfig: WidgetConfig; styleSetting: StyleSetting | undefined }>;

/**
 * The widgets around a widget, the nearest first. The root of the layouts is not among them: its style is that of the
 * whole community.
 */
export function findStyledAncestors(
  { parentId }: WidgetConfig,
  { widgetConfigs, styleSettings }: StyleDocuments = {},
): readonly StyledAncestor[] {
  const ancestors: StyledAncestor[] = [];
  // Ends the walk where parents form a circle: for a widget in "a", with "a" in "b" and "b" in
  // "a", the result is a, b.
  const seen = new Set<string>();
  for (let id = parentId; id && !seen.has(id);) {
    seen.add(id);
    const widgetConfig = findWidgetConfig(id, widgetConfigs);
    if (!widgetConfig || widgetConfig.widgetType === WIDGETS.LAYOUTS) break;
    const styleSetting = findStyleSetting(widgetConfig.styleSettingId, styleSettings);
    // An ancestor without a style setting is kept too, so the first entry stays the direct parent
    // and the distances stay right.
    ancestors.push({ widgetConfig, styleSetting });
    id = widgetConfig.parentId;
  }
  return ancestors;
}
