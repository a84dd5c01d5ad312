/*
 * Stores the places of a community and keeps what refers to them consistent. Renaming a place
 * refreshes the search entries of its map marks; removing one takes its marks away and clears it
 * from meetings and organisation profiles. Both happen in hooks and on the server alone. The same
 * class serves two collections, the main one and one for search results, which is built on the
 * first.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import { hasBookedPeriods } from "korvessa-collections/collections/mixins/has-booked-periods";
import hooks, { type AfterUpdate, type BeforeRemove } from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import sampleable from "korvessa-collections/collections/mixins/sampleable";
import searchable from "korvessa-collections/collections/mixins/searchable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import Location from "korvessa-collections/models/resources/location";
import * as locationsQueries from "korvessa-collections/query-builders/resources/locations";
import locationSchema from "korvessa-schema/models/resources/location";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Rooms and booths, and when they are taken. */
class LocationsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.RESOURCES_LOCATIONS,
    schema: locationSchema,
    record: Location,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  sampleable,
  redisNamespaceble,
  queryable2(locationsQueries),
  persistable,
  removable,
  searchable(),
  hasBookedPeriods(),
) {
  /** The location that a form names. */
  findByIdOrName({
    locationIdOrName,
    communityId,
  }: Readonly<{ locationIdOrName: string; communityId: string }>): Location | undefined {
    // The text is tried as an id first, so an id wins over an equal name. The name is trimmed, so
    // " Hall " finds "Hall", while the id is compared as it stands. Places marked as removed are
    // passed over in both cases.
    return (
      this.findOne({ _id: locationIdOrName, communityId, removedAt: null }) ??
      this.findOne({ name: locationIdOrName.trim(), communityId, removedAt: null })
    );
  }

  /** The marks on the maps are found by the name of their location. */
  override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
    super.afterUpdate(selector, modifier, options, result, context);
    // Changes that do not set the name leave the marks' entries valid, so the queries below are
    // spared.
    if (!isServer || modifier.$set?.["name"] === undefined) return;
    // Goes by the changed ids, not the selector: one that asks for the old name finds nothing once
    // the new name is stored.
    for (const location of this.find({ _id: { $in: context.changedIds ?? [] } }).fetch())
      for (const feature of location.getMapFeatures())
        feature.updateSearchCache({ clearAll: true, searchCacheEntryId: location._id });
  }

  /** Its marks on the maps go with a place. What is held there, and whose booth it is, goes on without one. */
  override beforeRemove(...[selector, options, context]: BeforeRemove): boolean | void {
    // This has to come before the removal, while the selector still finds the places and their ids
    // can be read.
    if (isServer)
      for (const { _id: locationId, communityId } of this.find(selector).fetch()) {
        const there = { locationId, communityId };
        // The marks are removed with their hooks running, unlike the updates below.
        getCollection(COLLECTIONS_NAMES.MAPS_FEATURES).remove(there, { communityId });
        // Many meetings can share a room, hence `multi`. Hooks are skipped here, so `updatedAt` is
        // set by hand. `as const` keeps the names literal, so that `getCollection` can tell their
        // types.
        for (const name of [COLLECTIONS_NAMES.MEETINGS, COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES] as const)
          getCollection(name).update(
            there,
            { $unset: { locationId: "" }, $set: { updatedAt: new Date() } },
            { communityId, multi: true, noHooks: true },
          );
      }
    return super.beforeRemove(selector, options, context);
  }
}

/**
 * Both names map to the same class, so lookups of either offer the methods above.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "resources-locations": LocationsCollection;
    "resources-locations-search": LocationsCollection;
  }
}

/**
 * Has to stand before `LocationsSearch`, which receives it as an argument while the module loads.
 */
const Locations = builder(LocationsCollection, COLLECTIONS_NAMES.RESOURCES_LOCATIONS);

export default Locations;

/** Takes the results of a search, beside what else the browser has. */
export const LocationsSearch = builder(
  LocationsCollection,
  COLLECTIONS_NAMES.RESOURCES_LOCATIONS_SEARCH,
  Locations,
);
