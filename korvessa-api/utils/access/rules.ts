import type { Selector } from "korvessa-platform/documents/types";
import { readableRoles } from "korvessa-collections/collections/permissions/readable-roles";
import { subjectOf } from "korvessa-collections/collections/permissions/subject";
import findByRoles from "korvessa-collections/param-builders/find-by-roles-builder";
import { type CollectionName, COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { GROUPS, type PermissionGroup } from "korvessa-utilities/constants/permissions";
import { SharedAnswer } from "./shared-answer";
import { textsOf, type Viewer } from "./viewer";

const {
  CEU_CREDITS,
  ACCOUNTS,
  COMMUNITIES,
  FILTERS,
  IMAGES,
  NAV_LINKS,
  PAGE_ROUTES,
  PAGES,
  PERMISSIONS,
  PERMISSIONS_ROLES,
  SITES,
  STYLE_SETTINGS,
  TERMS,
  USERS,
  WIDGET_CONFIGS,
  MEETINGS,
  MEETINGS_CALENDARS,
  MEETINGS_MEMBERSHIPS,
  MEETINGS_ROLES,
  MEETINGS_TIME_SLOT_SETS,
  NOTES,
  ORGANIZATIONS,
  ORGANIZATIONS_MEMBERSHIPS,
  ORGANIZATIONS_PROFILES,
  PEOPLE,
  PEOPLE_DEVICES,
  PEOPLE_PROFILES,
  PROFILES_ATTRIBUTES,
  RESOURCES_LOCATIONS,
  WANT_TO_MEET,
} = COLLECTIONS_NAMES;

/** The documents that a viewer may read, as a selector; `undefined`: none. What he asks for can spare looking at others. */
export type Condition = (viewer: Viewer, asked: Selector) => Selector | undefined;

/**
 * Who may read the documents of one collection. An administrator of the community reads all of them there, unless
 * the rule says `evenFromAdministrators`. How many fields somebody gets is in the schema: as the owner of `own`
 * documents, else as an administrator, a member or a visitor. What a schema does not open stays closed, and what is
 * marked as removed nobody reads.
 */
export type Rule = Readonly<{
  /** To whom documents belong. Without it to the community; nobody reads those of another one. */
  within?: "account" | "anywhere";
  /** What is open to all. It should name no person, so that all who watch share one live query. */
  open?: Condition;
  /**
   * Of what is open, only that whose `field` names a document that he may read: by its id, or the field `by`. It must
   * also be `that`. Documents that are `unless` need to name none.
   */
  onlyWith?: Readonly<{
    field: string;
    of: CollectionName;
    by?: string;
    that?: Selector;
    unless?: Selector;
  }>;
  /** Of these documents everybody else gets only what visitors get. */
  inOutline?: Selector;
  /** What is open besides, to this viewer. */
  also?: Condition;
  /** What is his own. */
  own?: Condition;
  evenFromAdministrators?: boolean;
}>;

const all: Condition = () => ({});

const his =
  (field: string): Condition =>
  ({ personId }) =>
    personId ? { [field]: personId } : undefined;

const both =
  (...conditions: readonly Condition[]): Condition =>
  (viewer, asked) => {
    const found = conditions.map((condition) => condition(viewer, asked));
    const present = found.filter((selector) => selector !== undefined);
    return present.length === found.length ? Object.assign({}, ...present) : undefined;
  };

/** What the community's own rules let the viewer's roles read. */
const permitted =
  (group: PermissionGroup): Condition =>
  ({ communityId, userId }) => {
    if (!communityId) return undefined;
    const roles = readableRoles(subjectOf(userId, communityId), communityId, group);
    return roles.matchNothing ? undefined : findByRoles(roles) || undefined;
  };

const isPublic: Condition = () => ({ isPrivate: { $ne: true } });
const isVisible: Condition = () => ({ "membership.isVisible": { $ne: false } });

const hiddenPeople = new SharedAnswer((communityId: string) =>
  textsOf(PEOPLE_PROFILES, { communityId, "membership.isVisible": false }, "personId"),
);

/** What names nobody who hides. */
const ofVisiblePeople: Condition = ({ communityId }) => {
  const hidden = communityId ? hiddenPeople.of(communityId) : [];
  return hidden.length > 0 ? { personId: { $nin: hidden } } : {};
};

/**
 * Every collection that leaves the server, with who may read it. Publications, counts and methods that answer with
 * documents find them by this table; the change feed carries only collections that are open to all. A collection
 * that is missing here is not published.
 */
export const RULES: Readonly<Partial<Record<CollectionName, Rule>>> = {
  // What an event is made of, and every screen reads.
  [ACCOUNTS]: { within: "anywhere", open: ({ accountId }) => (accountId ? { _id: accountId } : undefined) },
  [COMMUNITIES]: { within: "account", open: all },
  [FILTERS]: { open: all },
  [IMAGES]: { open: all },
  [NAV_LINKS]: { open: all },
  [PAGE_ROUTES]: { open: all },
  [PAGES]: { open: all },
  [PERMISSIONS]: { open: all },
  [PERMISSIONS_ROLES]: { open: all },
  [PROFILES_ATTRIBUTES]: { open: all },
  [RESOURCES_LOCATIONS]: { open: all },
  [SITES]: { open: all },
  [STYLE_SETTINGS]: { open: all },
  [TERMS]: { open: all },
  [WIDGET_CONFIGS]: { open: all },

  // A private meeting is for those who take part in it.
  [MEETINGS]: {
    open: both(isPublic, permitted(GROUPS.MEETINGS)),
    also: ({ meetingsIds }) => (meetingsIds.length > 0 ? { _id: { $in: meetingsIds } } : undefined),
  },
  [MEETINGS_MEMBERSHIPS]: {
    open: ofVisiblePeople,
    onlyWith: { field: "meetingId", of: MEETINGS },
    own: his("personId"),
  },
  [MEETINGS_ROLES]: { open: all },
  [MEETINGS_CALENDARS]: { open: all },
  [MEETINGS_TIME_SLOT_SETS]: { open: all },
  [CEU_CREDITS]: { own: his("personId") },
  [WANT_TO_MEET]: { own: his("requesterId") },
  [NOTES]: { own: his("personId"), evenFromAdministrators: true },

  // Whoever hides is seen by himself and by administrators.
  [PEOPLE_PROFILES]: { open: both(isVisible, permitted(GROUPS.PEOPLE_PROFILES)), own: his("personId") },
  [PEOPLE]: {
    within: "account",
    open: all,
    onlyWith: { field: "_id", of: PEOPLE_PROFILES, by: "personId" },
    own: his("_id"),
  },
  [PEOPLE_DEVICES]: {
    own: ({ personId, communityId }) =>
      personId && communityId
        ? { playerId: { $in: textsOf(PEOPLE_PROFILES, { personId, communityId }, "playerIds") } }
        : undefined,
  },
  [USERS]: { within: "anywhere", own: ({ userId }) => (userId ? { _id: userId } : undefined) },

  [ORGANIZATIONS_PROFILES]: {
    open: both(isVisible, permitted(GROUPS.ORGANIZATIONS_PROFILES)),
    own: ({ organizationId }) => (organizationId ? { organizationId } : undefined),
  },
  [ORGANIZATIONS]: {
    within: "account",
    open: all,
    onlyWith: { field: "_id", of: ORGANIZATIONS_PROFILES, by: "organizationId" },
  },
  [ORGANIZATIONS_MEMBERSHIPS]: { open: ofVisiblePeople, own: his("personId") },
};
