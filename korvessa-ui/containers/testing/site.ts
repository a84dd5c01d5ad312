/*
 * Fills a fresh event with people, meetings, labels, attributes, maps and forums, then reports
 * where it listens. Every document goes through `store`, which keeps its id in `ids` under a short
 * name, and `id` reads it back for the documents that refer to it. The script therefore runs
 * strictly from top to bottom: what is referred to comes first. Only at the end does it register
 * the methods with which tests change documents and sign in, and send the port with all the names
 * to the process that started it.
 */
import "korvessa-api/api/organizations/talk-now/busy-periods";
import "korvessa-api/publications";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { createLoginToken } from "korvessa-platform/accounts/login-tokens";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { registerMethod } from "korvessa-platform/methods/registry";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { IDENTITY_TAG } from "korvessa-utilities/constants/searchable";
import { COLLECTIONS_NAMES as C } from "korvessa-utilities/constants/collections-names";

/** A small event on a server that tests start as a process. Tests speak of its documents by short names. */
const event = await TestEvent.start();
event.openToAll();
event.allow({ can: CRUD.READ, target: TARGET_ROLES.MESSAGE_PUBLIC, group: GROUPS.MESSAGES });
const { accountId, communityId } = event;
// Profiles that exist after the start are removed, so that lists hold only the people and
// organizations added below.
getCollection(C.PEOPLE_PROFILES).table.remove({});
getCollection(C.ORGANIZATIONS_PROFILES).table.remove({});

const ids: Record<string, string> = { accountId, communityId };
/**
 * `fields` come last and may replace the community. A name used twice would keep only the later
 * id, so names have to be unique.
 */
const store = (name: string, collection: string, fields: Fields): string =>
  (ids[name] = event.store(collection, { communityId, ...fields }));
/**
 * An unknown name gives an empty string and no error, so a document has to be stored above the
 * first line that asks for its id.
 */
const id = (name: string): string => ids[name] ?? "";

const users = new Map<string, string>();
// Each person gets two names: `A` is the id of the profile, `person A` that of the person. C, D
// and G are found as pilots, the other seven as cooks.
for (const letter of "ABCDEFGHIJ") {
  const { userId, personId, profileId } = event.addPerson({
    lastName: letter,
    _searchCache: [
      { value: "CDG".includes(letter) ? "Pilot" : "Cook", ref: "job" },
      { value: `Dr ${letter}`, ref: "name", tags: [IDENTITY_TAG] },
    ],
  });
  users.set(letter, userId);
  ids[letter] = profileId;
  ids[`person ${letter}`] = personId;
}

store("hall", C.RESOURCES_LOCATIONS, { name: "Hall", isReservable: true });
store("Acme", C.ORGANIZATIONS, { accountId, name: "Acme" });
store("Acme here", C.ORGANIZATIONS_PROFILES, {
  organizationId: id("Acme"),
  name: "Acme",
  locationId: id("hall"),
});
store("staff", C.ORGANIZATIONS_MEMBERSHIPS, { organizationId: id("Acme"), personId: id("person C") });

for (const key of ["attendee", "speaker", "declined", "canceled"]) store(key, C.MEETINGS_ROLES, { key });
store("helper", C.MEETINGS_ROLES, { key: "helper", hideOnCards: true });

const HOUR = 3_600_000;
/**
 * Hours count from the moment of the call, and every meeting lasts one: `at(-5)` began five hours
 * ago and ended four hours ago, `at(1)` is still to come.
 */
const at = (hours: number) => ({
  startsAt: new Date(Date.now() + hours * HOUR),
  _endsAt: new Date(Date.now() + (hours + 1) * HOUR),
});
store("talk", C.MEETINGS, {
  ...at(1),
  name: "Talk",
  locationId: id("hall"),
  organizationIds: [id("Acme")],
  displaySpeakersOrderEntered: true,
});
store("dinner", C.MEETINGS, { ...at(5), name: "Dinner", parentId: id("talk") });
store("past", C.MEETINGS, { ...at(-5), name: "Past", organizationIds: [id("Acme")] });
store("called off", C.MEETINGS, { ...at(2), name: "Called off", canceledAt: new Date() });

const join = (name: string, meeting: string, letter: string, role: string, position?: number) =>
  store(name, C.MEETINGS_MEMBERSHIPS, {
    meetingId: id(meeting),
    personId: id(`person ${letter}`),
    rolesIds: [id(role)],
    position,
  });
// Positions differ from the order of names and of storing: by position the talk has C, B, A, J,
// and its speakers are B before A. A test can thus tell which order a list follows.
join("B speaks", "talk", "B", "speaker", 2);
join("A speaks", "talk", "A", "speaker", 3);
join("C listens", "talk", "C", "attendee", 1);
join("J helps", "talk", "J", "helper", 4);
join("A dines", "dinner", "A", "attendee");
join("D toasts", "dinner", "D", "speaker");
join("D was there", "past", "D", "attendee");
join("A was there", "past", "A", "attendee");
join("A is away", "called off", "A", "attendee");
join("C declines", "dinner", "C", "declined");
store("note", C.NOTES, { meetingId: id("talk"), personId: id("person A"), notes: "Ask" });

