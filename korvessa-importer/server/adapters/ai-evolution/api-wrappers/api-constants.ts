/*
 * Maps short names to the service methods that getData sends.
 */
import { table } from "korvessa-utilities/constants/table";

export const services = table({
  ATTENDEES: "getAttendeesRegData",
  EVENTS: "getEvents",
  EVENT_SEARCH_RESULTS: "getEventSearchResults",
  LOCATIONS: "getLocations",
});
