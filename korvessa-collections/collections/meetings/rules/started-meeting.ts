/*
 * Compares a write with the stored meeting and refuses a new mode, a removal or another time once
 * the stored webinar is marked as started. Private open calls are exempt.
 */
import {
  isSameMoment,
  type MeetingChange,
  refuse,
} from "korvessa-collections/collections/meetings/rules/meeting-change";

/** While people are in a live meeting it stays what it is, and when it is. */
export function checkStartedMeeting({ written, fields, stored }: MeetingChange): void {
  if (!stored?.externalWebinar?.isStarted || (stored.isTalkNow && stored.isPrivate)) return;
  const { meetingZEMLOMode, removedAt, startsAt, duration } = written;
  if (meetingZEMLOMode && stored.meetingZEMLOMode && meetingZEMLOMode !== stored.meetingZEMLOMode)
    refuse(
      "Meeting which are currently started cannot have their type changed. Please stop the meeting first.",
    );
  if (removedAt)
    refuse("Meeting which are currently started cannot be removed. Please stop the meeting first.");
  const isTimeWritten = fields.includes("startsAt") || fields.includes("duration") || startsAt !== undefined;
  // A write that touches the time has to repeat both stored values. Sending only the duration,
  // even unchanged, leaves startsAt undefined, which differs from the stored start and is refused.
  if (isTimeWritten && (!isSameMoment(startsAt, stored.startsAt) || duration !== stored.duration))
    refuse("Changing the start date, time or duration is not allowed while a live meeting is started.");
}
