/*
 * Routes an organisation's settings, its leads and the people among them. The settings routes pass
 * the path of their section as active, whether or not an organisation's id follows it.
 */
import { page } from "imports/routes/page";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";

const {
  LEADS,
  METRICS,
  ORGANIZATION_CONTENT_ASSETS,
  ORGANIZATION_SETTINGS,
  ORGANIZATION_TALK_NOW,
  PEOPLE,
  POLLS,
  VISITS,
} = APP_PATHS;

/**
 * Takes a full path for routes of their own, or a relative one for routes inside another.
 */
const peopleAt = (path: string) => [page(path, "ATTENDEES"), page(`${path}/:personId`, "ATTENDEE_DETAILS")];

/** The staff's own organisation, or the one that an administrator names. */
const settingsAt = (path: string) => [
  page(path, "ORGANIZATION_SETTINGS", { active: path }),
  page(`${path}/:organizationId`, "ORGANIZATION_SETTINGS", { active: path }),
];

/**
 * "people" would also fit ":organizationId", so its routes come before that one.
 */
export const organizationSettingsRoutes = [
  ...settingsAt(ORGANIZATION_SETTINGS),
  page(LEADS, "ORGANIZATION_SETTINGS", { active: LEADS }),
  ...peopleAt(`${LEADS}/${PEOPLE}`),
  page(`${LEADS}/:organizationId`, "ORGANIZATION_SETTINGS", { active: LEADS, routes: peopleAt(PEOPLE) }),
  page(`${LEADS}/lead-details/:leadId`, "ORGANIZATION_SETTINGS", { active: LEADS }),
  ...[VISITS, POLLS, ORGANIZATION_CONTENT_ASSETS, METRICS, ORGANIZATION_TALK_NOW].flatMap(settingsAt),
];
