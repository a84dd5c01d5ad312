/*
 * Puts the login page under its address, as the only route.
 */
import { page } from "imports/routes/page";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";

export const login = [page(APP_PATHS.LOGIN, "LOGIN")];
