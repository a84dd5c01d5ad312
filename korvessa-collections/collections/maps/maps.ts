/*
 * Stores the maps and takes their features away with them. On the server beforeRemove finds the
 * maps that the selector matches, removes the features of each through the registry and then hands
 * over to the inherited hook. The overlay image needs no code here, since its association declares
 * a cascade.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks, { type BeforeRemove } from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import sampleable from "korvessa-collections/collections/mixins/sampleable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import { MapModel } from "korvessa-collections/models/maps/map";
import * as mapFeaturesQueries from "korvessa-collections/query-builders/maps/features";
import { MapSchema } from "korvessa-schema/models/map/map";
import { ASSOCIATION_OPTION } from "korvessa-utilities/constants/associations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The venue maps. */
class MapsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.MAPS,
    schema: MapSchema,
    record: MapModel,
    associations: {
      overlayImage: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  redisNamespaceble,
  queryable2(mapFeaturesQueries),
  sampleable,
  removable,
  persistable,
) {
  /** What is marked on a map goes with it. */
  override beforeRemove(...[selector, options, context]: BeforeRemove): boolean | void {
    // In the browser no maps are looked up and no features removed.
    if (!isServer) return undefined;
    // The maps have to be read while they still exist: after the removal the selector would find
    // none, and the ids that lead to their features would be lost. Each map gets its own call
    // because its communityId goes along as an option, and one selector may match maps of several
    // communities. When it matches none, no call is made.
    for (const { _id: mapId, communityId } of this.find(selector).fetch())
      getCollection(COLLECTIONS_NAMES.MAPS_FEATURES).remove({ mapId }, { communityId });
    // The inherited answer is returned as it is, since the hook may answer a boolean.
    return super.beforeRemove(selector, options, context);
  }
}

/**
 * Lets the key "maps" stand for this class wherever the registry's interface is used; types only.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    maps: MapsCollection;
  }
}

export const Maps = builder(MapsCollection, COLLECTIONS_NAMES.MAPS);
