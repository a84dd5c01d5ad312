/*
 * Builds the search document of a system event from three sources: the event's own fields, a rough
 * place looked up from its ip, and what the profile of its person says about role and labels. The
 * index's build joins all three for one stored event. eventDescriber offers the same description
 * without the place, for callers that go through many events, and shares one profile lookup among
 * them.
 */
import { ElasticSearchIndex } from "korvessa-collections/elastic-search/elastic-search-index";
import { ElasticSearchRelation } from "korvessa-collections/elastic-search/elastic-search-relation";
import type Profile from "korvessa-collections/models/people/profile";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SYSTEM_EVENT_ES_INDEX_NAME } from "korvessa-utilities/constants/search-indexes";
import { lookup } from "korvessa-vendor/geoip-lite";
import { memoize } from "korvessa-vendor/lodash";

export { SYSTEM_EVENT_ES_INDEX_NAME };

/** The organisation on whose page it happened, and others that it concerns. */
const organizationsOf = ({ organizationId, organizationIds }: Document): string[] =>
  [organizationId, organizationIds].flat().filter((id) => typeof id === "string");

/**
 * Without both ids no query is made, and the event is then described as that of an ordinary
 * visitor.
 */
function profileOf(personId: string | undefined, communityId: string | undefined): Profile | undefined {
  if (!personId || !communityId) return undefined;
  // Just these three fields are fetched, so whatever describeEvent asks of the profile has to be
  // answerable from them.
  return getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne(
    { personId, communityId },
    { fields: { membership: 1, staffOrganizationId: 1, labelsIds: 1 } },
  );
}

/** An event with what its person is there. What the event says itself holds over that. */
function describeEvent({ _id, ...event }: Document, findProfile = profileOf): Readonly<Fields> {
  // The destructuring above takes _id out, so the description doesn't carry it.
  const profile = findProfile(textOf(event, "personEventId"), textOf(event, "communityId"));
  return {
    isStaff: profile?.isOrganizationStaff(organizationsOf({ _id, ...event })) ?? false,
    isAdmin: profile?.isAdmin() ?? false,
    labelsIds: profile?.labelsIds ?? [],
    ...event,
  };
}

/** Answers what describes many events of one community. It reads each person once. */
export function eventDescriber(): (event: Document) => Readonly<Fields> {
  // memoize keys by its first argument alone, the person's id. With events of two communities, the
  // second would get the first one's profile.
  const findProfile = memoize(profileOf);
  return (event) => describeEvent(event, findProfile);
}

/**
 * A missing address or an unknown place gives an empty object, so the location fields are absent
 * rather than null.
 */
async function placeOf(address: string | undefined): Promise<Readonly<Fields>> {
  const place = address ? await lookup(address) : null;
  return place ? { location_country: place.country, location_city: place.city, location_ll: place.ll } : {};
}

/** What members have done, with where they were. */
export const SystemEventESIndex = new ElasticSearchIndex({
  name: SYSTEM_EVENT_ES_INDEX_NAME,
  collections: [new ElasticSearchRelation({ name: COLLECTIONS_NAMES.SYSTEM_EVENTS, isMain: true })],
  build: async (document) => ({ ...(await placeOf(textOf(document, "ip"))), ...describeEvent(document) }),
});
