import { getCollection } from "korvessa-platform/collection/registry";
import { encodeSegment } from "korvessa-utilities/common/routes";
import buildSearchQuery, { type SearchTerms } from "korvessa-utilities/common/url/search-param-builder";
import { APP_PATHS, APP_SUB_PATHS } from "./app-paths";
import { COLLECTIONS_NAMES } from "./collections-names";
import type { CommunityFeatureValue } from "./community-features";
import { ENTITY_PATH } from "./entity-path";
import { TARGET_ROLES, type TargetRole } from "./permissions";
import { selfNamed, table } from "./table";

/** The pages that every community has. Pages store these keys in `systemPageType`. */
export const TYPES = selfNamed(
  "ABOUT_APP",
  "ACCOUNT_SETTINGS",
  "ATTENDEES",
  "ATTENDEE_DETAILS",
  "CAMPAIGN_DETAILS",
  "COMMUNICATIONS_SETTINGS",
  "EVENTS",
  "GAMIFICATION",
  "LOGIN",
  "LOGOUT",
  "MAPS",
  "MEETINGS",
  "MEETINGS_PRIVATE",
  "MEETINGS_PRIVATE_DETAILS",
  "MEETINGS_VIRTUAL_PRIVATE_DETAILS",
  "MEETING_DETAILS",
  "MEETING_SETTINGS",
  "MEETING_VIRTUAL_DETAILS",
  "MESSAGES_PRIVATE",
  "MESSAGES_PUBLIC",
  "MY_AGENDA",
  "MY_QR_CODE",
  "NOTIFICATIONS",
  "NOTIFICATION_SETTINGS",
  "ORGANIZATIONS",
  "ORGANIZATION_DETAILS",
  "ORGANIZATION_LEADS",
  "ORGANIZATION_SETTINGS",
  "PRIVATE_LOGIN_CODE",
  "RECOVER_PASSWORD",
  "REGISTRATION",
  "SCANNER",
  "SIGN_UP",
  "SURVEY_INSTANCE_RESULTS",
  "SYSTEM_CHECK",
  "TRADE_SHOW_ORGANIZATIONS",
  "UPCOMING_EVENTS",
  "WANT_TO_MEET",
);

export type SystemPageType = keyof typeof TYPES;

export type SystemPageConfig = Readonly<{
  /** The default path in the attendee app; parameters begin with a colon. */
  route: string;
  /** The route parameter that holds the id of the page's record. */
  parameter?: string;
  /** Where the admin site edits what the page shows. */
  adminRoute?: string;
  /**
   * The targets under which permissions find the page, whatever its mode adds. Members of a new event can read one of
   * them at least, except where a page is for some of them only.
   */
  roles: readonly TargetRole[];
  /** Without this feature the community's page is not there, nor are links to it. */
  feature?: CommunityFeatureValue;
}>;

const MEETINGS = `/${APP_PATHS.MEETING}`;
const PRIVATE_MEETINGS = `/${APP_PATHS.PRIVATE_MEETING}`;
const VIRTUAL_MEETINGS = `${MEETINGS}/${APP_SUB_PATHS.VIRTUAL}`;
const PEOPLE = `/${APP_PATHS.PEOPLE}`;
const ORGANIZATIONS = `/${APP_PATHS.ORGANIZATION}`;

const ADMIN_EVENTS = `/${ENTITY_PATH.EVENT}`;
const ADMIN_MEETINGS = `/${ENTITY_PATH.MEETING}`;
const ADMIN_PRIVATE_MEETINGS = `${ADMIN_MEETINGS}/${ENTITY_PATH.PRIVATE_MEETING}`;
const ADMIN_VIRTUAL_MEETINGS = `${ADMIN_MEETINGS}/${ENTITY_PATH.VIRTUAL_MEETING}`;
const ADMIN_ORGANIZATIONS = `/${ENTITY_PATH.ORGANIZATION}`;
const ADMIN_PEOPLE = `/${ENTITY_PATH.PERSON}`;

