/*
 * Offers profiles by person, by a list of people and by search, each through `find`, which holds
 * them to what the viewer may read. Search answers go out under a collection name of their own.
 */
import { publication } from "korvessa-api/publications/publication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { PEOPLE_PROFILES, PEOPLE_PROFILES_SEARCH } = COLLECTIONS_NAMES;

/* People as they take part in the event. */

publication("people/profiles#byPersonId", ({ find }) => find(PEOPLE_PROFILES, "personId"));
publication("people/profiles#byPersonIdForNotification", ({ find }) => find(PEOPLE_PROFILES, "personId"));
publication("people/profiles#byPeopleIds", ({ find }) => find(PEOPLE_PROFILES, "peopleIds"));
publication("people/profiles#byPeopleIds-v2", ({ find }) => find(PEOPLE_PROFILES, "peopleIds"));
publication("people/profiles#bySearch", ({ find }) =>
  find(PEOPLE_PROFILES, "search").published(PEOPLE_PROFILES_SEARCH),
);
