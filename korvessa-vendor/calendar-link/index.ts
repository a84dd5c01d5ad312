export { google, outlook, yahoo } from "calendar-link";
export type { CalendarEvent } from "calendar-link";
