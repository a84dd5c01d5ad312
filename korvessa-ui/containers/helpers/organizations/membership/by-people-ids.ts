import byCurrentCommunityData from "korvessa-ui/containers/helpers/by-current-community-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings for which organisations people work. */
export const organizationsMembershipsByPeopleIds = byCurrentCommunityData({
  collection: COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS,
  propName: "memberships",
  publicationName: "organizations/memberships#byPeopleIds",
  queryBuilder: "peopleIds",
  enableLogging: true,
});
