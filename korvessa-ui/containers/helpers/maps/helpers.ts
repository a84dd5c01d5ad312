import { getCollection } from "korvessa-platform/collection/registry";
import { LISTED_MEETING_FIELDS } from "korvessa-collections/models/meetings/listed-fields";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { mapBy } from "korvessa-utilities/common/entities";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { groupBy, uniq } from "korvessa-vendor/lodash";

const { MEETINGS, ORGANIZATIONS_PROFILES, RESOURCES_LOCATIONS } = COLLECTIONS_NAMES;

type Feature = RecordIn<"maps-features">;

export type RelatedToFeature = Readonly<{
  locations: RecordIn<typeof RESOURCES_LOCATIONS>[];
  organizations: RecordIn<typeof ORGANIZATIONS_PROFILES>[];
  meetings: RecordIn<typeof MEETINGS>[];
}>;

/** By feature of a map, what is to be found there. A hall has hundreds of booths: all are looked up together. */
export function getMapsFeaturesRelated(features: readonly Feature[]): Record<string, RelatedToFeature> {
  const locationIds = uniq(features.flatMap(({ locationId }) => locationId ?? []));
  const [first] = features;
  // Without the community nobody is permitted anything. No places at all would stand for all of them.
  const there = first && locationIds.length > 0 && { communityId: first.communityId, locationIds };
  const locations = getCollection(RESOURCES_LOCATIONS)
    .find({ _id: { $in: locationIds } })
    .fetch();
  const organizations = there
    ? getCollection(ORGANIZATIONS_PROFILES).findBy("locationIds", there).fetch()
    : [];
  const meetings = there
    ? getCollection(MEETINGS).findBy("locationIds", there, { fields: LISTED_MEETING_FIELDS }).fetch()
    : [];
  const at = {
    locations: groupBy(locations, "_id"),
    organizations: groupBy(organizations, "locationId"),
    meetings: groupBy(meetings, "locationId"),
  };
  return mapBy(
    features,
    ({ _id }) => _id,
    ({ locationId }) => ({
      locations: at.locations[locationId] ?? [],
      organizations: at.organizations[locationId] ?? [],
      meetings: at.meetings[locationId] ?? [],
    }),
  );
}
