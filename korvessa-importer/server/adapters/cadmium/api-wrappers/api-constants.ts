import { table } from "korvessa-utilities/constants/table";

export const API_ADDRESS =
  "https://www.conferenceharvester.com/conferenceportal3/webservices/HarvesterJsonAPI.asp";

/** How the service writes a day and a time, one after the other. */
export const DATE_TIME_FORMAT = "MM/DD/YYYY HH:mm:ss";

export const services = table({
  ATTENDEES: "getPresenters",
  AGENDA: "getPresentationsWithPresenterIDs",
  PRESENTATIONS: "getPresentationsWithPresenters",
  UPLOADS: "getUploads",
});
