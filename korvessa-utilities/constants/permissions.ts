import { COLLECTIONS_NAMES, type CollectionName } from "./collections-names";
import { table, type ValueOf } from "./table";

/**
 * The vocabulary of a permission: some source roles can (or cannot) do some actions on some target roles,
 * perhaps only in a group, only as the owner, or only on records that carry a certain role.
 * Stored rules and roles hold these texts and compare them, so none ever changes.
 */

/** Who acts. Other sources are the labels of people. */
export const SOURCE_ROLES = table({
  ADMIN: "admin",
  ANONYMOUS: "anonymous",
  NO_ROLE: "no-role",
  ATTENDEE: "attendee",
  KORVESSA_ADMIN: "korvessa-admin",
  EVENT_STAFF: "event-staff",
  ORGANIZATION_STAFF: "organization-staff",
});

export type SourceRole = ValueOf<typeof SOURCE_ROLES>;

/** What is acted on. `ALL` stands for every target; other targets are labels. */
export const TARGET_ROLES = table({
  ABOUT_APP: "about-app",
  ACCOUNT: "account",
  ALL: "all",
  ATTENDEE: "attendee",
  ATTENDEE_EDIT: "attendee-edit",
  ATTENDEE_LIST: "attendee-list",
  CHECK_IN: "check-in",
  COMMUNITY: "community",
  FILE: "file",
  GAMIFICATION: "gamification",
  HOME: "home",
  MAP: "map",
  MEETING: "meeting",
  MEETING_DRY_RUN: "meeting-dry-run",
  MEETINGS_MEMBERSHIP: "meetings-membership",
  MEETINGS_PRIVATE: "meetings-private",
  MEETINGS_PRIVATE_EDIT: "meetings-private-edit",
  MEETINGS_PRIVATE_LIST: "meetings-private-list",
  MEETINGS_PRIVATE_MEMBERSHIP: "meetings-private-membership",
  MEETINGS_PRIVATE_PIN: "meetings-private-pin",
  MEETINGS_PUBLIC_LIST: "meetings-public-list",
  MEETINGS_RESTRICTED: "meetings-restricted",
  MESSAGE_PRIVATE: "message-private",
  MESSAGE_PRIVATE_LIST: "message-private-list",
  MESSAGE_PUBLIC: "message-public",
  MESSAGE_PUBLIC_LIST: "message-public-list",
  MY_QR_CODE: "my-qr-code",
  NO_ROLE: "no-role",
  NOTES: "notes",
  NOTIFICATIONS: "notifications",
  ORGANIZATION: "organization",
  ORGANIZATION_EDIT: "organization-edit",
  PAGE: "page",
  PAGE_PRIVATE: "page-private",
  KORVESSA_ADMIN: "korvessa-admin",
  POLL_ANSWER: "poll-answer",
  REGISTRATION: "registration",
  SCANNER: "scanner",
  SESSION: "session",
  SESSION_LOGIN: "session-login",
  SESSION_LOGOUT: "session-logout",
  SESSION_SIGN_UP: "session-sign-up",
  SYSTEM_CHECK: "system-check",
  WANT_TO_MEET: "want-to-meet",
  WIDGET_PRIVATE: "widget-private",
});

export type TargetRole = ValueOf<typeof TARGET_ROLES>;

/** The names of labels whose holders have pages of their own. */
export const TARGET_LABEL_ROLES = table({ SPEAKER: "Speaker", EXHIBITOR: "Exhibitor" });

/** A label in place of a role's name: everything in the collection that carries it has the role. */
export type LabelRole = Readonly<{ labelId?: string; labelName?: string; collectionName?: CollectionName }>;

export const CRUD = table({ READ: "read", CREATE: "create", UPDATE: "update", DESTROY: "destroy" });

export type Action = ValueOf<typeof CRUD>;

export const GROUPS = table({
  MEETINGS: "meetings",
  PRIVATE_MEETINGS: "private-meetings",
  PAGES: "pages",
  MESSAGES: "messages",
  PEOPLE_PROFILES: "people-profiles",
  ORGANIZATIONS_PROFILES: "organizations-profiles",
  SYSTEM: "system",
  FILES: "files",
  WIDGETS: "widgets",
  POLLS: "polls",
});

export type PermissionGroup = ValueOf<typeof GROUPS>;

/** `OWNER`: only where the source owns the target. */
export const WHEN = table({ OWNER: "owner" });

export type PermissionCondition = ValueOf<typeof WHEN>;

/** The three relations of a rule; also the keys under which a rule's definition names its roles. */
export const SIDES = table({ SOURCE: "source", TARGET: "target", ON: "on" });

/** Who sees a page or a widget: its usual readers, members only, or the roles that an administrator chose. */
export const PAGE_MODES = table({ DEFAULT: "default", PRIVATE: "private", CUSTOM: "custom" });
export const WIDGET_MODES = PAGE_MODES;

/** Under which key a check's context holds the record that must carry a rule's "on" role. */
export const GROUPS_ON_MAPPING: Readonly<Partial<Record<PermissionGroup, string>>> = table({
  [GROUPS.MEETINGS]: "meeting",
  [GROUPS.PRIVATE_MEETINGS]: "requestee",
});

/** The roles that may serve as "on" roles, by the collection whose records carry them. Labels always may. */
export const ON_ROLES: Readonly<Partial<Record<CollectionName, readonly TargetRole[]>>> = table({
  [COLLECTIONS_NAMES.MEETINGS]: [TARGET_ROLES.MEETINGS_RESTRICTED, TARGET_ROLES.MEETING_DRY_RUN],
});
