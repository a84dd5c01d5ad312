/*
 * Leads three addresses to the one SCANNER page type: the bare one, one with a meeting's id and
 * one with a community's id. The parameter's name tells which kind of id came along.
 */
import { page } from "imports/routes/page";
import { APP_SUB_PATHS } from "korvessa-utilities/constants/app-paths";
import { getAppPathForSystemPage } from "korvessa-utilities/constants/system-pages";

const SCANNER = getAppPathForSystemPage("SCANNER");

export const scannerRoutes = [
  page(SCANNER, "SCANNER"),
  page(`${SCANNER}/${APP_SUB_PATHS.MEETING}/:meetingIdToCheckIn`, "SCANNER"),
  page(`${SCANNER}/${APP_SUB_PATHS.COMMUNITY}/:communityIdToCheckIn`, "SCANNER"),
];
