/*
 * Puts the page of one's own agenda under its address.
 */
import { page } from "imports/routes/page";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";

export const myAgenda = [page(APP_PATHS.MY_AGENDA, "MY_AGENDA")];
