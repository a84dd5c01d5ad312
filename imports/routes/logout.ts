/*
 * Puts the logout page under its address, as the only route.
 */
import { page } from "imports/routes/page";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";

export const logout = [page(APP_PATHS.LOGOUT, "LOGOUT")];
