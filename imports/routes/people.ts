/*
 * Routes the list of people and the details of one, inside which the settings for communications
 * can open.
 */
import { page } from "imports/routes/page";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";

export const people = [
  page(APP_PATHS.PEOPLE, "ATTENDEES"),
  page(`${APP_PATHS.PEOPLE}/:personId`, "ATTENDEE_DETAILS", {
    routes: [page("subscription", "COMMUNICATIONS_SETTINGS", { active: APP_PATHS.NOTIFICATION_SETTINGS })],
  }),
];
