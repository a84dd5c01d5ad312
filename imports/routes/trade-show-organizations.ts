/*
 * Ties the trade show organizations' path to its page type for the route table.
 */
import { page } from "imports/routes/page";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";

export const tradeShowOrganizations = [page(APP_PATHS.TRADE_SHOW_ORGANIZATIONS, "TRADE_SHOW_ORGANIZATIONS")];
