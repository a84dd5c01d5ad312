import { getCollection } from "korvessa-platform/collection/registry";
import { callOffLonely } from "korvessa-collections/collections/meetings/left-alone";
import { SENT_TEXTS } from "korvessa-collections/collections/communication/take-back";
import { removeWrittenBy } from "korvessa-collections/collections/messages/messages/threads";
import { takeBackTold } from "korvessa-collections/collections/people/told-to-others";
import type { Document } from "korvessa-platform/documents/types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { leaveFilesOf } from "korvessa-utilities/lib/files/own-files";

/** What goes with a profile: all that the person has in this community, and nothing of what they have in others. */
export function clearUpAfter(profile: Document): void {
  const { personId, communityId } = profile;
  if (typeof personId !== "string" || typeof communityId !== "string") return;
  const own = { personId, communityId };
  takeBackTold(own, profile._id);
  const inCommunity = { communityId };
  const memberships = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
  const meetingsIds = memberships.getActiveOrPendingMeetingsIds(communityId, personId);
  memberships.remove(own, { communityId, checkMandatory: false });
  callOffLonely(meetingsIds);
  getCollection(COLLECTIONS_NAMES.WANT_TO_MEET).remove(
    { communityId, $or: [{ requesterId: personId }, { requesteeId: personId }] },
    inCommunity,
  );
  getCollection(COLLECTIONS_NAMES.LEADS).remove(own, inCommunity);
  getCollection(COLLECTIONS_NAMES.NOTIFICATIONS).remove(
    { recipientPersonId: personId, communityId },
    inCommunity,
  );
  getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS).removeMemberships(communityId, null, [personId]);
  removeWrittenBy(personId, communityId);
  // Nobody is left at the other end of their calls, and whoever spoke with them is free for others.
  const calls = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_TALK_NOW);
  const open = { communityId, endedAt: null, cancelledAt: null };
  const now = new Date();
  const all = { multi: true, communityId };
  calls.update({ ...open, personId, respondedAt: null }, { $set: { cancelledAt: now } }, all);
  const spoken = { respondedAt: { $ne: null }, $or: [{ personId }, { responderId: personId }] };
  calls.update({ ...open, ...spoken }, { $set: { endedAt: now } }, all);
  getCollection(COLLECTIONS_NAMES.NOTES).remove(own, inCommunity);
  // How many letters a campaign has sent stays known, but not what was written to whom.
  getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGN_RUN_LOGS).update(
    // With the community too, the store would read all of its letters.
    { profileId: profile._id },
    // A mail server that refuses a mail repeats the address.
    { $unset: { ...SENT_TEXTS, emailAddress: "", emailFailErrors: "", errors: "" } },
    { multi: true, noHooks: true },
  );
  leaveFilesOf([profile]);
}
