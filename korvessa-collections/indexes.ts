/*
 * Declares one constant table, keyed by collection name, of the fields by which the store is to
 * find and order records; no query runs here. An entry uses up to four kinds: `value` and `unique`
 * hold lists of field paths, one inner list for each index, while `list` and `text` are flat lists
 * of paths. Short lists that recur, such as the one for figures to be counted, are constants put
 * in as they are. The lists of states are spread onto the end of a longer index instead, behind
 * the fields that narrow and order it. Dotted paths reach into nested objects, as in
 * `membership.isVisible`.
 */
import type { Indexes } from "korvessa-platform/collection/table";
import { type CollectionName, COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * The order of the two fields matters: a compound index is sorted by its first field and only
 * within that by its second. With the community fixed, its records therefore already lie in order
 * of `updatedAt` and need no sorting, whereas a search by `updatedAt` alone gains little from it.
 * Where a list is narrowed further, an entry of its own puts the narrower field in front, as
 * `organizationId`, `communityId`, `updatedAt` does for leads. Many collections hold this very
 * array, not a copy, so a change here changes the index of each of them.
 */
const latestOfCommunity = ["communityId", "updatedAt"];

/** Figures that are out of date are looked for every minute. */
const toBeCounted = ["needsToBeCounted"];

/** What records are found by when people type a text. */
const searched = ["_searchCache.value", "name"];

/** What leaves meetings out of lists. The store then counts a list without reading its documents. */
const MEETING_STATES = ["isPrivate", "isChildTradeShow", "canceledAt", "removedAt", "_endsAt"];

/** The same for the copies of a campaign, which are counted by whom they have reached. */
const COPY_STATES = [
  "emailSent",
  "pushSent",
  "bulletinSent",
  "notificationSent",
  "emailDelivered",
  "pushDelivered",
  "bulletinDelivered",
];

/** The same for people. */
const PROFILE_STATES = ["membership.isVisible", "membership.isKorvessaAdmin", "removedAt"];

/**
 * The indexes of each collection, as its named queries need them. What is rare stands before the community, and both
 * together, since the store takes the index that fits more conditions; then comes the order.
 */
const indexes: Readonly<Partial<Record<CollectionName, Indexes>>> = {
  [COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS]: {
    value: [
      ["communityId", "orderableStatus", "updatedAt"],
      ["communityId", "isSystem", "status"],
      ["status"],
      // What goes is looked for in what was told of it.
      ["notificationData.leadId"],
      ["notificationData.meetingId"],
      ["notificationData.membershipId"],
      ["notificationData.messageId"],
      ["notificationData.talkNowId"],
    ],
  },
  [COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGN_RUNS]: {
    value: [latestOfCommunity, ["campaignId", "communityId"]],
  },
  [COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGN_RUN_LOGS]: {
    value: [
      ["communityId"],
      ["campaignRunId", "communityId", ...COPY_STATES],
      ["profileId", "communityId", "completedAt"],
    ],
  },
  [COLLECTIONS_NAMES.COMMUNICATION_CONTENT_LAYOUTS]: { value: [latestOfCommunity] },
  [COLLECTIONS_NAMES.COMMUNITIES]: {
    value: [["updatedAt"], ["accountId", "updatedAt"], ["slug"], ["domain"], toBeCounted],
    text: searched,
  },
  [COLLECTIONS_NAMES.IMPORT_JOBS]: { value: [latestOfCommunity] },
  [COLLECTIONS_NAMES.IMPORT_RUNS]: { value: [["importJobId"]] },
  [COLLECTIONS_NAMES.IMPORT_RUN_IMAGE_DOWNLOADS]: { value: [["importRunId", "communityId"]] },
  [COLLECTIONS_NAMES.IMPORT_RUN_LOGS]: { value: [["importRunId", "communityId"]] },
  [COLLECTIONS_NAMES.ELASTIC_SEARCH_SYNC_QUEUE]: { value: [["createdAt"]] },
  [COLLECTIONS_NAMES.FILES]: {
    value: [latestOfCommunity, ["_meetingId", "communityId"], ["_organizationId", "communityId"]],
    list: ["workflows.jobId"],
  },
  [COLLECTIONS_NAMES.FILE_ACCESS_LOGS]: { value: [latestOfCommunity] },
  [COLLECTIONS_NAMES.FILTERS]: { value: [["communityId", "target"]], list: ["widgetConfigIds"] },
  [COLLECTIONS_NAMES.GAMES_SCORES]: { value: [latestOfCommunity, ["profileId", "communityId", "updatedAt"]] },
  [COLLECTIONS_NAMES.IMAGES]: { value: [latestOfCommunity] },
  [COLLECTIONS_NAMES.JOBS_RESULTS]: {
    value: [
      ["communityId", "type", "updatedAt"],
      ["jobId", "communityId"],
    ],
  },
  [COLLECTIONS_NAMES.LABELS]: {
    value: [
      latestOfCommunity,
      ["communityId", "usedCount"],
      ["labelSetId", "communityId", "usedCount"],
      toBeCounted,
    ],
  },
  [COLLECTIONS_NAMES.LABEL_SETS]: { value: [latestOfCommunity] },
  [COLLECTIONS_NAMES.LEADS]: {
    value: [latestOfCommunity, ["organizationId", "communityId", "updatedAt"], ["personId", "communityId"]],
    list: ["staffMet.meetingId"],
    text: searched,
  },
  [COLLECTIONS_NAMES.LINKS]: { value: [["communityId"]] },
  [COLLECTIONS_NAMES.MAPS]: { value: [latestOfCommunity] },
  [COLLECTIONS_NAMES.MAPS_FEATURES]: {
    value: [latestOfCommunity, ["mapId", "communityId"], ["locationId", "communityId"]],
  },
  [COLLECTIONS_NAMES.MEETINGS]: {
    value: [
      latestOfCommunity,
      ["communityId", "startsAt"],
      ["communityId", "isTalkNow"],
      ["communityId", "parentId", "startsAt", "name", ...MEETING_STATES],
      ["parentId"],
      ["locationId"],
      ["externalId", "communityId"],
      ["enabledForZEMLO", "_endsAt"],
    ],
    list: ["organizationIds", "filesIds", "labelsIds"],
    text: searched,
  },
  [COLLECTIONS_NAMES.CEU_CREDITS]: { value: [["communityId"], ["personId", "communityId", "updatedAt"]] },
  [COLLECTIONS_NAMES.MEETINGS_ROLES]: { value: [latestOfCommunity] },
  [COLLECTIONS_NAMES.MEETINGS_TIME_SLOT_SETS]: { value: [["communityId", "startsAt"]] },
  [COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS]: {
    // Thousands have the same role: whoever looks for it knows the meeting or the person too.
    value: [latestOfCommunity, ["meetingId", "communityId", "updatedAt"], ["personId", "communityId"]],
  },
  [COLLECTIONS_NAMES.WANT_TO_MEET]: {
    value: [
      ["communityId", "order"],
      ["requesterId", "communityId", "order"],
      ["requesteeId", "communityId"],
    ],
  },
  [COLLECTIONS_NAMES.MESSAGES]: {
    value: [
      latestOfCommunity,
      ["forumId", "communityId", "parentId", "isPinned", "lastActivityAt", "isPrivate"],
      ["parentId", "communityId"],
      ["postId", "communityId"],
      ["authorId", "communityId"],
    ],
    list: ["recipientsIds"],
    text: searched,
  },
  [COLLECTIONS_NAMES.MESSAGES_FORUMS]: {
    value: [latestOfCommunity, ["meetingId", "communityId"], ["organizationId", "communityId"]],
  },
  [COLLECTIONS_NAMES.MESSAGES_STATUSES]: {
    value: [
      ["messageId", "personId"],
      ["personId", "communityId"],
    ],
  },
  [COLLECTIONS_NAMES.METRICS]: { value: [latestOfCommunity, ["communityId", "type"]] },
  [COLLECTIONS_NAMES.NAV_LINKS]: { value: [latestOfCommunity, ["widgetConfigId", "communityId"]] },
  [COLLECTIONS_NAMES.NOTES]: { value: [latestOfCommunity, ["personId", "communityId", "updatedAt"]] },
  [COLLECTIONS_NAMES.NOTIFICATIONS]: {
    value: [
      ["recipientPersonId", "communityId", "createdAt"],
      ["messageData.messageId"],
      ["campaignData.campaignId"],
    ],
  },
  [COLLECTIONS_NAMES.OFFLINE_REMOVED_ITEMS]: {
    value: [
      ["accountId", "createdAt"],
      ["communityId", "createdAt"],
      ["personId", "communityId", "createdAt"],
    ],
  },
  [COLLECTIONS_NAMES.ORGANIZATIONS]: { list: ["filesIds"] },
  [COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES]: {
    value: [
      latestOfCommunity,
      ["communityId", "name", "removedAt", "membership.isVisible"],
      ["organizationId", "communityId"],
      ["membership.externalId", "communityId"],
      ["locationId"],
      toBeCounted,
    ],
    list: ["labelsIds"],
    text: searched,
  },
  [COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS]: {
    value: [["communityId"], ["organizationId", "communityId"], ["personId", "communityId"]],
  },
  [COLLECTIONS_NAMES.ORGANIZATIONS_TALK_NOW]: {
    value: [
      latestOfCommunity,
      ["organizationId", "communityId"],
      ["personId", "communityId"],
      ["responderId", "communityId"],
      toBeCounted,
    ],
  },
  [COLLECTIONS_NAMES.PAGES]: { value: [["communityId", "createdAt"]] },
  [COLLECTIONS_NAMES.PAGE_ROUTES]: { value: [latestOfCommunity, ["pageId", "communityId"]] },
  [COLLECTIONS_NAMES.PASSWORD_RESET_TOKENS]: { value: [["token"]] },
  [COLLECTIONS_NAMES.PEOPLE]: {
    value: [["accountId", "updatedAt"], ["userId"], ["emailHash"]],
    text: ["firstName", "lastName"],
  },
  [COLLECTIONS_NAMES.PEOPLE_PROFILES]: {
    value: [
      latestOfCommunity,
      ["communityId", "lastName", ...PROFILE_STATES],
      ["communityId", "points"],
      ["membership.isVisible", "communityId"],
      ["membership.externalId", "communityId"],
      ["staffOrganizationId", "communityId", "updatedAt"],
      toBeCounted,
    ],
    unique: [["personId", "communityId"]],
    list: ["labelsIds", "rolesIds", "meetingsIds", "eventPlayerIds"],
    text: [...searched, "firstName", "lastName"],
  },
  [COLLECTIONS_NAMES.PERMISSIONS]: { value: [["communityId"]], list: ["sourceIds"] },
  [COLLECTIONS_NAMES.PERMISSIONS_ROLES]: { value: [["communityId", "name"], ["labelId"]] },
  [COLLECTIONS_NAMES.PROFILES_ATTRIBUTES]: { value: [latestOfCommunity] },
  [COLLECTIONS_NAMES.RESOURCES_LOCATIONS]: { value: [["communityId", "name"]], text: searched },
  [COLLECTIONS_NAMES.SITES]: { value: [["communityId", "createdAt"]] },
  [COLLECTIONS_NAMES.STYLE_SETTINGS]: { value: [latestOfCommunity, ["communityId", "type"]] },
  [COLLECTIONS_NAMES.SURVEYS]: { value: [latestOfCommunity] },
  [COLLECTIONS_NAMES.SURVEYS_ANSWERS]: {
    value: [
      latestOfCommunity,
      ["surveyInstanceId", "communityId", "removedAt", "updatedAt"],
      ["surveyId", "communityId", "removedAt", "updatedAt"],
      ["personId", "communityId"],
    ],
  },
  [COLLECTIONS_NAMES.SURVEYS_INSTANCES]: {
    value: [latestOfCommunity, ["entityId", "communityId"], ["surveyId", "communityId"]],
  },
  // Figures ask for events of one type within a time.
  [COLLECTIONS_NAMES.SYSTEM_EVENTS]: { value: [["communityId", "type", "eventDate"]] },
  [COLLECTIONS_NAMES.TASK_COMPLETIONS]: { unique: [["communityId", "taskId"]] },
  [COLLECTIONS_NAMES.TERMS]: { value: [latestOfCommunity] },
  [COLLECTIONS_NAMES.TIMESTAMP_BUNDLES]: { unique: [["communityId", "bundle"]] },
  [COLLECTIONS_NAMES.USERS]: {
    value: [["accountId"], ["username"], ["isSupervisor", "updatedAt"]],
    list: ["emails.address", "services.identities"],
  },
  [COLLECTIONS_NAMES.WIDGET_CONFIGS]: {
    value: [
      latestOfCommunity,
      ["pageId", "communityId"],
      ["containerId", "communityId"],
      ["styleSettingId", "communityId"],
      ["attributeId"],
      ["communityId", "widgetType"],
    ],
    list: ["childrenIds"],
  },
};

/**
 * Whoever reads this must allow for gaps: the table is partial, so a collection without an entry
 * gives undefined, and an entry may lack any kind, as organizations have only `list` and task
 * completions only `unique`. A wrong collection name fails to compile, but the shared constants
 * are plain strings, so a renamed field has to be followed here by hand. Spreading makes some
 * indexes long: the meetings one that starts with `communityId`, `parentId` has 4 fields of its
 * own and 5 states, 9 in all. A `unique` pair binds only as a pair: one person may have profiles
 * in two communities, but not two in one.
 */
export default indexes;
