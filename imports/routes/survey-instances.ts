/*
 * Leads the results address of a single survey instance to its page type.
 */
import { page } from "imports/routes/page";
import { APP_PATHS, APP_SUB_PATHS } from "korvessa-utilities/constants/app-paths";

export const surveyInstances = [
  page(`${APP_PATHS.SURVEY_INSTANCES}/:surveyInstanceId/${APP_SUB_PATHS.RESULTS}`, "SURVEY_INSTANCE_RESULTS"),
];
