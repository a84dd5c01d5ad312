import "korvessa-collections/collections";
import { findConversationsByRecipients } from "imports/startup/server/migrations/find-conversations-by-recipients";
import { findSessionsByFields } from "imports/startup/server/migrations/find-sessions-by-fields";
import { forgetHosts } from "imports/startup/server/migrations/forget-hosts";
import { oneProfileEach } from "imports/startup/server/migrations/one-profile-each";
import { openPagesToMembers } from "imports/startup/server/migrations/open-pages-to-members";
import { rememberImports } from "imports/startup/server/migrations/remember-imports";
import { digest } from "korvessa-importer/server/import/last-import";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { randomId } from "korvessa-platform/random";
import { currentStore } from "korvessa-platform/store/current";
import { openStore } from "korvessa-platform/store/store";
import { testFolder, testStore } from "korvessa-platform/store/testing";
import { expect, test } from "vitest";

test("stored pages are opened to members once, except where an organiser has chosen the readers", async () => {
  const store = testStore();
  const communityId = randomId();
  const pages = getCollection("pages");
  const put = (_id: string, fields: object = {}) =>
    pages.table.insert({ _id, communityId, rolesIds: ["own"], ...fields });
  put("people", { systemPageType: "ATTENDEES" });
  put("speakers", { presetPageType: "Speakers" });
  put("chosen", { systemPageType: "ATTENDEES", _mode: "custom" });
  put("news");
  await openPagesToMembers.run(store);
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
  const put = (name: string, document: Document) =>
    old.open(name, { value: [["personId", "communityId"]] }).insert(document);
  const at = { personId: "ann", communityId: "fair" };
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
  await old.close();

  const store = testStore({ folder });
  await oneProfileEach.run(store);
  await oneProfileEach.run(store);
  const profiles = getCollection("people-profiles");
  const kept = { ...at, _id: "first", lastName: "Lee", labelsIds: ["a", "b"], points: 3, membership };
  expect(profiles.table.find({ selector: {} })).toEqual([
    { ...kept, needsToBeCounted: true },
    { ...at, _id: "other", communityId: "summit" },
  ]);
  expect(getCollection("games-scores").findOne("score")?.profileId).toBe("first");
  expect(() => profiles.table.insert({ ...at, _id: "third" })).toThrow("personId");
});

test("stored sessions are found by their searchable fields and labels, and keep their speakers", async () => {
  const store = testStore();
  const [communityId, labelSetId, labelId] = [randomId(), randomId(), randomId()];
  const meetings = getCollection("meetings");
  const asked = { communityId, collectionName: "meetings", isSearchable: true };
  const attributes = getCollection("profiles-attributes").table;
  attributes.insert({ ...asked, _id: randomId(), name: "description", type: "RichText" });
  attributes.insert({ ...asked, _id: randomId(), name: "notes", type: "String", isSearchable: false });
  attributes.insert({ ...asked, _id: randomId(), type: "Labels", labelSetId });
  getCollection("labels").table.insert({ _id: labelId, communityId, labelSetId, name: "Water" });
  const _id = randomId();
  const speaker = { _id: randomId(), ref: "people-profiles", value: "ann lee", tags: ["speaker"] };
  const description = `<p>On moss${" and more moss".repeat(100)}</p>`;
  const session = { communityId, name: "Roofs", description, notes: "secret", labelsIds: [labelId] };
  meetings.table.insert({ _id, ...session, _searchCache: [speaker] });
  await findSessionsByFields.run(store);
  const finds = (value: string) => {
    const searchBy = [{ field: "searchAll", fieldKey: "searchAll", value }];
    return meetings.findBy("search", { communityId, searchBy }, { disablePermissionCheck: true }).count();
  };
  expect(["roofs", "On MOSS", "Water", "Ann", "secret"].map(finds)).toEqual([1, 1, 1, 1, 0]);
  meetings.update(_id, { $set: { labelsIds: [] } });
  expect(["Water", "moss"].map(finds)).toEqual([0, 1]);
});

