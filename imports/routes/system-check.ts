/*
 * Ties the system check's path to its page type for the route table.
 */
import { page } from "imports/routes/page";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";

export const systemCheck = [page(APP_PATHS.SYSTEM_CHECK, "SYSTEM_CHECK")];
