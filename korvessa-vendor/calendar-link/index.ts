export { google, ics, outlook, yahoo } from "calendar-link";
export type { CalendarEvent } from "calendar-link";
