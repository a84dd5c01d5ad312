/*
 * Routes the list of organisations, and the details of one by id.
 */
import { page } from "imports/routes/page";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";

export const organizations = [
  page(APP_PATHS.ORGANIZATION, "ORGANIZATIONS"),
  page(`${APP_PATHS.ORGANIZATION}/:organizationId`, "ORGANIZATION_DETAILS"),
];
