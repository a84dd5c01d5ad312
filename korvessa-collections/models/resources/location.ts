/*
 * Represents a bookable place and supplies its map features and search entries. Its search cache
 * combines its own entry with those of its booked meetings, and one id can narrow the result to a
 * single one of them.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { mix } from "korvessa-collections/helpers/mix";
import type { MapFeatureModel } from "korvessa-collections/models/maps/map-feature";
import communityOwned from "korvessa-collections/models/mixins/community-owned";
import hasBookedPeriods from "korvessa-collections/models/mixins/has-booked-periods";
import searchable, { createsSearchEntries } from "korvessa-collections/models/mixins/searchable";
import type {
  RawEntry,
  SearchEntry,
} from "korvessa-collections/models/mixins/searchable/creates-search-entries";
import { collectedRecordOf } from "korvessa-collections/models/record";
import locationSchema from "korvessa-schema/models/resources/location";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** A room or a booth. */
export default class Location extends mix(
  collectedRecordOf(locationSchema),
  communityOwned(),
  hasBookedPeriods(),
  createsSearchEntries(),
  searchable(),
) {
  /** Where the maps show it. */
  getMapFeatures(): MapFeatureModel[] {
    const { _id: locationId, communityId } = this;
    return getCollection(COLLECTIONS_NAMES.MAPS_FEATURES).find({ locationId, communityId }).fetch();
  }

  override buildSearchEntryValue(): RawEntry {
    return { value: this.name };
  }

  /** Its name, and those of the public meetings for which it is booked. */
  override buildSearchCache({
    searchCacheEntryId,
  }: Readonly<{ searchCacheEntryId?: string | undefined }>): SearchEntry[] {
    // The id may be that of the location or of a meeting; without one, everything is wanted.
    const isWanted = (id: string): boolean => searchCacheEntryId === undefined || searchCacheEntryId === id;
    // Bookings without a meeting are skipped. For bookings of m1, none and m2 with `m2` wanted,
    // this gives [`m2`], and the location's own entry is left out below.
    const meetingsIds = (this.bookedPeriods ?? []).flatMap(({ meetingId }) =>
      meetingId && isWanted(meetingId) ? [meetingId] : [],
    );
    // `$ne: true` also lets through meetings that have no isPrivate field. A meeting booked for
    // several periods is still found once.
    const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS).find({
      _id: { $in: meetingsIds },
      isPrivate: { $ne: true },
    });
    return [
      ...(isWanted(this._id) ? this.toSearchCacheEntry() : []),
      ...meetings.map((meeting) => meeting.toSearchCacheEntry()).flat(),
    ];
  }
}
