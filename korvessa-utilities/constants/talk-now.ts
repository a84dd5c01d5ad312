import { serviceAddress } from "./service-address";
import { table } from "./table";

/** A staff member's answer to a call. The caller's page follows it when it is there to hear of it. */
export const TALK_NOW_RESPONSES = table({
  ACCEPT: "accept",
  DECLINE: "decline",
  HANGUP: "hangup",
  FOLLOW: "follow",
});

/** Seconds for which an open call keeps its staff member busy, unless the community says otherwise. */
export const TALK_NOW_STAFF_WAIT_PERIOD = 90;
/** Seconds for which an attendee waits for an answer. */
export const TALK_NOW_ATTENDEE_WAIT_PERIOD = 270;
/** Minutes for which the meeting of a call is booked. */
export const TALK_NOW_MEETING_DURATION = 40;

export const TALK_NOW_DEFAULT_RINGTONE_URL = serviceAddress(
  "ringtone",
  "/packages/korvessa-styles/sounds/ringtone-default.wav",
);