test("stored conversations are found by the name of whom they were begun with", async () => {
  const store = testStore();
  const [_id, communityId, personId] = [randomId(), randomId(), randomId()];
  getCollection("people-profiles").table.insert({ _id: randomId(), communityId, personId, lastName: "Lee" });
  const messages = getCollection("messages");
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
  put("communities", { ...event, _id: "own", slug: "www", domain: "www.example.org" });
  put("communities", { _id: "below", slug: "spring", domain: "www.app.example" });
  const text = `<img src="${former}/uploads/c"> <a href="${trial}/agenda">"localhost"</a>`;
  put("widgetConfigs", { _id: "text", text, others: [{ url: "https://other.example/uploads/d" }] });
  const link = (slug: string) => `<a href="http://${slug}.localhost:3000/inbox">`;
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

test("whom and what earlier imports have brought is known, and nobody else is taken for theirs", async () => {
  const { communityId, ann, bob, eve, rolesIds } = testEvent();
  const store = currentStore();
  const scope = { communityId };
  const day = (month: number) => new Date(2030, month);
  const put = (name: string, document: object): string => {
    const _id = randomId();
    store.open(name).insert({ _id, communityId, ...document });
    return _id;
  };
  const profiles = getCollection("people-profiles");
  for (const [personId, id] of Object.entries({ [ann]: "A", [bob]: "B", [eve]: "E" }))
    profiles.table.update({ ...scope, personId }, { $set: { "membership.externalId": id } });
  const idOf = (personId: string) => profiles.findOne({ ...scope, personId })?._id;
  const talk = put("meetings", { externalId: "1", name: "Talk", description: "By hand" });
  const join = (personId: string, role: "speaker" | "attendee", createdAt: Date) =>
    put("meetings-memberships", { meetingId: talk, personId, rolesIds: rolesIds(role), createdAt });
  join(ann, "speaker", day(1));
  join(bob, "attendee", day(1));
  join(eve, "attendee", day(4));
  const importJobId = put("import-jobs", { dataModelName: "Agenda" });
  const mappings = {
    Id: "externalId",
    Title: "name",
    About: "description",
    By: "people.speaker",
    For: "people.attendee",
  };
  for (const [month, persistRow, row] of [
    [5, undefined, { Id: "1", Title: "Talk", About: "Ships", By: "A", For: "" }],
    [
      3,
      { name: "Talk", description: "Ships" },
      { Id: "1", Title: "Talk", About: "Ships", By: "B", For: "B,E" },
    ],
  ] as const) {
    const run = { importJobId, fieldMappings: { mappings }, ranAt: day(month) };
    const importRunId = put("import-runs", run);
    const log = { importRunId, linkToEntity: talk, errored: false, removed: false, persistRow };
    put("import-run-logs", { ...log, inputRowRaw: JSON.stringify(row) });
  }
  // The logs of this one are gone.
  put("last-imports", { _id: "older", digests: { firstName: "a", "people.speaker": "b" } });
  for (let times = 0; times < 2; times++) {
    await rememberImports.run(store);
    const known = { names: [], coming: {}, kind: "sessions", key: "#1", source: importJobId };
    expect(store.open("last-imports").find({ selector: { recordId: talk } })).toEqual([
      {
        ...known,
        _id: expect.any(String),
        recordId: talk,
        communityId,
        values: { name: [digest("Talk"), digest("Talk")], description: [digest("Ships"), digest("Ships")] },
        lists: {
          "people.speaker": [["A", idOf(ann), true]],
          "people.attendee": [
            ["B", idOf(bob), false],
            ["E", idOf(eve), true],
          ],
        },
      },
    ]);
    expect(store.open("last-imports").find({ selector: { recordId: "older" } })).toMatchObject([
      { source: "", values: { firstName: ["a"] }, lists: {} },
    ]);
  }
});
