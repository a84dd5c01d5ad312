import byCurrentCommunityData from "korvessa-ui/containers/helpers/by-current-community-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings how several people take part in the event. */
export const byPeopleIdsData = byCurrentCommunityData({
  collection: COLLECTIONS_NAMES.PEOPLE_PROFILES,
  propName: "profiles",
  publicationName: "people/profiles#byPeopleIds",
  queryBuilder: "peopleIds",
  addCollectionNameToSubscription: true,
  enableLogging: true,
});
