/*
 * Stores the features of maps and keeps the isMapped mark of locations in step with them. The
 * three hooks run the inherited hook first, then gather the location ids that the write touched
 * and pass them to #noteMapped, which counts the features of each location and writes the answer
 * through setLocationMapped. Since the mark is counted anew and not flipped, naming a location too
 * many does no harm.
 */
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import { setLocationMapped } from "korvessa-collections/collections/locations/helpers";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks, {
  type AfterInsert,
  type AfterRemove,
  type AfterUpdate,
} from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import searchable from "korvessa-collections/collections/mixins/searchable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import trackable from "korvessa-collections/collections/mixins/virtual/trackable";
import { mix } from "korvessa-collections/helpers/mix";
import { MapFeatureModel } from "korvessa-collections/models/maps/map-feature";
import * as mapFeaturesQueries from "korvessa-collections/query-builders/maps/features";
import { MapFeatureSchema } from "korvessa-schema/models/map/map-feature";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What is marked on the venue maps. */
class MapsFeaturesCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.MAPS_FEATURES,
    schema: MapFeatureSchema,
    record: MapFeatureModel,
    associations: {
      map: COLLECTIONS_NAMES.MAPS,
      location: COLLECTIONS_NAMES.RESOURCES_LOCATIONS,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  redisNamespaceble,
  queryable2(mapFeaturesQueries),
  persistable,
  trackable(["locationId"]),
  searchable(),
) {
  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    super.afterInsert(id, document, options, context);
    // The feature is stored by now, so the count includes it. One without a location passes
    // undefined, which #noteMapped skips.
    this.#noteMapped([document["locationId"]]);
  }

  override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
    super.afterUpdate(selector, modifier, options, result, context);
    // The locations that the features had before the write; without prevValues there are none.
    const before = Object.values(context.prevValues ?? {}).map(({ locationId }) => locationId);
    // Both ends of a move are counted. A feature taken from location A to B gives [A, B]: if it
    // was the only one on A, A now counts 0 and loses its mark, while B counts at least 1 and gets
    // it. An update that sets no locationId ends here, which spares the counting.
    if (modifier.$set?.["locationId"]) this.#noteMapped([...before, modifier.$set["locationId"]]);
  }

  override afterRemove(...[selector, options, result, context]: AfterRemove): void {
    super.afterRemove(selector, options, result, context);
    // This must wait until the features are gone: a location whose last one went then counts 0,
    // and 0 > 0 makes the mark false.
    this.#noteMapped((context.removedItems ?? []).map(({ locationId }) => locationId));
  }

  /** Locations know whether a map shows them. */
  #noteMapped(locationsIds: readonly unknown[]): void {
    // Marks are written on the server alone; in the browser the three hooks have no effect on
    // locations.
    if (!isServer) return;
    // The Set drops repeats, so ten features removed from one location cost one count and one
    // update. Ids that are not strings, such as undefined or null, are passed over.
    for (const locationId of new Set(locationsIds))
      if (typeof locationId === "string")
        setLocationMapped(locationId, this.table.count({ selector: { locationId } }) > 0);
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "maps-features": MapsFeaturesCollection;
  }
}

export const MapsFeatures = builder(MapsFeaturesCollection, COLLECTIONS_NAMES.MAPS_FEATURES);