store("tracks", C.LABEL_SETS, { name: "Tracks" });
store("red", C.LABELS, { labelSetId: id("tracks"), name: "Red", color: "#ff0000", usedCount: 1 });
store("blue", C.LABELS, { labelSetId: id("tracks"), name: "Blue", color: "#0000ff", usedCount: 2 });
store("track", C.PROFILES_ATTRIBUTES, {
  collectionName: C.MEETINGS,
  name: "track",
  type: "Labels",
  labelSetId: id("tracks"),
  isColorCoding: true,
});
// The talk was stored before the labels existed, so it gets its label afterwards.
event.change(C.MEETINGS, id("talk"), { labelsIds: [id("red")] });
/**
 * `fields` come last, which lets `topic` below belong to meetings instead of people. Positions
 * again differ from the order of storing: by position it is skill, motto, badge, topic.
 */
const ask = (name: string, position: number, fields: Fields) =>
  store(name, C.PROFILES_ATTRIBUTES, { collectionName: C.PEOPLE_PROFILES, name, position, ...fields });
ask("motto", 2, { type: "String", isEditable: true });
ask("skill", 1, { type: "Rating", isUsedForPrivateItems: true });
ask("topic", 4, {
  collectionName: C.MEETINGS,
  type: "String",
  isEditable: true,
  isUsedForPrivateItems: true,
});
ask("badge", 3, { type: "String", hideFromAppForms: true });
event.change(C.PEOPLE_PROFILES, id("B"), { motto: "Onward" });
store("plan", C.MAPS, { name: "Plan" });
store("mark", C.MAPS_FEATURES, { mapId: id("plan"), locationId: id("hall") });

store("stream", C.MEETINGS, { ...at(30), name: "Stream", isPoster: true });
/**
 * Forums have two levels unless `fields` say otherwise, as the two chats do with one.
 */
const forum = (name: string, fields: Fields) => store(name, C.MESSAGES_FORUMS, { maxLevel: 2, ...fields });
forum("plaza", { type: "general" });
forum("inbox", { type: "inbox", isPrivate: true });
forum("talk's forum", { type: "meeting", meetingId: id("talk") });
forum("stream's forum", { type: "meeting", meetingId: id("stream") });
forum("stream's chat", { type: "meeting", meetingId: id("stream"), maxLevel: 1 });
forum("Acme's chat", { organizationId: id("Acme"), maxLevel: 1 });
forum("Acme's forum", { organizationId: id("Acme") });

let minutes = 0;
const write = (name: string, place: string, fields: Fields = {}) => {
  // Each message is dated a minute or more after the one before, so the order of these calls is
  // the order of age, with no ties. The dates lie ahead of the clock: `rules` by one minute,
  // `hello` by two.
  const createdAt = new Date(Date.now() + ++minutes * 60_000);
  const authorId = id("person B");
  return store(name, C.MESSAGES, {
    forumId: id(place),
    authorId,
    createdAt,
    lastActivityAt: createdAt,
    ...fields,
  });
};
/**
 * A direct answer has the same parent and post. One further down must name its post: `thanks`
 * answers `welcome` but belongs to `hello`.
 */
const reply = (name: string, place: string, parent: string, post = parent) =>
  write(name, place, { parentId: id(parent), postId: id(post) });
write("rules", "plaza", { isPinned: true });
// The count is given by hand and equals the direct answers, `hi` and `welcome`; `thanks` lies a
// level deeper.
write("hello", "plaza", { messagesCount: 2 });
write("news", "plaza");
reply("hi", "plaza", "hello");
reply("welcome", "plaza", "hello");
reply("thanks", "plaza", "welcome", "hello");
write("beginning", "stream's chat", { isRoot: true });
reply("line", "stream's chat", "beginning");
reply("aside", "stream's chat", "line", "beginning");
write("letter", "inbox", { isPrivate: true, recipientsIds: [id("person A")] });
reply("answer", "inbox", "letter");
write("other letter", "inbox", { isPrivate: true, recipientsIds: [id("person C")] });

// Names arrive as unknown values and are made strings; the value itself goes on as it came.
registerMethod("change", (collection, _id, field, value) =>
  event.change(String(collection), String(_id), { [String(field)]: value }),
);
registerMethod("token", (letter) => createLoginToken(users.get(String(letter)) ?? "").token);

const address = event.server.http.address();
// `process.send` exists only in a process started with a message channel, hence the optional call.
// The ids are copied into the message, so a name stored after this line would not reach the tests.
process.send?.({ port: typeof address === "object" ? address?.port : undefined, ids });
