import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { type CollectionName, COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SUPPORTING_FILE_KEYS } from "korvessa-utilities/constants/files";
import {
  GROUPS,
  type PermissionGroup,
  TARGET_ROLES,
  type TargetRole,
} from "korvessa-utilities/constants/permissions";
import { valuesOf } from "korvessa-utilities/constants/table";
import { acquaintances, hiddenPeople, ownPrivateMeetings } from "./acquaintances";
import { closedPages, closedWidgets, PLACE_OF_WIDGET } from "./closed-pages";
import { privateConversations } from "./conversations";
import { keptByNobody, keptForViewer, unpublishedRecordings } from "./kept-files";
import { valuesNamedIn } from "./named-values";
import { mayReadTarget, readableByRoles } from "./permitted";
import { withoutHiddenPlans } from "./plan-pictures";
import { ownCopies, receivedCampaigns, receivedRuns } from "./received-campaigns";
import { answersToPolls, askedByNow, ofSurveysAskedByNow, ofSurveysPreparedBy, preparedBy } from "./surveys";
import { openPlaces, ownTypedPlaces } from "./typed-places";
import { textsOf, type Viewer } from "./viewer";

const {
  CEU_CREDITS,
  ACCOUNTS,
  COMMUNICATION_CAMPAIGN_RUN_LOGS,
  COMMUNICATION_CAMPAIGN_RUNS,
  COMMUNICATION_CAMPAIGNS,
  COMMUNITIES,
  FILES,
  FILTERS,
  IMAGES,
  JOBS_RESULTS,
  LABEL_SETS,
  LABELS,
  LEADS,
  LINKS,
  MAPS,
  MAPS_FEATURES,
  MESSAGES,
  MESSAGES_FORUMS,
  MESSAGES_STATUSES,
  NATIVE_APPS_BUILD_METADATA,
  NOTIFICATIONS,
  OFFLINE_REMOVED_ITEMS,
  ORGANIZATIONS_TALK_NOW,
  SURVEYS,
  SURVEYS_ANSWERS,
  SURVEYS_INSTANCES,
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

/** The documents that a viewer may read, as a selector; `undefined`: none. What they ask for can spare looking at others. */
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
   * Of what is open, only that whose `field` names a document that they may read: by its id, or the field `by`. It must
   * also be `that`. Documents that are `unless` need to name none.
   */
  onlyWith?: Readonly<{
    field: string;
    of: CollectionName;
    by?: string;
    that?: Selector;
    unless?: Selector;
  }>;
  /** Fields that not everybody gets, but by which all may search: with ids of documents that they may read. */
  findableBy?: Readonly<Record<string, CollectionName>>;
  /** Of some documents everybody else gets only what visitors get, and of that all `without` some fields or `only` some. */
  inOutline?: Readonly<{ of: Condition; without?: readonly string[]; only?: readonly string[] }>;
  /** What is open besides, to this viewer. */
  also?: Condition;
  /** What is their own. */
  own?: Condition;
  /**
   * What an administrator reads besides, of documents that do not belong to the community: there they are nobody special.
   */
  administered?: Condition;
  evenFromAdministrators?: boolean;
}>;

const all: Condition = () => ({});

const thisAccount: Condition = ({ accountId }) => (accountId ? { _id: accountId } : undefined);

const ofViewer =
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
  ({ communityId, userId }) =>
    communityId ? readableByRoles({ communityId, userId, group }) : undefined;

/** Whether the community's own rules let the viewer read such things at all. */
const allowed =
  (target: TargetRole, group: PermissionGroup): Condition =>
  ({ communityId, userId }) =>
    communityId && mayReadTarget({ communityId, userId, group, target }) ? {} : undefined;

const readsPlans = allowed(TARGET_ROLES.MAP, GROUPS.MEETINGS);

const picturesForReader: Condition = (viewer, asked) =>
  withoutHiddenPlans(viewer.communityId, readsPlans(viewer, asked) !== undefined);

const forMembersOr =
  (condition: Condition): Condition =>
  (viewer, asked) =>
    viewer.isMember ? {} : condition(viewer, asked);

/** Files that name no roles are for all who may read files. */
const forOwnRoles: Condition = (viewer, asked) => {
  const forNobody = { "rolesIds.0": { $exists: false } };
  const permittedFiles = permitted(GROUPS.FILES)(viewer, asked);
  if (!permittedFiles) return forNobody;
  return Object.keys(permittedFiles).length > 0 ? { $or: [forNobody, permittedFiles] } : {};
};

const ofOwnBooth: Condition = ({ organizationId }) => (organizationId ? { organizationId } : undefined);

