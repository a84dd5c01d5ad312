/*
 * Carries out what has to follow a write to a membership: in the profile, the search cache, the
 * counts and room of the meeting, credits, messages and notifications. There is one path for
 * joining and one for a change, which also gets the membership as it was before. Leaving takes
 * two: the first works on a single membership, the second on the list of those removed. Nothing is
 * kept here between calls; each path reads the meeting and hands it on to helpers. Repairing
 * stands apart: it corrects a stored membership without hooks and gives back the result.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { currentCaller } from "korvessa-platform/methods/invocation";
import {
  createMembershipChangedCampaign,
  createNotificationCampaign,
  forgetTold,
  tellReturned,
} from "korvessa-collections/collections/meetings/memberships/campaigns";
import {
  computeCeuCredits,
  removeCeuCredits,
} from "korvessa-collections/collections/meetings/memberships/credits";
import { updateMessages } from "korvessa-collections/collections/meetings/memberships/forum";
import { areSameRoles } from "korvessa-collections/collections/meetings/memberships/joining";
import { updateLocation } from "korvessa-collections/collections/meetings/memberships/location";
import {
  removeFromMembersIds,
  updateMembersIds,
  updateProfile,
  updateProfileOnRemove,
} from "korvessa-collections/collections/meetings/memberships/profile";
import { updateSearchCache } from "korvessa-collections/collections/meetings/memberships/search";
import {
  countStaffAfterwards,
  countStaffWithout,
} from "korvessa-collections/collections/meetings/memberships/staff-counter";
import { passSeatOn } from "korvessa-collections/collections/meetings/memberships/wait-list";
import {
  removePanelist,
  setRegistrantsAndPanelists,
} from "korvessa-collections/collections/meetings/memberships/zemlo";
import { evaluateWithSpeaker } from "korvessa-collections/collections/surveys/evaluation";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Membership from "korvessa-collections/models/meetings/membership";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isEqual, uniq } from "korvessa-vendor/lodash";

/** What follows when somebody becomes a member. */
export function followJoining(membership: Membership): void {
  const meeting = membership.getMeeting();
  updateMembersIds(membership);
  updateProfile(membership);
  // The two steps above need the membership alone. When its meeting can't be found, the rest is
  // skipped.
  if (!meeting) return;
  updateMessages(membership, meeting);
  setRegistrantsAndPanelists(membership, true);
  computeCeuCredits({ membership, meeting });
  // Only the new side is given here. A change gives both sides and a removal the old one, so the
  // counts can move by the difference.
  meeting.updateCountsByMembership({ newMembership: membership });
  meeting.checkAndAdjustRecommendedCapacity();
  updateSearchCache(membership, meeting.isPrivate);
  createNotificationCampaign(membership, meeting);
  tellReturned(membership, meeting);
  countStaffAfterwards(meeting);
  evaluateWithSpeaker(membership);
  updateLocation(meeting);
  if (meeting.isPrivate) membership.getProfile()?.updateCounts();
}

/**
 * What follows when a membership changes. Most of it only when the person is something else now than before, or has
 * got a seat.
 */
export function followChange(membership: Membership, previous: Membership): void {
  const meeting = membership.getMeeting();
  // Both lists are sorted before they are compared, so the same roles in another order are no
  // change.
  const hasOtherRoles = !areSameRoles(membership.rolesIds, previous.rolesIds);
  updateMembersIds(membership);
  updateProfile(membership);
  if (!meeting) return;
  computeCeuCredits({ membership, meeting });
  // This has to come before the cache is updated: entries made for the old roles go first, and
  // what the new roles call for is written after that.
  if (hasOtherRoles) membership.removeSearchFromMeeting();
  updateSearchCache(membership, meeting.isPrivate);
  meeting.updateCountsByMembership({ newMembership: membership, oldMembership: previous });
  if (hasOtherRoles) {
    followAnswer({ membership, previous, meeting });
    evaluateWithSpeaker(membership);
    // By a list, or by organisers: whoever accepts after all knows.
    const hadRefused = previous.includesDeclinedRole() || previous.includesCanceledRole();
    // Without a caller the right side is undefined, so a person with a userId is told. Who takes
    // their own refusal back has the same id on both sides and is not.
    if (hadRefused && membership.getPerson({ fields: { userId: 1 } })?.userId !== currentCaller()?.userId) {
      createNotificationCampaign(membership, meeting);
      tellReturned(membership, meeting);
    }
    // The answer may have called the meeting off.
    updateLocation(membership.getMeeting() ?? meeting);
  }
  // True for a step from the wait list to a seat, whatever the roles do: an organiser may give the
  // seat while the person stays in the audience.
  const hasSeatNow = previous.isWaitListed && !membership.isWaitListed;
  if (hasOtherRoles || hasSeatNow) setRegistrantsAndPanelists(membership, hasSeatNow, previous.rolesIds);
  if (hasOtherRoles && meeting.isPrivate) membership.getProfile()?.updateCounts();
  const waitsNow = membership.isWaitListed && !previous.isWaitListed;
  // Comes last, when the membership may have given a seat up: by other roles, such as a refusal,
  // or by going onto the wait list. Who merely gets a seat passes none on.
  if (hasOtherRoles || waitsNow) passSeatOn(membership);
}

