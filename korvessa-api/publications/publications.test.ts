/*
 * Checks what clients of different roles receive from the publications, against one event that is
 * filled while the module loads. Stored documents get short names in `names`, and `received` turns
 * a client's collections back into these names, so that a case reads as a list of them. The tests
 * share the event and build on each other in order: some put back what they changed, others leave
 * renamed people, search texts or meetings behind. The last table keeps one set of open pages and
 * changes the event under them.
 */
import { SEARCH_RESULTS } from "korvessa-utilities/lib/search-result";
import { afterAll, expect, test, vi } from "vitest";
import "korvessa-api/publications";
import { OpenPages } from "korvessa-api/publications/testing/open-pages";
import { type Role, TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { type Fields, isFields, stringify } from "korvessa-platform/ejson";
import type { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { countIdOf } from "korvessa-schema/models/meta/count-id";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { GROUPS } from "korvessa-utilities/constants/permissions";

/**
 * Awaited at the top level, because the fixtures and the tables of cases below need its ids before
 * any test is registered.
 */
const event = await TestEvent.start();
afterAll(() => event.stop());
event.openToAll();
const { accountId, communityId, siteId, organizationId, elsewhere, people } = event;
const { member, otherMember, staff, administrator } = people;
const C = COLLECTIONS_NAMES;

/** Nobody but those whom it concerns may receive a word with this in it. */
const SECRET = "SECRET";

const HOUR = 3_600_000;
const startsAt = new Date(Date.now() + HOUR);
const _endsAt = new Date(Date.now() + 2 * HOUR);

/** Short names for what is stored, by id. */
const names = new Map<string, string>([
  [member.profileId, "member"],
  [otherMember.profileId, "otherMember"],
  [staff.profileId, "staff"],
  [administrator.profileId, "administrator"],
  [member.personId, "member's person"],
  [otherMember.personId, "otherMember's person"],
]);
/**
 * `fields` come after `communityId`, so a fixture that brings its own, as those of the next event
 * do, lands in that other community. The id is named for `received`, and returned to link other
 * documents to it.
 */
const store = (name: string, collection: string, fields: object): string => {
  const id = event.store(collection, { communityId, ...fields });
  names.set(id, name);
  return id;
};

/**
 * Stored without `store`, which would put a `communityId` on something that is itself a community.
 * It shares the account with this event, and `communities#bySearch` is expected to bring both.
 */
const next = event.store(C.COMMUNITIES, { accountId, name: "Next year" });
names.set(next, "next event");
const ofNext = { communityId: next, url: "/logo.svg" };
event.change(C.COMMUNITIES, next, { logoImageId: store("its logo", C.IMAGES, ofNext) });
// The community does not point to this picture, so it must not come along as the logo does.
store("its other picture", C.IMAGES, { ...ofNext, altText: SECRET });

const attendee = store("attendee", C.MEETINGS_ROLES, { key: "attendee" });
const speaker = store("speaker", C.MEETINGS_ROLES, { key: "speaker" });
const hall = store("hall", C.RESOURCES_LOCATIONS, { name: "Hall" });
const about = { startsAt, _endsAt, name: "Talk" };
const talk = store("talk", C.MEETINGS, { ...about, locationId: hall, organizationIds: [organizationId] });
/**
 * One millisecond long at the very start of the epoch, and so before the other meetings in a list
 * ordered by time.
 */
const past = store("past", C.MEETINGS, { startsAt: new Date(0), _endsAt: new Date(1), name: "Past" });
/** Only what says both has a place in a calendar. */
const hour = { hasStartDate: true, hasStartTime: true };
/**
 * Only the member and the staff take part in it. Neither its name nor its id may reach a member
 * who does not.
 */
const lunch = store("lunch", C.MEETINGS, { ...about, ...hour, name: `${SECRET} lunch`, isPrivate: true });
const hidden = event.addPerson({ firstName: SECRET, membership: { isVisible: false } });
store("talk elsewhere", C.MEETINGS, { ...about, ...elsewhere, name: SECRET });
event.store(C.ORGANIZATIONS, { _id: organizationId, accountId, name: "Acme" });
names.set(organizationId, "Acme");

const join = (name: string, meetingId: string, personId: string, role = attendee) =>
  store(name, C.MEETINGS_MEMBERSHIPS, { meetingId, personId, rolesIds: [role] });
join("member speaks", talk, member.personId, speaker);
/**
 * Kept, because later tests remove this place, give it back or change its role.
 */
const seat = join("otherMember listens", talk, otherMember.personId);
join("member was there", past, member.personId);
join("member lunches", lunch, member.personId);
join("staff lunches", lunch, staff.personId);
join("hidden listens", talk, hidden.personId);
/**
 * A meeting within the talk. Its speaker is found by this part, not by the talk itself, as the
 * case of `#bySpeaker` for the administrator shows.
 */
const part = store("part of the talk", C.MEETINGS, { ...about, parentId: talk });
join("administrator speaks in it", part, administrator.personId, speaker);
store("note", C.NOTES, { meetingId: talk, personId: member.personId, notes: SECRET });
store("credits", C.CEU_CREDITS, { personId: member.personId, note: SECRET });
store("exhibits", C.ORGANIZATIONS_MEMBERSHIPS, { organizationId, personId: staff.personId });
const colours = store("colours", C.LABEL_SETS, { name: "Colours" });
store("red", C.LABELS, { labelSetId: colours, name: "Red" });
const colour = { collectionName: C.PEOPLE_PROFILES, name: "colour", position: 1 };
const colourId = store("colour", C.PROFILES_ATTRIBUTES, { ...colour, labelSetId: colours });
// The spread of `elsewhere` moves it to another community. The case that filters for that
// community expects nothing: terms cannot widen the answer.
store("colour elsewhere", C.PROFILES_ATTRIBUTES, { ...colour, ...elsewhere, label: SECRET });

/** What a client has, by short names. What was made for them alone has none. */
const received = (client: PlainClient): string[] =>
  [...client.collections].flatMap(([, documents]) =>
    [...documents.keys()].flatMap((id) => names.get(id) ?? []),
  );

const attended = ["member speaks", "otherMember listens"];
const both = [otherMember.personId, member.personId];

/** A session with what its card shows. */
const talkOnCards = ["talk", "hall", "speaker", "member speaks", "member"];

/** A publication, what the client sends, and what a member gets. */
const CASES: readonly (readonly [string, object, readonly string[]])[] = [
  [
    "meetings/meetings#byId",
    { id: talk },
    ["talk", "hall", "note", ...attended, "member", "otherMember", "Acme", "exhibitor"],
  ],
  ["meetings/meetings#byId", { id: lunch }, ["lunch", "member lunches", "staff lunches", "member", "staff"]],
  ["meetings/meetings#byIds", { ids: [talk, lunch] }, ["talk", "lunch"]],
  ["meetings/meetings#byIds", { ids: [] }, []],
  ["meetings/meetings#appBySearch", { limit: 20 }, ["past", "member was there", ...talkOnCards]],
  [
    "meetings/meetings#appBySearch",
    { isPrivate: true, limit: 20 },
    ["lunch", "speaker", "member lunches", "staff lunches", "member", "staff"],
  ],
  ["meetings/meetings#bySearch", { ignoreIsPrivate: true, skip: 1, limit: 20 }, ["talk", "lunch"]],
  ["meetings/meetings#byCurrentCommunity", { limit: 1 }, ["talk"]],
  [
    "meetings/meetings#UpcomingForUser",
    { limit: 4, personId: otherMember.personId },
    [...talkOnCards, "attendee", "member was there", "lunch", "member lunches", "staff lunches", "staff"],
  ],
  ["meetings/meetings#byOrganization", { organizationId }, talkOnCards],
  ["meetings/meetings#bySpeaker", { speakerPersonId: member.personId }, talkOnCards],
  [
    "meetings/meetings#bySpeaker",
    { speakerPersonId: administrator.personId },
    ["part of the talk", "administrator speaks in it", "speaker", "administrator"],
  ],
  [
    "meetings/meetings#byHasMembership",
    { peopleIds: [otherMember.personId] },
    ["talk", "otherMember listens", "attendee", "speaker"],
  ],
  ["meetings/memberships#byId", { id: seat }, ["otherMember listens"]],
  [
    "meetings/memberships#byAgenda",
    { personId: otherMember.personId, rolesIds: [speaker], meetingIds: [talk] },
    attended,
  ],
  [
    "meetings/memberships#byOwner",
    { personId: member.personId, meetingIds: [talk, lunch] },
    ["member speaks", "member lunches"],
  ],
  ["meetings/memberships#byMeeting", { meetingIds: [talk], rolesIds: [speaker] }, ["member speaks"]],
  ["meetings/memberships#byPeopleIds", { peopleIds: [otherMember.personId] }, ["otherMember listens"]],
  ["meetings/roles#byCurrentCommunity", {}, ["attendee", "speaker"]],
  ["meetings/roles#byId", { id: speaker }, ["speaker"]],
  ["meetings/ceuCredits#byPersonId", { personId: member.personId }, ["credits"]],
  ["people/people#byId", { id: otherMember.personId }, ["otherMember's person"]],
  ["people/people#byIds", { ids: [...both, hidden.personId] }, ["member's person", "otherMember's person"]],
  ["people/profiles#byPersonId", { personId: otherMember.personId }, ["otherMember"]],
  ["people/profiles#byPersonId", { personId: hidden.personId }, []],
  ["people/profiles#byPeopleIds-v2", { peopleIds: [...both, hidden.personId] }, ["member", "otherMember"]],
  ["people/profiles#bySearch", { limit: 20 }, ["member", "otherMember", "staff", "administrator"]],
  ["people/profiles#bySearch", { limit: 20, isVisible: false, organizationId }, ["staff"]],
  ["organizations/organizations#byId", { id: organizationId }, ["Acme", "exhibitor", "booth"]],
  ["organizations/profiles#bySearch", { limit: 20 }, ["exhibitor", "booth"]],
  ["organizations/profiles#byOrganizationId", { organizationId }, ["exhibitor"]],
  ["organizations/memberships#byOrganizationId", { organizationId }, ["exhibits", "staff"]],
  ["organizations/memberships#byPeopleIds", { peopleIds: [staff.personId] }, ["exhibits"]],
  ["profiles/attributes#byCollectionName", { collectionName: C.PEOPLE_PROFILES }, ["colour"]],
  [
    "profiles/attributes#byCollectionName",
    { collectionName: C.PEOPLE_PROFILES, filters: { communityId: elsewhere.communityId } },
    [],
  ],
  [
    "profiles/attributes#byCollectionName(withLabelSetsLabels)",
    { collectionName: C.PEOPLE_PROFILES },
    ["colour", "colours", "red"],
  ],
  ["communities/communities#byId", {}, ["this event"]],
  ["communities/communities#bySearch", {}, ["this event", "next event", "its logo"]],
];

names.set(communityId, "this event");
const booth = store("booth", C.RESOURCES_LOCATIONS, { name: "Booth 7" });
// Profiles that the event brought with it get their name here, and the booth that the cases for
// one organisation and for the list expect beside them.
for (const id of event.idsIn(C.ORGANIZATIONS_PROFILES)) {
  names.set(id, "exhibitor");
  event.change(C.ORGANIZATIONS_PROFILES, id, { locationId: booth });
}

const scope = { communityId, accountId, siteId };

// Ids without a name are dropped by `received`, so a surplus document fails a case only if it was
// named. Names are sorted on both sides: the order of arrival does not count, but a name that
// comes twice does.
test.each(CASES)("%s %j brings a member %j", async (name, terms, expected) => {
  const client = await event.connect("member");
  const { error } = await client.subscribe(name, { ...scope, ...terms });
  // Checked first, because a refused subscription would leave the client empty and pass for the
  // cases that expect nothing.
  expect(error).toBeUndefined();
  expect(received(client).toSorted()).toEqual(expected.toSorted());
});

test.each<[Role | undefined]>([[undefined], ["otherMember"], ["memberElsewhere"]])(
  "%s receives not a word of what is private, hidden or elsewhere",
  async (role) => {
    const client = await event.connect(role);
    // `_skipPermissions` is a wish of the client that must open nothing. One client gathers all
    // the answers, so a secret in any of them shows in its messages.
    for (const [name, terms] of [...CASES, ["extraInitialData", {}] as const])
      await client.subscribe(name, { ...scope, ...terms, _skipPermissions: true });
    // Without this the test would pass for a client that had received nothing at all.
    expect(client.messages.length).toBeGreaterThan(CASES.length);
    const frames = stringify(client.messages);
    expect(frames).not.toContain(SECRET);
    // An id alone gives away that the meeting or the person exists, so ids are looked for as well
    // as texts.
    for (const id of [lunch, hidden.profileId]) expect(frames).not.toContain(id);
  },
);

test("of other people's private meetings one learns the time, and not who meets whom", async () => {
  const client = await event.connect("otherMember");
  await client.subscribe("meetings/meetings#byHasMembership", {
    ...scope,
    peopleIds: [member.personId, staff.personId],
  });
  const meetings = Object.values(client.documents(C.MEETINGS)).filter(isFields);
  const busy = meetings.filter(({ isPrivate }) => isPrivate === true);
  // The one lunch comes twice, once for each of the two people asked for, with its times and flags
  // but without a name.
  expect(busy).toEqual([1, 2].map(() => ({ communityId, isPrivate: true, startsAt, _endsAt, ...hour })));
  const memberships = Object.values(client.documents(C.MEETINGS_MEMBERSHIPS)).filter(isFields);
  const staffs = memberships.filter(({ personId }) => personId === staff.personId);
  expect(staffs).toHaveLength(1);
  // The staff's membership points to a meeting that no other membership names. If both pointed to
  // the same one, it would show that the two lunch together.
  expect(memberships.filter(({ meetingId }) => meetingId === staffs[0]?.["meetingId"])).toHaveLength(1);
  expect(stringify(client.messages)).not.toContain(lunch);
});

test("what is found through others follows them", async () => {
  const client = await event.connect("otherMember");
  await client.subscribe("meetings/meetings#byId", { ...scope, id: talk });
  // Changes reach the client some time after they are made, hence the repeated look. A collection
  // that the client does not have yet counts as lacking the document.
  const has = (collection: string, id: string) =>
    vi.waitFor(() => expect(client.collections.get(collection)?.has(id) ?? false).toBe(true));
  const lacks = (collection: string, id: string) =>
    vi.waitFor(() => expect(client.collections.get(collection)?.has(id) ?? false).toBe(false));

  // Added after subscribing, so the guest can only arrive because the open subscription follows
  // the talk's memberships.
  const guest = event.addPerson({ firstName: "Guest" });
  const membership = join("guest listens", talk, guest.personId);
  await has(C.PEOPLE_PROFILES, guest.profileId);
  event.change(C.PEOPLE_PROFILES, guest.profileId, { membership: { isVisible: false } });
  await lacks(C.PEOPLE_PROFILES, guest.profileId);
  await lacks(C.MEETINGS_MEMBERSHIPS, membership);

  // Both changes are needed: a private meeting stays readable for those who take part, so the
  // reader must lose their seat as well. The member's profile then goes with the talk through
  // which it was found.
  event.change(C.MEETINGS, talk, { isPrivate: true });
  event.change(C.MEETINGS_MEMBERSHIPS, seat, { removedAt: new Date() });
  await lacks(C.MEETINGS, talk);
  await lacks(C.PEOPLE_PROFILES, member.profileId);
  event.change(C.MEETINGS, talk, { isPrivate: false });
  await has(C.MEETINGS, talk);
  // The talk came back without the seat, being public again. The seat is restored for the tests
  // that follow.
  event.change(C.MEETINGS_MEMBERSHIPS, seat, { removedAt: null });
});

// Visitors and members may read the four visible people, and "Gu" finds only Gustav. The
// administrator also reads the hidden person and the guest of the test before, who is hidden by
// now: 4 + 2 = 6 in all, and Gustav and Guest make 2 found.
test.each<[Role | undefined, number, number]>([
  [undefined, 1, 4],
  ["member", 1, 4],
  ["administrator", 2, 6],
])("%s counts what they may read, the same way live and fetched", async (role, filterCount, totalCount) => {
  const terms = {
    searchBy: [{ field: "firstName", value: "Gu", comparator: "$regex" }],
    collectionName: C.PEOPLE_PROFILES,
  };
  const client = await event.connect(role);
  event.change(C.PEOPLE_PROFILES, member.profileId, { firstName: "Gustav" });
  await client.subscribe("meta/counts", { ...scope, ...terms, reactiveCounts: true });
  const counts = { beforeCount: 0, filterCount, totalCount };
  // The flag is part of the id, so the live and the fetched count have different ids but must have
  // the same numbers.
  const idOf = (reactiveCounts: boolean) => countIdOf({ ...terms, reactiveCounts });
  expect(client.documents("counts")).toEqual({ [idOf(true)]: counts });
  const { result } = await client.call("meta/counts", { ...scope, ...terms, reactiveCounts: false });
  expect(result).toEqual({ counts: [{ _id: idOf(false), ...counts }] });
});

test("a letter has its place among the names as the list puts them", async () => {
  const names = {
    member: "de Boer",
    otherMember: "Abbott",
    staff: "\u00c9vrard",
    administrator: "Zhang",
  } as const;
  // Alphabetically it is Abbott, de Boer, Évrard, Zhang, so two stand before "E". By character
  // codes only Abbott would, as small letters and accented ones come after the capitals.
  for (const role of ["member", "otherMember", "staff", "administrator"] as const)
    event.change(C.PEOPLE_PROFILES, event.people[role].profileId, {
      lastName: names[role],
      firstName: "Ada",
    });
  const client = await event.connect("administrator");
  const listed = { collectionName: C.PEOPLE_PROFILES, sortBy: [{ field: "lastName", order: 1 }] };
  const searchBy = [{ field: "firstName", value: "Ada", comparator: "$regex" }];
  const findWithinRange = [{ field: "lastName", gte: "E" }];
  const { result } = await client.call("meta/counts", { ...scope, ...listed, searchBy, findWithinRange });
  expect(result).toMatchObject({ counts: [{ beforeCount: 2, filterCount: 4, totalCount: 2 }] });
});

test("nobody guesses hidden fields by searching, sorting or counting", async () => {
  const client = await event.connect("member");
  // A number of matches would tell whether the letter occurs in the hidden field, and a sorted
  // list would tell the order of its values. So a refusal is expected, not an empty answer.
  const terms = { ...scope, searchBy: [{ field: "signUpAccessCode", value: "a", comparator: "$regex" }] };
  const counted = { ...terms, collectionName: C.PEOPLE_PROFILES };
  for (const { error } of [
    await client.subscribe("people/profiles#bySearch", terms),
    await client.subscribe("people/profiles#bySearch", {
      ...scope,
      sortBy: [{ field: "signUpAccessCode", order: 1 }],
    }),
    await client.subscribe("meta/counts", counted),
    await client.call("meta/counts", counted),
    // What is checked must be what is used: cleaning would take the blank away.
    await client.call("meta/counts", { ...counted, searchBy: [{ field: " signUpAccessCode", value: "a" }] }),
    await client.call("meta/counts", { ...counted, searchBy: [], excludeBlank: ["signUpAccessCode "] }),
  ])
    expect(error).toMatchObject({ error: "permission-denied" });
  for (const collectionName of ["secrets", C.PEOPLE_DEVICES]) {
    const { error } = await client.subscribe("meta/counts", { ...scope, collectionName });
    expect(error).toMatchObject({ error: "invalid" });
  }
});

test("a whole list that is asked for its order has private meetings in their places", async () => {
  const client = await event.connect("otherMember");
  // Starts at the same moment as the talk. The reader takes part in it, so it belongs in their
  // order, while the lunch, in which they do not, is missing there.
  const breakfast = event.store(C.MEETINGS, { ...about, communityId, name: "Breakfast", isPrivate: true });
  event.store(C.MEETINGS_MEMBERSHIPS, {
    ...{ communityId, meetingId: breakfast, personId: otherMember.personId, rolesIds: [attendee] },
  });
  const terms = { ...scope, ignoreIsPrivate: true, resultId: "printed" };
  await client.subscribe("meetings/meetings#bySearch", terms);
  expect(client.documents(SEARCH_RESULTS)).toMatchObject({ printed: { ids: [past, breakfast, talk] } });
  // Taken back, so that the tests that follow do not meet it.
  event.change(C.MEETINGS, breakfast, { removedAt: new Date() });
});

test("a search looks only in texts that its reader gets", async () => {
  const attribute = (name: string, fields: object = {}) =>
    event.store(C.PROFILES_ATTRIBUTES, {
      ...{ communityId, collectionName: C.PEOPLE_PROFILES, isSearchable: true, type: "string" },
      ...{ name, ...fields },
    });
  attribute("companyName");
  // For signed-in readers only. Its text stands in the same search entry as the company's name, so
  // a visitor's search must tell the two apart.
  attribute("diet", { displaySignedInUsers: true });
  event.change(C.PEOPLE_PROFILES, otherMember.profileId, {
    companyName: "Acme Tools",
    diet: "vegan",
    _searchCache: [
      { _id: otherMember.profileId, ref: C.PEOPLE_PROFILES, value: "ada love", tags: ["identity"] },
      { _id: otherMember.profileId, ref: C.PEOPLE_PROFILES, value: "acme tools vegan" },
    ],
  });
  // It was searched until now.
  attribute("entrance", { collectionName: C.MEETINGS, displaySignedInUsers: true, isSearchable: false });
  // The entrance is no longer marked as searchable, but its word still stands in the stored search
  // text, and the visitor must not find the talk by it.
  event.change(C.MEETINGS, talk, {
    entrance: "backstage",
    _searchCache: [
      { _id: talk, ref: C.MEETINGS, value: "talk backstage" },
      { _id: member.profileId, ref: C.PEOPLE_PROFILES, value: "grace stone", tags: ["speaker"] },
    ],
  });
  // The second entry holds a text that no reader gets, not even the administrator: `sam@` must
  // find nothing for each of them.
  event.change(C.COMMUNITIES, communityId, {
    name: "Spring fair",
    _searchCache: [
      { _id: communityId, ref: C.COMMUNITIES, value: "spring fair" },
      { _id: "support", ref: C.USERS, value: "sam@example.org" },
    ],
  });
  // Visitor, member, administrator: the three numbers of each row below stand in this order.
  const clients = await Promise.all(
    ([undefined, "member", "administrator"] as const).map((role) => event.connect(role)),
  );
  // Parts of words match, and the words may come in any order and from different entries: "love
  // vega" is met by "ada love" and "acme tools vegan" together, but not for the visitor, who does
  // not get the diet.
  for (const [collectionName, value, ...found] of [
    [C.PEOPLE_PROFILES, "da lov", 1, 1, 1],
    [C.PEOPLE_PROFILES, "ACME", 1, 1, 1],
    [C.PEOPLE_PROFILES, "tools-acme,  ada", 1, 1, 1],
    [C.PEOPLE_PROFILES, "love vega", 0, 1, 1],
    [C.PEOPLE_PROFILES, "vega", 0, 1, 1],
    [C.MEETINGS, "race ston", 1, 1, 1],
    [C.MEETINGS, "backst", 0, 1, 1],
    [C.COMMUNITIES, "spring", 1, 1, 1],
    [C.COMMUNITIES, "sam@", 0, 0, 0],
  ] as const)
    for (const terms of [
      { searchBy: [{ field: "searchAll", value }] },
      { searchBy: [{ field: "_searchCache.value", value, comparator: "$regex" }] },
      { _searchCache: [{ value }] },
    ]) {
      // Each row is asked in three notations that must agree. The clients are asked at once, and
      // `Promise.all` keeps their order, so the answers line up with the numbers.
      const answers = clients.map((client) =>
        client.call("meta/counts", { ...scope, collectionName, ...terms }),
      );
      const counts = found.map((filterCount) => ({ counts: [expect.objectContaining({ filterCount })] }));
      expect((await Promise.all(answers)).map(({ result }) => result)).toEqual(counts);
    }
  const [visitor] = clients;
  // Whoever knows one text does not learn whether another one stands there too.
  const guessed = {
    field: "_searchCache.value",
    comparator: "$regex",
    value: ["Spring fair", "sam@example.org"],
  };
  // The first value is the public name, the second a text that the visitor does not get. A count
  // of 1 would confirm the second.
  const guess = { ...scope, collectionName: C.COMMUNITIES, searchBy: [guessed] };
  expect((await visitor?.call("meta/counts", guess))?.result).toMatchObject({ counts: [{ filterCount: 0 }] });
  await visitor?.subscribe("meetings/meetings#byId", { ...scope, id: talk });
  expect(visitor?.documents(C.MEETINGS)).toHaveProperty(talk);
  expect(stringify(visitor?.messages)).not.toContain("backstage");
});

test("people are found by meetings that one may read, and nobody learns who meets whom in private", async () => {
  // The member's profile names the talk and the lunch, the staff's only the lunch. From this
  // follow the numbers below: 1 person for the talk, 2 for the lunch if the reader may read it.
  for (const [{ profileId }, meetingsIds] of [
    [member, [talk, lunch]],
    [staff, [lunch]],
  ] as const)
    event.change(C.PEOPLE_PROFILES, profileId, { meetingsIds });
  const found = async (role: Role, terms: object): Promise<number> => {
    const client = await event.connect(role);
    await client.subscribe("people/profiles#bySearch", { ...scope, limit: 20, ...terms });
    if (role === "otherMember") expect(stringify(client.messages)).not.toContain(lunch);
    return Object.keys(client.documents(C.PEOPLE_PROFILES_SEARCH)).length;
  };
  const by = (comparator: string, value: string) => ({
    searchBy: [{ field: "meetingsIds", comparator, value }],
  });
  // Makes sure that the list is not empty anyway, or the zeros below would say nothing.
  expect(await found("otherMember", {})).toBeGreaterThan(1);
  // The columns are the numbers for the member and for the other member. Negations must not tell
  // either: `$ne` brings nobody, and the `$nor` in the filters leaves all four in the list.
  // `terms` stands in the compared arrays so that a failure shows its row.
  for (const [terms, own, others] of [
    [{ meetingId: talk }, 1, 1],
    [by("$eq", talk), 1, 1],
    [{ meetingId: lunch }, 2, 0],
    [by("$eq", lunch), 2, 0],
    [by("$ne", lunch), 0, 0],
    [{ filters: { $nor: [{ meetingsIds: lunch }] } }, 4, 4],
  ] as const)
    expect([terms, await found("member", terms), await found("otherMember", terms)]).toEqual([
      terms,
      own,
      others,
    ]);
});

test("whoever hides is known to those whom they meet in private, and in no list", async () => {
  const [client, other] = [await event.connect("member"), await event.connect("otherMember")];
  const tea = store("tea", C.MEETINGS, { ...about, isPrivate: true });
  join("member has tea", tea, member.personId);
  join("the hidden one has tea", tea, hidden.personId);
  // Both ask the same two questions, so the difference in what they get comes from the meeting
  // they do or do not share.
  for (const each of [client, other]) {
    await each.subscribe("meetings/meetings#byId", { ...scope, id: tea });
    await each.subscribe("people/profiles#byPersonId", { ...scope, personId: hidden.personId });
  }
  expect(received(client)).toContain("the hidden one has tea");
  expect(client.documents(C.PEOPLE_PROFILES)).toHaveProperty(hidden.profileId);
  expect(stringify(other.messages)).not.toContain(hidden.profileId);
  await client.subscribe("people/profiles#bySearch", { ...scope, limit: 20 });
  expect(client.documents(C.PEOPLE_PROFILES_SEARCH)).not.toHaveProperty(hidden.profileId);
});

test("whoever hides is known to those whom they have answered, and to the staff of their booth", async () => {
  const { personId, profileId } = event.addPerson({ membership: { isVisible: false } });
  // Connects anew each time, so it answers for the state of the event at the moment of the call.
  // The profile may come from either publication: by its person, or with the staff of the
  // organisation.
  const isKnownTo = async (role: Role): Promise<boolean> => {
    const client = await event.connect(role);
    await client.subscribe("people/profiles#byPeopleIds-v2", { ...scope, peopleIds: [personId] });
    await client.subscribe("organizations/memberships#byOrganizationId", { ...scope, organizationId });
    return profileId in client.documents(C.PEOPLE_PROFILES);
  };
  const question = { isPrivate: true, authorId: member.personId, recipientsIds: [personId] };
  const postId = store("question", C.MESSAGES, question);
  // To have written to the hidden person is not enough; only their own message back makes them
  // known to the member.
  expect(await isKnownTo("member")).toBe(false);
  store("answer", C.MESSAGES, { isPrivate: true, authorId: personId, postId, parentId: postId });
  expect([await isKnownTo("member"), await isKnownTo("staff")]).toEqual([true, false]);
  // Now a colleague at the same booth as the staff, which opens the profile to them but not to the
  // other member.
  store("the hidden one exhibits", C.ORGANIZATIONS_MEMBERSHIPS, { organizationId, personId });
  expect([await isKnownTo("staff"), await isKnownTo("otherMember")]).toEqual([true, false]);
});

const counted = { collectionName: C.PEOPLE_PROFILES, reactiveCounts: true };
const readPeople = { communityId, group: GROUPS.PEOPLE_PROFILES };
/**
 * Looked up while the module loads, because the table below needs its id before any test runs. If
 * there are several rules for the group, the first is taken.
 */
const [ruleId = ""] = getCollection(C.PERMISSIONS)
  .find(readPeople)
  .map(({ _id }) => _id);
const removedAt = new Date();
/**
 * Opened by the first row that runs and shared by the rest, since the promise itself is kept. The
 * pages therefore start from what the earlier tests have left.
 */
let pages: Promise<OpenPages> | undefined;

test.each<[string, string, Fields]>([
  [C.MEETINGS, talk, { isPrivate: true }],
  [C.MEETINGS, lunch, { isPrivate: false }],
  [C.MEETINGS, talk, { canceledAt: removedAt }],
  [C.MEETINGS, talk, { locationId: booth, organizationIds: [] }],
  [C.MEETINGS_MEMBERSHIPS, seat, { removedAt }],
  [C.MEETINGS_MEMBERSHIPS, seat, { rolesIds: [speaker] }],
  [C.MEETINGS_ROLES, speaker, { hideOnDetails: true }],
  [C.PEOPLE_PROFILES, otherMember.profileId, { membership: { isVisible: false } }],
  [C.PEOPLE_PROFILES, otherMember.profileId, { membership: { isAdmin: true } }],
  [C.PEOPLE_PROFILES, administrator.profileId, { membership: {} }],
  [C.PEOPLE_PROFILES, member.profileId, { removedAt }],
  [C.PEOPLE_PROFILES, member.profileId, { rolesIds: [] }],
  [C.PERMISSIONS, ruleId, { removedAt }],
  [C.PROFILES_ATTRIBUTES, colourId, { removedAt }],
  [C.COMMUNITIES, communityId, { accountId: elsewhere.accountId }],
])("open pages hold what new ones get when in %s %s becomes %j", async (collection, id, fields) => {
  // All cases are open at once, together with a live count, so one change is followed in every
  // answer that it touches.
  pages ??= OpenPages.open(event, [...CASES, ["meta/counts", counted]]);
  await (await pages).follow(collection, id, fields);
});
