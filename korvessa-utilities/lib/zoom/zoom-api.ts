/** The video service, as the rest of the system knows it. Server only. */
export { createAppToken } from "korvessa-utilities/lib/zoom/app-token";
export { findBookedPeriods, getAvailableLicensesCount } from "korvessa-utilities/lib/zoom/hosts";
export { buildMeetingPayload } from "korvessa-utilities/lib/zoom/meeting-payload";
export { createMeeting, removeMeeting, updateMeeting } from "korvessa-utilities/lib/zoom/meetings";
export { addPanelists, addRegistrant, removePanelist } from "korvessa-utilities/lib/zoom/participants";
export {
  getMeetingRecordings,
  getParticipantReport,
  removeMeetingRecordings,
} from "korvessa-utilities/lib/zoom/reports";
export { requestZoomApi } from "korvessa-utilities/lib/zoom/request";