export const CONFIGS: Readonly<Record<SystemPageType, SystemPageConfig>> = table({
  ABOUT_APP: { route: "/about-app", roles: [TARGET_ROLES.ABOUT_APP] },
  ACCOUNT_SETTINGS: { route: `/${APP_PATHS.ACCOUNT_SETTINGS}`, roles: [TARGET_ROLES.ATTENDEE_EDIT] },
  ATTENDEES: {
    route: PEOPLE,
    adminRoute: ADMIN_PEOPLE,
    roles: [TARGET_ROLES.ATTENDEE_LIST, TARGET_ROLES.ATTENDEE],
  },
  ATTENDEE_DETAILS: {
    route: `${PEOPLE}/:personId`,
    parameter: "personId",
    adminRoute: `${ADMIN_PEOPLE}/:personId`,
    roles: [TARGET_ROLES.ATTENDEE, TARGET_ROLES.PAGE],
  },
  CAMPAIGN_DETAILS: {
    route: `/${APP_PATHS.CAMPAIGN}/:campaignRunLogId`,
    parameter: "campaignRunLogId",
    roles: [TARGET_ROLES.NOTIFICATIONS],
  },
  COMMUNICATIONS_SETTINGS: {
    route: `${PEOPLE}/:personId/subscription`,
    parameter: "personId",
    roles: [TARGET_ROLES.ATTENDEE_EDIT],
  },
  EVENTS: { route: "/events", adminRoute: ADMIN_EVENTS, roles: [] },
  GAMIFICATION: {
    route: "/game",
    adminRoute: `/${ENTITY_PATH.GAME}`,
    roles: [TARGET_ROLES.GAMIFICATION, TARGET_ROLES.NO_ROLE],
    feature: "GAMIFICATION",
  },
  LOGIN: { route: `/${APP_PATHS.LOGIN}`, roles: [TARGET_ROLES.SESSION_LOGIN] },
  LOGOUT: { route: `/${APP_PATHS.LOGOUT}`, roles: [TARGET_ROLES.SESSION_LOGOUT] },
  MAPS: { route: "/maps", adminRoute: `/${ENTITY_PATH.MAPS}`, roles: [TARGET_ROLES.MAP] },
  MEETINGS: { route: MEETINGS, adminRoute: ADMIN_MEETINGS, roles: [TARGET_ROLES.MEETINGS_PUBLIC_LIST] },
  MEETINGS_PRIVATE: {
    route: PRIVATE_MEETINGS,
    adminRoute: ADMIN_PRIVATE_MEETINGS,
    roles: [TARGET_ROLES.MEETINGS_PRIVATE_EDIT],
    feature: "MEETINGS_PRIVATE",
  },
  MEETINGS_PRIVATE_DETAILS: {
    route: `${PRIVATE_MEETINGS}/:meetingId`,
    parameter: "meetingId",
    adminRoute: `${ADMIN_PRIVATE_MEETINGS}/:meetingId`,
    roles: [TARGET_ROLES.MEETINGS_PRIVATE],
  },
  MEETINGS_VIRTUAL_PRIVATE_DETAILS: {
    route: `${VIRTUAL_MEETINGS}/${APP_SUB_PATHS.PRIVATE}/:meetingId`,
    parameter: "meetingId",
    adminRoute: `${ADMIN_PRIVATE_MEETINGS}/:meetingId`,
    roles: [TARGET_ROLES.MEETINGS_PRIVATE],
  },
  MEETING_DETAILS: {
    route: `${MEETINGS}/:meetingId`,
    parameter: "meetingId",
    adminRoute: `${ADMIN_MEETINGS}/:meetingId`,
    roles: [TARGET_ROLES.MEETING, TARGET_ROLES.MEETINGS_PUBLIC_LIST],
  },
  MEETING_SETTINGS: {
    route: `${MEETINGS}/:meetingId/${APP_PATHS.MEETING_SETTINGS}`,
    parameter: "meetingId",
    adminRoute: `${ADMIN_MEETINGS}/:meetingId`,
    roles: [TARGET_ROLES.MEETING, TARGET_ROLES.MEETINGS_PUBLIC_LIST],
  },
  MEETING_VIRTUAL_DETAILS: {
    route: `${VIRTUAL_MEETINGS}/:meetingId`,
    parameter: "meetingId",
    adminRoute: `${ADMIN_VIRTUAL_MEETINGS}/:meetingId`,
    roles: [TARGET_ROLES.MEETING, TARGET_ROLES.MEETINGS_PUBLIC_LIST],
  },
  MESSAGES_PRIVATE: { route: `/${APP_PATHS.INBOX}`, roles: [TARGET_ROLES.MESSAGE_PRIVATE_LIST] },
  MESSAGES_PUBLIC: { route: "/discussions", roles: [TARGET_ROLES.MESSAGE_PUBLIC_LIST] },
  MY_AGENDA: { route: `/${APP_PATHS.MY_AGENDA}`, roles: [TARGET_ROLES.MEETINGS_PRIVATE_LIST] },
  MY_QR_CODE: { route: "/my-qr-code", roles: [TARGET_ROLES.MY_QR_CODE] },
  NOTIFICATIONS: { route: "/notifications", roles: [TARGET_ROLES.NOTIFICATIONS] },
  NOTIFICATION_SETTINGS: {
    route: `/${APP_PATHS.NOTIFICATION_SETTINGS}`,
    roles: [TARGET_ROLES.ATTENDEE_EDIT],
  },
  ORGANIZATIONS: { route: ORGANIZATIONS, adminRoute: ADMIN_ORGANIZATIONS, roles: [] },
  ORGANIZATION_DETAILS: {
    route: `${ORGANIZATIONS}/:organizationId`,
    parameter: "organizationId",
    adminRoute: `${ADMIN_ORGANIZATIONS}/:organizationId`,
    roles: [TARGET_ROLES.ORGANIZATION, TARGET_ROLES.PAGE],
  },
  ORGANIZATION_LEADS: {
    route: `/${APP_PATHS.LEADS}/:organizationId`,
    parameter: "organizationId",
    adminRoute: ADMIN_ORGANIZATIONS,
    roles: [TARGET_ROLES.ORGANIZATION_EDIT],
  },
  /** Members edit the organization that they work for; only administrators add an id to the route. */
  ORGANIZATION_SETTINGS: {
    route: `/${APP_PATHS.ORGANIZATION_SETTINGS}`,
    parameter: "organizationId",
    adminRoute: ADMIN_ORGANIZATIONS,
    roles: [TARGET_ROLES.ORGANIZATION_EDIT],
  },
  PRIVATE_LOGIN_CODE: { route: "/private-login-code", roles: [TARGET_ROLES.MY_QR_CODE] },
  /** Whoever may sign in must reach it, also where visitors see nothing else. */
  RECOVER_PASSWORD: { route: `/${APP_PATHS.RECOVER_PASSWORD}`, roles: [TARGET_ROLES.SESSION_LOGIN] },
  REGISTRATION: { route: `/${APP_PATHS.REGISTRATION}`, roles: [TARGET_ROLES.REGISTRATION] },
  SCANNER: { route: "/scanner", roles: [TARGET_ROLES.SCANNER] },
  SIGN_UP: { route: `/${APP_PATHS.SIGN_UP}`, roles: [TARGET_ROLES.SESSION_SIGN_UP] },
  SURVEY_INSTANCE_RESULTS: {
    route: `/${APP_PATHS.SURVEY_INSTANCES}/:surveyInstanceId/${APP_SUB_PATHS.RESULTS}`,
    parameter: "surveyInstanceId",
    adminRoute: `/${ENTITY_PATH.SURVEYS}`,
    roles: [],
  },
  SYSTEM_CHECK: { route: `/${APP_PATHS.SYSTEM_CHECK}`, roles: [TARGET_ROLES.SYSTEM_CHECK] },
  TRADE_SHOW_ORGANIZATIONS: {
    route: `/${APP_PATHS.TRADE_SHOW_ORGANIZATIONS}`,
    adminRoute: ADMIN_ORGANIZATIONS,
    roles: [],
  },
  UPCOMING_EVENTS: { route: "/upcoming-events", adminRoute: ADMIN_EVENTS, roles: [] },
  WANT_TO_MEET: { route: `/${APP_PATHS.WANT_TO_MEET}`, roles: [TARGET_ROLES.WANT_TO_MEET] },
});

