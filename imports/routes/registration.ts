/*
 * Ties the registration path to the REGISTRATION page type, as a list that the route table spreads
 * in.
 */
import { page } from "imports/routes/page";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";

export const registration = [page(APP_PATHS.REGISTRATION, "REGISTRATION")];
