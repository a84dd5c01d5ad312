/*
 * Starts a site in a child process, signs in to it through the client connection, and checks that
 * what a call changes in the page's tables at once still stands when the server has answered.
 * Steps are lists of a method, a function that builds its argument and sometimes a publication;
 * compare runs them in order, and later steps rely on documents that earlier ones left. The
 * connection, the tables and personId are shared, so signIn must come before any helper that looks
 * for the reader's own documents, and the second test logs out first.
 */
import { fork } from "node:child_process";
import { once } from "node:events";
import "imports/api/methods";
import { openCache } from "imports/startup/client/open-cache";
import type { JSDOM } from "jsdom";
import "korvessa-collections/collections";
import { loginWithPassword, logout } from "korvessa-platform/accounts/client";
import { defaultConnection } from "korvessa-platform/client/default";
import { getCollection, registeredCollections } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { randomId } from "korvessa-platform/random";
import { COLLECTIONS_NAMES as C, type CollectionName } from "korvessa-utilities/constants/collections-names";
import { isOnline, setOnline } from "korvessa-utilities/lib/offline/offline";
import { pick } from "korvessa-vendor/lodash";
import { afterAll, expect, test, vi } from "vitest";

declare const jsdom: JSDOM;

const site = fork("scripts/run.mjs", ["imports/api/testing/example-site.ts"]);
/**
 * The first message carries the port, and whatever else it holds becomes the scope that goes into
 * the subscriptions and calls below. Without the race, a site that dies while starting would leave
 * this waiting for a message that cannot come.
 */
const [{ port, ...scope }] = await Promise.race([
  once(site, "message"),
  once(site, "exit").then(() => Promise.reject(new Error("The site did not start"))),
]);
// The port is known only once the site has reported, so the page gets its address here, ahead of
// the first sign-in.
jsdom.reconfigure({ url: `http://localhost:${port}/` });
vi.spyOn(console, "log").mockReturnValue(undefined);
vi.spyOn(console, "warn").mockReturnValue(undefined);
openCache();
setOnline(true);
isOnline({ reactive: true });

afterAll(() => {
  defaultConnection().disconnect();
  site.kill();
});

/**
 * Resolves when the data is there and rejects when the subscription stops before that, so a
 * refused one fails the test. A stop after it was ready changes nothing, as the promise is settled
 * by then. Terms are spread after the scope and win where both have a name.
 */
const subscribe = (name: string, terms: object = {}): Promise<void> =>
  new Promise((onReady, onStop) => {
    defaultConnection().subscribe(name, { ...scope, ...terms }, { onReady, onStop });
  });

/** What the server alone knows of a document, and adds to what the page shows. */
const SERVERS: Readonly<Record<string, readonly string[] | undefined>> = {
  // There is no video service here, so the meeting takes place without one.
  [C.MEETINGS]: ["enabledForZEMLO", "meetingZEMLOMode", "labelsIds"],
};

/** The clocks of both sides differ. */
const withoutTimes = (document: Document, collection: string): Fields =>
  Object.fromEntries(
    Object.entries(document)
      .filter(([name]) => !SERVERS[collection]?.includes(name))
      .map(([name, value]) => [name, value instanceof Date ? "a time" : value]),
  );

/**
 * Keys are the collection's name, a space and the document's id, so equal ids in two collections
 * stay apart.
 */
type Page = ReadonlyMap<string, Fields>;

/**
 * Takes a fresh picture of the registered collections, so two pictures can be compared later.
 * Documents marked by removedAt are left out, which makes a soft removal look the same as a real
 * one.
 */
const readPage = (): Page =>
  new Map(
    registeredCollections().flatMap(({ _name, table }) =>
      table
        .find({ selector: { removedAt: null } })
        .map((document): [string, Fields] => [
          `${_name} ${document._id}`,
          withoutTimes(document, _name ?? ""),
        ]),
    ),
  );

