/*
 * Finds the meetings that begin soon, picks the memberships whose reminder is due and writes one
 * system campaign for each such meeting. `sendMeetingReminders` hands the meetings to `remind`,
 * private ones first, and `remind` marks the memberships within the same `atomic` call. Campaign
 * and mark belong together: without the mark, the next look would write to the same people again.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { ReminderCandidate } from "korvessa-collections/collections/meetings/reminders";
import createSystemCampaign from "korvessa-communication/utilities/create-system-campaign";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { getNotificationTypeByMeeting, TYPES } from "korvessa-utilities/constants/notifications";

const { MEETINGS, MEETINGS_MEMBERSHIPS, PEOPLE } = COLLECTIONS_NAMES;
const { SEND_PRIVATE_MEETING_REMINDER_NOTIFICATION, SEND_PUBLIC_MEETING_REMINDER_NOTIFICATION } =
  SYSTEM_CAMPAIGNS;

/** For members who have not said how many minutes ahead they want to be reminded. */
const USUAL_MINUTES = 15;

function remind(meeting: ReminderCandidate): void {
  const { _id: meetingId, communityId, startsAt, isTradeShow, isPrivate } = meeting;
  if (!startsAt) return;
  const minutesLeft = (startsAt.getTime() - Date.now()) / 60_000;
  const preference = isTradeShow ? TYPES.VIRTUAL_TRADESHOW_REMINDER_TIME : TYPES.MEETING_REMINDER_TIME;
  // With 29 minutes left, somebody who chose 30 is due, and somebody without a choice waits until
  // 15. A chosen 0 is a number too and is kept.
  const due = meeting.memberships.filter(({ communicationPreferences }) => {
    const minutes = memberOf(communicationPreferences?.all, preference);
    return minutesLeft <= (typeof minutes === "number" ? minutes : USUAL_MINUTES);
  });
  if (due.length === 0) return;
  const personId = { $in: due.map((member) => member.personId) };
  // Memberships name people, while the audience of a campaign is a list of users.
  const people = getCollection(PEOPLE).find({ _id: personId }, { fields: { userId: 1 } });
  createSystemCampaign({
    communityId,
    systemCampaignName: isPrivate
      ? SEND_PRIVATE_MEETING_REMINDER_NOTIFICATION
      : SEND_PUBLIC_MEETING_REMINDER_NOTIFICATION,
    audienceList: people.map(({ userId }) => userId),
    notificationData: { meetingId, type: getNotificationTypeByMeeting(meeting) },
  });
  // Names the due members alone, so that those with a shorter time stay open for a later look.
  const reminded = { meetingId, communityId, personId };
  const options = { communityId, multi: true, noHooks: true };
  getCollection(MEETINGS_MEMBERSHIPS).update(reminded, { $set: { reminderSent: true } }, options);
}

/** Reminds those who come to a meeting, each as long before it as they have chosen, and once. */
export function sendMeetingReminders(): void {
  for (const isPrivate of [true, false])
    atomic(() => getCollection(MEETINGS).findMeetingsWithinMaxReminderTime({ isPrivate }).forEach(remind), {
      mayRepeat: true,
    });
}

// The scheduler's timer calls the same function.
handleJobs(JOB_TYPES.SEND_MEETING_REMINDERS, sendMeetingReminders);