/** The list page to which a details page belongs. */
export const DETAIL_LIST_MAPPING = table({
  ATTENDEE_DETAILS: TYPES.ATTENDEES,
  ORGANIZATION_DETAILS: TYPES.ORGANIZATIONS,
  MEETING_DETAILS: TYPES.MEETINGS,
  MEETING_VIRTUAL_DETAILS: TYPES.MEETINGS,
  MEETINGS_PRIVATE_DETAILS: TYPES.MEETINGS,
  MEETINGS_VIRTUAL_PRIVATE_DETAILS: TYPES.MEETINGS,
});

export default table({ TYPES, CONFIGS, DETAIL_LIST_MAPPING });

export type RouteParameters = Readonly<Record<string, string | null | undefined>>;

/** A path whose parameters are filled. It ends before the first segment that lacks a value. */
function fillRoute(route: string, parameters: RouteParameters): string {
  const segments: string[] = [];
  for (const segment of route.split("/")) {
    const names = Array.from(segment.matchAll(/:(\w+)/g), ([, name = ""]) => name);
    if (names.some((name) => parameters[name] == null)) break;
    segments.push(segment.replace(/:(\w+)/g, (_, name: string) => encodeSegment(parameters[name] ?? "")));
  }
  return segments.join("/") || "/";
}