/** Each document that differs, with the fields that do; null for one that is gone. */
function changesOf(before: Page, after: Page): Record<string, Fields | null> {
  const changes: Record<string, Fields | null> = {};
  // Documents that were there before and are missing now are entered as null, which nowOf also
  // gives for a missing document.
  for (const id of before.keys()) if (!after.has(id)) changes[id] = null;
  for (const [id, document] of after) {
    const old = before.get(id);
    // Names from both sides are joined, so a field that vanished counts as well. From {a: 1, b: 2}
    // to {a: 1, c: 3} the result is {b: undefined, c: 3}. For a new document old is undefined, and
    // its fields with a value all count as changed.
    const names = Object.keys({ ...old, ...document }).filter(
      (name) => JSON.stringify(old?.[name]) !== JSON.stringify(document[name]),
    );
    if (names.length > 0) changes[id] = Object.fromEntries(names.map((name) => [name, document[name]]));
  }
  return changes;
}

/** Of the documents and fields that have been shown, what the page says now. */
const nowOf = (shown: Record<string, Fields | null>, page: Page): Record<string, Fields | null> =>
  Object.fromEntries(
    Object.entries(shown).map(([id, fields]) => {
      const document = page.get(id) ?? null;
      // A document that was gone at once is expected to be null still; if it has come back, it is
      // returned whole and the comparison fails. Otherwise just the fields that changed at once
      // are picked, so fields that the server adds later do not disturb.
      const isShown = document !== null && fields !== null;
      return [id, isShown ? pick(document, Object.keys(fields)) : document];
    }),
  );

async function call(name: string, argument: object, key: string) {
  const before = readPage();
  let atOnce = before;
  // The function given to a Promise runs synchronously, so atOnce is read in the same turn as the
  // call, before an answer from the network can be handled. An await between the two would let the
  // server's data in.
  const answer = await new Promise((resolve, reject) => {
    defaultConnection().call(name, [{ ...scope, ...argument }], { key }, (error, result) =>
      error === undefined ? resolve(result) : reject(error),
    );
    atOnce = readPage();
  });
  return { answer, shown: changesOf(before, atOnce) };
}

const find = (
  name: CollectionName,
  selector: Fields = {},
  sort: Record<string, 1 | -1> = { _id: 1 },
): Document[] => getCollection(name).table.find({ selector, sort });
/**
 * Takes the first match in the sort order, by _id unless told otherwise. It throws when there is
 * none, so a step fails with the collection and selector named instead of sending an undefined id.
 */
const idOf = (...[name, selector, sort]: Parameters<typeof find>): string => {
  const _id = find(name, selector, sort)[0]?._id;
  if (!_id) throw new Error(`The page has no such document of ${name}: ${JSON.stringify(selector)}`);
  return _id;
};

/**
 * signIn fills this in. The helpers below are functions because they must read it, and the page's
 * tables, at the moment a step runs.
 */
let personId = "";
const reader = () => ({ personId });
const talk = () => idOf(C.MEETINGS, { name: "Closing: what we do on Monday" });
const attendance = () => ({ personId, meetingId: talk() });
/**
 * Looks a wish up by its present place, so after a reordering the same number may give another
 * wish.
 */
const wish = (order: number) => idOf(C.WANT_TO_MEET, { requesterId: personId, order });
const booth = () => find(C.ORGANIZATIONS_MEMBERSHIPS, reader())[0]?.["organizationId"];
/**
 * Both names are needed, since a step in MEMBER renames the meeting from Coffee to Tea and the
 * next one still has to find it.
 */
const coffee = () => idOf(C.MEETINGS, { name: { $in: ["Coffee", "Tea"] } });
const message = () => ({ messageId: idOf(C.MESSAGES, { authorId: { $ne: personId } }) });
const notification = () => idOf(C.NOTIFICATIONS, { type: { $ne: "campaign" } });
const file = (name: string) => idOf(C.FILES, { name });
/**
 * The size is the length of the name, so "One" gives 3 and "Three" gives 5. The booth is looked up
 * when the step runs, after its membership has arrived.
 */