/** A private meeting does not take place without whoever has asked for it; all other answers they hear of. */
function followAnswer({
  membership,
  previous,
  meeting,
}: Readonly<{ membership: Membership; previous: Membership; meeting: Meeting }>): void {
  // A single role that is neither the audience's nor a system role is enough. Who was only in the
  // audience had no part, so nothing is taken from their profile here.
  const hadPart = previous.getRoles().some((role) => !role.isAttendee() && !role.isSystem);
  if (hadPart) updateProfileOnRemove(membership, previous);
  // When the requestor cancels, the whole meeting is canceled and no campaign about the one
  // membership is created. Otherwise there is one, except when somebody who had a part is now in
  // the audience.
  if (meeting.isPrivate && previous.includesRequestorRole() && membership.includesCanceledRole())
    meeting.cancel();
  else if (!hadPart || !membership.includesAttendeeRole())
    createMembershipChangedCampaign(membership, meeting);
}

/** What goes with a membership. */
export function clearUpAfter(membership: Membership): void {
  // May be undefined. The helpers below are called even so, and the counts are left alone then.
  const meeting = membership.getMeeting();
  removeCeuCredits(membership);
  removeFromMembersIds(membership);
  updateMessages(membership, meeting, { removed: true });
  removePanelist(membership, meeting);
  updateProfileOnRemove(membership);
  membership.removeSearchFromMeeting();
  meeting?.updateCountsByMembership({ oldMembership: membership });
}

/** What follows once memberships are gone. */
export function followLeaving(removed: readonly Membership[]): void {
  // Several people may have left the same meeting, so its id is asked for once.
  const _id = { $in: uniq(removed.map(({ meetingId }) => meetingId)) };
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS).find({ _id, isPrivate: true }).fetch();
  for (const meeting of meetings) updateLocation(meeting);
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  for (const membership of removed) {
    const { meetingId, personId, communityId } = membership;
    // Runs for each membership, in public meetings too: three who leave make three calls.
    passSeatOn(membership);
    countStaffWithout(personId, meetingId);
    // The list holds private meetings that are still stored, so for a public or a deleted one the
    // work ends here.
    if (!meetingId || !meetings.some((meeting) => meeting._id === meetingId)) continue;
    forgetTold(meetingId, [membership]);
    profiles.findOne({ personId, communityId })?.updateCounts();
  }
}

/** Nobody is without a role, and only the audience waits for seats. Answers the membership as it is then. */
export function repair(membership: Membership): Membership {
  const { _id, communityId, isWaitListed, externalWebinar, externalWebinarIsReady } = membership;
  const roles = membership.getRoles();
  // An empty list stands for "nothing to set": the default roles are looked up only for somebody
  // without any role.
  const rolesIds =
    roles.length === 0
      ? getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES).findDefaultRolesIds(communityId)
      : [];
  // A speaker on the wait list is out of line, but a speaker who is in the audience as well may
  // wait. Who has no role at all gets the default one and keeps their place.
  const isOutOfLine = isWaitListed && roles.length > 0 && !roles.some((role) => role.isAttendee());
  const modifier = {
    ...(rolesIds.length > 0 && { $set: { rolesIds } }),
    $unset: {
      ...(isOutOfLine && { waitListedAt: "" }),
      ...(externalWebinarIsReady && !externalWebinar && { externalWebinarIsReady: "" }),
    },
  };
  // A condition that is false adds no key, so a membership in order gives exactly this modifier,
  // and nothing is written.
  if (isEqual(modifier, { $unset: {} })) return membership;
  const memberships = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
  // Hooks are left out, so that the repair does not set off what follows an ordinary update.
  memberships.update(_id, modifier, { noHooks: true, communityId });
  // The object passed in still has the old values, so it is read again; if it is gone by now, the
  // old one is returned.
  return memberships.findOne(_id) ?? membership;
}
