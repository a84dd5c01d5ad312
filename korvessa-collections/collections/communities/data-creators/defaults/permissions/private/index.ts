/*
 * Builds the list of rules for a private community, which the public and semi-private sets spread
 * in first and then extend. Sections that need the community's id are functions and are built anew
 * on each call; the others are constant arrays made once when the module loads. The exported
 * function joins them in a fixed order, with the general admin rules last, and returns the list
 * without storing it.
 */
import { checkInPermissions } from "korvessa-collections/collections/communities/data-creators/defaults/permissions/check-in";
import {
  adminCanDoAnything,
  ALL,
  can,
  cannot,
  korvessaAdminCanDoAnything,
  permissionsForAttribute,
  permissionsForAttributes,
  type Rule,
  type RuleSet,
  SYSTEM_RULE,
} from "korvessa-collections/collections/communities/data-creators/defaults/permissions/helpers";
import { polls } from "korvessa-collections/collections/communities/data-creators/defaults/permissions/private/polls";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  CRUD,
  GROUPS,
  SOURCE_ROLES,
  TARGET_ROLES as ON,
  WHEN,
} from "korvessa-utilities/constants/permissions";

const { READ, CREATE, UPDATE, DESTROY } = CRUD;
const { ADMIN, ANONYMOUS, ATTENDEE, KORVESSA_ADMIN, NO_ROLE, ORGANIZATION_STAFF } = SOURCE_ROLES;
const { MEETINGS, MESSAGES, PAGES, PEOPLE_PROFILES, PRIVATE_MEETINGS, SYSTEM, WIDGETS } = GROUPS;
/**
 * These are names of collections, renamed because GROUPS has the same keys for groups of
 * permissions. PEOPLE goes where a collectionName is asked for, PEOPLE_PROFILES where a group is.
 */
const {
  PEOPLE_PROFILES: PEOPLE,
  ORGANIZATIONS_PROFILES: ORGANIZATIONS,
  MEETINGS: SESSIONS,
} = COLLECTIONS_NAMES;

/**
 * Passed as the last argument of a rule to tie it to ownership; without it the rule holds whoever
 * owns the target.
 */
const OWN = { when: WHEN.OWNER } as const;

/**
 * The last rule is an exception to the broad admin rule before it: an ADMIN may not destroy a
 * KORVESSA_ADMIN.
 */
const people: RuleSet = (communityId) => [
  ...permissionsForAttribute(
    { can: [READ], target: ON.ATTENDEE, group: PEOPLE_PROFILES, autoUpdateSource: true },
    { communityId, collectionName: PEOPLE, extra: [NO_ROLE] },
  ),
  can(ATTENDEE, [READ], [ON.REGISTRATION, ON.ATTENDEE_EDIT], PEOPLE_PROFILES),
  adminCanDoAnything(PEOPLE_PROFILES),
  korvessaAdminCanDoAnything(PEOPLE_PROFILES),
  cannot(ADMIN, [DESTROY], ON.KORVESSA_ADMIN, undefined, SYSTEM_RULE),
];

/**
 * Creating a private message has its own rule without the ownership condition, next to ALL under
 * OWN. Public messages are split: CREATE and READ for attendees in general, UPDATE and DESTROY for
 * the owner.
 */
const messages: readonly Rule[] = [
  can(ATTENDEE, [READ], ON.NOTIFICATIONS, MESSAGES),
  can(ATTENDEE, ALL, ON.MESSAGE_PRIVATE, MESSAGES, OWN),
  can(ATTENDEE, [CREATE], ON.MESSAGE_PRIVATE, MESSAGES),
  can(ATTENDEE, [READ], [ON.MESSAGE_PUBLIC_LIST, ON.MESSAGE_PRIVATE_LIST], MESSAGES),
  can(ATTENDEE, [CREATE, READ], ON.MESSAGE_PUBLIC, MESSAGES),
  can(ATTENDEE, [UPDATE, DESTROY], ON.MESSAGE_PUBLIC, MESSAGES, OWN),
  adminCanDoAnything(MESSAGES),
  korvessaAdminCanDoAnything(MESSAGES),
];