type WithFeatures = Readonly<{ isSomeFeatureEnabled: (feature: CommunityFeatureValue) => boolean }>;

/** Whether a community has switched on what a page is for. */
export function isPageOffered(
  community: WithFeatures,
  page: Readonly<{ systemPageType?: SystemPageType | null | undefined }> | undefined,
): boolean {
  const feature = page?.systemPageType ? CONFIGS[page.systemPageType]?.feature : undefined;
  return !feature || community.isSomeFeatureEnabled(feature);
}

/** The default path of a system page: `getUrl(TYPES.MEETING_DETAILS, { meetingId })`. */
export const getUrl = (type: SystemPageType, parameters: RouteParameters = {}): string =>
  fillRoute(CONFIGS[type].route, parameters);

const findPageId = (communityId: string, systemPageType: SystemPageType): string | undefined =>
  getCollection(COLLECTIONS_NAMES.PAGES).findOne({ communityId, systemPageType }, { fields: { _id: 1 } })
    ?._id;

/** The path under which a community has put a system page; the default path where it has not. */
export function getSystemPageRoute(
  communityId: string | null | undefined,
  type: SystemPageType | null | undefined,
  parameters: RouteParameters = {},
): string | null {
  if (!communityId || !type) return null;
  const pageId = findPageId(communityId, type);
  const route = pageId && getCollection(COLLECTIONS_NAMES.PAGE_ROUTES).findOne({ pageId })?.route;
  return route ? fillRoute(route, parameters) : getUrl(type, parameters);
}

/** A list page that opens with a filter. Callers append further parameters with "&". */
export const getSearchUrl = (type: SystemPageType, filter: SearchTerms): string =>
  `${getUrl(type)}#/?${buildSearchQuery({ ...filter, limit: undefined })}`;

export const getParamFromSystemPage = (type: SystemPageType): string | undefined => CONFIGS[type].parameter;

/** The path by which the route table mounts a system page, relative to the app's root. */
export const getAppPathForSystemPage = (type: SystemPageType): string => CONFIGS[type].route.slice(1);

const MAP_SCOPES: readonly string[] = table([
  TYPES.MEETING_DETAILS,
  TYPES.MEETING_VIRTUAL_DETAILS,
  TYPES.MEETINGS_PRIVATE_DETAILS,
  TYPES.MEETINGS_VIRTUAL_PRIVATE_DETAILS,
  TYPES.ORGANIZATION_DETAILS,
]);

/** Whether maps on this page show where its meeting or organization is, instead of their own settings. */
export const isMapScopedBySystemPage = (page?: Readonly<{ systemPageType?: string }> | null): boolean =>
  page?.systemPageType !== undefined && MAP_SCOPES.includes(page.systemPageType);

export type PageRoute = Readonly<{ communityId: string; pageId: string; siteIds: string[]; route: string }>;

/** The page route that shows a community's page of one type under the path of another, on all its sites. */
export function buildTradeShowPageRoute(
  communityId: string,
  pageType: SystemPageType = TYPES.ORGANIZATIONS,
  routeType: SystemPageType = TYPES.TRADE_SHOW_ORGANIZATIONS,
): PageRoute | undefined {
  const pageId = findPageId(communityId, pageType);
  if (!pageId) return undefined;
  const sites = getCollection(COLLECTIONS_NAMES.SITES).find({ communityId }, { fields: { _id: 1 } });
  const siteIds = sites.fetch().map(({ _id }) => _id);
  return { communityId, pageId, siteIds, route: CONFIGS[routeType].route };
}
