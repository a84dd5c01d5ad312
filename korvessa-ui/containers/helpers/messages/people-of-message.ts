/*
 * Turns the recipientsIds of the message prop into the peopleIds by which profiles are queried,
 * and watches that prop for changes.
 */
import byCurrentCommunityData from "korvessa-ui/containers/helpers/by-current-community-data";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings those to whom a message goes. */
export const peopleOfMessage = byCurrentCommunityData({
  collection: COLLECTIONS_NAMES.PEOPLE_PROFILES,
  propName: "profiles",
  publicationName: "people/profiles#byPeopleIds-v2",
  queryBuilder: "peopleIds",
  addCollectionNameToSubscription: true,
  enableLogging: true,
})({
  // A message without recipients gives an empty list, so the query still has its peopleIds.
  filterBy: ({ message }: Readonly<{ message: Pick<RecordIn<"messages">, "recipientsIds"> }>) => ({
    peopleIds: message.recipientsIds ?? [],
  }),
  propsToWatch: ["message"],
});
