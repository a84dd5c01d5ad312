/*
 * Gathers from the browser's collections what refers to each location by `locationId`. Nothing is
 * subscribed to here, so records that have not been loaded are simply absent.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { LISTED_MEETING_FIELDS } from "korvessa-collections/models/meetings/listed-fields";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MAPS_FEATURES, MEETINGS, ORGANIZATIONS_PROFILES } = COLLECTIONS_NAMES;

export type RelatedToLocation = Readonly<{
  organizations: RecordIn<typeof ORGANIZATIONS_PROFILES>[];
  meetings: RecordIn<typeof MEETINGS>[];
  feature: RecordIn<typeof MAPS_FEATURES> | undefined;
}>;

/**
 * Makes three lookups per location, so a list of 20 costs 60. Organisations and meetings give
 * empty arrays when none match; the feature is a single match or undefined.
 */
const relatedTo = (locationId: string): RelatedToLocation => ({
  organizations: getCollection(ORGANIZATIONS_PROFILES).find({ locationId }).fetch(),
  meetings: getCollection(MEETINGS).find({ locationId }, { fields: LISTED_MEETING_FIELDS }).fetch(),
  feature: getCollection(MAPS_FEATURES).findOne({ locationId }),
});

/** By location, who and what is to be found there, and its mark on a map. */
export const getLocationsRelated = (
  locations: readonly Readonly<{ _id: string }>[],
): Record<string, RelatedToLocation> => Object.fromEntries(locations.map(({ _id }) => [_id, relatedTo(_id)]));
