/*
 * Links a mark on a map to its location and makes it searchable by that location's name. The
 * cursor method holds the query, the single lookup takes its first result, and the search text is
 * built from that lookup.
 */
import type { FindOptions } from "korvessa-platform/collection/collection";
import type { Cursor } from "korvessa-platform/collection/cursor";
import { getCollection } from "korvessa-platform/collection/registry";
import { mix } from "korvessa-collections/helpers/mix";
import searchable, { createsSearchEntries } from "korvessa-collections/models/mixins/searchable";
import type {
  RawEntry,
  SearchEntry,
} from "korvessa-collections/models/mixins/searchable/creates-search-entries";
import { collectedRecordOf } from "korvessa-collections/models/record";
import type Location from "korvessa-collections/models/resources/location";
import { MapFeatureSchema } from "korvessa-schema/models/map/map-feature";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** A room or booth as it is marked on a map. */
export class MapFeatureModel extends mix(
  collectedRecordOf(MapFeatureSchema),
  createsSearchEntries(),
  searchable(),
) {
  getLocationCursor(options?: FindOptions): Cursor<Location> {
    return getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS).find(this.locationId, options);
  }

  getLocation(options?: FindOptions): Location | null {
    // An empty result becomes null, not undefined, so callers can compare with null.
    return this.getLocationCursor(options).fetch()[0] ?? null;
  }

  /** A mark has no name of its own. */
  override buildSearchEntryValue(): RawEntry {
    // Without a location the value is undefined. The name is read at the moment of the call, so an
    // entry built earlier keeps the older name.
    return { value: this.getLocation()?.name };
  }

  override buildSearchCache(): SearchEntry[] {
    // Only the mark's own entry goes in; the location adds none under its own id.
    return this.toSearchCacheEntry();
  }
}
