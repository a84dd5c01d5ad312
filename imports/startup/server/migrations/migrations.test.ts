/*
 * Puts documents into a fresh test store in the shape they had before a migration, runs the
 * migration and compares what is stored, or what a search finds, with what is expected. Each test
 * opens its store before it asks `getCollection` for anything. Documents go in through `table` or
 * `store.open`, so that they can lack what the migration is to add. Where a migration runs twice,
 * the second run must leave the result of the first as it is.
 */
import "korvessa-collections/collections";
import { findConversationsByRecipients } from "imports/startup/server/migrations/find-conversations-by-recipients";
import { findSessionsByFields } from "imports/startup/server/migrations/find-sessions-by-fields";
import { forgetHosts } from "imports/startup/server/migrations/forget-hosts";
import { hidePhoneNumbers } from "imports/startup/server/migrations/hide-phone-numbers";
import { oneProfileEach } from "imports/startup/server/migrations/one-profile-each";
import { openPagesToMembers } from "imports/startup/server/migrations/open-pages-to-members";
import { openSpeakersPages } from "imports/startup/server/migrations/open-speakers-pages";
import { noteImportedRows } from "imports/startup/server/migrations/note-imported-rows";
import { addressWord } from "korvessa-collections/collections/data-import/last-imports";
import { digest } from "korvessa-importer/server/import/digest";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { randomId } from "korvessa-platform/random";
import { openStore } from "korvessa-platform/store/store";
import { testFolder, testStore } from "korvessa-platform/store/testing";
import { expect, test } from "vitest";

test("stored pages are opened to members once, except where an organiser has chosen the readers", async () => {
  const store = testStore();
  const communityId = randomId();
  const pages = getCollection("pages");
  // `fields` comes last, so a page can override the defaults. Each page starts with the role
  // "own", which has to survive in front of whatever is added.
  const put = (_id: string, fields: object = {}) =>
    pages.table.insert({ _id, communityId, rolesIds: ["own"], ...fields });
  put("people", { systemPageType: "ATTENDEES" });
  put("speakers", { presetPageType: "Speakers" });
  put("chosen", { systemPageType: "ATTENDEES", _mode: "custom" });
  // Neither kind of page type is given, so no role is found for this page and it keeps its own.
  put("news");
  await openPagesToMembers.run(store);
  // The role is already in `rolesIds` now; pushing it without looking would list it twice.
  await openPagesToMembers.run(store);
  const roleOf = (name: string) => getCollection("permissions-roles").findOne({ communityId, name })?._id;
  expect(pages.find({}).map(({ rolesIds }) => rolesIds)).toEqual([
    ["own", roleOf("attendee")],
    ["own", roleOf("page")],
    ["own"],
    ["own"],
  ]);
});

test("of several profiles of one person in an event one is left, with what the others knew", async () => {
  const folder = testFolder();
  // As an earlier version has kept them.
  const old = openStore({ folder });
  // This index does not ask for unique values, so two profiles of ann at the fair can be stored
  // side by side.
  const put = (name: string, document: Document) =>
    old.open(name, { value: [["personId", "communityId"]] }).insert(document);
  const at = { personId: "ann", communityId: "fair" };
  // Inserted first, so this is the profile that is kept, although it is marked as removed and
  // "second" is not.
  put("people-profiles", { ...at, _id: "first", lastName: "Lee", labelsIds: ["a"], removedAt: new Date(5) });
  put("people-profiles", { ...at, _id: "other", communityId: "summit" });
  const membership = { isVisible: true };
  put("people-profiles", {
    ...at,
    _id: "second",
    lastName: "Li",
    labelsIds: ["a", "b"],
    points: 3,
    membership,
  });
  put("games-scores", { _id: "score", profileId: "second" });
  // The same folder is opened again below, so the old store has to be done with it first.
  await old.close();

  const store = testStore({ folder });
  await oneProfileEach.run(store);
  await oneProfileEach.run(store);
  // The collection is asked for only after the migration: its unique index cannot be built while
  // ann still has two profiles at the fair.
  const profiles = getCollection("people-profiles");
  // "Lee" wins over "Li" because the kept profile has the last word, the labels are united, and
  // the points are 0 + 3. `removedAt` is gone, since only one of the two profiles had it.
  const kept = { ...at, _id: "first", lastName: "Lee", labelsIds: ["a", "b"], points: 3, membership };
  expect(profiles.table.find({ selector: {} })).toEqual([
    { ...kept, needsToBeCounted: true },
    { ...at, _id: "other", communityId: "summit" },
  ]);
  expect(getCollection("games-scores").findOne("score")?.profileId).toBe("first");
  // A second profile of ann at the fair is now refused by the index, whose error names the field.
  expect(() => profiles.table.insert({ ...at, _id: "third" })).toThrow("personId");
});

