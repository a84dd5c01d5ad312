/*
 * Sample documents and expected results for the query builders of meetings and their related
 * collections. Each entry joins a collection, the module whose queries run against it, documents
 * under short keys, and `finds` rows. A row holds a query name such as "search" for `bySearch`,
 * the params, and the keys of the documents expected back. `false` stands where a needed param is
 * missing or has the wrong shape, which differs from `[]`, a valid query that matches nothing. Ids
 * come from `idOf` with a document's key, so renaming a key means changing the ids that refer to
 * it.
 */
import * as meetings from "korvessa-collections/query-builders/meetings";
import * as ceuCredits from "korvessa-collections/query-builders/meetings/ceu-credits";
import * as memberships from "korvessa-collections/query-builders/meetings/memberships";
import * as roles from "korvessa-collections/query-builders/meetings/roles";
import * as timeSlotSets from "korvessa-collections/query-builders/meetings/time-slot-sets";
import { queryBuilders as wantToMeet } from "korvessa-collections/query-builders/meetings/want-to-meet";
import { type QueryCases, day, idOf, twin } from "korvessa-collections/query-builders/query-cases";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * One organization and three people. Ids carry no kind, so `ada` also serves as the `locationId`
 * of `opening`, `call` and `canceled`. In the memberships `bob` has both a speaker and an attendee
 * entry, which lets the agenda rows tell his own memberships from those matched by role.
 */
const [acme, ada, bob, eve] = [idOf("acme"), idOf("ada"), idOf("bob"), idOf("eve")];
/**
 * Role ids. `speaker` must match the key of a document in the roles entry, since the "id" and
 * "ids" rows there look it up. `host` has no such document and only links `panel` to the
 * `canRolesIds` row.
 */
const [speaker, attendee, host] = [idOf("speaker"), idOf("attendee"), idOf("host")];
/**
 * Meeting ids, each equal to a document key below. `opening` is the parent of `workshop` and
 * `fair` the parent of `booth`, so those two children are what the `parentId`, `withChildren` and
 * `isChildTradeShow` rows tell apart. `opening` and `panel` are also the meetings that the
 * memberships belong to.
 */
const [opening, panel, fair, secret] = [idOf("opening"), idOf("panel"), idOf("fair"), idOf("secret")];
/**
 * The Unix epoch, so `past` has ended whatever the clock says. The `hideEndedMeetings` rows depend
 * on this, and they also need the `day` values to count as not yet over: `opening` and `panel` end
 * at `day(1, 10)` and are still expected. `fair` has no `_endsAt` and is kept too.
 */
const longAgo = new Date(0);

/**
 * Gives a whole params object, ready to pass or to spread beside other params. `more` is spread
 * last, so it can replace the comparator as well as add keys: `byId(secret, { comparator: "$ne"
 * })` yields field `_id`, the secret id and `$ne`, and the row then expects only the public
 * meetings. An array value asks for several ids at once.
 */
const byId = (value: string | string[], more = {}) => ({
  searchBy: [{ field: "_id", value, comparator: "$eq", ...more }],
});
/**
 * Gives only the `searchBy` array, unlike `byId`, so it fits next to other params. The match is
 * expected to ignore case: "pa" fits both "panel" and "Past", and "work" finds "Workshop". With
 * `hideEndedMeetings` the "pa" row keeps just `panel`, which shows that a disjunctive search must
 * not bring an ended meeting back.
 */
const nameHas = (value: string) => [{ field: "name", value, comparator: "$regex", disjunctive: true }];

/**
 * Two documents share a start, and `opening` is expected before `panel`. With `ignoreIsPrivate`
 * the list runs past, opening, panel, fair, secret, call, so `skip: 3` leaves the last three. The
 * lowercase name of `panel` matters: descending by name, "Past" comes first only if case is
 * ignored. `twin` results appear where a builder has no community filter, as in `byMeeting`,
 * `byMeetingId` and the want-to-meet `byIds`; adding one would break those rows. The roles
 * "community" row returns all four despite `limit: 1`, since that query only sorts, while
 * "searchForApi" pages and gives `declined`.
 */
