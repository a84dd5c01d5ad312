import { serviceAddress } from "./service-address";
import { selfNamed, table, type ValueOf } from "./table";

/** How a meeting runs in the built-in video service. */
export const MEETINGS_ZEMLO_MODE = selfNamed("WEBINAR", "GROUP_MEETING", "PRIVATE_MEETING");
export type MeetingVideoMode = ValueOf<typeof MEETINGS_ZEMLO_MODE>;

/** The two kinds of video meetings as imported tables name them. */
export const MEETINGS_ZEMLO_MODE_NAMES = table({ WEBINAR: "Webinar", MEETING: "Meeting" });

export const MEETINGS_ZEMLO_GRACE_PERIODS = table({
  /** Speakers may enter the green room. */
  START_BEFORE_MINUTES: 30,
  /** Attendees may join, and wait for a speaker to start the broadcast. */
  JOIN_BEFORE_MINUTES: 10,
  /** The meeting is ended if nobody has done so. */
  END_AFTER_MINUTES: 15,
});

// Seats that the video service's licences have room for.
export const MEETINGS_ZEMLO_WEBINAR_CAPACITIES = table({
  FIVE_HUNDRED: 500,
  ONE_THOUSAND: 1000,
  THREE_THOUSAND: 3000,
});
export const MEETINGS_ZEMLO_CAPACITIES_ALL = table({
  THREE_HUNDRED: 300,
  ...MEETINGS_ZEMLO_WEBINAR_CAPACITIES,
});

/** Account types of the video service's hosts, by its own numbers. */
export const MEETINGS_ZEMLO_HOST_TYPES = table({ BASIC: 1, LICENSED: 2 });

/** Display names of the kinds of meetings. */
export const MEETINGS_TYPES_LABELS = table({
  POSTER: "Poster",
  PRE_RECORDED: "Pre-recorded",
  TALK_NOW: "Talk Now",
  TRADE_SHOW: "Trade Show",
  [MEETINGS_ZEMLO_MODE.WEBINAR]: "Webinar",
  [MEETINGS_ZEMLO_MODE.GROUP_MEETING]: "Virtual Meeting",
  [MEETINGS_ZEMLO_MODE.PRIVATE_MEETING]: "Private Virtual Meeting",
});

/** So many characters of a text are kept for searching. */
export const LONG_TEXT_LIMIT = 1000;

/** The video service's own host in a join link, and the host that carries the deployment's name. */
export const ZOOM_URL = /https:\/\/(?:[a-z0-9-]+\.)?zoom\.us/i;
export const MEETINGS_ZEMLO_VANITY_URL = serviceAddress("videoMeetings", "https://korvessa.zoom.us");