test("stored sessions are found by their searchable fields and labels, and keep their speakers", async () => {
  const store = testStore();
  const [communityId, labelSetId, labelId] = [randomId(), randomId(), randomId()];
  const meetings = getCollection("meetings");
  const asked = { communityId, collectionName: "meetings", isSearchable: true };
  const attributes = getCollection("profiles-attributes").table;
  attributes.insert({ ...asked, _id: randomId(), name: "description", type: "RichText" });
  // The later `isSearchable` overrides the one from `asked`, so the text in `notes` must not be
  // found.
  attributes.insert({ ...asked, _id: randomId(), name: "notes", type: "String", isSearchable: false });
  attributes.insert({ ...asked, _id: randomId(), type: "Labels", labelSetId });
  getCollection("labels").table.insert({ _id: labelId, communityId, labelSetId, name: "Water" });
  const _id = randomId();
  const speaker = { _id: randomId(), ref: "people-profiles", value: "ann lee", tags: ["speaker"] };
  // More than 1,400 characters with markup around them, so a long rich text is covered as well.
  const description = `<p>On moss${" and more moss".repeat(100)}</p>`;
  const session = { communityId, name: "Roofs", description, notes: "secret", labelsIds: [labelId] };
  // The stored cache knows only the speaker. Finding the session by its name, description or label
  // therefore depends on the migration, and finding "Ann" on the old entry being kept.
  meetings.table.insert({ _id, ...session, _searchCache: [speaker] });
  await findSessionsByFields.run(store);
  const finds = (value: string) => {
    const searchBy = [{ field: "searchAll", fieldKey: "searchAll", value }];
    return meetings.findBy("search", { communityId, searchBy }, { disablePermissionCheck: true }).count();
  };
  // One count for each word, in order: the name, the description in other letter case, the label,
  // the speaker, and the field that is not searchable.
  expect(["roofs", "On MOSS", "Water", "Ann", "secret"].map(finds)).toEqual([1, 1, 1, 1, 0]);
  // This goes through the collection rather than its table: the label has to leave the search with
  // the update, while the description stays findable.
  meetings.update(_id, { $set: { labelsIds: [] } });
  expect(["Water", "moss"].map(finds)).toEqual([0, 1]);
});

test("stored conversations are found by the name of whom they were begun with", async () => {
  const store = testStore();
  const [_id, communityId, personId] = [randomId(), randomId(), randomId()];
  getCollection("people-profiles").table.insert({ _id: randomId(), communityId, personId, lastName: "Lee" });
  const messages = getCollection("messages");
  // The cache holds the body alone at first; the last name of the recipient has to join it in the
  // same entry.
  const _searchCache = [{ _id, ref: "messages", value: "hello" }];
  messages.table.insert({ _id, communityId, recipientsIds: [personId], body: "Hello", _searchCache });
  await findConversationsByRecipients.run(store);
  expect(messages.find({}).documents()).toEqual([
    expect.objectContaining({ _searchCache: [{ _id, ref: "messages", value: "hello lee" }] }),
  ]);
});

test("what was stored with the host of a trial is found at any other, and a chosen domain stays", async () => {
  const store = testStore();
  const put = (name: string, document: Document) => store.open(name).insert(document);
  // Both hosts have a port, while the domains and sender addresses below name the host without it.
  const [trial, former] = ["http://localhost:3000", "https://app.example:8443"];
  const event = { slug: "fair", domain: "fair.localhost", qrCodeUrl: `${trial}/qr-codes/a` };
  put("communities", {
    ...event,
    _id: "fair",
    fromEmail: "no-reply@localhost",
    replyToEmail: "fair@fair.example",
  });
  put("communities", {
    _id: "moved",
    slug: "moved",
    domain: "moved.app.example",
    qrCodeUrl: `${former}/qr-codes/b`,
  });
  // A domain outside both hosts stays, even though its first part equals the slug; only the
  // address of the code loses its host.
  put("communities", { ...event, _id: "own", slug: "www", domain: "www.example.org" });
  // This domain lies below the former host but begins with "www" and not with the slug "spring",
  // so it counts as chosen and stays.
  put("communities", { _id: "below", slug: "spring", domain: "www.app.example" });
  // Only the upload is expected to lose its host. The link to the agenda and the plain word
  // "localhost" have to come through unchanged.
  const text = `<img src="${former}/uploads/c"> <a href="${trial}/agenda">"localhost"</a>`;
  put("widgetConfigs", { _id: "text", text, others: [{ url: "https://other.example/uploads/d" }] });
  const link = (slug: string) => `<a href="http://${slug}.localhost:3000/inbox">`;
  // The mail belongs to "fair" and links to two events. Its own link becomes `/inbox`, while the
  // one to "moved" keeps its host, as a bare path would no longer tell which event is meant.
  put("communication-campaignRunLogs", {
    _id: "mail",
    communityId: "fair",
    text: link("fair") + link("moved"),
  });
  await forgetHosts.run(store);
  await forgetHosts.run(store);
  expect(store.open("communities").find({ selector: {} })).toEqual([
    { _id: "fair", slug: "fair", qrCodeUrl: "/qr-codes/a", replyToEmail: "fair@fair.example" },
    { _id: "moved", slug: "moved", qrCodeUrl: "/qr-codes/b" },
    { _id: "own", slug: "www", domain: "www.example.org", qrCodeUrl: "/qr-codes/a" },
    { _id: "below", slug: "spring", domain: "www.app.example" },
  ]);
  expect(store.open("widgetConfigs").find({ selector: {} })).toEqual([
    {
      _id: "text",
      text: `<img src="/uploads/c"> <a href="${trial}/agenda">"localhost"</a>`,
      others: [{ url: "https://other.example/uploads/d" }],
    },
  ]);
  expect(store.open("communication-campaignRunLogs").find({ selector: {} })).toMatchObject([
    { text: `<a href="/inbox">${link("moved")}` },
  ]);
});