export const meetingsCases: readonly QueryCases[] = [
  {
    collection: COLLECTIONS_NAMES.MEETINGS,
    queries: meetings,
    documents: {
      panel: { name: "panel", startsAt: day(1, 9), _endsAt: day(1, 10), isPrivate: false, rolesIds: [host] },
      opening: { name: "Opening", startsAt: day(1, 9), _endsAt: day(1, 10), locationId: ada },
      past: { name: "Past", startsAt: longAgo, _endsAt: longAgo, organizationIds: [acme] },
      fair: { name: "Fair", startsAt: day(2), isTradeShow: true, updatedAt: day(1) },
      secret: { name: "Secret", startsAt: day(3), isPrivate: true },
      call: { name: "Call", startsAt: day(4), isPrivate: true, isTalkNow: true, locationId: ada },
      canceled: { name: "Canceled", startsAt: day(1), canceledAt: day(1), locationId: ada },
      gone: { name: "Gone", startsAt: day(1), removedAt: day(1), updatedAt: day(3) },
      workshop: { name: "Workshop", startsAt: day(1, 9), parentId: opening },
      booth: { name: "Booth", parentId: fair, isChildTradeShow: true, organizationIds: [acme] },
    },
    finds: [
      ["search", {}, ["past", "opening", "panel", "fair"]],
      ["search", { sortBy: [{ field: "name", order: -1 }], limit: 2 }, ["past", "panel"]],
      ["search", { isPrivate: false }, ["past", "opening", "panel", "fair"]],
      ["search", { isPrivate: true }, ["secret", "call"]],
      ["search", { ignoreIsPrivate: true, skip: 3 }, ["fair", "secret", "call"]],
      ["search", { isPrivate: { $ne: 1 } }, false],
      // Who knows a meeting's id finds it, and no other private one.
      ["search", byId(secret), ["secret"]],
      ["search", byId([secret, panel]), ["panel", "secret"]],
      ["search", { ...byId(secret), isPrivate: false }, []],
      ["search", byId(""), ["past", "opening", "panel", "fair"]],
      ["search", byId(secret, { comparator: "$ne" }), ["past", "opening", "panel", "fair"]],
      ["search", byId("a", { fieldKey: "searchAll" }), ["past", "panel", "fair"]],
      ["search", { ids: [panel], includeIds: [fair, secret] }, ["panel", "fair"]],
      ["search", { ids: [], includeIds: [] }, []],
      ["search", { ids: [], excludeIds: [panel, fair] }, ["past", "opening"]],
      ["search", { parentId: opening }, ["workshop"]],
      ["search", { withChildren: true, includeIds: [idOf("workshop"), panel] }, ["panel", "workshop"]],
      ["search", { organizationId: acme }, ["past"]],
      ["search", { organizationId: acme, isChildTradeShow: true }, ["booth"]],
      ["search", { parentId: opening, isChildTradeShow: true }, []],
      ["search", { canRolesIds: [host] }, ["panel"]],
      // What has ended stays out, whatever is typed.
      ["search", { hideEndedMeetings: true, searchBy: nameHas("pa") }, ["panel"]],
      ["search", { hideEndedMeetings: true }, ["opening", "panel", "fair"]],
      ["searchForApi", { hideEndedMeetings: true, includeIds: [] }, ["past", "opening", "panel", "fair"]],
      ["searchForApi", { searchBy: nameHas("work"), parentId: opening }, ["workshop"]],
      ["community", {}, ["gone", "fair", "panel", "opening", "past", "secret", "call"]],
      ["community", { findWithinRange: [{ field: "startsAt", gte: day(4) }] }, ["call"]],
      ["community", { isChildTradeShow: true }, ["booth"]],
      ["ids", { ids: [secret, idOf("canceled"), idOf("workshop"), idOf("booth")] }, ["secret", "workshop"]],
      ["ids", {}, false],
      ["id", { id: idOf("canceled") }, ["canceled"]],
      ["locationIds", { locationIds: [ada], matchNothing: true }, []],
      ["selection", { mode: "total", excluded: [fair], isPrivate: true, searchBy: nameHas("e") }, ["secret"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.CEU_CREDITS,
    queries: ceuCredits,
    documents: {
      first: { personId: ada, credits: 1, updatedAt: day(1) },
      second: { personId: ada, credits: 2, updatedAt: day(2) },
      other: { personId: bob, credits: 2, updatedAt: day(2) },
    },
    finds: [
      ["personId", { personId: ada }, ["second", "first"]],
      ["personId", {}, false],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.MEETINGS_ROLES,
    queries: roles,
    documents: {
      attendee: { key: "attendee", isSystem: true, updatedAt: day(5) },
      declined: { key: "declined", isSystem: true, updatedAt: day(4), hideOnDetails: true },
      speaker: { key: "speaker", isSystem: false, updatedAt: day(3), enabledForWebinarPanelist: true },
      chair: { key: "chair", updatedAt: day(2), enabledForWebinarHost: true, hideOnDetails: false },
    },
    finds: [
      ["community", { limit: 1, skip: 1 }, ["attendee", "declined", "speaker", "chair"]],
      ["community", { isSystem: false }, ["attendee", "speaker", "chair"]],
      ["community", { isSystem: true }, ["attendee", "declined"]],
      ["community", { enabledForWebinarPanelist: true, enabledForWebinarHost: true }, ["speaker", "chair"]],
      ["community", { enabledForWebinarPanelist: false }, ["attendee", "declined", "chair"]],
      ["community", { isSystem: true, enabledForWebinarHost: true }, ["attendee", "declined", "chair"]],
      ["community", { hideOnDetails: false }, ["attendee", "speaker", "chair"]],
      ["community", { hideOnDetails: true }, ["attendee", "declined", "speaker"]],
      ["community", { includeKeys: ["speaker", "chair"], excludeKeys: ["chair"] }, ["speaker"]],
      ["searchForApi", { limit: 1, skip: 1 }, ["declined"]],
      ["id", { id: speaker }, ["speaker"]],
      ["ids", { ids: [speaker] }, ["speaker"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.MEETINGS_TIME_SLOT_SETS,
    queries: timeSlotSets,
    documents: {
      noon: { startsAt: day(1, 12), endsAt: day(1, 14) },
      morning: { startsAt: day(1, 8), endsAt: day(1, 12) },
      night: { startsAt: day(1, 22), endsAt: day(2, 2) },
    },
    finds: [
      ["community", { startOfDay: day(1), endOfDay: day(2) }, ["morning", "noon"]],
      ["community", { startOfDay: day(2) }, ["morning", "noon", "night"]],
      ["community", { startOfDay: "some day" }, false],
      ["id", { id: idOf("noon") }, ["noon"]],
      ["ids", { ids: [idOf("noon")] }, ["noon"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS,
    queries: memberships,
    documents: {
      adaSpeaks: { meetingId: panel, personId: ada, rolesIds: [speaker, attendee], updatedAt: day(1) },
      bobSpeaks: { meetingId: opening, personId: bob, rolesIds: [speaker], updatedAt: day(2) },
      bobListens: {
        meetingId: panel,
        personId: bob,
        rolesIds: [attendee],
        visibleOnContainer: true,
        updatedAt: day(3),
      },
      eveListens: { meetingId: panel, personId: eve, rolesIds: [attendee], updatedAt: day(4) },
      gone: { meetingId: panel, personId: eve, removedAt: day(4), updatedAt: day(5) },
    },
    finds: [
      [
        "agenda",
        { personId: bob, rolesIds: [speaker], meetingIds: [panel, opening] },
        ["adaSpeaks", "bobSpeaks", "bobListens"],
      ],
      ["agenda", { personId: bob, rolesIds: [], meetingIds: [panel] }, ["bobListens"]],
      ["agenda", { rolesIds: [speaker], meetingIds: [panel] }, false],
      ["agenda", { personId: bob, rolesIds: [speaker] }, false],
      [
        "meeting",
        { meetingIds: [panel, opening], rolesIds: [speaker] },
        ["adaSpeaks", "bobSpeaks", twin("adaSpeaks"), twin("bobSpeaks")],
      ],
      ["meeting", { meetingIds: [opening] }, ["bobSpeaks", twin("bobSpeaks")]],
      ["meeting", { rolesIds: [speaker] }, false],
      ["meetingId", { meetingId: opening }, ["bobSpeaks", twin("bobSpeaks")]],
      ["owner", { personId: bob, meetingIds: [panel] }, ["bobListens"]],
      ["owner", { personId: bob, meetingIds: [] }, []],
      ["owner", { meetingIds: [panel] }, false],
      ["personId", { personId: ada }, ["adaSpeaks"]],
      ["peopleIds", { peopleIds: [ada, eve] }, ["adaSpeaks", "eveListens", "gone"]],
      ["rolesIds", { rolesIds: [speaker] }, ["adaSpeaks", "bobSpeaks"]],
      ["search", { meetingId: panel }, ["eveListens", "bobListens", "adaSpeaks"]],
      ["search", { meetingId: panel, visibleOnContainer: true }, ["bobListens"]],
      ["search", {}, false],
      ["searchForApi", { rolesIds: [attendee], limit: 2 }, ["eveListens", "bobListens"]],
      ["searchForApi", { meetingId: opening }, ["bobSpeaks"]],
      ["selection", { mode: "total", limit: 2 }, ["gone", "eveListens"]],
      ["selection", { selected: [idOf("gone")] }, ["gone"]],
      ["id", { id: idOf("gone") }, ["gone"]],
      ["ids", { ids: [idOf("gone")] }, ["gone"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.WANT_TO_MEET,
    queries: wantToMeet,
    documents: {
      last: { requesterId: ada, requesteeId: eve, order: 2 },
      first: { requesterId: ada, requesteeId: bob, order: 0 },
      other: { requesterId: eve, requesteeId: bob, order: 1 },
    },
    finds: [
      ["personId", { personId: ada }, ["first", "last"]],
      ["personId", { personId: ada, sortBy: [{ field: "order", order: -1 }] }, ["last", "first"]],
      ["requestee", { requesteeId: bob }, ["first", "other"]],
      ["requestee", {}, ["first", "other", "last"]],
      ["search", { personId: ada, requesteeId: bob }, ["first"]],
      ["id", { id: idOf("last") }, ["last"]],
      ["ids", { communityId: undefined, ids: [idOf("last"), idOf(twin("first"))] }, [twin("first"), "last"]],
    ],
  },
];