/** Of the roles that people have in meetings, those that an organiser may give. */
const givenRoleKeys = (communityId: string) =>
  getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES)
    .find({ communityId, isSystem: { $ne: true } })
    .fetch()
    .map(({ key }) => key);

/**
 * The second block refuses READ on dry runs, and givenRoleKeys names the meeting roles to exclude
 * from that refusal. With the roles { key: "host" } and { key: "speaker", isSystem: true } it
 * gives ["host"]; a role without isSystem counts as given, because $ne also matches an absent
 * field. Further down, attendees may create a membership, but the rule after it refuses this,
 * along with UPDATE and DESTROY, on MEETINGS_RESTRICTED.
 */
const meetings: RuleSet = (communityId) => [
  ...permissionsForAttributes({
    communityId,
    permission: { can: [READ], group: MEETINGS, autoUpdateSource: true, autoUpdateTarget: true },
    sourceLabelConfig: { collectionName: PEOPLE, extra: [NO_ROLE] },
    targetLabelConfig: { collectionName: SESSIONS, extra: [NO_ROLE] },
  }),
  ...permissionsForAttributes({
    communityId,
    permission: { cannot: [READ], group: MEETINGS, autoUpdateSource: true },
    sourceLabelConfig: {
      collectionName: PEOPLE,
      extra: [NO_ROLE],
      meetingRoleKeysToExclude: givenRoleKeys(communityId),
    },
    targetLabelConfig: { rolesNames: [ON.MEETING_DRY_RUN] },
  }),
  can(ATTENDEE, [READ], [ON.MEETINGS_PUBLIC_LIST, ON.MAP, ON.MEETINGS_PRIVATE], MEETINGS),
  can(ATTENDEE, [READ], ON.MEETINGS_PRIVATE_LIST, PRIVATE_MEETINGS),
  can(ATTENDEE, [CREATE], [ON.MEETINGS_MEMBERSHIP, ON.NOTES], MEETINGS),
  cannot(ATTENDEE, [CREATE, DESTROY, UPDATE], ON.MEETINGS_MEMBERSHIP, MEETINGS, {
    on: ON.MEETINGS_RESTRICTED,
  }),
  can(ATTENDEE, [READ, UPDATE, DESTROY], ON.NOTES, MEETINGS, OWN),
  can(ATTENDEE, [CREATE, READ], ON.MEETINGS_PRIVATE_MEMBERSHIP, PRIVATE_MEETINGS),
  can(ATTENDEE, ALL, ON.WANT_TO_MEET, PRIVATE_MEETINGS),
  can(ATTENDEE, [UPDATE], ON.MEETINGS_PRIVATE_MEMBERSHIP, PRIVATE_MEETINGS),
  can(ATTENDEE, [READ], ON.MEETINGS_PRIVATE, PRIVATE_MEETINGS, OWN),
  can(ADMIN, ALL, ON.MEETINGS_PRIVATE, PRIVATE_MEETINGS),
  can(KORVESSA_ADMIN, ALL, ON.MEETINGS_PRIVATE, PRIVATE_MEETINGS),
  can(ATTENDEE, [READ], ON.MEETINGS_PRIVATE_EDIT, PRIVATE_MEETINGS),
  adminCanDoAnything(MEETINGS),
  cannot(KORVESSA_ADMIN, [CREATE, UPDATE], ON.MEETINGS_MEMBERSHIP, MEETINGS, SYSTEM_RULE),
  ...checkInPermissions,
];

/**
 * The refusal of PAGE_PRIVATE to ANONYMOUS comes along into the more open sets, which open PAGE to
 * visitors but not PAGE_PRIVATE.
 */
