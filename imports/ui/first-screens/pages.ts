import type { PageTable } from "imports/routes/page-table";

/** The screens by the type of their page: `ATTENDEES: () => import("imports/ui/first-screens/people")`. */
export const pages: PageTable = {};