/** Whose of these they are, whichever. */
const either =
  (...conditions: readonly Condition[]): Condition =>
  (viewer, asked) => {
    const $or = conditions.flatMap((condition) => condition(viewer, asked) ?? []);
    return $or.length > 0 ? { $or } : undefined;
  };

const selfOrSupervisors: Condition = ({ userId }) => {
  if (!userId) return undefined;
  const isSupervisor = textsOf(USERS, { _id: userId, isSupervisor: true }, "_id").length > 0;
  return isSupervisor ? { $or: [{ _id: userId }, { isSupervisor: true }] } : { _id: userId };
};

/** Of the users who are asked for by their ids those who have a profile in the community. */
const usersWhoTakePart: Condition = ({ communityId }, asked) => {
  const named = { userId: { $in: valuesNamedIn(asked, "_id") ?? [] } };
  const here = { communityId, personId: { $in: textsOf(PEOPLE, named, "_id") }, removedAt: null };
  const present = { _id: { $in: textsOf(PEOPLE_PROFILES, here, "personId") } };
  return { _id: { $in: textsOf(PEOPLE, present, "userId") } };
};

/** The jobs that they have started say so in their data. */
const ofOwnJobs: Condition = ({ userId }, asked) => {
  if (!userId) return undefined;
  const ownJobs = { _id: { $in: valuesNamedIn(asked, "jobId") ?? [] }, "data.userId": userId };
  const jobsIds = getCollection("jobs")
    .find(ownJobs, { fields: { _id: 1 } })
    .documents()
    .map(({ _id }) => _id);
  return { jobId: { $in: jobsIds } };
};