const pages: readonly Rule[] = [
  can(ATTENDEE, [READ], [ON.HOME, ON.PAGE], PAGES),
  can(ORGANIZATION_STAFF, [READ, UPDATE], ON.ORGANIZATION_EDIT, PAGES),
  adminCanDoAnything(PAGES),
  cannot(ANONYMOUS, [READ], ON.PAGE_PRIVATE, undefined, SYSTEM_RULE),
  korvessaAdminCanDoAnything(PAGES),
];

/**
 * Sources come from the labels of people and targets from those of organizations, so both
 * autoUpdate flags are set. Where one side is fixed, as with the dry runs above, only the derived
 * side has its flag.
 */
const organizations: RuleSet = (communityId) => [
  ...permissionsForAttributes({
    communityId,
    permission: {
      can: [READ],
      group: GROUPS.ORGANIZATIONS_PROFILES,
      autoUpdateSource: true,
      autoUpdateTarget: true,
    },
    sourceLabelConfig: { collectionName: PEOPLE, extra: [NO_ROLE] },
    targetLabelConfig: { collectionName: ORGANIZATIONS, extra: [NO_ROLE] },
  }),
  adminCanDoAnything(GROUPS.ORGANIZATIONS_PROFILES),
  korvessaAdminCanDoAnything(GROUPS.ORGANIZATIONS_PROFILES),
];

/**
 * Login and sign-up are for ANONYMOUS. They are refused to ADMIN by name because the closing rules
 * give ADMIN everything without naming a group.
 */
const system: readonly Rule[] = [
  can(
    ATTENDEE,
    [READ],
    [ON.COMMUNITY, ON.SESSION_LOGOUT, ON.ABOUT_APP, ON.SCANNER, ON.MY_QR_CODE, ON.SYSTEM_CHECK],
    SYSTEM,
  ),
  can(ANONYMOUS, [READ], [ON.SESSION_LOGIN, ON.SESSION_SIGN_UP, ON.ABOUT_APP], SYSTEM),
  cannot(ADMIN, [READ], [ON.SESSION_LOGIN, ON.SESSION_SIGN_UP]),
  can(ATTENDEE, [UPDATE], ON.ATTENDEE, SYSTEM, OWN),
  can(ATTENDEE, [READ, DESTROY], ON.SESSION, SYSTEM, OWN),
];

/**
 * ANONYMOUS has no rule for files here; of the two more open sets, only the public one adds it.
 */
const files: readonly Rule[] = [
  can(ATTENDEE, [READ], ON.FILE, GROUPS.FILES),
  adminCanDoAnything(GROUPS.FILES),
  korvessaAdminCanDoAnything(GROUPS.FILES),
];

const widgets: readonly Rule[] = [
  adminCanDoAnything(WIDGETS),
  cannot(ANONYMOUS, [READ], ON.WIDGET_PRIVATE, undefined, SYSTEM_RULE),
  can(ATTENDEE, [READ], ON.WIDGET_PRIVATE, WIDGETS),
  korvessaAdminCanDoAnything(WIDGETS),
];

/**
 * These admin rules name no group, unlike those in the sections above. SYSTEM_RULE is spread last,
 * so its fields win over equal ones of the admin rule. The two refusals keep ADMIN from destroying
 * the account or the community; KORVESSA_ADMIN has no such refusal here.
 */
const closing: readonly Rule[] = [
  { ...adminCanDoAnything(), ...SYSTEM_RULE },
  cannot(ADMIN, [DESTROY], ON.ACCOUNT, undefined, SYSTEM_RULE),
  cannot(ADMIN, [DESTROY], ON.COMMUNITY, undefined, SYSTEM_RULE),
  korvessaAdminCanDoAnything(),
];

/** Only members see anything. The more open kinds of communities add to these rules. */
const privatePermissions: RuleSet = (communityId) => [
  ...people(communityId),
  ...messages,
  ...meetings(communityId),
  ...pages,
  ...organizations(communityId),
  ...system,
  ...files,
  ...polls,
  ...widgets,
  ...closing,
];

export default privatePermissions;
