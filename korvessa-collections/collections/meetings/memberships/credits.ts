/*
 * Keeps a person's credits for a meeting in step with their attendance, in a record found by
 * meeting, person and community both when it is written and when it is removed.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Membership from "korvessa-collections/models/meetings/membership";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Whoever was in the audience of a meeting gets the credits that it gives. */
export function computeCeuCredits({
  membership,
  meeting,
}: Readonly<{ membership: Membership; meeting: Meeting }>): void {
  const { ceuCredit, canceledAt } = meeting;
  // Nothing is taken back here: credits given before a meeting was canceled stay.
  if (!ceuCredit || !membership.checkedInAt || canceledAt) return;
  const { meetingId, personId, communityId } = membership;
  const award = { meetingId, personId, communityId };
  if (!membership.includesAttendeeRole()) {
    _console.warn("Not computing CEU Credits: User is not an attendee.", award);
    return;
  }
  const credits = getCollection(COLLECTIONS_NAMES.CEU_CREDITS);
  // Writes only a difference: a meeting that now gives 2 instead of 1 replaces the amount, and a
  // repeated call changes nothing.
  if (credits.findOne(award)?.credits !== ceuCredit) credits.upsert(award, { $set: { credits: ceuCredit } });
}

export function removeCeuCredits({ meetingId, personId, communityId }: Membership): void {
  getCollection(COLLECTIONS_NAMES.CEU_CREDITS).remove({ meetingId, personId, communityId });
}
