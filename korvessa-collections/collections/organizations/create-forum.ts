/*
 * Gives an organisation its forum in a community when the community has the messages feature
 * switched on.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type OrganizationProfile from "korvessa-collections/models/organizations/profile";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";

/** Where members write to an organisation, in communities that have such places. */
export function createForum(profile: OrganizationProfile): void {
  const { organizationId, communityId } = profile;
  // A profile whose community is not found gets no forum. With findOrCreate a second call for the
  // same pair of ids adds none.
  if (profile.getCommunity()?.isSomeFeatureEnabled(COMMUNITY_FEATURES.ORGANIZATION_MESSAGES))
    getCollection(COLLECTIONS_NAMES.MESSAGES_FORUMS).findOrCreate({ organizationId, communityId });
}
