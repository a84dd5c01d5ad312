/*
 * Decides how many samples a new community gets and queues one job to make them. The creator asks
 * for the sizes, stops if there are none, and otherwise sends them with the two ids as the job's
 * parameters. Each optional kind carries the feature it depends on, which is checked against the
 * stored community.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES, type CommunityFeature } from "korvessa-utilities/constants/community-features";
import { isDevelopment } from "korvessa-utilities/constants/environments";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { table } from "korvessa-utilities/constants/table";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";

/** How many samples of each kind a community gets; some only with their feature. */
const SIZES = table({
  user: { size: 200 },
  location: { feature: COMMUNITY_FEATURES.FACILITIES, size: 30 },
  organizations: {
    feature: COMMUNITY_FEATURES.ORGANIZATIONS,
    organization: { size: 50 },
    label: { size: 2 },
  },
  meetings: {
    feature: COMMUNITY_FEATURES.MEETINGS,
    meeting: {
      size: 50,
      people: {
        limit: 10,
        roles: { membersRange: { min: 6, max: 10 }, otherMembersRange: { min: 1, max: 3 } },
      },
    },
    label: { size: 5 },
  },
});

type SamplesConfig = Readonly<Partial<typeof SIZES>>;

/** The samples that a community is to get: none outside development. */
export function getSamplesConfig(communityId: string): SamplesConfig | null {
  // Comes first, so that outside development the community is not even read.
  if (!isDevelopment()) return null;
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  // A community that is not found counts as having no feature, which leaves only the users.
  const isOn = ({ feature }: Readonly<{ feature: CommunityFeature }>): boolean =>
    Boolean(community?.isSomeFeatureEnabled(feature));
  const { user, location, organizations, meetings } = SIZES;
  // Spreading false adds no key, so a kind that is off is absent: with only meetings on, the
  // result is { user, meetings }. A new kind in SIZES has to be added here as well.
  return {
    user,
    ...(isOn(location) && { location }),
    ...(isOn(organizations) && { organizations }),
    ...(isOn(meetings) && { meetings }),
  };
}

/** In development a new community is filled with samples, by a job. */
export const samples: Creator = ({ accountId, communityId }) => {
  logObjectCreation("Creating defaults organizations");
  const config = getSamplesConfig(communityId);
  if (!config) return;
  logObjectCreation("enqueuing sample creation", config);
  // The kinds lie beside the ids and are spread last, so one named accountId or communityId would
  // replace the id.
  createJob({ type: JOB_TYPES.CREATE_SAMPLES, params: { accountId, communityId, ...config } });
};
