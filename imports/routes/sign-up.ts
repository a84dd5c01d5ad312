/*
 * Ties the sign-up path to the SIGN_UP page type for the route table.
 */
import { page } from "imports/routes/page";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";

export const signUp = [page(APP_PATHS.SIGN_UP, "SIGN_UP")];
