import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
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
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "resources-locations": LocationsCollection;
    "resources-locations-search": LocationsCollection;
  }
}

export const Locations = builder(LocationsCollection, COLLECTIONS_NAMES.RESOURCES_LOCATIONS);

export default Locations;

/** Takes the results of a search, beside what else the browser has. */
export const LocationsSearch = builder(
  LocationsCollection,
  COLLECTIONS_NAMES.RESOURCES_LOCATIONS_SEARCH,
  Locations,
);
