import { getCollection } from "korvessa-platform/collection/registry";
import { LISTED_MEETING_FIELDS } from "korvessa-collections/models/meetings/listed-fields";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { mapBy } from "korvessa-utilities/common/entities";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MEETINGS, ORGANIZATIONS_PROFILES, RESOURCES_LOCATIONS } = COLLECTIONS_NAMES;

type Feature = RecordIn<"maps-features">;

export type RelatedToFeature = Readonly<{
  locations: RecordIn<typeof RESOURCES_LOCATIONS>[];
  organizations: RecordIn<typeof ORGANIZATIONS_PROFILES>[];
  meetings: RecordIn<typeof MEETINGS>[];
}>;

function relatedTo({ locationId, communityId }: Feature): RelatedToFeature {
  if (!locationId) return { locations: [], organizations: [], meetings: [] };
  // Without the community nobody is permitted anything.
  const there = { communityId, locationIds: [locationId] };
  return {
    locations: getCollection(RESOURCES_LOCATIONS).find(locationId).fetch(),
    organizations: getCollection(ORGANIZATIONS_PROFILES).findBy("locationIds", there).fetch(),
    meetings: getCollection(MEETINGS).findBy("locationIds", there, { fields: LISTED_MEETING_FIELDS }).fetch(),
  };
}

/** By feature of a map, what is to be found there. */
export const getMapsFeaturesRelated = (features: readonly Feature[]): Record<string, RelatedToFeature> =>
  mapBy(features, ({ _id }) => _id, relatedTo);
