import { ResultCache } from "korvessa-collections/collections/helpers/result-cache";
import { findCollection, getCollection } from "korvessa-platform/collection/registry";
import type { Document, FieldChoice, Selector } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";
import { isServer } from "korvessa-platform/environment";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_TYPES } from "korvessa-utilities/constants/community-types";

/**
 * Who somebody is in a community, as the stored documents say. Methods, publications and counts decide by this
 * alone, never by what a client says of itself.
 */

type Absent = null | undefined;

/** A browser that runs a method ahead may not have loaded the collection; it decides nothing. */
function findOne(name: string, selector: Selector, fields: FieldChoice = { _id: 1 }): Document | undefined {
  const collection = isServer ? getCollection(name) : findCollection(name);
  return collection?.find({ ...selector, removedAt: null }, { limit: 1, fields }).documents()[0];
}

/** What decides who somebody is. A publication that has asked runs again when these change, and no others. */
const STANDING = {
  staffOrganizationId: 1,
  "membership.isAdmin": 1,
  "membership.isKorvessaAdmin": 1,
} as const;

/** Each call asks for it several times, and it hardly ever changes. */
const peopleIds = new ResultCache<string | undefined>({ keyPrefix: "standing-people" });

/** The person of a signed-in user. */
export const findPersonId = (userId: string | Absent): string | undefined =>
  userId ? peopleIds.recall(userId, () => findOne(COLLECTIONS_NAMES.PEOPLE, { userId })?._id) : undefined;

/** Whether a person is one of the account's, with a profile in one of its events or not. */
export const belongsTo = (accountId: string | Absent, personId: string | Absent): boolean =>
  Boolean(accountId && personId) &&
  findOne(COLLECTIONS_NAMES.PEOPLE, { _id: personId, accountId }) !== undefined;

/** Without a profile in the community a person is a visitor there. */
export const findProfile = (personId: string | Absent, communityId: string | Absent): Document | undefined =>
  personId && communityId
    ? findOne(COLLECTIONS_NAMES.PEOPLE_PROFILES, { personId, communityId }, STANDING)
    : undefined;

export const isMember = (personId: string | Absent, communityId: string | Absent): boolean =>
  findProfile(personId, communityId) !== undefined;

/** The community's own administrators and the platform's staff there. */
export const isAdministrator = (personId: string | Absent, communityId: string | Absent): boolean =>
  administers(findProfile(personId, communityId));

/** Whether this is the profile of one of them. */
export function administers(profile: Document | undefined): boolean {
  const membership = profile?.["membership"];
  return isFields(membership) && (membership["isAdmin"] === true || membership["isKorvessaAdmin"] === true);
}

/**
 * The communities in which a person takes part. All members have a profile on the site that lists their account's events:
 * that one counts for its administrators alone.
 */
function findCommunitiesOf(personId: string): string[] {
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES)
    .find({ personId, removedAt: null }, { fields: { communityId: 1, ...STANDING } })
    .documents();
  const lists = getCollection(COLLECTIONS_NAMES.COMMUNITIES)
    .find({
      _id: { $in: profiles.map(({ communityId }) => communityId) },
      type: COMMUNITY_TYPES.ACCOUNT_CONTAINER.value,
    })
    .map(({ _id }) => _id);
  return profiles
    .filter((profile) => administers(profile) || !lists.includes(String(profile["communityId"])))
    .map(({ communityId }) => String(communityId));
}

/** Whether somebody administers every event in which another person takes part, and is let into each of them. */
export const administersAllEventsOf = (
  personId: string | Absent,
  other: string,
  isVisitor: (communityId: string) => boolean = () => false,
): boolean =>
  findCommunitiesOf(other).every(
    (communityId) => isAdministrator(personId, communityId) && !isVisitor(communityId),
  );

/** Whether a person takes part in another event than this one. */
export const takesPartElsewhere = (personId: string, communityId: string): boolean =>
  findCommunitiesOf(personId).some((other) => other !== communityId);

export const isStaffOf = (
  organizationId: string,
  personId: string | Absent,
  communityId: string | Absent,
): boolean => findProfile(personId, communityId)?.["staffOrganizationId"] === organizationId;

/** Whether an organisation has a profile in the community. */
export const takesPart = (organizationId: string, communityId: string | Absent): boolean =>
  Boolean(communityId) &&
  findOne(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES, { organizationId, communityId }) !== undefined;
