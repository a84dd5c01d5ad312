import { table } from "./table";

/** The switches of a community that check-in as a whole turns on and off. */
export const COMMUNITY_CHECK_IN_FIELDS = table(["isAgendaCheckInEnabled", "isEventCheckInEnabled"]);

/** What the server has to know of a community's access rules when it makes a page. */
export const COMMUNITY_SECURITY_FIELDS = table(["permissionsMode", "isSignUpEnabled", "ssoStrategy"]);
