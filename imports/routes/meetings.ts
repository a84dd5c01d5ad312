/*
 * Gathers the routes of meetings, from the list down to the parts of a meeting's settings. Order
 * counts where two patterns fit one address: ":meetingId" would also take the "private" of
 * "/meetings/private" for an id, so the private routes stand before it.
 */
import { page } from "imports/routes/page";
import { APP_PATHS, APP_SUB_PATHS } from "korvessa-utilities/constants/app-paths";

const { MEETING, MEETING_SETTINGS, PRIVATE_MEETING } = APP_PATHS;
const { CHECK_IN, FILES, POLLS, PRIVATE, VIDEOS, VIRTUAL, ZEMLO } = APP_SUB_PATHS;

export const virtualMeetings = [
  page(`${MEETING}/${VIRTUAL}/:meetingId`, "MEETING_VIRTUAL_DETAILS"),
  page(`${MEETING}/${VIRTUAL}/${PRIVATE}/:meetingId`, "MEETINGS_VIRTUAL_PRIVATE_DETAILS"),
];

/**
 * Arranging a meeting and editing one share a type of page; only the address for editing carries a
 * meetingId.
 */
export const privateMeetings = [
  page(PRIVATE_MEETING, "MEETINGS_PRIVATE"),
  page(`${PRIVATE_MEETING}/:meetingId`, "MEETINGS_PRIVATE_DETAILS"),
  page(`${PRIVATE_MEETING}/:meetingId/edit`, "MEETINGS_PRIVATE"),
];

/** The settings of a meeting, and their parts under addresses of their own. */
export const meetingsSettingsRoutes = ["", ZEMLO, FILES, VIDEOS, CHECK_IN, POLLS].map((part) =>
  page([MEETING, ":meetingId", MEETING_SETTINGS, part].filter(Boolean).join("/"), "MEETING_SETTINGS"),
);

export const meetings = [
  page(MEETING, "MEETINGS"),
  ...virtualMeetings,
  ...privateMeetings,
  page(`${MEETING}/:meetingId`, "MEETING_DETAILS"),
  ...meetingsSettingsRoutes,
];