test("what imported lists have said before is known by their rows, and no address in plain text", async () => {
  const store = testStore();
  const communityId = randomId();
  const said = {
    communityId,
    source: "list",
    kind: "people",
    values: { firstName: ["a", "b"] },
    lists: {},
    coming: {},
  };
  const put = (_id: string, note: object) => store.open("last-imports").insert({ ...said, _id, ...note });
  // Of the two addresses the last one is kept, as a word. "+9" becomes a note of its own with the
  // key "#9", and "6" and "#6" are dropped. The key "#7" is an id already and stays readable.
  put("ada", { recordId: "1", key: "#7", names: ["6", "#6", "+9", "old@example.org", "ada@example.org"] });
  // The key is an address and not an id, so it is stored as a digest.
  put("lee", { recordId: "2", key: "lee@example.org", names: ["lee@example.org"] });
  // The ending leaves `kind`, which becomes "people" with `isOff` set, and the only name, "3",
  // moves to `recordId`.
  put("off", { recordId: "", kind: "people called off", key: digest("#3"), names: ["3"] });
  put("elsewhere", { recordId: "", kind: "people called off elsewhere", key: digest("#4"), names: [] });
  // A note without a source is dropped, as is the one below that still has `digests`; neither
  // appears in the result.
  put("owner", {
    recordId: "",
    kind: "people called off elsewhere",
    source: "",
    key: digest("#7"),
    names: [],
  });
  store.open("last-imports").insert({ _id: "older", communityId, digests: { firstName: "a" } });
  // Every note written by the first run has `words`, even if empty, and the selector asks for
  // notes without it, so the second run finds none.
  for (let times = 0; times < 2; times++) await noteImportedRows.run(store);
  const all = store.open("last-imports").find({ selector: {}, sort: { _id: 1 } });
  const { values, ...scope } = said;
  const nothing = { ...scope, values: {}, words: [] };
  // Sorted by `_id`, so "ada+9" follows "ada", from whose id and further name its own is made.
  expect(all).toEqual([
    { ...scope, values, _id: "ada", recordId: "1", key: "#7", words: [addressWord("ada@example.org")] },
    { ...nothing, _id: "ada+9", recordId: "1", key: "#9", coming: undefined },
    { ...nothing, _id: "elsewhere", recordId: "", key: digest("#4") },
    {
      ...scope,
      values,
      _id: "lee",
      recordId: "2",
      key: digest("lee@example.org"),
      words: [addressWord("lee@example.org")],
    },
    { ...nothing, _id: "off", recordId: "3", key: digest("#3"), isOff: true },
  ]);
  // Looks through all fields at once, so an address left in a key or anywhere else would show.
  expect(JSON.stringify(all)).not.toContain("@example.org");
});

test("visitors get the pages of speakers, and no phone numbers, except where an organiser has decided it", async () => {
  const store = testStore();
  const communityId = randomId();
  const pages = getCollection("pages");
  const attributes = getCollection("profiles-attributes");
  const page = { communityId, systemPageType: "ATTENDEE_DETAILS", rolesIds: ["own"] };
  pages.table.insert({ ...page, _id: "usual" });
  pages.table.insert({ ...page, _id: "chosen", _mode: "custom" });
  const number = { communityId, collectionName: "people-profiles", name: "phoneNumber" };
  attributes.table.insert({ ...number, _id: "usual" });
  // A stored `false` is a decision too and has to stay, unlike the missing field of "usual".
  attributes.table.insert({ ...number, _id: "chosen", displaySignedInUsers: false });
  // Another attribute of the same profiles, to show that only the phone number is touched.
  attributes.table.insert({ ...number, _id: "other", name: "title" });
  for (const { run } of [hidePhoneNumbers, openSpeakersPages, openSpeakersPages]) await run(store);
  const role = getCollection("permissions-roles").findOne({ communityId, name: "page" })?._id;
  expect(pages.find({}).map(({ rolesIds }) => rolesIds)).toEqual([["own", role], ["own"]]);
  expect(attributes.find({}).map((each) => each.displaySignedInUsers)).toEqual([true, false, undefined]);
});
