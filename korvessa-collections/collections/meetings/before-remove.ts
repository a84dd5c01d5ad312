/*
 * Clears up around a meeting that is being removed: bookings, search cache, video, forums,
 * memberships, credits, surveys, files and child meetings. The order counts: people are read while
 * their memberships exist, memberships go before anybody is seated elsewhere, and profiles are
 * updated after that. Work that may concern many people is left to jobs.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { clearCeuCreditMark } from "korvessa-collections/collections/meetings/ceu-credit-mark";
import { exclusiveLabelsOf } from "korvessa-collections/collections/meetings/memberships/admission";
import { forgetTold } from "korvessa-collections/collections/meetings/memberships/campaigns";
import { updateProfileOnRemove } from "korvessa-collections/collections/meetings/memberships/profile";
import { seatElsewhere } from "korvessa-collections/collections/meetings/memberships/wait-list";
import { scheduleCalendarsUpdate } from "korvessa-collections/collections/meetings/update-calendars";
import { removeVideoMeeting } from "korvessa-collections/collections/meetings/video/follow-meeting";
import { deleteSurveysOf } from "korvessa-collections/collections/surveys/assignment";
import { removeAssociatedFiles } from "korvessa-collections/helpers/file";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";

/** Beyond this number those who only attend a removed session leave it afterwards: all at once would hold up everybody else. */
const MANY = 200;

/** What goes with a meeting, and who forgets it. */
export function clearUpAfter(meeting: Meeting): void {
  const { _id: meetingId, communityId, filesIds } = meeting;
  const inCommunity = { communityId };
  const ofMeeting = { meetingId, communityId };
  // Both lists are read up front, because the memberships are removed further down. For a public
  // meeting members stays empty, so the loop over it does nothing.
  const members = meeting.isPrivate ? meeting.getPeopleProfiles() : [];
  const chosen = meeting.getMemberships({ withoutRoleKeys: [ROLES_KEYS.ATTENDEE] });

  getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS).removeAllBookedPeriods(meeting);
  meeting.parent()?.removeSearchCacheEntry([meeting]);
  removeVideoMeeting(meeting);
  getCollection(COLLECTIONS_NAMES.MESSAGES_FORUMS).remove(ofMeeting, inCommunity);
  // Also read before the memberships go. Without an exclusive label the meeting kept nobody out of
  // others, so the list is empty and no seats are sought.
  const keptOut = exclusiveLabelsOf(meeting).length > 0 ? meeting.peopleIds() : [];
  const memberships = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
  // Who gets a seat elsewhere must have left this one.
  const isLarge = keptOut.length === 0 && !meeting.isPrivate && memberships.find(ofMeeting).count() > MANY;
  // A public meeting that kept nobody out loses all its memberships here if it has 200. With 201,
  // only the chosen ones, whose role is not attendee, go now, and the rest are left to the job
  // below. Private meetings, and those with people to seat elsewhere, are cleared at once whatever
  // their size.
  const first = isLarge ? { ...ofMeeting, _id: { $in: chosen.map(({ _id }) => _id) } } : ofMeeting;
  // No hooks run for these removals, so counts and profiles are updated explicitly below.
  memberships.remove(first, { communityId, noHooks: true });
  if (keptOut.length > 0) seatElsewhere(meeting, keptOut);
  // The job is needed when attendees were left over, or when a profile of the community still
  // lists the meeting; one such profile is enough.
  if (
    isLarge ||
    getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ communityId, meetingsIds: meetingId })
  )
    createJob({ type: JOB_TYPES.MEETINGS_CLEAR_AGENDAS, params: { communityId, meetingId } });
  forgetTold(meetingId, members);
  for (const profile of members) profile.updateCounts();
  // These memberships were fetched before the removal, so they can still be passed on although
  // their documents are gone.
  for (const membership of chosen) updateProfileOnRemove(membership);
  getCollection(COLLECTIONS_NAMES.CEU_CREDITS).remove(ofMeeting);
  getCollection(COLLECTIONS_NAMES.MEETINGS_TIME_SLOT_SETS).remove(ofMeeting);
  deleteSurveysOf({ entityId: meetingId, communityId });
  clearCeuCreditMark(meeting);
  removeAssociatedFiles({ filesIds, communityId });
  // A meeting that is its own parent must not be removed again from within its own removal, so its
  // id is excluded.
  const children = { parentId: meetingId, _id: { $ne: meetingId }, communityId };
  getCollection(COLLECTIONS_NAMES.MEETINGS).remove(children, inCommunity);
  // While such a job is already waiting for this meeting, no second one is created.
  if (!getCollection("jobs").isThereStaffCounterJobWaiting(meetingId))
    createJob({ type: JOB_TYPES.PRIVATE_MEETING_LEAD_STAFF_COUNTER, params: { communityId, meetingId } });
  scheduleCalendarsUpdate(communityId);
}
