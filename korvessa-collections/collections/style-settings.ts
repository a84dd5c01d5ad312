/*
 * Builds the collection of styles from a stored base with mixins laid over it, and makes its type
 * known to the collection registry. The base gets its kinds of records from kindsOfStyles, which
 * differ between server and browser. A removal that comes through the styleSetting association is
 * first narrowed in erase to styles that no widget refers to, and the class below it then deletes
 * those.
 */
import type { WriteOptions } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import { bundleTimestampable } from "korvessa-collections/collections/mixins/bundle-timestampable";
import { collectionEnhanceable } from "korvessa-collections/collections/mixins/collection-enhanceable";
import common from "korvessa-collections/collections/mixins/common";
import emitEvent from "korvessa-collections/collections/mixins/emit-event";
import hooks from "korvessa-collections/collections/mixins/hooks";
import { methodCacheable } from "korvessa-collections/collections/mixins/method-cacheable";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import StyleSetting from "korvessa-collections/models/style-setting";
import * as styleSettingsQueries from "korvessa-collections/query-builders/style-settings";
import styleSettingSchema from "korvessa-schema/models/style-setting";
import * as styleSchemas from "korvessa-schema/models/style-settings";
import { schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TIMESTAMP_BUNDLES } from "korvessa-utilities/constants/timestamp-bundles";

/**
 * A blackbox object may hold whatever keys it likes, and it may be absent. Only the browser's
 * single kind uses this, whose empty selector sets no condition on the type.
 */
const anything = { type: Object, optional: true, blackbox: true } as const;

/** The server checks styles by the type of their widget. A browser takes what a form has checked. */
const kindsOfStyles = () =>
  isServer
    ? Object.entries(styleSchemas).map(([type, described]) => [{ type }, described] as const)
    : [
        [
          {},
          styleSettingSchema.extend(schema({ styles: anything, mobileStyles: anything, theme: anything })),
        ] as const,
      ];

/** How widgets and whole communities look. */
class StyleSettings extends mix(
  stored({
    name: COLLECTIONS_NAMES.STYLE_SETTINGS,
    schema: styleSettingSchema,
    kinds: kindsOfStyles(),
    record: StyleSetting,
    associations: {
      backgroundImage: COLLECTIONS_NAMES.IMAGES,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  redisNamespaceble,
  emitEvent,
  queryable2(styleSettingsQueries),
  collectionEnhanceable(),
  methodCacheable({}, "findOne"),
  methodCacheable({ ttl: 30_000 }, "findFetch"),
  persistable,
  bundleTimestampable([TIMESTAMP_BUNDLES.INITIAL_DATA, TIMESTAMP_BUNDLES.SSR_STYLE]),
) {
  /** A style goes with its widget, unless another one has it too. */
  protected override erase(selector: Selector, options: WriteOptions): number {
    // Only removals that follow the styleSetting association are narrowed. Others go on with their
    // selector unchanged, even if a widget still refers to the style.
    if (options["inverseAssoc"] !== "styleSetting") return super.erase(selector, options);
    // The selector may name other fields than _id, so it is turned into ids first, which can then
    // be compared with those that widgets hold.
    const ids = this.table.find({ selector, fields: { _id: 1 } }).map(({ _id }) => _id);
    const widgets = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).table;
    // This counts the widgets that are in the table at this moment. One that is being removed must
    // be gone from it by now, or it would keep its own style.
    const used = widgets.find({ selector: { styleSettingId: { $in: ids } }, fields: { styleSettingId: 1 } });
    const kept = new Set(used.map(({ styleSettingId }) => styleSettingId));
    // With ids a, b and c and a widget that refers to b, kept holds b, and a and c are erased. If
    // all are kept, the list is empty and matches nothing.
    return super.erase({ _id: { $in: ids.filter((id) => !kept.has(id)) } }, options);
  }
}

/**
 * Merges into the registry's interface for the type checker alone and leaves nothing behind at run
 * time.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    styleSettings: StyleSettings;
  }
}

/**
 * Runs when the module is first loaded, as the class above does, so the kinds of styles are chosen
 * once and not for each write.
 */
export const StyleSettingsCollection = builder(StyleSettings, COLLECTIONS_NAMES.STYLE_SETTINGS);

export default StyleSettingsCollection;
