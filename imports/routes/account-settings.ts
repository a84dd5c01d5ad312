import { page } from "imports/routes/page";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";

const { ACCOUNT_SETTINGS, CEU, NOTIFICATION_SETTINGS, WANT_TO_MEET } = APP_PATHS;

/** One page, whose parts have addresses of their own. */
export const accountSettings = [ACCOUNT_SETTINGS, WANT_TO_MEET, NOTIFICATION_SETTINGS, CEU].map((active) =>
  page(active, "ACCOUNT_SETTINGS", { active }),
);
