/*
 * Keeps the places in Salesforce sessions in line with who joins, attends and leaves meetings
 * here. Each action starts from `getContext`, which tells the attendee and any existing tie;
 * joining makes a tie, leaving deletes it and attendance updates it. Whether somebody still
 * belongs to a meeting is read from the stored memberships and not from the document, which may be
 * out of date. A session that has no id yet raises an error, while cases with nothing to do end
 * quietly.
 */
import type Community from "korvessa-collections/models/communities/community";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { findCommunity, type SyncParams } from "korvessa-importer/server/webhooks/records";
import { FELLOW, getContext, PARTNER } from "korvessa-importer/server/webhooks/salesforce/dunvorra/context";
import { executeSync } from "korvessa-importer/server/webhooks/salesforce/salesforce-sync";
import { getCollection } from "korvessa-platform/collection/registry";
import { logImporter } from "korvessa-utilities/common/logs/importer";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Takes a stored membership as well as a removed one; the latter may bring `outsideIds`, which
 * then take precedence.
 */
const contextOf = (membership: unknown, community: Community) =>
  getContext({
    personId: textOf(membership, "personId"),
    meetingId: textOf(membership, "meetingId"),
    outsideIds: memberOf(membership, "outsideIds"),
    community,
  });

/**
 * Names the membership and its community in the log lines.
 */
const describe = (document: unknown, communityId: string): string =>
  `_id: ${textOf(document, "_id")}, communityId: ${communityId}`;

/**
 * The id of a meeting's session there. Who is stored together with a new meeting comes before it: this fails then, and
 * is tried again.
 */
function requireSession({ _id, externalId }: Meeting): string {
  if (!externalId) throw new Error(`Salesforce does not know the session of the meeting ${_id} yet`);
  return externalId;
}

/** Somebody may have left again before their place could be noted. */
const isStillThere = (membership: unknown, communityId: string): boolean =>
  getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS)
    .find({
      personId: textOf(membership, "personId") ?? null,
      meetingId: textOf(membership, "meetingId") ?? null,
      communityId,
    })
    .count() > 0;

async function removeParticipation(membership: unknown, community: Community): Promise<void> {
  const { sessionParticipation, queryResult, apiName } = await contextOf(membership, community);
  // A tie that can't be found is only logged, so a removal that runs a second time after it
  // succeeded doesn't fail.
  if (sessionParticipation)
    await executeSync({ community, apiName, id: sessionParticipation.Id, isRemoval: true });
  else
    logImporter("[WEBHOOK] Salesforce DUNVORRA: unable to find session participation. Removal sync failed.", {
      communityId: community._id,
      queryResult,
    });
}

/** Ties those who join a meeting to its session, and unties those who leave it. */
export async function syncDUNVORRAMembership({
  communityId,
  document,
  removedItems = [],
}: SyncParams): Promise<void> {
  const community = findCommunity({ communityId });
  // Removed items decide the branch: when there are some, `document` is not looked at.
  if (removedItems.length > 0) {
    // Somebody may have joined again meanwhile.
    const gone = removedItems.filter((removed) => !isStillThere(removed, communityId));
    // Waits for all removals, so that one failure doesn't keep the others from being tried. The
    // first failure in the list is thrown afterwards.
    const ends = await Promise.allSettled(gone.map((removed) => removeParticipation(removed, community)));
    for (const end of ends) if (end.status === "rejected") throw end.reason;
    return;
  }
  const { meeting, partner, constituent, sessionParticipation, queryResult } = await contextOf(
    document,
    community,
  );
  // This keeps a repeated job from making a second tie for the same person and session.
  if (sessionParticipation) {
    logImporter("[WEBHOOK] Not creating a session participation because it already exists.", {
      partner,
      constituent,
      sessionParticipation,
      queryResult,
      meetingId: memberOf(document, "meetingId"),
      personId: memberOf(document, "personId"),
    });
    return;
  }
  const attendee = partner ?? constituent;
  // These quiet exits must come before `requireSession`: a private meeting without a session would
  // otherwise fail on every attempt.
  if (!attendee || !meeting || meeting.isPrivate || !isStillThere(document, communityId)) return;
  // The same choice as in `getContext`, so the new record is of the kind that was searched there.
  const { participations: apiName, attendeeField } = partner ? PARTNER : FELLOW;
  // Without an `id` this makes a new record, as the POST in the tests shows.
  await executeSync({
    object: { [attendeeField]: attendee.Id, Session__c: requireSession(meeting) },
    community,
    apiName,
  });
  if (!partner) logImporter(`[WEBHOOK] Salesforce membership synced: ${describe(document, communityId)}`);
}

/**
 * A time that isn't set, or isn't a `Date`, gives undefined instead of an error.
 */
const toIso = (date: unknown): string | undefined => (date instanceof Date ? date.toISOString() : undefined);

/** Tells when somebody came to a session and went. */
export async function syncDUNVORRAMembershipStatus({ communityId, document }: SyncParams): Promise<void> {
  const community = findCommunity({ communityId });
  // `apiName` is taken out for the update below; the rest is kept together for the log.
  const { apiName, ...found } = await contextOf(document, community);
  const { meeting, partner, constituent } = found;
  // Separates "not yet" from "not at all": a known attendee whose meeting lacks a session throws,
  // while an unknown attendee or a private meeting goes on to the log below.
  if (meeting && !meeting.isPrivate && (partner ?? constituent)) requireSession(meeting);
  if (!found.sessionParticipation) {
    logImporter("[WEBHOOK] Salesforce DUNVORRA: no participation at Salesforce. Sync failed", {
      ...found,
      meeting: meeting?._id,
      communityId,
      document,
    });
    return;
  }
  // The status is the same for coming and going; the two times tell them apart. A check-in at
  // 12:30 UTC on 2 May 2030 is sent as `2030-05-02T12:30:00.000Z`.
  const object = {
    Status__c: "Attended",
    Check_in_Timestamp__c: toIso(memberOf(document, "checkedInAt")),
    Check_out_Timestamp__c: toIso(memberOf(document, "checkedOutAt")),
  };
  await executeSync({ object, community, apiName, id: found.sessionParticipation.Id });
  logImporter(`[WEBHOOK] Salesforce membership status synced: ${describe(document, communityId)}`);
}

/**
 * The place has to be made before its status: the second call asks Salesforce anew and finds the
 * tie that the first one made.
 */
export async function syncDUNVORRAMembershipAndStatusOnDemand({
  communityId,
  document,
}: SyncParams): Promise<void> {
  // Hands on no `removedItems`, so the first call takes the branch for joining.
  const params = { communityId, ...(document && { document }) };
  await syncDUNVORRAMembership(params);
  await syncDUNVORRAMembershipStatus(params);
}
