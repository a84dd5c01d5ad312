import type { PageTable } from "imports/routes/page-table";

/** The screens by the type of their page. */
export const pages: PageTable = {
  home: () => import("imports/ui/first-screens/home"),
  ATTENDEE_DETAILS: () => import("imports/ui/first-screens/person"),
  MEETINGS: () => import("imports/ui/first-screens/agenda"),
  MY_AGENDA: () => import("imports/ui/first-screens/my-agenda"),
};
