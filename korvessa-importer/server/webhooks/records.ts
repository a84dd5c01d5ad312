import type { ReportedWrite } from "korvessa-collections/collections/helpers/webhooks";
import type Community from "korvessa-collections/models/communities/community";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Person from "korvessa-collections/models/people/person";
import type Profile from "korvessa-collections/models/people/profile";
import { getCollection } from "korvessa-platform/collection/registry";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What an action gets of the write that it is about. */
export type SyncParams = Pick<ReportedWrite, "communityId" | "document" | "selector" | "removedItems">;

export function findCommunity({ communityId }: Pick<SyncParams, "communityId">): Community {
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  if (!community) throw new Error(`There is no community "${communityId}"`);
  return community;
}

export const findMeeting = ({ communityId, document }: SyncParams): Meeting | undefined =>
  getCollection(COLLECTIONS_NAMES.MEETINGS).findOne({
    _id: textOf(document, "meetingId") ?? null,
    communityId,
  });

export const findPerson = ({ document }: Pick<SyncParams, "document">): Person | undefined =>
  getCollection(COLLECTIONS_NAMES.PEOPLE).findOne(textOf(document, "personId"));

/** The profile, in the community, of the person whom the document is about. */
export const findProfile = ({ communityId, document }: SyncParams): Profile | undefined =>
  getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({
    personId: textOf(document, "personId") ?? null,
    communityId,
  });

/** By what an outside system knows the one whom a profile or a person is about. */
export const outsideIdIn = (document: unknown): string | undefined =>
  textOf(memberOf(document, "membership"), "externalId") || undefined;

/** The same for a meeting and somebody in it, also when they are gone since the document was written. */
export function outsideIdsOf(params: SyncParams): Readonly<Record<"person" | "meeting", string | undefined>> {
  const noted = memberOf(params.document, "outsideIds");
  return {
    person: outsideIdIn(findProfile(params)) ?? textOf(noted, "person"),
    meeting: findMeeting(params)?.externalId ?? textOf(noted, "meeting"),
  };
}