const isPublic: Condition = () => ({ isPrivate: { $ne: true } });
const isVisible: Condition = () => ({ "membership.isVisible": { $ne: false } });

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
  [ACCOUNTS]: { within: "anywhere", open: thisAccount, administered: thisAccount },
  [COMMUNITIES]: { within: "account", open: all, administered: ({ communityId }) => ({ _id: communityId }) },
  [FILTERS]: { open: all },
  [IMAGES]: { open: picturesForReader },
  [LABELS]: { open: all },
  [LABEL_SETS]: { open: all },
  [LINKS]: { open: all },
  [NATIVE_APPS_BUILD_METADATA]: { open: all },
  [NAV_LINKS]: { open: all },
  [PAGE_ROUTES]: { open: all },
  [PAGES]: { open: all, inOutline: { of: closedPages, without: ["html"] } },
  [PERMISSIONS]: { open: all },
  [PERMISSIONS_ROLES]: { open: all },
  [PROFILES_ATTRIBUTES]: { open: ofSurveysAskedByNow("surveyId"), also: ofSurveysPreparedBy("surveyId") },
  [RESOURCES_LOCATIONS]: { open: openPlaces, also: ownTypedPlaces },
  [SITES]: { open: all },
  [STYLE_SETTINGS]: { open: all },
  [TERMS]: { open: all },
  [WIDGET_CONFIGS]: { open: all, inOutline: { of: closedWidgets, only: PLACE_OF_WIDGET } },

  // A private meeting is for those who take part in it.
  [MEETINGS]: {
    open: both(isPublic, permitted(GROUPS.MEETINGS)),
    also: ({ meetingsIds }) => (meetingsIds.length > 0 ? { _id: { $in: meetingsIds } } : undefined),
  },
  [MEETINGS_MEMBERSHIPS]: {
    open: ofVisiblePeople,
    onlyWith: { field: "meetingId", of: MEETINGS },
    also: ownPrivateMeetings,
    own: ofViewer("personId"),
  },
  [MEETINGS_ROLES]: { open: all },
  [MEETINGS_CALENDARS]: { open: all },
  [MEETINGS_TIME_SLOT_SETS]: { open: all },
  [CEU_CREDITS]: { own: ofViewer("personId") },
  [WANT_TO_MEET]: { own: ofViewer("requesterId") },
  [NOTES]: { own: ofViewer("personId"), evenFromAdministrators: true },

  // Whoever hides is seen by themselves, by administrators, and by those with whom they have to do.
  [PEOPLE_PROFILES]: {
    open: both(isVisible, permitted(GROUPS.PEOPLE_PROFILES)),
    also: acquaintances,
    own: ofViewer("personId"),
    findableBy: { meetingsIds: MEETINGS },
  },
  [PEOPLE]: {
    within: "account",
    open: all,
    onlyWith: { field: "_id", of: PEOPLE_PROFILES, by: "personId" },
    own: ofViewer("_id"),
  },
  [PEOPLE_DEVICES]: {
    own: ({ personId, communityId }) =>
      personId && communityId
        ? { playerId: { $in: textsOf(PEOPLE_PROFILES, { personId, communityId }, "playerIds") } }
        : undefined,
  },
  // Administrators see those who take part, and supervisors each other.
  [USERS]: { within: "anywhere", own: selfOrSupervisors, administered: usersWhoTakePart },

  [ORGANIZATIONS_PROFILES]: {
    open: both(isVisible, permitted(GROUPS.ORGANIZATIONS_PROFILES)),
    own: ({ organizationId }) => (organizationId ? { organizationId } : undefined),
  },
  [ORGANIZATIONS]: {
    within: "account",
    open: all,
    onlyWith: { field: "_id", of: ORGANIZATIONS_PROFILES, by: "organizationId" },
  },
  [ORGANIZATIONS_MEMBERSHIPS]: { open: ofVisiblePeople, also: ofOwnBooth, own: ofViewer("personId") },

  // Whoever has shown interest in a booth is known to its staff, not to other booths, nor to themselves as a lead.
  [LEADS]: { own: ofOwnBooth },
  [ORGANIZATIONS_TALK_NOW]: { own: either(ofViewer("personId"), ofViewer("responderId"), ofOwnBooth) },

  [FILES]: {
    open: both(allowed(TARGET_ROLES.FILE, GROUPS.FILES), forOwnRoles, keptByNobody),
    onlyWith: { field: "_meetingId", of: MEETINGS, unless: { _meetingId: null } },
    also: both(allowed(TARGET_ROLES.FILE, GROUPS.FILES), forOwnRoles, keptForViewer),
    // A session's page says that there is a recording before it is published.
    inOutline: {
      of: unpublishedRecordings,
      without: ["url", ...valuesOf(SUPPORTING_FILE_KEYS).map((key) => `supportingFiles.${key}`)],
    },
    own: ofViewer("personId"),
  },
  [MAPS]: { open: both(readsPlans, () => ({ visible: { $ne: false } })) },
  [MAPS_FEATURES]: { open: all, onlyWith: { field: "mapId", of: MAPS } },

  // A private message is for its author and recipients, and for the members of the private meeting where it stands.
  [MESSAGES_FORUMS]: {
    open: forMembersOr(allowed(TARGET_ROLES.MESSAGE_PUBLIC, GROUPS.MESSAGES)),
    onlyWith: { field: "meetingId", of: MEETINGS, unless: { meetingId: null } },
  },
  [MESSAGES]: {
    open: both(allowed(TARGET_ROLES.MESSAGE_PUBLIC, GROUPS.MESSAGES), isPublic),
    onlyWith: {
      field: "forumId",
      of: MESSAGES_FORUMS,
      that: { isPrivate: { $ne: true } },
      unless: { forumId: null },
    },
    also: privateConversations,
    evenFromAdministrators: true,
  },
  [MESSAGES_STATUSES]: { own: ofViewer("personId"), evenFromAdministrators: true },
  [NOTIFICATIONS]: { own: ofViewer("recipientPersonId"), evenFromAdministrators: true },

  // What a campaign has sent is for whom it was sent to.
  [COMMUNICATION_CAMPAIGN_RUN_LOGS]: { own: ownCopies },
  [COMMUNICATION_CAMPAIGN_RUNS]: { own: (viewer) => ({ _id: { $in: receivedRuns(viewer) } }) },
  [COMMUNICATION_CAMPAIGNS]: { own: (viewer) => ({ _id: { $in: receivedCampaigns(viewer) } }) },

  // A survey can wait for its meeting to begin, and its results can be for the speakers alone.
  [SURVEYS]: { open: ofSurveysAskedByNow("_id"), also: ofSurveysPreparedBy("_id") },
  [SURVEYS_INSTANCES]: {
    open: askedByNow,
    onlyWith: {
      field: "entityId",
      of: MEETINGS,
      unless: { entityCollectionName: { $ne: MEETINGS } },
    },
    inOutline: { of: () => ({ onlySpeakersCanViewResults: true }) },
    own: preparedBy,
  },
  [SURVEYS_ANSWERS]: { own: ofViewer("personId"), administered: answersToPolls },

  [JOBS_RESULTS]: { own: ofOwnJobs, evenFromAdministrators: true },
  /** Ids alone, which say nothing to whom has no such document. */
  [OFFLINE_REMOVED_ITEMS]: {
    within: "anywhere",
    open: ({ communityId, accountId }) =>
      communityId
        ? { $or: [{ communityId }, ...(accountId ? [{ accountId, communityId: null }] : [])] }
        : undefined,
    own: ofViewer("personId"),
    evenFromAdministrators: true,
  },
};

export const isPublished = (name: unknown): name is CollectionName =>
  typeof name === "string" && Object.hasOwn(RULES, name);