const newFile = (name: string) => ({
  doc: {
    ...{ name, filename: `${name}.pdf`, size: name.length, mimetype: "application/pdf" },
    ...{ url: "https://files.example/one.pdf", type: "FILE_UPLOADED", _organizationId: booth() },
  },
});
const poll = (position: number) => ({ surveyInstanceId: idOf(C.SURVEYS_INSTANCES, { position }) });

/** With the publication that brings what the call creates, as the page that shows it asks for it. */
type Step = readonly [method: string, argument: () => object, publication?: string];

/**
 * The order matters: the meeting is created before it is renamed, and leaving the talk comes after
 * the notes on it. Liking stands twice so that both directions of the toggle are compared. The
 * meeting starts 2e8 milliseconds ahead, a little over two days.
 */
const MEMBER: readonly Step[] = [
  ["meetings/memberships#upsert", () => ({ selector: attendance(), changes: attendance() })],
  [
    "notes#upsert",
    () => ({ selector: { meetingId: talk() }, changes: { notes: "Ask" }, doc: { meetingId: talk() } }),
  ],
  [
    "notes#upsert",
    () => ({ selector: { meetingId: talk() }, changes: { notes: "Asked" }, doc: { meetingId: talk() } }),
  ],
  ["meetings/memberships#destroy", () => ({ personId, meetingIds: [talk()] })],
  ["meetings/wantToMeet#updateOrder", () => ({ _id: wish(0), sourceOrder: 0, targetOrder: 2 })],
  ["meetings/wantToMeet#remove", () => ({ ids: [wish(1)] })],
  [
    "meetings/meetings#create",
    () => ({
      doc: {
        name: "Coffee",
        startsAt: new Date(Date.now() + 2e8),
        duration: 30,
        recipientsIds: people().slice(0, 1),
      },
    }),
    "meetings/meetings#byId",
  ],
  ["meetings/meetings#update", () => ({ selector: { _id: coffee() }, changes: { name: "Tea" } })],
  [
    "meetings/meetings#updateVideoSettings",
    () => ({ selector: { _id: coffee() }, changes: { releaseVideoOnStart: true } }),
  ],
  ["person.update", () => ({ selector: { _id: personId }, changes: { profile: { firstName: "Maja" } } })],
  ["messages/statuses#toggleLiked", message],
  ["messages/statuses#toggleLiked", message],
  ["messages/statuses#updateReadCount", message],
  ["messages/statuses#updateLastTypedAt", message],
  ["notifications/notifications#setAsRead", () => ({ ids: [notification()] })],
  ["notifications/notifications#snooze", () => ({ _id: notification() })],
  ["notifications/notifications#clear", () => ({ _id: notification() })],
  ["notifications/notifications#clear", () => ({})],
];

/**
 * Both files must exist before one is moved behind the other, and the moved one is destroyed last.
 * The polls are found by position, so poll(1) means whichever poll stands there after the move
 * from 0 to 2.
 */
const STAFF: readonly Step[] = [
  ["files#create", () => newFile("One"), "files#byIds"],
  ["files#create", () => newFile("Three"), "files#byIds"],
  ["files#update", () => ({ selector: { _id: file("One") }, changes: { isHighlighted: true } })],
  ["files#move", () => ({ id: file("One"), afterId: file("Three") })],
  ["files#destroy", () => ({ ids: [file("One")] })],
  [
    "organizations/profile#update",
    () => ({ profile: { _id: idOf(C.ORGANIZATIONS_PROFILES, { organizationId: booth() }), name: "Rain" } }),
  ],
  ["surveys/surveysInstances#move", () => ({ ...poll(0), position: 2 })],
  ["surveys/surveys#toggleIsClosed", () => poll(1)],
  ["surveys/surveys#delete", () => poll(1)],
];

const people = (): string[] =>
  find(C.PEOPLE_PROFILES_SEARCH, { personId: { $ne: personId } }).map((one) => String(one["personId"]));

