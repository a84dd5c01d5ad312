import type Meeting from "korvessa-collections/models/meetings/meeting";
import { isAdministrator } from "korvessa-api/utils/access/standing";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { findCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Place = Readonly<{ communityId?: string | undefined; personId?: string | undefined }>;

/** The meeting in its community. A browser may have it only among the results of a search. */
export function findMeeting(meetingId: unknown, { communityId }: Place): Meeting | undefined {
  if (typeof meetingId !== "string" || !communityId) return undefined;
  const own = { _id: meetingId, communityId, removedAt: null };
  const found = findCollection(COLLECTIONS_NAMES.MEETINGS_SEARCH);
  return collectionHere(COLLECTIONS_NAMES.MEETINGS).findOne(own) ?? found?.findOne(own);
}

/** Private meetings are there for those who were asked to come. */
export const isThereFor = (
  { _id: meetingId, isPrivate }: Meeting,
  { communityId, personId }: Place,
): boolean =>
  !isPrivate ||
  isAdministrator(personId, communityId) ||
  collectionHere(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).findOne({ meetingId, personId, communityId }) !==
    undefined;
