import type Meeting from "korvessa-collections/models/meetings/meeting";
import { stripHtml } from "korvessa-utilities/common/html-text";
import { firstOf } from "korvessa-utilities/common/string";

/** What the video service needs to know of a meeting. */
export const buildMeetingPayload = (meeting: Meeting, zoomUserId?: string, _forceReCreate?: boolean) => ({
  zoomUserId,
  zoomMeetingId: meeting.externalWebinar?.id,
  name: meeting.name,
  meetingId: meeting._id,
  capacity: meeting.capacity,
  startsAt: meeting.startsAt,
  duration: meeting.duration,
  isWebinar: meeting.isWebinar(),
  isCall: Boolean(meeting.isPrivate && meeting.isTalkNow),
  communityId: meeting.communityId,
  description: meeting.description,
  type: meeting.getZoomLicenseType(),
  isTradeShow: meeting.isChildTradeShow,
  timeZone: meeting.community()?.timeZone,
  enabledForAutoRecord: meeting.enabledForAutoRecord,
  registrationRequired: meeting.registrationRequired(),
  _forceReCreate,
});

export type MeetingPayload = ReturnType<typeof buildMeetingPayload>;

// The service's words: a planned meeting or webinar, and who needs a registration.
const SCHEDULED = { meeting: 2, webinar: 5 } as const;
const REGISTRATION = { accepted: 0, none: 2 } as const;

const LONGEST_NAME = 200;
const LONGEST_DESCRIPTION = 2000;

/** The service writes to nobody: members hear of their meetings from the event. */
const NO_MAILS = { registrants_confirmation_email: false, registrants_email_notification: false } as const;

/** The same as the service reads it. */
export function toServiceMeeting(payload: MeetingPayload): object {
  const { name = "", description, startsAt, duration, timeZone, isWebinar, registrationRequired } = payload;
  return {
    type: isWebinar ? SCHEDULED.webinar : SCHEDULED.meeting,
    topic: firstOf(name, LONGEST_NAME),
    agenda: firstOf(stripHtml(description), LONGEST_DESCRIPTION),
    ...(startsAt && { start_time: startsAt.toISOString().replace(/\.\d+/, "") }),
    duration,
    timezone: timeZone,
    settings: {
      ...NO_MAILS,
      approval_type: registrationRequired ? REGISTRATION.accepted : REGISTRATION.none,
      auto_recording: payload.enabledForAutoRecord ? "cloud" : "none",
      // Speakers of a webinar gather before it is on air; a private meeting has no host to wait for.
      ...(isWebinar
        ? { practice_session: true }
        : { waiting_room: false, join_before_host: !registrationRequired }),
    },
  };
}
