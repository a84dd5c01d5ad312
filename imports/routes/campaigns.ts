/*
 * Leads the address of one campaign run log to its details.
 */
import { page } from "imports/routes/page";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";

export const campaigns = [page(`${APP_PATHS.CAMPAIGN}/:campaignRunLogId`, "CAMPAIGN_DETAILS")];
