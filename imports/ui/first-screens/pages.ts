import type { PageTable } from "imports/routes/page-table";

/** The screens by the type of their page. */
export const pages: PageTable = {
  layout: () => import("imports/ui/first-screens/layout"),
  home: () => import("imports/ui/first-screens/home"),
  unknown: () => import("imports/ui/first-screens/unknown"),
  ATTENDEES: () => import("imports/ui/first-screens/people"),
  ATTENDEE_DETAILS: () => import("imports/ui/first-screens/person"),
  MEETINGS: () => import("imports/ui/first-screens/agenda"),
  MEETING_DETAILS: () => import("imports/ui/first-screens/session"),
  MY_AGENDA: () => import("imports/ui/first-screens/my-agenda"),
};