/**
 * extraInitialData must be ready before personId is read, because the person is found in the page
 * by the user's id. The search for profiles then supplies what people() returns.
 */
async function signIn(email: string): Promise<void> {
  await loginWithPassword({ email }, "harbour lights");
  await subscribe("extraInitialData");
  personId = idOf(C.PEOPLE, { userId: defaultConnection().userId() });
  await subscribe("people/profiles#bySearch", { limit: 20 });
}

/** What the page shows at once is what the server makes of it, also when the same call arrives once more. */
async function compare(steps: readonly Step[]): Promise<void> {
  for (const [name, argument, publication] of steps) {
    // Built once and used for both calls below: building it again after the first call could find
    // another document or none.
    const given = argument();
    const key = randomId();
    const { shown, answer } = await call(name, given, key);
    // The answer is the id of what was created. It is given both as id and as ids, since the
    // publications named in the steps differ in which they take.
    if (publication) await subscribe(publication, { id: answer, ids: [answer] });
    // A step that shows nothing at once fails here; without this line the next one would compare
    // two empty objects and pass. The name stands in the arrays so that a failure tells which step
    // it was.
    expect([name, shown]).not.toEqual([name, {}]);
    expect([name, nowOf(shown, readPage())]).toEqual([name, shown]);
    // The same key marks this as the same call, which has to give the first answer again. Were a
    // toggle carried out a second time, the line after this would find the like turned back.
    expect([name, (await call(name, given, key)).answer]).toEqual([name, answer]);
    expect([name, "again", nowOf(shown, readPage())]).toEqual([name, "again", shown]);
  }
}

test("what members do shows at once as it stays", async () => {
  await signIn("maya@example.com");
  await subscribe("meetings/meetings#appBySearch", { limit: 100 });
  await subscribe("meetings/meetings#byId", { id: talk() });
  await subscribe("notifications/notifications#bySearch", { limit: 20, recipientPersonId: personId });
  await subscribe("messages/messages#byCurrentCommunity", { limit: 20 });
  await subscribe("messages/messages#byId", {
    id: find(C.MESSAGES_SEARCH, { authorId: { $ne: personId } })[0]?._id,
  });
  await subscribe("meetings/wantToMeet#search", { personId, limit: 20 });
  // Three wishes are made one after another, so that MEMBER can move the one at 0 to 2 and then
  // remove the one at 1.
  for (const requesteeId of people().slice(0, 3))
    await call(
      "meetings/wantToMeet#create",
      {
        doc: { requesterId: personId, requesteeId, requesteeType: "PERSON", communityId: scope.communityId },
      },
      randomId(),
    );
  // The member leaves the talk beforehand, so that the joining which opens MEMBER has a change to
  // show.
  await call("meetings/memberships#destroy", { personId, meetingIds: [talk()] }, randomId());
  await compare(MEMBER);
});

test("what exhibitors do for their booth shows at once as it stays", async () => {
  await logout();
  await signIn("tomas@example.com");
  // booth() reads the memberships in the page, so this has to be ready before the next line.
  await subscribe("organizations/memberships#byPeopleIds", { peopleIds: [personId] });
  const organizationId = booth();
  await subscribe("organizations/organizations#byId", { id: organizationId });
  await subscribe("organizations/profiles#byOrganizationId", { organizationId });
  const [organization] = find(C.ORGANIZATIONS, { _id: organizationId });
  await subscribe("files#byIds", { ids: organization?.["filesIds"] });
  const surveyInstance = {
    entityCollectionName: C.ORGANIZATIONS_PROFILES,
    entityId: idOf(C.ORGANIZATIONS_PROFILES, { organizationId }),
  };
  await subscribe("surveys/surveysInstances#byEntity", surveyInstance);
  // Three polls are needed because STAFF moves one to position 2.
  for (const name of ["A", "B", "C"])
    await call(
      "surveys/surveys#upsert",
      { survey: { name, type: "poll" }, attributes: [], surveyInstance },
      randomId(),
    );
  await compare(STAFF);
});
