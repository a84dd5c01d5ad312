/*
 * Puts the page for recovering a password under its address.
 */
import { page } from "imports/routes/page";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";

export const recoverPassword = [page(APP_PATHS.RECOVER_PASSWORD, "RECOVER_PASSWORD")];
