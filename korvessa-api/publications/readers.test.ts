/*
 * Fills one event with forums, messages, files, maps and surveys, connects a visitor and one
 * client for each role, and checks which documents the publications send to whom. Stored documents
 * get readable names, so a table of cases can list as words what each kind of reader should
 * receive. The tests share the event and mostly the same clients, and their order matters: the
 * search through received frames relies on the table having run, and later tests build on
 * subscriptions and changes left by earlier ones. The last table follows open pages for the same
 * cases through single changes.
 */
import { afterAll, expect, test, vi } from "vitest";
import "korvessa-api/publications";
import { OpenPages } from "korvessa-api/publications/testing/open-pages";
import { type Role, ROLES, TestEvent } from "korvessa-api/utils/testing/event";
import { type Fields, isFields, stringify } from "korvessa-platform/ejson";
import type { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { randomId } from "korvessa-platform/random";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { mapValues } from "korvessa-vendor/lodash";

const event = await TestEvent.start();
afterAll(() => event.stop());
// Visitors see the agenda and the maps; messages and files are for members.
event.openToAll();
event.allow({ can: CRUD.READ, target: TARGET_ROLES.MESSAGE_PUBLIC, group: GROUPS.MESSAGES });
event.allow({ can: CRUD.READ, target: TARGET_ROLES.FILE, group: GROUPS.FILES });

const { accountId, communityId, organizationId, people } = event;
const { member, otherMember, staff } = people;
const C = COLLECTIONS_NAMES;

/** Short names for what is stored, by id. */
const names = new Map<string, string>();
/**
 * The guillemets let a later search of the raw frames look for «hi» without being met by a longer
 * word that contains those letters. Given fields are spread last and win: a survey brings its own
 * _id that way, and the account's removal replaces communityId with undefined.
 */
const store = (name: string, collection: string, fields: object = {}): string => {
  const id = event.store(collection, { name: `«${name}»`, communityId, ...fields });
  names.set(id, name);
  return id;
};

/**
 * One hour ahead, so the talk is still to begin while the table runs; the quiz that is hidden
 * until its session starts depends on this. It also serves as a date later than the stored
 * removals, for which the table expects nothing.
 */
const startsAt = new Date(Date.now() + 3_600_000);
const listener = event.store(C.MEETINGS_ROLES, { communityId, key: "attendee", isSystem: true });
const speaker = event.store(C.MEETINGS_ROLES, { communityId, key: "speaker" });
/**
 * The talk is public and the lunch private. The defaults only satisfy the type checker, as map
 * gives two ids here.
 */
const [talk = "", lunch = ""] = [false, true].map((isPrivate) =>
  event.store(C.MEETINGS, { communityId, startsAt, isPrivate }),
);
const join = (meetingId: string | undefined, personId: string, roleId = listener) =>
  event.store(C.MEETINGS_MEMBERSHIPS, { communityId, meetingId, personId, rolesIds: [roleId] });
// The member speaks at the talk and the other member only listens, which is why the table gives
// the unstarted quiz to the first and not to the second.
join(talk, member.personId, speaker);
join(talk, otherMember.personId);
join(lunch, member.personId);
/**
 * The id is kept because a later test takes this seat away by setting removedAt, and the last
 * table gives it back with null.
 */
const guestSeat = join(lunch, staff.personId);

const plaza = store("plaza", C.MESSAGES_FORUMS, { type: "general" });
const inbox = store("inbox", C.MESSAGES_FORUMS, { type: "inbox", isPrivate: true });
/**
 * Reading here hangs on a seat at the lunch: member and staff have one and get "begin line", while
 * the administrator has none and sees the forum without its messages.
 */
const chat = store("chat", C.MESSAGES_FORUMS, { meetingId: lunch, isPrivate: true, maxLevel: 1 });
// It was public when somebody wrote in it.
const closed = store("closed", C.MESSAGES_FORUMS, { meetingId: lunch });
const write = (name: string, forumId: string, authorId: string | undefined, more: object = {}) =>
  store(name, C.MESSAGES, { forumId, authorId, body: `«${name}»`, ...more });
const hello = write("hello", plaza, member.personId);
write("hi", plaza, otherMember.personId, { parentId: hello, postId: hello });
/**
 * With the member as author and the other member as recipient, these two may read the note; staff
 * and administrators are expected to get nothing.
 */
const addressed = { recipientsIds: [otherMember.personId], isPrivate: true };
const note = write("note", inbox, member.personId, addressed);
// Old answers name neither recipients nor that they are private.
write("reply", inbox, otherMember.personId, { parentId: note, postId: note });
const begin = write("begin", chat, undefined, { isRoot: true, isPrivate: true });
write("line", chat, staff.personId, { parentId: begin, postId: begin, isPrivate: true });
write("early", closed, staff.personId);

const file = store("file", C.FILES);
const menu = store("menu", C.FILES, { _meetingId: lunch });
const [slides, link] = [store("slides", C.FILES, { _meetingId: talk }), store("link", C.LINKS)];
const colours = store("colours", C.LABEL_SETS);
const red = store("red", C.LABELS, { labelSetId: colours });

const image = store("image", C.IMAGES);
const plan = store("plan", C.MAPS, { overlayImageId: image, createdAt: new Date() });
/**
 * Hidden, and by its date the older map. Asked for the widget without an id, an administrator is
 * expected to get this one with its pipes, the others the plan with its stage.
 */
const cellar = store("cellar", C.MAPS, { visible: false, overlayImageId: image, createdAt: new Date(0) });
const hall = store("hall", C.RESOURCES_LOCATIONS, { isReservable: true });
/**
 * Index 0 is the talk and gets the pier, index 1 the lunch and gets the hotel. Who sees the place
 * follows the meeting: the pier reaches visitors, the hotel doesn't even reach the other member,
 * who has no seat at the lunch.
 */
const [pier, hotel] = [talk, lunch].map((meetingId, index) => {
  const locationId = store(index === 0 ? "pier" : "hotel", C.RESOURCES_LOCATIONS, { isManaged: false });
  event.change(C.MEETINGS, meetingId, { locationId });
  return locationId;
});
// An import brings the stands of exhibitors so.
const stand = store("stand", C.RESOURCES_LOCATIONS, { isManaged: false });
event.store(C.ORGANIZATIONS_PROFILES, { communityId, organizationId: randomId(), locationId: stand });
/**
 * This and the next feature point at the same hall, one from the visible plan and one from the
 * hidden cellar. A search for the hall thus shows whether hidden maps stay back: visitors get
 * "hall stage", administrators also "pipes".
 */
const stage = store("stage", C.MAPS_FEATURES, { mapId: plan, locationId: hall });
store("pipes", C.MAPS_FEATURES, { mapId: cellar, locationId: hall });

store("lead", C.LEADS, { organizationId, personId: member.personId, type: "ACTIVE" });
const rival = randomId();
store("rival's-lead", C.LEADS, { organizationId: rival, personId: member.personId, type: "ACTIVE" });
store("call", C.ORGANIZATIONS_TALK_NOW, {
  organizationId,
  personId: member.personId,
  responderId: staff.personId,
  createdAt: new Date(),
});

/**
 * Survey and question refer to each other, so the survey's id is drawn first and passed as _id.
 * The suffixes tell the documents apart: ask("poll") stores the question "poll?", the survey
 * "poll" and the instance "poll!". Fields passed in override the talk as the default entity, which
 * moves the dessert to the lunch.
 */
const ask = (name: string, fields: object = {}) => {
  const surveyId = randomId();
  const question = store(`${name}?`, C.PROFILES_ATTRIBUTES, { surveyId, collectionName: C.SURVEYS_ANSWERS });
  store(name, C.SURVEYS, { _id: surveyId, attributesIds: [question] });
  const at = { surveyId, entityId: talk, entityCollectionName: C.MEETINGS, summary: { of: name } };
  return { surveyId, question, instance: store(`${name}!`, C.SURVEYS_INSTANCES, { ...at, ...fields }) };
};
const poll = ask("poll");
const quiz = ask("quiz", { hideFromAttendeesUntilSessionStart: true });
const dessert = ask("dessert", { entityId: lunch });
store("vote", C.SURVEYS_ANSWERS, { surveyInstanceId: poll.instance, personId: otherMember.personId });

const campaignId = store("campaign", C.COMMUNICATION_CAMPAIGNS, { status: "completed" });
store("template", C.COMMUNICATION_CAMPAIGNS, { status: "template", isSystem: false, schedule: null });
const campaignRunId = store("run", C.COMMUNICATION_CAMPAIGN_RUNS, { campaignId });
const mail = store("mail", C.COMMUNICATION_CAMPAIGN_RUN_LOGS, {
  campaignRunId,
  profileId: member.profileId,
  emailSent: true,
});

const notice = store("notice", C.NOTIFICATIONS, { recipientPersonId: member.personId, type: "lead" });
/**
 * The result names only its job and the job names the user, so that the result belongs to the
 * member can be learned only through the job.
 */
const jobId = event.store("jobs", { data: { userId: member.userId } });
store("result", C.JOBS_RESULTS, { jobId });
// One case asks for pushNotifications by name, yet no role may get it: the frames test searches
// for both the mail address and apiKey, for administrators too.
store("app", C.NATIVE_APPS_BUILD_METADATA, {
  appIconId: image,
  generalInfo: { appName: "Fair", appEmail: "a@fair.test" },
  pushNotifications: { apiKey: "key" },
});
const removed = (name: string, fields: object) =>
  store(name, C.OFFLINE_REMOVED_ITEMS, { createdAt: new Date(), itemIds: ["x"], ...fields });
removed("removal", {});
removed("own-removal", { personId: member.personId });
removed("account's-removal", { communityId: undefined, accountId });
// This user came with the event and not through store, so its id is entered by hand; otherwise
// received would drop it and the users case would read as empty.
names.set(member.userId, "user");

const MESSAGE = "messages/messages";
const since = { createdAt: new Date(0) };
const all = "*";

/**
 * A publication, what the client sends, and what reaches a visitor, the member, another one, the booth's staff and an
 * administrator. Whoever belongs to another event is a visitor here. "*" stands for what the visitor gets.
 */
const CASES: readonly (readonly [string, object, string, string, string, string, string])[] = [
  [`${MESSAGE}#byForumV2`, { forumId: plaza }, "", "hello hi", "hello hi", "hello hi", "hello hi"],
  [`${MESSAGE}#byForumV2`, { forumId: inbox, ids: [note] }, "", "note reply", "note reply", "", ""],
  [`${MESSAGE}#byForumV2`, { forumId: inbox, isPrivate: true }, "", "note reply", "note reply", "", ""],
  [`${MESSAGE}#byForumV2`, { forumId: closed }, "", "early", "", "early", "early"],
  [`${MESSAGE}#byFlatForum`, { forumId: inbox, messageId: note }, "", "note reply", "note reply", "", ""],
  [
    `${MESSAGE}#byFlatForum`,
    { forumId: inbox, searchBy: [{ field: "body", value: "reply", comparator: "$regex" }], limit: 10 },
    "",
    "note reply",
    "note reply",
    "",
    "",
  ],
  [
    `${MESSAGE}#byFlatForum`,
    { forumId: inbox, isPrivate: true, personId: member.personId, limit: 10 },
    "",
    "note reply",
    "note reply",
    "",
    "",
  ],
  [`${MESSAGE}#byChatForum`, { forumId: chat, messageId: begin }, "", "begin line", "", "begin line", ""],
  [
    `${MESSAGE}#byCurrentCommunity`,
    { limit: 9 },
    "",
    "hello hi early plaza closed",
    "hello hi plaza",
    "hello hi early plaza closed",
    "hello hi early plaza closed",
  ],
  [`${MESSAGE}#byParentId`, { parentId: note }, "", "reply", "reply", "", ""],
  [
    `${MESSAGE}#byParentId`,
    {},
    "",
    "hello hi note reply begin line early",
    "hello hi note reply",
    "hello hi begin line early",
    "hello hi early",
  ],
  [`${MESSAGE}#byId`, { id: note }, "", "note reply inbox", "note reply inbox", "", ""],
  [
    "messages/forums#byCurrentCommunity",
    {},
    "",
    "plaza inbox chat closed",
    "plaza inbox",
    "plaza inbox chat closed",
    "plaza inbox chat closed",
  ],
  [
    "messages/forums#byOwner",
    { meetingId: lunch },
    "",
    "chat closed begin",
    "",
    "chat closed begin",
    "chat closed",
  ],
  ["messages/forums#byOwner", {}, "", "", "", "", ""],
  ["messages/forums#byPrivateMessage", {}, "", "inbox", "inbox", "inbox", "inbox"],

  [
    "files#byIds",
    { ids: [file, menu, slides] },
    "",
    "file menu slides",
    "file slides",
    "file menu slides",
    "file menu slides",
  ],
  ["imageById", { id: image }, "image", all, all, all, all],
  ["linksByIds", { ids: [link] }, "link", all, all, all, all],
  ["labels/labelSets#byId", { id: colours }, "colours red", all, all, all, all],
  ["labels/labels#byIds", { ids: [red] }, "red", all, all, all, all],
  ["labels/labels#byLabelSetId", { labelSetId: colours }, "red", all, all, all, all],
  ["labels/labels#bySearch", { labelSetId: colours, limit: 5 }, "red", all, all, all, all],

  ["maps/maps#byIdForMapWidget", {}, "plan image stage", all, all, all, "cellar image pipes"],
  ["maps/maps#byIdAndRelated", { id: plan }, "plan image stage hall", all, all, all, all],
  [
    "maps/maps#byLocation",
    { locationId: hall },
    "plan image stage hall",
    all,
    all,
    all,
    "plan image stage hall cellar pipes",
  ],
  ["maps/features#byIdForLocationPopup", { id: stage }, "stage hall", all, all, all, all],
  ["resources/locations#byId", { id: hall }, "hall", all, all, all, all],
  ["resources/locations#byId", { id: pier }, "pier", all, all, all, all],
  ["resources/locations#byId", { id: stand }, "stand", all, all, all, all],
  ["resources/locations#byId", { id: hotel }, "", "hotel", "", "hotel", "hotel"],
  ["resources/locations#byCurrentCommunity", { isReservable: true }, "hall", all, all, all, all],
  [
    "resources/locations#bySearch",
    { isReservable: true, limit: 5 },
    "hall stage",
    all,
    all,
    all,
    "hall stage pipes",
  ],

  ["leads#bySearch", { organizationId, type: "ACTIVE" }, "", "", "", "lead", "lead"],
  ["leads#bySearch", { organizationId: rival, type: "ACTIVE" }, "", "", "", "", "rival's-lead"],
  ["leads#bySearch", {}, "", "", "", "lead", "lead rival's-lead"],
  ["leads#talkNowLead", { organizationId, personId: member.personId }, "", "", "", "lead", "lead"],
  ["organizations/talkNow#current", {}, "", "call", "", "call", ""],
  ["organizations/talkNow#bySearch", { searchBy: [] }, "", "", "", "call", "call"],

  [
    "surveys/surveysInstances#byEntity",
    { entityId: talk },
    "poll! poll poll?",
    "poll! poll poll? quiz! quiz quiz?",
    "poll! poll poll? vote",
    all,
    "poll! poll poll? quiz! quiz quiz?",
  ],
  [
    "surveys/surveysInstances#byId",
    { id: quiz.instance },
    "",
    "quiz! quiz quiz?",
    "",
    "",
    "quiz! quiz quiz?",
  ],
  [
    "surveys/surveysInstances#byId",
    { id: dessert.instance, shouldFetchAttributeData: false },
    "",
    "dessert! dessert",
    "",
    "dessert! dessert",
    "dessert! dessert",
  ],
  ["surveys/surveys#byId", { id: quiz.surveyId }, "", "quiz quiz?", "", "", "quiz quiz?"],
  ["profiles/attributes#byId", { id: quiz.question }, "", "quiz?", "", "", "quiz?"],

  ["communication/campaignRunLogs#byCurrentPersonAndId", { id: mail }, "", "mail run campaign", "", "", ""],
  [
    "communication/campaignRunLogs#byCurrentPersonAndModality",
    { modality: "email", limit: 5 },
    "",
    "mail",
    "",
    "",
    "",
  ],
  ["communication/templates#nonRecurring", {}, "", "", "", "", "template"],
  [
    "notifications/notifications#bySearch",
    { recipientPersonId: member.personId, limit: 9 },
    "",
    "notice",
    "",
    "",
    "",
  ],
  ["jobsResults/jobsResults#byJobsIds", { jobsIds: [jobId] }, "", "result", "", "", ""],
  [
    "nativeApps/buildMetadata#getSpecificMetadataInfo",
    { 0: "appIconId", 1: "pushNotifications" },
    "app image",
    all,
    all,
    all,
    all,
  ],
  ["offline/removedItems#byCommunityId", since, "removal own-removal", all, all, all, all],
  ["offline/removedItems#byCommunityId", { createdAt: startsAt }, "", "", "", "", ""],
  ["offline/removedItems#byAccountId", since, "account's-removal", all, all, all, all],
  ["offline/removedItems#byPersonId", { ...since, personId: member.personId }, "", "own-removal", "", "", ""],
  ["users/users#byId", { id: member.userId }, "", "user", "", "", "user"],
  ["users/users#bySupervisor", {}, "", "", "", "", ""],
  ["tests/tests#all", {}, "", "", "", "", ""],
];

/** What each of them gets, by the order of the columns. */
const columnsOf = ([, , visitor, ...others]: (typeof CASES)[number]): Readonly<Record<string, string>> => {
  const [ofMember, ofOther, ofStaff, ofAdministrator] = others.map((text) => (text === all ? visitor : text));
  // The keys must match the roles that clients connect as, because whole records are compared: a
  // role added to ROLES needs an entry here.
  return {
    visitor,
    memberElsewhere: visitor,
    member: ofMember ?? "",
    otherMember: ofOther ?? "",
    staff: ofStaff ?? "",
    administrator: ofAdministrator ?? "",
  };
};

/**
 * One document may come under its own collection and a search collection, and the set counts it
 * once. Ids without a name are dropped, so an unnamed document, such as a meeting, doesn't fail a
 * case. Sorting makes the order of arrival irrelevant.
 */
const received = (client: PlainClient): string[] => {
  const ids = new Set([...client.collections.values()].flatMap((documents) => [...documents.keys()]));
  return [...ids].flatMap((id) => names.get(id) ?? []).toSorted();
};

/**
 * Connected after the store is filled and kept open, so the frames test can search everything the
 * table made these clients receive.
 */
const clients = new Map<string, PlainClient>([["visitor", await event.connect()]]);
for (const role of ROLES) clients.set(role, await event.connect(role));

test.each(CASES)(
  "%s %j: visitors get '%s', a member '%s', another '%s', the booth '%s', administrators '%s'",
  async (...row) => {
    const [name, terms] = row;
    const found: Record<string, string> = {};
    for (const [role, client] of clients) {
      const { id, error } = await client.subscribe(name, { communityId, ...terms });
      expect(error).toBeUndefined();
      found[role] = received(client).join(" ");
      // Without this, documents of one case would still be held in the next and be counted there.
      // The names have to be read before it.
      await client.unsubscribe(id);
    }
    // Sorted like the received names, so a row may list them in any order: "plan image stage"
    // becomes "image plan stage".
    expect(found).toEqual(mapValues(columnsOf(row), (text) => text.split(" ").toSorted().join(" ")));
  },
);

test("no frame holds a word of what its reader may not see", () => {
  for (const [role, client] of clients) {
    // The union of a role's rows counts as allowed, so this finds names that no row grants it,
    // such as "note" for the administrator. It has to run before the tests that deliver more: the
    // message "fresh" reaches staff but stands in no row.
    const allowed = new Set(CASES.flatMap((row) => (columnsOf(row)[role] ?? "").split(" ")));
    const frames = stringify(client.messages);
    // Shows that frames were recorded and that the guillemets survive stringify; without it the
    // negative checks could pass on empty text.
    expect(frames).toContain("«plan»");
    for (const name of names.values())
      if (!allowed.has(name)) expect(frames, `of the ${role}`).not.toContain(`«${name}»`);
    expect(frames).not.toMatch(/a@fair\.test|apiKey/);
  }
});

test("of private messages not even their number is known to others", async () => {
  const terms = { collectionName: C.MESSAGES, filterType: "messageId", forumId: inbox, communityId };
  const counts: Record<string, unknown> = {};
  for (const [role, client] of clients) {
    const { result } = await client.call("meta/counts", terms);
    counts[role] = result;
  }
  const count = (filterCount: number) => ({ counts: [expect.objectContaining({ filterCount })] });
  // The keys are taken from counts itself, so just the values are tested. The pattern takes member
  // and otherMember but not memberElsewhere: those two may read note and reply, hence 2, and the
  // rest, the administrator included, learn 0.
  expect(counts).toEqual(mapValues(counts, (_, role) => count(/^(m|otherM)ember$/.test(role) ? 2 : 0)));
});

test("results for speakers reach nobody else, however one asks for them", async () => {
  event.change(C.SURVEYS_INSTANCES, poll.instance, { onlySpeakersCanViewResults: true });
  const summaries = [];
  for (const role of ["member", "otherMember", "administrator"]) {
    const client = clients.get(role);
    // These subscriptions are not ended; the next test watches the other member's for the quiz to
    // appear.
    await client?.subscribe("surveys/surveysInstances#byEntity", { communityId, entityId: talk });
    const instance = client?.documents(C.SURVEYS_INSTANCES)[poll.instance];
    // Gives false if the instance didn't arrive and undefined if it came without a summary, so the
    // undefined expected below also proves that the other member still gets the poll. The member
    // sees the summary as a speaker of the talk.
    summaries.push(isFields(instance) && instance["summary"]);
  }
  expect(summaries).toEqual([{ of: "poll" }, undefined, { of: "poll" }]);
});

test("a survey that waits for its meeting appears when that begins", async () => {
  const client = clients.get("otherMember");
  // Looks at what the previous test's subscription delivers; run alone, this test would wait for
  // the quiz in vain.
  const has = () => client?.collections.get(C.SURVEYS_INSTANCES)?.has(quiz.instance);
  expect(has()).toBe(false);
  // The epoch lies in the past, so the talk has begun from here on, for the following tests as
  // well.
  event.change(C.MEETINGS, talk, { startsAt: new Date(0) });
  await vi.waitFor(() => expect(has()).toBe(true));
});

test("a private message reaches its readers at once, and who leaves a meeting hears no more of it", async () => {
  const [author, guest, other] = ["member", "staff", "otherMember"].map((role) => clients.get(role));
  const has = (client: PlainClient | undefined, id = "") =>
    client?.collections.get(C.MESSAGES_SEARCH)?.has(id) ?? false;
  for (const client of [author, guest, other]) {
    await client?.subscribe("messages/messages#byFlatForum", { communityId, forumId: inbox, limit: 10 });
    await client?.subscribe("messages/messages#byChatForum", {
      communityId,
      forumId: chat,
      messageId: begin,
    });
  }
  // Written after the subscriptions opened, so it has to arrive live. The other member can read
  // the note in this same inbox but is no recipient here.
  const fresh = write("fresh", inbox, member.personId, { isPrivate: true, recipientsIds: [staff.personId] });
  await vi.waitFor(() => expect([has(author, fresh), has(guest, fresh)]).toEqual([true, true]));
  // The message has to be there before the seat goes, or its absence afterwards would say nothing.
  expect(has(guest, begin)).toBe(true);
  event.change(C.MEETINGS_MEMBERSHIPS, guestSeat, { removedAt: new Date() });
  await vi.waitFor(() => expect(has(guest, begin)).toBe(false));
  // An absence would satisfy waitFor at the first look, so the client settles first and is then
  // checked once.
  await other?.settle();
  expect([has(other, fresh), has(other, begin)]).toEqual([false, false]);
});

test("only the page of a poll's results gets the place to which it leads back", async () => {
  const client = clients.get("otherMember");
  // Reads the meetings held while the subscription is open and then ends it, so the first call
  // leaves nothing behind for the second. The calls are awaited in turn, giving no meeting without
  // withPlace and the talk with it.
  const placesWith = async (terms: object) => {
    const sought = { communityId, id: poll.instance, ...terms };
    const answer = await client?.subscribe("surveys/surveysInstances#byId", sought);
    const places = Object.keys(client?.documents(C.MEETINGS) ?? {});
    if (answer) await client?.unsubscribe(answer.id);
    return places;
  };
  expect([await placesWith({}), await placesWith({ withPlace: true })]).toEqual([[], [talk]]);
});

test("who has snoozed notifications hears which, and when one wakes", async () => {
  // New connections, so their messages hold no events from earlier tests.
  const client = await event.connect("member");
  const other = await event.connect("otherMember");
  const snoozedUntil = new Date(Date.now() + 60_000);
  event.change(C.NOTIFICATIONS, notice, { snoozedUntil });
  // Snoozing comes before subscribing and waking after it, which is why an insert is expected
  // first and then a removal carrying just the _id. The snooze would last a minute, so the removal
  // comes from the change to null and not from time running out.
  for (const each of [client, other])
    await each.subscribe("notifications/notifications#snoozed", { communityId });
  event.change(C.NOTIFICATIONS, notice, { snoozedUntil: null });
  const events = () => client.messages.flatMap(({ event: told }) => told ?? []);
  await vi.waitFor(() =>
    expect(events()).toEqual([
      { e: "i", doc: { _id: notice, snoozedUntil } },
      { e: "r", doc: { _id: notice } },
    ]),
  );
  await other.settle();
  expect(other.messages.some(({ event: told }) => told !== undefined)).toBe(false);
});

test.each<[Role, number]>([
  ["member", 1],
  ["administrator", 0],
])("of the member's notifications the %s fetches %i", async (role, count) => {
  const client = await event.connect(role);
  for (const terms of [{ ids: [notice] }, { limit: 3 }]) {
    const { result } = await client.call("notifications/notifications#fetch", { communityId, ...terms });
    const found = isFields(result) && result["notifications"];
    expect(found).toEqual(Array.from({ length: count }, () => expect.objectContaining({ _id: notice })));
  }
});

const removedAt = new Date();
/**
 * Holds the promise, so the first row to run opens the pages and the others share them. Opened
 * while the module loads, they would miss the state that the tests above leave behind.
 */
let pages: Promise<OpenPages> | undefined;

// Each row changes one field on which reading depends. Some undo earlier tests: the second returns
// the seat at the lunch, and a later one lifts the limit of the poll's results to speakers.
test.each<[string, string, Fields]>([
  [C.MEETINGS, lunch, { isPrivate: false }],
  [C.MEETINGS_MEMBERSHIPS, guestSeat, { removedAt: null }],
  [C.MESSAGES_FORUMS, plaza, { isPrivate: true }],
  [C.MESSAGES_FORUMS, chat, { removedAt }],
  [C.MESSAGES, hello, { removedAt }],
  [C.MESSAGES, note, { recipientsIds: [staff.personId] }],
  [C.FILES, file, { rolesIds: [randomId()] }],
  [C.FILES, slides, { _meetingId: lunch }],
  [C.MAPS, plan, { visible: false }],
  [C.MAPS, cellar, { visible: true }],
  [C.PEOPLE_PROFILES, staff.profileId, { staffOrganizationId: rival }],
  [C.PEOPLE_PROFILES, member.profileId, { staffOrganizationId: organizationId }],
  [C.SURVEYS_INSTANCES, poll.instance, { hideFromAttendeesUntilSessionStart: true }],
  [C.SURVEYS_INSTANCES, poll.instance, { onlySpeakersCanViewResults: false }],
  [C.NOTIFICATIONS, notice, { removedAt }],
  [C.USERS, member.userId, { isSupervisor: true }],
])("open pages hold what new ones get when in %s %s becomes %j", async (collection, id, fields) => {
  pages ??= OpenPages.open(event, CASES);
  await (await pages).follow(collection, id, fields);
});
