/*
 * Runs whole imports against a local outside system and judges them by what then stands in the
 * collections. A test inserts an import job, hands a text to the helper that serves it, awaits the
 * run, and compares the summary on the job, the log rows of the run and the records themselves.
 * One helper keeps a single job whose text changes between runs, which shows what a list remembers
 * of its last import; the other inserts a new job for each file, which shows how a file finds the
 * list it belongs to. The event and its scope are made anew before each test and read through
 * closures, so helpers that need them work only inside a test. Near the end, stopped runs and the
 * queue are tried as well.
 */
import { type ReportedWrite, scheduleWebhooksWith } from "korvessa-collections/collections/helpers/webhooks";
import "korvessa-communication/server/sending/owner-notice";
import { startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { NEW_STAFF } from "korvessa-importer/server/import/import-record";
import { type Progress, runImport } from "korvessa-importer/server/import/run-import";
import { NO_VIDEO } from "korvessa-importer/server/import/live";
import { rawContents } from "korvessa-importer/server/import/raw-contents";
import { queueImports, queueStuckImports } from "korvessa-importer/server/import/schedule";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { fakeVideoService } from "korvessa-collections/collections/meetings/testing/video-service";
import { findOrCreatePersonProfile } from "korvessa-collections/collections/users/sign-up";
import {
  createLoginToken,
  findSessionUser,
  redeemLoginToken,
  startSession,
} from "korvessa-platform/accounts/login-tokens";
import { doubtOwner, isAwaited, keepForOwner, noteNewAddresses } from "korvessa-platform/accounts/owner";
import { storePassword } from "korvessa-platform/accounts/users";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { sortBy } from "korvessa-vendor/lodash";
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";

/**
 * These handles are taken once and shared by all tests. Several tests read the logs without a
 * scope and count them, as in logs.find({}).count() being 40, so they rest on a store that holds
 * no logs of earlier tests.
 */
const jobs = getCollection("import-jobs");
const profiles = getCollection("people-profiles");
const meetings = getCollection("meetings");
const logs = getCollection("import-run-logs");

/**
 * The two belong together, since the scope is the id of the event as a selector. A test that makes
 * an event of its own has to set both, or its lists go to one event and its queries to the other.
 */
let event: ReturnType<typeof testEvent>;
let scope: Readonly<{ communityId: string }>;

beforeEach(() => {
  event = testEvent();
  // What the code under test writes by console.log is swallowed, so that the output of the tests
  // stays readable.
  vi.spyOn(console, "log").mockReturnValue(undefined);
  scope = { communityId: event.communityId };
});

/** A file that can change, and the job that imports it. */
async function startFile(dataModelName: string, mappings: object, given: object = {}) {
  // An object and not a plain string that is passed on: the callback of the outside system reads
  // the text when it is asked, so one address can serve another content at the next run.
  const file = { text: "" };
  const { root } = await startOutsideSystem(() => file.text);
  // What is given comes last and therefore replaces a default of the same name as a whole. Tests
  // use it for settings of the import and for a feed. The job is inserted once, and so all runs of
  // one helper are runs of the same list.
  const id = jobs.insert({
    ...scope,
    dataModelName,
    dataSource: "FileUpload",
    status: "queued",
    fileInfo: { fileType: "CSV", fileUrl: root },
    fieldMappings: { mappings },
    ...given,
  });
  return {
    id,
    // Answers a copy of the job as it stands after the run. A list that is refused does not throw:
    // it shows as the status "errored" with its message on the job. A stop by the signal does
    // throw, and then nothing is answered. The signal made by default is never aborted.
    async import(
      text: string,
      signal = new AbortController().signal,
      onProgress?: Progress,
    ): Promise<Readonly<Fields>> {
      // The text has to be in place before the run begins, since the run fetches it.
      file.text = text;
      // Without a callback the key is left out altogether, rather than being there with undefined
      // as its value.
      await runImport(id, { signal, ...(onProgress && { onProgress }) });
      return { ...jobs.findOne(id) };
    },
  };
}

/**
 * Matches a job whose run came to its end, and of the summary just the counts that are named. A
 * count left out is not checked: counts({ addedCount: 1 }) would also match a run with errors, so
 * tests that care about errors name errorCount.
 */
const counts = (given: object) => ({ lastRunSummary: expect.objectContaining(given), status: "completed" });

test("people come with their labels and own fields, and are brought up to date by their ids", async () => {
  // The id of the set becomes part of the mapping below, as in "labels.<id>". That is how a column
  // says into which set its labels go.
  const labelSetId = getCollection("labels-labelSets").insert({
    ...scope,
    name: "Fields",
    collectionName: "people-profiles",
  });
  getCollection("profiles-attributes").insert({
    ...scope,
    collectionName: "people-profiles",
    name: "level",
    type: "Integer",
  });
  const mappings = {
    Id: "membership.externalId",
    Mail: "email",
    First: "firstName",
    "Company.Level": "level",
    Tags: `labels.${labelSetId}`,
  };
  // The setting for firstName is false, so the file may not overwrite the name here. The criteria
  // take out the rows whose State is "cancelled", although that column is not mapped to a field.
  const file = await startFile("People", mappings, {
    overwriteSettings: { settings: { firstName: false } },
    importSettings: {
      applyRemoveCriteria: true,
      removeCriteriaFieldName: "State",
      removeCriteriaCheckOperation: "equals",
      removeCriteriaFieldValue: "cancelled",
    },
  });
  const header = "Id,Mail,First,Company.Level,Tags,State\n";
  // The backslash keeps the first comma inside a label, so the cell of row 7 holds two labels,
  // "Health, Care" and "Law", and not three. Of the four rows just that one comes in. The others
  // fail: "much" is no integer, the third row has neither id nor address, and row 9 has an id and
  // a level alone.
  const first = `${header}7,ada@example.org,Ada,3,"Health\\, Care,Law",\n8,lee@example.org,Lee,much,,\n,,Nobody,1,,\n9,,,1,,\n`;
  expect(await file.import(first)).toMatchObject(counts({ addedCount: 1, errorCount: 3 }));

  const ada = profiles.findOneByExternalId("7", event.communityId);
  const names = (ids: readonly string[] = []) =>
    sortBy(ids.map((id) => getCollection("labels").findOne(id)?.name));
  expect(ada).toMatchObject({ firstName: "Ada", level: 3 });
  expect(names(ada?.labelsIds)).toEqual(["Health, Care", "Law"]);
  expect(ada?.person()?.userId).toBe(
    getCollection("users").findOne({ "emails.address": "ada@example.org" })?._id,
  );

  // Row 7 differs in three cells. The level goes from 3 to 4, the label "Health, Care" goes, and
  // "Augusta" is not written, because the setting forbids it. The message still says in whose
  // place the row came, since the list itself now calls that id by another name. Row 8 has a
  // number this time and is added.
  const second = `${header}7,ada@example.org,Augusta,4,Law,\n8,lee@example.org,Lee,1,,\n`;
  expect(await file.import(second)).toMatchObject(counts({ addedCount: 1, updatedCount: 1 }));
  const told = logs.findOne({ "inputRow.First": "Augusta" })?.messages?.map(({ message }) => message);
  expect(told).toEqual(["Came: Company.Level", "Went: Tags: Health, Care; in place of: Ada"]);
  expect(await file.import(second)).toMatchObject(counts({ ignoredCount: 2, updatedCount: 0 }));
  const later = profiles.findOneByExternalId("7", event.communityId);
  expect(later).toMatchObject({ _id: ada?._id, firstName: "Ada", level: 4 });
  expect(names(later?.labelsIds)).toEqual(["Law"]);

  // A row that takes somebody out needs no more than the id. "Cancelled" meets the criterion
  // "cancelled", so capitals make no difference.
  expect(await file.import(`${header}7,,,,,Cancelled\n`)).toMatchObject(counts({ removedCount: 1 }));
  expect(profiles.findOneByExternalId("7", event.communityId)).toBeUndefined();
});

test("one column brings first name and surname, and who is called so here keeps theirs", async () => {
  const file = await startFile("People", { Mail: "email", Name: ["firstName", "lastName"] });
  // Leaves out those called "Test" and sorts by first name downwards. "Ana Garcia" thus stands
  // before "Ada", and the person of the second row is found at index 1 as long as their first name
  // is "Ada".
  const namesOf = () =>
    profiles
      .find({ ...scope, lastName: { $ne: "Test" } }, { sort: { firstName: -1 } })
      .map(({ firstName, lastName }) => [firstName, lastName]);
  const { communityId } = event;
  const { accountId } = getCollection("communities").findOne(communityId) ?? expect.fail();
  const ana = { email: "ana@example.org", accountId, communityId };
  findOrCreatePersonProfile(ana, { firstName: "Ana Garcia", lastName: "Lopez" });
  // With a comma the surname comes first, so the cell means "Ana Garcia Lopez". The person here
  // has the same whole name, divided in another place: "Ana Garcia" and "Lopez". The row counts as
  // saying nothing new, and the division made here stays.
  const rows = 'Mail,Name\nana@example.org,"Garcia Lopez, Ana"\nada@example.org,Ada Berg';
  expect(await file.import(rows)).toMatchObject(counts({ addedCount: 1, ignoredCount: 1 }));
  expect(namesOf()).toEqual([
    ["Ana Garcia", "Lopez"],
    ["Ada", "Berg"],
  ]);
  expect(await file.import(rows)).toMatchObject(counts({ ignoredCount: 2 }));
  await file.import(rows.replace("Ada Berg", "Ada Lund"));
  expect(namesOf()[1]).toEqual(["Ada", "Lund"]);
  await file.import(rows.replace("Ada Berg", "Eva Moe"));
  const told = logs.findOne({ "inputRow.Name": "Eva Moe" })?.messages?.map(({ message }) => message);
  expect(told).toContain("Came: Name");
  // Who has changed both of them here is told of once.
  const eva = profiles.findOne({ ...scope, firstName: "Eva" })?._id ?? expect.fail();
  profiles.update(eva, { $set: { firstName: "Eve", lastName: "Moor" } }, { communityId });
  // The rows of this run are picked by its id, since the run before has left a log with the same
  // name in its row. Two fields were changed here, but one column fills both, so one message is
  // enough.
  const { lastRunId: importRunId } = await file.import(rows.replace("Ada Berg", "Eva Moe"));
  expect(logs.findOne({ importRunId, "inputRow.Name": "Eva Moe" })?.messages).toHaveLength(1);
  // Whom the list has brought before its names were read has given one here since.
  const mappings = { Mail: "email", Name: ["firstName", "lastName"] };
  // An empty target means that the column is not read. The person comes without a name, gets one
  // here, and then the mapping of the same job is completed. The list has thus never brought a
  // name that could be compared with the one here.
  const nameless = await startFile("People", { ...mappings, Name: "" });
  await nameless.import("Mail,Name\nbob@example.org,Robert Aas");
  const { _id } = profiles.findOne({ ...scope, firstName: null }) ?? expect.fail();
  profiles.update(_id, { $set: { firstName: "Bob", lastName: "Aas" } }, { communityId });
  jobs.update(nameless.id, { $set: { fieldMappings: { mappings } } });
  // The three imports follow each other on one job. "Robert" loses against "Bob" the first time,
  // and again when it is repeated, which shows that the first run did not merely postpone it.
  // "Rob" is something the list has not said before, and so it is taken.
  for (const [listed, here] of [
    ["Robert", "Bob"],
    ["Robert", "Bob"],
    ["Rob", "Rob"],
  ]) {
    await nameless.import(`Mail,Name\nbob@example.org,${listed} Aas`);
    expect(profiles.findOne(_id)?.firstName).toBe(here);
  }
});

test("live sessions come with or without a mode, and in a room as long as there is no video service", async () => {
  // This event has the feature for live sessions, so it replaces the one made before the test, and
  // the scope with it.
  event = testEvent([COMMUNITY_FEATURES.MEETINGS_ZEMLO.value]);
  scope = { communityId: event.communityId };
  const { service } = fakeVideoService();
  // The check is exchanged on the same service object between the runs, so that one job first
  // finds no video service and later finds one.
  service.isThere = () => false;
  const mappings = { Title: "name", Live: "enabledForZEMLO", Mode: "meetingZEMLOMode" };
  const file = await startFile("Agenda", mappings);
  const rows = "Title,Live,Mode\nKeynote,yes,\nQuestions,yes,meeting\nLunch,no,";
  // Sorted by name: Keynote, Lunch, Questions. The notes below come in the order of the rows
  // instead: Keynote, Questions, Lunch. That is why "in a room" stands in the middle of the modes,
  // while the empty note stands last.
  const modes = () =>
    meetings
      .find(scope, { sort: { name: 1 } })
      .map((one) => (one.enabledForZEMLO ? one.meetingZEMLOMode : "in a room"));
  // Takes the messages of a single run, one string for each row. A row without messages gives an
  // empty string, so the length of the answer is still the number of rows.
  const notesOf = ({ lastRunId }: Fields) =>
    logs
      .find({ importRunId: String(lastRunId) })
      .map((row) => row.messages?.map(({ message }) => message).join());
  const first = await file.import(rows);
  expect(first).toMatchObject(counts({ addedCount: 3 }));
  expect(modes()).toEqual(["in a room", "in a room", "in a room"]);
  expect(notesOf(first)).toEqual([NO_VIDEO, NO_VIDEO, ""]);
  service.isThere = () => true;
  // The same text as before is enough to bring the video in: rows that could not be live the first
  // time are not passed over as unchanged. A live row without a mode becomes "WEBINAR", "meeting"
  // becomes "GROUP_MEETING". A third run then finds nothing to do.
  const second = await file.import(rows);
  expect(modes()).toEqual(["WEBINAR", "in a room", "GROUP_MEETING"]);
  expect(notesOf(second)[0]).toMatch("will not be recorded");
  expect(await file.import(rows)).toMatchObject(counts({ ignoredCount: 3 }));
  const wrong = await file.import("Title,Live,Mode\nKeynote,yes,Seminar");
  expect(notesOf(wrong)).toEqual(["No Live Mode"]);
});

/** Ada, whom a file has brought to an open event, is signed in and has given herself other addresses. */
async function signInAda(addresses: readonly string[]) {
  getCollection("communities").table.update({ _id: event.communityId }, { $set: { hasLaunched: true } });
  const file = await startFile("People", { Mail: "email", First: "firstName" });
  await file.import("Mail,First\nada@example.org,Ada");
  const users = getCollection("users");
  const { _id: userId } = users.findOne({ "emails.address": "ada@example.org" }) ?? expect.fail();
  // The session begins before the addresses change, so that a test can ask afterwards whether this
  // very token still works.
  const { token } = startSession(userId, null);
  // The old addresses are replaced as a whole by unverified ones, and the change is then noted
  // with the addresses before and after it. The file and its job are handed back too, so that a
  // test can go on with the list that brought this person.
  users.update(userId, { $set: { emails: addresses.map((address) => ({ address, verified: false })) } });
  noteNewAddresses(userId, ["ada@example.org"], addresses);
  return { file, userId, token };
}

// The two numbers are the expected errors and the people called "Ada" or "Grace" afterwards. Where
// the member has given up their old address for the one in the row, the row fails and one person
// is left. Where they have both addresses, the row brings a second person and no error. In both
// cases the member stays signed in.
test.each([
  // Their row says whose address it is.
  ["took it in the place of theirs", ["grace@example.org"], 1, 1],
  ["has added it to their own", ["ada@example.org", "grace@example.org"], 0, 2],
])("a row without an id means the owner of an address, also where a member %s", async (...given) => {
  const [, addresses, errorCount, people] = given;
  const { token } = await signInAda(addresses);
  const other = await startFile("People", { Mail: "email", First: "firstName" });
  expect(await other.import("Mail,First\ngrace@example.org,Grace")).toMatchObject(counts({ errorCount }));
  expect(profiles.find({ ...scope, firstName: { $in: ["Ada", "Grace"] } }).count()).toBe(people);
  expect(findSessionUser(token)).toBeDefined();
});

test("what members have changed stays until the file says something else, or the settings want the file's", async () => {
  const collectionName = "people-profiles";
  // Two of the fields below are attributes of the event and are declared first; firstName needs no
  // such entry.
  for (const name of ["title", "companyName"])
    getCollection("profiles-attributes").insert({ ...scope, collectionName, name, type: "String" });
  const mappings = {
    Id: "membership.externalId",
    Mail: "email",
    First: "firstName",
    Job: "title",
    Company: "companyName",
  };
  const file = await startFile("People", mappings);
  const text = "Id,Mail,First,Job,Company\n7,ada@example.org,Ada,Engineer,Acme";
  await file.import(text);
  const ada = () => profiles.findOneByExternalId("7", event.communityId);
  const change = { firstName: "Augusta", title: "Poet" };
  // Three kinds of change made here: a name, an attribute with another value, and one that was
  // emptied. Emptying counts as a change like the others, so "Acme" does not come back by the same
  // file.
  profiles.update(ada()?._id ?? "", { $set: { ...change, companyName: "" } }, scope);
  expect(await file.import(text)).toMatchObject(counts({ ignoredCount: 1, updatedCount: 0 }));
  expect(ada()).toMatchObject(change);
  expect(ada()).not.toMatchObject({ companyName: "Acme" });
  const { lastRunId: importRunId } = jobs.findOne(file.id) ?? {};
  const notes = logs.findOne({ importRunId })?.messages?.map(({ message }) => message);
  // One note for each column that was changed here, in the order of the columns. The run still
  // counts the row as ignored, since a note alone is no update.
  expect(notes).toEqual(
    ["First", "Job", "Company"].map((name) => expect.stringContaining(`"${name}" was changed here`)),
  );

  // A single cell says something new. "Chief engineer" therefore wins over "Poet", while the cell
  // with "Ada" is as before and leaves "Augusta" alone. The comparison is made for each value and
  // not for the row.
  expect(await file.import(text.replace("Engineer", "Chief engineer"))).toMatchObject(
    counts({ updatedCount: 1 }),
  );
  expect(ada()).toMatchObject({ ...change, title: "Chief engineer" });
  // Now the file says "Engineer" again, which differs from its last "Chief engineer" and so is
  // written without any setting. "Acme" is what it has said all along, and comes back just because
  // the setting demands it. "Ada" has neither reason, and "Augusta" stays.
  jobs.update(file.id, { $set: { overwriteSettings: { settings: { companyName: true } } } });
  await file.import(text);
  expect(ada()).toMatchObject({ firstName: "Augusta", title: "Engineer", companyName: "Acme" });
});

test("an agenda that is imported again takes back nothing, and brings speakers who have come since", async () => {
  profiles.update({ personId: event.ann }, { $set: { "membership.externalId": "A" } }, { noHooks: true });
  const mappings = {
    Id: "externalId",
    Title: "name",
    Start: "startsAt",
    End: "endsAt",
    Speakers: "people.speaker",
  };
  const file = await startFile("Agenda", mappings);
  // Nobody has the id "B" at this time. The talk comes with the one speaker who is known, and the
  // run does not fail.
  const text = 'Id,Title,Start,End,Speakers\n1,Talk,2027-05-04 09:00,2027-05-04 10:00,"A,B"';
  await file.import(text);
  const talk = () => meetings.findOne({ ...scope, externalId: "1" }) ?? expect.fail();
  const speakers = () =>
    getCollection("meetings-memberships")
      .find({ meetingId: talk()._id }, { sort: { position: 1 } })
      .map(({ personId }) => personId);
  expect(speakers()).toEqual([event.ann]);
  meetings.update({ _id: talk()._id, ...scope }, { $set: { name: "Keynote", duration: 30 } }, scope);
  profiles.update({ personId: event.bob }, { $set: { "membership.externalId": "B" } }, { noHooks: true });
  // The text is unchanged and the row still counts as updated, because "B" can now be found. The
  // title and the duration that were changed here do not go back to those of the file.
  expect(await file.import(text)).toMatchObject(counts({ updatedCount: 1 }));
  expect(talk()).toMatchObject({ name: "Keynote", duration: 30 });
  expect(speakers()).toEqual([event.ann, event.bob]);

  getCollection("meetings-memberships").remove({ ...scope, meetingId: talk()._id, personId: event.bob });
  // Somebody whom the list has brought and who was taken off here is not brought again by the same
  // text. That differs from the run before, in which the speaker had not been there at all.
  expect(await file.import(text)).toMatchObject(counts({ ignoredCount: 1 }));
  expect(speakers()).toEqual([event.ann]);
  // The end of a session that begins later is the file's too.
  await file.import(text.replace("09:00", "09:15"));
  // The start moves to 09:15 and the end in the file is 10:00, which makes 45 minutes. The 30
  // minutes set here are given up with the old start, but the title has not changed in the file,
  // and so the one given here stays.
  expect(talk()).toMatchObject({ name: "Keynote", duration: 45 });
});

test("who wants to come to a session hears that a file cancels it, unless it is over", async () => {
  profiles.update({ personId: event.ann }, { $set: { "membership.externalId": "A" } }, { noHooks: true });
  const mappings = { Id: "externalId", Title: "name", Start: "startsAt", Speakers: "people.speaker" };
  const file = await startFile("Agenda", mappings, {
    importSettings: {
      applyRemoveCriteria: true,
      removeCriteriaFieldName: "State",
      removeCriteriaCheckOperation: "equals",
      removeCriteriaFieldValue: "cancelled",
    },
  });
  // One session is far in the future and the other one years ago. Both have the same speaker, so
  // the difference in what is sent comes from the dates alone.
  const rows = (state: string) =>
    `Id,Title,Start,Speakers,State\n1,Talk,2099-05-04 09:00,A,${state}\n2,Last year's,2020-05-04 09:00,A,${state}`;
  await file.import(rows("planned"));
  expect(event.sent()).toEqual([]);
  expect(await file.import(rows("cancelled"))).toMatchObject(counts({ removedCount: 2 }));
  // Both sessions are removed, yet one message goes out. Taking a session out cancels it first
  // unless it has ended, and the cancelling is what tells people. Bringing the sessions, as
  // checked before, sends nothing.
  expect(event.sent()).toEqual(["Public Meeting Canceled Notification"]);
});

test.each([
  ["Agenda", { Id: "externalId", Name: "name" }, "meetings"],
  ["Organizations", { Id: "membership.externalId", Name: "name" }, "organizations-profiles"],
  ["People", { Id: "membership.externalId", Name: "lastName" }, "people-profiles"],
] as const)(
  "of two rows of %s with one id the second fails, unless it says the same",
  async (model, mappings, name) => {
    // Row by row: "1,Ampere" is added, "1,Volt" contradicts it and fails, the second "1,Ampere"
    // repeats it and is ignored, and "2,Volt" is added. That a name occurs twice under two ids is
    // no error here.
    const file = await startFile(model, mappings);
    const names = () => getCollection(name).table.find({ selector: scope }).length;
    // The event may have records of this kind before any import, as it has people, so the test
    // counts the difference and not the total.
    const before = names();
    expect(await file.import("Id,Name\n1,Ampere\n1,Volt\n1,Ampere\n2,Volt")).toMatchObject(
      counts({ addedCount: 2, updatedCount: 0, ignoredCount: 1, errorCount: 1 }),
    );
    expect(names()).toBe(before + 2);
    expect(logs.findOne({ errored: true })).toMatchObject({
      inputRow: { Name: "Volt" },
      detailedError: expect.stringContaining("An earlier row has the id 1 already, and says something else"),
    });
  },
);

test.each([
  ["Agenda", { Id: "externalId", Company: "name" }],
  ["Organizations", { Id: "membership.externalId", Company: "name" }],
])(
  "a second file of %s that counts from 1 as well is asked about, and counts beside it",
  async (...given) => {
    const [model, mappings] = given;
    // Numbers the names from 1 on, so that two lists made by it share all their ids and differ in
    // what these mean.
    const rows = (...names: string[]) =>
      ["Id,Company", ...names.map((name, at) => `${at + 1},${name} Ltd`)].join("\n");
    await (await startFile(model, mappings)).import(rows("Ada", "Bob", "Cem", "Dee"));
    const second = await startFile(model, mappings);
    const others = rows("Olga", "Wim", "Kai", "Dee");
    // No list is named on the uploaded file, and so it is asked about before a row is written.
    // With "fileInfo.list" set, that question is skipped in the check of the list.
    expect(await second.import(others)).toMatchObject({ status: "errored", errorMessage: "Which List" });
    jobs.update(second.id, { $set: { "fileInfo.list": "new" } });
    // Three of the four rows are added, since "Dee Ltd" has the id 4 in both lists and means the
    // same there. The second round adds none: from then on the file finds its own records, though
    // the other list has the same ids.
    for (const addedCount of [3, 0])
      expect(await second.import(others)).toMatchObject(counts({ addedCount, errorCount: 0 }));
  },
);

test("two columns of ids are refused", async () => {
  const file = await startFile("People", { Order: "membership.externalId", Badge: "membership.externalId" });
  // The mapping is refused as a whole, and the details on the job name both columns, so that
  // whoever made it knows which one to drop.
  expect(await file.import("Order,Badge\n1,2")).toMatchObject({
    errorDetails: expect.stringContaining('The columns "Order" and "Badge" both fill the id'),
  });
});

// Most rows keep their id and say something else, which could also be the sign of a different
// list. In each of the two cases exactly one row is unchanged, so the expected updates are the
// length less one: 2 of 3 people and 3 of 4 sessions. "TBA" stands twice, so a title alone would
// not tell those sessions apart.
test.each([
  ["People", "email", ["k1@old.org", "k2@old.org", "c@old.org"], ["k1@new.org", "k2@new.org", "c@old.org"]],
  ["Agenda", "name", ["TBA", "TBA", "TBA 3", "Lunch"], ["Opening", "Panel", "Awards", "Lunch"]],
])("a list of %s whose %s was corrected for most goes on", async (model, field, before, after) => {
  const mappings = { Id: model === "Agenda" ? "externalId" : "membership.externalId", Said: field };
  const rows = (said: readonly string[]) =>
    ["Id,Said", ...said.map((each, at) => `${at + 1},${each}`)].join("\n");
  const file = await startFile(model, mappings);
  await file.import(rows(before));
  expect(await file.import(rows(after))).toMatchObject(
    counts({ addedCount: 0, updatedCount: after.length - 1, errorCount: 0 }),
  );
});

test("a list that is imported again goes on though all its sessions have other titles here", async () => {
  const file = await startFile("Agenda", { Id: "externalId", Name: "name" });
  const text = "Id,Name\n1,Opening\n2,Panel\n3,Awards";
  await file.import(text);
  // The titles change here and not in the file. If the list were compared with the present titles,
  // none of the three would fit its id; compared with what it said last, all fit, and the rows are
  // ignored.
  for (const [id, name] of Object.entries({ 1: "Eröffnung", 2: "Podium", 3: "Preise" }))
    meetings.update({ ...scope, externalId: id }, { $set: { name } }, scope);
  expect(await file.import(text)).toMatchObject(counts({ ignoredCount: 3 }));
});

test("private meetings are numbered for themselves", async () => {
  const mappings = { Id: "externalId", Name: "name" };
  // Both lists count from 1 to 3 in the same field. The agenda is still neither asked about nor
  // merged with the private meetings: it adds three sessions.
  await (await startFile("Private Meetings", mappings)).import("Id,Name\n1,Coffee\n2,Lunch\n3,Walk");
  const agenda = await (await startFile("Agenda", mappings)).import("Id,Name\n1,Opening\n2,Panel\n3,Awards");
  expect(agenda).toMatchObject(counts({ addedCount: 3 }));
});

test("a list of late changes passes a ticket on, and the next full list says nothing new", async () => {
  const mappings = { Id: "membership.externalId", Mail: "email", First: "firstName" };
  // Two jobs, so two lists with memories of their own, about the same people.
  const [registrations, changes] = [await startFile("People", mappings), await startFile("People", mappings)];
  const rows = (...names: readonly string[]) =>
    names.map((name, at) => `${at + 1},${name}@example.org,${name}`);
  const head = "Id,Mail,First";
  await registrations.import([head, ...rows("Ada", "Lee", "Tim")].join("\n"));
  const now = rows("Olga", "Lee", "Tim", "Pia", "Uma");
  // Takes the rows 1, 4 and 5 of the full list: the ticket 1 with a new owner, and two late
  // arrivals. All three count as added, because the new owner of a ticket is a new person and not
  // a renamed one.
  const late = [head, now[0], now[3], now[4]].join("\n");
  expect(await changes.import(late)).toMatchObject(counts({ addedCount: 3 }));
  // The full list still remembered the old owner of ticket 1. The other list has brought the new
  // one in the meantime, so nothing is added and no row fails.
  const next = await registrations.import([head, ...now].join("\n"));
  expect(next).toMatchObject(counts({ addedCount: 0, errorCount: 0 }));
  expect(profiles.findOneByExternalId("1", event.communityId)?.firstName).toBe("Olga");
});

test("it is said who has come without a name", async () => {
  const file = await startFile("People", { Mail: "email", First: "firstName" });
  // The name stands in a column that is not mapped. The import runs twice, and the query below
  // covers both runs.
  for (let night = 0; night < 2; night++)
    await file.import("Mail,First,Teilnehmer\nada@example.org,,Ada Berg\nbob@example.org,Bob,");
  const told = logs.find({ ...scope, "messages.type": "info" }).fetch();
  // An array is compared with its length too, so this also says that the second run repeats
  // nothing, and that the row with a first name has no such note.
  expect(told).toMatchObject([
    {
      inputRow: { Mail: "ada@example.org" },
      messages: [{ message: expect.stringContaining("without a name") }],
    },
  ]);
});

test("it is said who is called otherwise than before, once", async () => {
  const mappings = { Id: "membership.externalId", Mail: "email", First: "firstName" };
  const file = await startFile("People", mappings);
  const head = "Id,Mail,First";
  await file.import(`${head}\n1,wim@example.org,Wim\n3,tim@example.org,Tim\n4,j@example.org,Núria`);
  // Three different changes. Under id 1 both name and address are new, which is told. Under id 3
  // the address alone is new, and under id 4 the name differs by an accent; neither counts as
  // another name.
  const now = `${head}\n1,olga@example.org,Olga\n3,t@example.net,Tim\n4,n@example.org,Nuria`;
  // The same text runs twice, and the messages of all runs are gathered, so a repeated message
  // would show up as a second entry.
  for (const text of [now, now]) await file.import(text);
  const told = logs
    .find(scope)
    .fetch()
    .flatMap(({ messages = [] }) => messages.map(({ message }) => message));
  expect(told.filter((message) => message.includes("in place of"))).toEqual(["Went: in place of: Wim"]);
});

/** Another event of the account. */
function addOtherEvent(): string {
  const { accountId, timeZone } = getCollection("communities").findOne(event.communityId) ?? expect.fail();
  // It has the same account as the first event, so that one person can have a profile in both.
  return getCollection("communities").insert({ accountId, timeZone, name: "Autumn Fair" }, { noHooks: true });
}

test("whoever takes somebody's place does not get their account, by which they are in another event", async () => {
  const file = await startFile("People", { Id: "membership.externalId", Mail: "email", First: "firstName" });
  const head = "Id,Mail,First";
  await file.import(`${head}\n1,wim@example.org,Wim\n2,lee@example.org,Lee\n3,kai@example.org,Kai`);
  const personOf = (id: string) => profiles.findOneByExternalId(id, event.communityId)?.person();
  // These are the people behind the three ids before anything passes on. Their addresses are
  // looked up again at the end by the account, so this array then shows what the old owners have
  // kept.
  const before = ["1", "2", "3"].map(personOf);
  const communityId = addOtherEvent();
  // The people get profiles in the second event as well, which is why their accounts must stay
  // theirs. Just the third one has a name there.
  for (const [index, lastName] of [undefined, undefined, "Maes"].entries())
    profiles.insert({ communityId, personId: before[index]?._id ?? "", lastName });
  // This list knows ids and first names but no addresses. It renames id 3 first, so that the next
  // list finds the new name there already, together with the old owner's account.
  const badges = await startFile("People", { Id: "membership.externalId", First: "firstName" });
  await badges.import("Id,First\n3,Hal");
  const now = `${head}\n1,olga@example.org,Olga\n2,lee@example.net,Lee\n3,hal@example.org,Hal`;
  expect(await file.import(now)).toMatchObject(counts({ addedCount: 2, errorCount: 0 }));
  const addressOf = (person: ReturnType<typeof personOf>) =>
    getCollection("users").findOne(person?.userId ?? "")?.emails?.[0]?.address;
  const after = ["1", "2", "3"].map(personOf);
  expect(after.map(addressOf)).toEqual(["olga@example.org", "lee@example.net", "hal@example.org"]);
  expect(before.map(addressOf)).toEqual(["wim@example.org", "lee@example.net", "kai@example.org"]);
});

test.each([
  ["to somebody who was there last year", ["1,wim"], ["1,olga"]],
  ["after its owner has got another", ["1,wim"], ["9,wim", "1,olga"]],
  ["before its owner gets another", ["1,wim"], ["1,olga", "9,wim"]],
  ["in turn for another one", ["1,wim", "2,lee"], ["1,lee", "2,wim"]],
  ["round three", ["1,wim", "2,lee", "3,kai"], ["3,wim", "1,lee", "2,kai"]],
  ["on with all the others, since rows were numbered anew", ["1,wim", "2,lee"], ["1,olga", "2,wim", "3,lee"]],
])("a ticket passes %s, and nobody becomes somebody else", async (_how, before, after) => {
  // "olga" is known to the account by another event. Where a case names her she is somebody who
  // was there before, though this list has not brought her yet.
  const communityId = addOtherEvent();
  const { accountId } = getCollection("communities").findOne(communityId) ?? expect.fail();
  findOrCreatePersonProfile({ email: "olga@example.org", accountId, communityId }, { firstName: "olga" });
  const file = await startFile("People", { Id: "membership.externalId", First: "firstName", Mail: "email" });
  const bring = (rows: readonly string[]) =>
    file.import(["Id,First,Mail", ...rows.map((row) => `${row},${row.slice(2)}@example.org`)].join("\n"));
  // Takes those alone who have an id, which leaves out the event's own people. It also leaves out
  // whoever has lost their ticket: after "1,wim" has become "1,olga", the old owner is no longer
  // in it.
  const here = () =>
    profiles.find({ ...scope, "membership.externalId": { $exists: true } }).map((profile) => ({
      _id: profile._id,
      row: `${profile.membership.externalId},${profile.firstName}`,
      address: profile.person()?.primaryEmail(),
    }));
  await bring(before);
  // Remembers which profile had which address before the tickets pass on. The address is what
  // identifies a person here, since the ids are what moves.
  const known = new Map(here().map(({ _id, address }) => [address, _id]));
  // With this date everybody counts as having signed in. Without it, a new address under an old id
  // could be taken for the correction of a wrong one, as another test shows.
  profiles.update(scope, { $set: { "membership.firstSignedInAt": new Date() } }, { multi: true });
  expect(await bring(after)).toMatchObject(counts({ removedCount: 0, errorCount: 0 }));
  expect(sortBy(here().map(({ row }) => row))).toEqual(sortBy(after));
  // The tickets stand as the new list says, and each person still has their own address. Whoever
  // was there before has kept their profile, whatever id it has now.
  for (const { _id, row, address } of here()) {
    expect(address).toBe(`${row.slice(2)}@example.org`);
    if (known.has(address)) expect(_id).toBe(known.get(address));
  }
  const none = { addedCount: 0, updatedCount: 0, removedCount: 0, errorCount: 0 };
  // The same rows once more change nothing, so the exchange has come to rest and does not swing
  // back.
  expect(await bring(after)).toMatchObject(counts(none));
});

test("of two rows with one name the second fails, also where another column tells them apart", async () => {
  // Two columns fill the name. "Volt" is the same in both rows and "Volt Ltd" differs from "Volt
  // Inc", so the second row is refused although one of its columns would tell it apart.
  const file = await startFile("Organizations", { Company: "name", Shown: "name", About: "description" });
  const summary = await file.import("Company,Shown,About\nVolt Ltd,Volt,One\nVolt Inc,Volt,Two");
  expect(summary).toMatchObject(counts({ addedCount: 1, errorCount: 1 }));
});

test("speakers keep the label of their role, whatever a registration system says of the others", async () => {
  const collectionName = "people-profiles";
  const labelSetId = getCollection("labels-labelSets").insert({ ...scope, name: "Ribbons", collectionName });
  const labelOf = (name: string) =>
    getCollection("labels").findOrCreate({ ...scope, name, collectionName, labelSetId });
  const labelId = labelOf("On stage");
  // The role of speakers gives this label by itself. The list of people then gives the same label,
  // and later another one.
  getCollection("meetings-roles").update({ ...scope, key: "speaker" }, { $set: { labelId } });
  const agenda = await startFile("Agenda", { Id: "externalId", Title: "name", Speakers: "people.speaker" });
  profiles.update({ personId: event.ann }, { $set: { "membership.externalId": "A" } }, { noHooks: true });
  profiles.update({ personId: event.bob }, { $set: { "membership.externalId": "B" } }, { noHooks: true });
  await agenda.import("Id,Title,Speakers\n1,Talk,A");
  const people = await startFile("People", { Id: "membership.externalId", Ticket: `labels.${labelSetId}` });
  await people.import("Id,Ticket\nA,On stage\nB,On stage");
  // The list takes back "On stage" from both. The speaker has the label by their role too and
  // keeps it beside "Press"; the other one had it from the list alone and loses it.
  await people.import("Id,Ticket\nA,Press\nB,Press");
  const labelsOf = (personId: string) => sortBy(profiles.findOne({ personId })?.labelsIds);
  expect(labelsOf(event.ann)).toEqual(sortBy([labelId, labelOf("Press")]));
  expect(labelsOf(event.bob)).toEqual([labelOf("Press")]);
});

test("nobody becomes another person by an import, or signs in with another address", async () => {
  const file = await startFile("People", {
    Id: "membership.externalId",
    Own: "person.externalId",
    Mail: "email",
    First: "firstName",
    Links: "links",
  });
  getCollection("profiles-attributes").insert({
    ...scope,
    collectionName: "people-profiles",
    name: "links",
    type: "Links",
  });
  // Gathers what would be reported to webhooks. The collector is taken away when the test ends,
  // also when it fails, so that later tests do not write into it.
  const told: ReportedWrite[] = [];
  scheduleWebhooksWith((write) => void told.push(write));
  onTestFinished(() => scheduleWebhooksWith(undefined));
  const header = "Id,Own,Mail,First,Links\n";
  const ada = '7,C-1,ada@example.org,Ada,"https://a.example,b.example"';
  // The second row has the address of the first one in other capitals, and another id and name.
  // The last row is empty and is ignored.
  const again = `${header}${ada}\n8,C-2,Ada@example.org,Eve,\n,,,,\n`;
  // Eve comes as herself, without the address.
  expect(await file.import(again)).toMatchObject(counts({ addedCount: 2, errorCount: 0, ignoredCount: 1 }));
  // The first row repeats what is there. The second has the same id with another address and name
  // and fails, and "at home" fails as an address. None of this touches the two people who came
  // before.
  expect(await file.import(`${header}${ada}\n7,C-1,new@example.org,Eve,\n9,,at home,Lee,\n`)).toMatchObject(
    counts({ ignoredCount: 1, errorCount: 2 }),
  );
  const [profile, eve] = ["7", "8"].map((id) => profiles.findOneByExternalId(id, event.communityId));
  expect(eve?.person()?.primaryEmail()).toBeUndefined();
  expect(profile).toMatchObject({ firstName: "Ada", links: ["https://a.example", "http://b.example"] });
  expect(profile?.person()?.membership).toMatchObject({ externalId: "C-1" });
  expect(logs.find({ errored: true }).map(({ detailedError }) => detailedError)).toEqual([
    expect.stringContaining("An earlier row has the id 7 already"),
    '"at home" is no e-mail address',
  ]);
  // Neither import has reported anything to webhooks.
  expect(told).toEqual([]);
});

test("a wrong address is corrected until its owner has signed in, then only on demand, and never an administrator's", async () => {
  const file = await startFile("People", { Id: "membership.externalId", Mail: "email", First: "firstName" });
  const user = () =>
    getCollection("users").findOne(
      profiles.findOneByExternalId("7", event.communityId)?.person()?.userId ?? "",
    );
  const change = (fields: Fields) =>
    profiles.update({ ...scope, "membership.externalId": "7" }, { $set: fields }, scope);
  // Sends a list of a single row, always with the id 7, so that a new address is a change to the
  // same person and not a second one.
  const send = (address: string, name = "Ada") => file.import(`Id,Mail,First\n7,${address},${name}`);
  await send("ada@exmaple.org");
  const userId = user()?._id ?? "";
  // Both tokens are made while the wrong address stands. After the correction neither works any
  // more, since whoever has the wrong address could hold them.
  const { token } = createLoginToken(userId);
  const resetTokens = getCollection("password-reset-tokens");
  resetTokens.createNew({ ...scope, userId });
  expect(await send("ada@example.org")).toMatchObject(counts({ updatedCount: 1 }));
  expect(resetTokens.findValid({ userId })).toBeUndefined();
  expect(user()?.emails).toMatchObject([{ address: "ada@example.org" }]);
  expect(redeemLoginToken(token, null)).toBeUndefined();

  // From here on the owner has signed in. The next address is not taken, and the message names the
  // setting that would allow it. With the setting it is taken, and once they administer the event
  // not even the setting helps.
  change({ "membership.firstSignedInAt": new Date() });
  expect(await send("lovelace@example.org")).toMatchObject(counts({ updatedCount: 0 }));
  const { lastRunId: importRunId } = jobs.findOne(file.id) ?? {};
  expect(logs.findOne({ importRunId })?.messages?.[0]?.message).toContain("overwriteSettings");
  jobs.update(file.id, { $set: { overwriteSettings: { settings: { email: true } } } });
  expect(await send("lovelace@example.org")).toMatchObject(counts({ updatedCount: 1 }));
  change({ "membership.isAdmin": true });
  await send("mallory@example.org");
  expect(user()?.emails).toMatchObject([{ address: "lovelace@example.org" }]);
});

test("who is known by an id has to show that the address is theirs which a later row gives them", async () => {
  getCollection("communities").table.update({ _id: event.communityId }, { $set: { hasLaunched: true } });
  const file = await startFile("People", { Id: "membership.externalId", Mail: "email" });
  await file.import("Id,Mail\n7,eve@example.org");
  const userId = profiles.findOneByExternalId("7", event.communityId)?.person()?.userId ?? "";
  // A password exists before the list gives another address, so somebody can sign in to this
  // account already. The new address therefore waits for proof instead of being theirs at once.
  storePassword(userId, { hash: "known to Eve" });
  await file.import("Id,Mail\n7,chief@example.org");
  expect(isAwaited(userId, "chief@example.org")).toBe(true);
});

test("whoever passes an address on in a list leaves its sign-in to the next one, and still has to show who they are", async () => {
  const file = await startFile("People", { Id: "membership.externalId", Mail: "email", First: "firstName" });
  await file.import("Id,Mail,First\n1,ada@example.org,Ada\n2,bob@example.org,Bob\n3,cleo@example.org,Cleo");
  const [ada, bob] = ["1", "2"].map(
    (id) => profiles.findOneByExternalId(id, event.communityId)?.person()?.userId ?? "",
  );
  const users = getCollection("users");
  const name = users.findOne(bob)?.username;
  storePassword(bob ?? "", { hash: "known to a stranger" });
  // The second person has a password that somebody else may know and an address in doubt, kept for
  // its owner. These are what must not travel along when the address passes to another row.
  doubtOwner(bob ?? "", "bob@example.org");
  keepForOwner(bob ?? "", "bob@example.org", event.communityId);
  // Cleo keeps hers.
  await file.import("Id,Mail,First\n1,bob@example.org,Ada\n2,cleo@example.org,Bob\n3,cleo@example.org,Cleo");
  // The username that belonged to the address is now that of the first person, and of nobody else.
  // The second row wants an address that the third one keeps.
  expect(users.find({ username: name }).map(({ _id }) => _id)).toEqual([ada]);
  // Now the second person gets an address that is free. It is awaited, so having passed on the old
  // address has not ended the doubt about them.
  await file.import("Id,Mail,First\n1,bob@example.org,Ada\n2,new@example.org,Bob\n3,cleo@example.org,Cleo");
  expect(isAwaited(bob ?? "", "new@example.org")).toBe(true);
});

test("whom a later list makes event staff has to show that the address is theirs", async () => {
  const open = { hasLaunched: true, isSignUpEnabled: true };
  getCollection("communities").table.update({ _id: event.communityId }, { $set: open });
  const mappings = { Id: "membership.externalId", Mail: "email", Staff: "membership.isEventStaff" };
  const file = await startFile("People", mappings);
  await file.import("Id,Mail,Staff\n7,chief@example.org,no");
  const userId = profiles.findOneByExternalId("7", event.communityId)?.person()?.userId ?? "";
  // The address is in doubt from now on. The next list changes nothing but the cell for staff, so
  // the proof is asked for because of the new rights and not because of a new address.
  doubtOwner(userId, "chief@example.org");
  await file.import("Id,Mail,Staff\n7,chief@example.org,yes");
  expect(profiles.findOneByExternalId("7", event.communityId)?.membership.isEventStaff).toBe(true);
  expect(isAwaited(userId, "chief@example.org")).toBe(true);
});

test("and so has whom a later agenda names as a speaker instead of in the audience", async () => {
  getCollection("communities").table.update({ _id: event.communityId }, { $set: { hasLaunched: true } });
  const people = await startFile("People", { Id: "membership.externalId", Mail: "email" });
  await people.import("Id,Mail\n7,chief@example.org");
  const userId = profiles.findOneByExternalId("7", event.communityId)?.person()?.userId ?? "";
  doubtOwner(userId, "chief@example.org");
  const mappings = { Id: "externalId", Title: "name", For: "people.attendee", By: "people.speaker" };
  const agenda = await startFile("Agenda", mappings);
  // The same person is first named in the audience and then as a speaker. The doubt is there from
  // the beginning, but being in the audience asks for no proof, and speaking does.
  await agenda.import("Id,Title,For,By\n1,Talk,chief@example.org,");
  expect(isAwaited(userId, "chief@example.org")).toBe(false);
  await agenda.import("Id,Title,For,By\n1,Talk,,chief@example.org");
  expect(isAwaited(userId, "chief@example.org")).toBe(true);
});

test("whom a colleague has added to a booth goes on when a list names them there too, and not for another booth", async () => {
  getCollection("communities").table.update({ _id: event.communityId }, { $set: { hasLaunched: true } });
  const people = await startFile("People", { Id: "membership.externalId", Mail: "email" });
  await people.import("Id,Mail\n7,nina@example.org");
  const nina = profiles.findOneByExternalId("7", event.communityId) ?? expect.fail();
  const userId = nina.person()?.userId ?? "";
  doubtOwner(userId, "nina@example.org");
  const mappings = { Id: "membership.externalId", Name: "name", Staff: "people.staff" };
  const booths = await startFile("Organizations", mappings);
  await booths.import("Id,Name,Staff\n1,Acme,\n2,Bolt,");
  const { organizationId = "" } =
    getCollection("organizations-profiles").findOne({ ...scope, name: "Acme" }) ?? {};
  const added = { ...scope, organizationId, peopleIds: [nina.personId] };
  // The person joins the first booth without any list. When the list then names them for that
  // booth, it gives them nothing new, and nothing is asked. The second booth is new to them, and
  // there the proof is awaited.
  getCollection("organizations-memberships").addMembers(added);
  await booths.import("Id,Name,Staff\n1,Acme,nina@example.org\n2,Bolt,");
  expect(isAwaited(userId, "nina@example.org")).toBe(false);
  await booths.import("Id,Name,Staff\n1,Acme,\n2,Bolt,nina@example.org");
  expect(isAwaited(userId, "nina@example.org")).toBe(true);
});

test("who has taken another address stays signed in when a list has a new name for them", async () => {
  const { file, userId, token } = await signInAda(["lovelace@example.org"]);
  // The row still has the old address, which the account no longer has. It finds the person by
  // what the list brought before, changes the name, and leaves both account and session alone.
  await file.import("Mail,First\nada@example.org,Augusta");
  expect(profiles.findOne({ ...scope, firstName: "Augusta" })?.person()?.userId).toBe(userId);
  expect(findSessionUser(token)?.userId).toBe(userId);
});

test("who has another address here since is still who was meant, with and without an id", async () => {
  const file = await startFile("People", { Id: "membership.externalId", Mail: "email", First: "firstName" });
  // One row has an id and the other none, and both get a new name. Since the addresses in the rows
  // are no longer those of the accounts, the second person can be found just by what the list
  // remembers of them.
  const rows = (name: string) => `Id,Mail,First\n7,ada@example.org,${name}\n,lee@example.org,${name}`;
  await file.import(rows("Ada"));
  const found = profiles.find({ ...scope, firstName: "Ada" }).fetch();
  for (const profile of found)
    getCollection("users").update(profile.person()?.userId ?? "", {
      $set: { emails: [{ address: `new-${profile._id.toLowerCase()}@example.org`, verified: true }] },
    });
  expect(await file.import(rows("Augusta"))).toMatchObject(
    counts({ addedCount: 0, updatedCount: 2, errorCount: 0 }),
  );
  expect(sortBy(profiles.find({ ...scope, firstName: "Augusta" }).map(({ _id }) => _id))).toEqual(
    sortBy(found.map(({ _id }) => _id)),
  );
});

test("who has come without an address gets it from a later import, unless it is somebody else's", async () => {
  const file = await startFile("People", { Id: "membership.externalId", Mail: "email", First: "firstName" });
  await file.import("Id,Mail,First\n5,,Ada\n6,lee@example.org,Lee\n7,,Eve");
  // Id 5 gets an address that nobody has, and it is stored in small letters. Id 7 is given one
  // that belongs to id 6, so that row adds nothing but a note. This is no error, and the person
  // stays without an address and cannot sign in.
  const text = "Id,Mail,First\n5,Ada@example.org,Ada\n7,lee@example.org,Eve";
  expect(await file.import(text)).toMatchObject(counts({ updatedCount: 1, errorCount: 0 }));
  const ada = profiles.findOneByExternalId("5", event.communityId)?.person();
  expect(getCollection("users").findOne({ "emails.address": "ada@example.org" })?._id).toBe(ada?.userId);
  const told = logs.findOne({ "inputRow.First": "Eve", "messages.type": "info" })?.messages;
  expect(told?.[0]?.message).toBe("lee@example.org is the address of Lee: they cannot sign in");
  expect(await file.import(text)).toMatchObject(counts({ ignoredCount: 2 }));
});

test("sessions take place at the event's time, with the people whom they name", async () => {
  profiles.update({ personId: event.ann }, { $set: { "membership.externalId": "A" } }, { noHooks: true });
  profiles.update({ personId: event.bob }, { $set: { "membership.externalId": "B" } }, { noHooks: true });
  const file = await startFile(
    "Agenda",
    {
      Id: "externalId",
      Title: "name",
      Start: "startsAt",
      End: "endsAt",
      Speakers: "people.speaker",
      Of: "parentExternalId",
    },
    { importSettings: { dateTimeFormat: "MM/DD/YYYY HH:mm" } },
  );
  // The year comes from the event's days, so the sessions lie within them whenever the tests run.
  const day = `05/02/${at(2, "00:00").getUTCFullYear()}`;
  // "Z" is nobody's id and is left out without an error. "soon" is no date, and so the third row
  // fails.
  const text = `Id,Title,Start,End,Speakers,Of\n1,Day,${day} 09:00,${day} 18:00,,\n2,Talk,${day} 10:00,${day} 10:45,"B,A,Z",1\n3,Lost,soon,,,`;
  expect(await file.import(text)).toMatchObject(counts({ addedCount: 2, errorCount: 1 }));
  const talk = meetings.findOne({ ...scope, externalId: "2" });
  // The file says 10:00 and the stored time is 08:00 in UTC, since the event's zone is two hours
  // ahead on that day. From 10:00 to 10:45 makes the 45 minutes.
  expect(talk).toMatchObject({ startsAt: at(2, "08:00"), duration: 45 });
  expect(talk?.parentId).toBe(meetings.findOne({ ...scope, externalId: "1" })?._id);
  const speakers = () =>
    getCollection("meetings-memberships")
      .find({ meetingId: talk?._id }, { sort: { position: 1 } })
      .map(({ personId, rolesIds }) => [personId, rolesIds]);
  // The order is that of the cell, "B" before "A", and not that of the ids.
  expect(speakers()).toEqual([event.bob, event.ann].map((id) => [id, event.rolesIds("speaker")]));
  expect(logs.findOne({ errored: true })).toMatchObject({
    inputRow: { Title: "Lost" },
    detailedError: '"soon" in the column "Start" is no date like "MM/DD/YYYY HH:mm"',
  });

  expect(await file.import(text)).toMatchObject(counts({ ignoredCount: 2, updatedCount: 0 }));
  expect(await file.import(text.replace("B,A,Z", "A"))).toMatchObject(counts({ updatedCount: 1 }));
  expect(speakers().map(([personId]) => personId)).toEqual([event.ann]);

  const isoDay = `${at(2, "00:00").getUTCFullYear()}-05-02`;
  // Both dates have another form than the setting asks for and are read all the same. Each gives
  // midnight at the event, which is 22:00 of the day before in UTC. What tells them apart is
  // hasStartTime: a day alone has no time, and "T00:00" has one.
  for (const [start, hasStartTime] of [
    [isoDay, false],
    [`${isoDay}T00:00`, true],
  ]) {
    await file.import(`Id,Title,Start,End,Speakers,Of\n4,Excursion,${start},,,`);
    const excursion = { startsAt: at(1, "22:00"), hasStartDate: true, hasStartTime };
    expect(meetings.findOne({ ...scope, externalId: "4" })).toMatchObject(excursion);
  }
});

test("a column with the day alone is that of the start and the end, also of what ends after midnight", async () => {
  const mappings = { Title: "name", Day: ["startsAt", "endsAt"], From: "startsAt", To: "endsAt" };
  const file = await startFile("Agenda", mappings);
  // An end before its start belongs to the next day: from 22:30 to 00:15 are 90 minutes and 15
  // more, hence 105. "Walk" has a day for its end but no time, and that is not enough for a
  // duration.
  const rows = ["Talk,2027-05-04,09:00,09:45", "Party,2027-05-04,22:30,00:15", "Walk,2027-05-04,09:00,"];
  expect(await file.import(["Title,Day,From,To", ...rows].join("\n"))).toMatchObject(
    counts({ addedCount: 3 }),
  );
  const durations = meetings.find(scope, { sort: { name: 1 } }).map(({ name, duration }) => [name, duration]);
  expect(durations).toEqual([
    ["Party", 105],
    ["Talk", 45],
    ["Walk", undefined],
  ]);
});

test("what is probably a mistake in a file comes in with a note, and an empty row is told as such", async () => {
  const mappings = { Name: "name", Start: "startsAt", End: "endsAt" };
  const file = await startFile("Agenda", mappings);
  const day = at(2, "00:00").toISOString().slice(0, 10);
  // Four rows: one in order, one years after the event, one with an end but no start, and one with
  // a blank cell. A cell of one space counts as nothing, so the last row is ignored with the note
  // for empty rows.
  const rows = [`Talk,${day} 09:00,${day} 10:00`, "Gala,2072-05-04 19:00,", `Walk,,${day} 10:00`, " ,,"];
  await file.import(["Name,Start,End", ...rows].join("\n"));
  const notes = logs.find({}).map(({ messages = [] }) => messages.map(({ message }) => message).join());
  // Both sides are sorted, so the test does not depend on the order of the logs. The empty string
  // is the row without a note.
  expect(notes.toSorted()).toEqual(
    [
      "",
      "It takes place outside of the event's days",
      "Its end is left out, since it has no start",
      "No column that is read holds anything",
    ].toSorted(),
  );
});

test("sessions and private meetings are apart; parents may come last; who is no longer named goes", async () => {
  profiles.update({ personId: event.ann }, { $set: { "membership.externalId": "A" } }, { noHooks: true });
  profiles.update({ personId: event.bob }, { $set: { "membership.externalId": "B" } }, { noHooks: true });
  const mappings = {
    Id: "externalId",
    Title: "name",
    Of: "parentExternalId",
    Speakers: "people.speaker",
    Files: "files",
  };
  const agenda = await startFile("Agenda", mappings);
  const files = "https://files.example/One%20page.pdf,https://files.example/b.pdf";
  // The talk stands before the session to which it belongs, so the parent is not there yet when
  // the row is written. It is still linked when the run ends.
  const text = `Id,Title,Of,Speakers,Files\n2,Talk,1,"A,B","${files}"\n1,Day,,,\n`;
  await agenda.import(text);
  const privately = await startFile("Private Meetings", { Id: "externalId", Title: "name" });
  expect(await privately.import("Id,Title\n2,Coffee")).toMatchObject(counts({ addedCount: 1 }));
  // Leaves out private meetings, since one with the same id 2 exists beside the talk.
  const talk = () => meetings.findOne({ ...scope, externalId: "2", isPrivate: { $ne: true } });
  expect(talk()).toMatchObject({
    name: "Talk",
    parentId: meetings.findOne({ ...scope, externalId: "1" })?._id,
  });
  // A name comes from the last part of the link, with its escapes resolved: "One%20page.pdf" is
  // shown as "One page.pdf".
  expect(
    talk()
      ?.getFiles()
      .map(({ name, type }) => [name, type]),
  ).toEqual([
    ["One page.pdf", "FILE_EXTERNAL"],
    ["b.pdf", "FILE_EXTERNAL"],
  ]);
  expect(await agenda.import(text)).toMatchObject(counts({ ignoredCount: 2 }));

  const speakers = () => getCollection("meetings-memberships").find({ meetingId: talk()?._id }).count();
  // Of an agenda also a feed is asked for everything each time.
  const feedInfo = { name: "f", dataSource: "socious", active: true, lastImportedAt: new Date() } as const;
  // The job now looks like a feed that has run before. If it were asked just for what is new, a
  // missing speaker would prove nothing; the whole list is read, so "B" goes and one speaker is
  // left.
  jobs.update(agenda.id, { $set: { feedInfo } });
  await agenda.import("Id,Title,Of,Speakers,Files\n2,Talk,1,A,");
  expect(speakers()).toBe(1);
});

/** People with the ids "A", "B" and "E". */
function nameAll(): void {
  // The ids are written without hooks onto the people of the present event. Lists that name people
  // by "A", "B" or "E" find nobody until this has run.
  for (const [personId, id] of Object.entries({ [event.ann]: "A", [event.bob]: "B", [event.eve]: "E" }))
    profiles.update({ personId }, { $set: { "membership.externalId": id } }, { noHooks: true });
}

/**
 * Answers pairs of person and roles in the order of their positions, so a test can compare who is
 * there, as what, and in which order.
 */
const peopleOf = (externalId: string) =>
  getCollection("meetings-memberships")
    .find({ meetingId: meetings.findOne({ ...scope, externalId })?._id }, { sort: { position: 1 } })
    .map(({ personId, rolesIds }) => [personId, rolesIds]);

test("whoever has asked for a private meeting stays in it, and invited people go with the file alone", async () => {
  nameAll();
  const file = await startFile("Private Meetings", {
    Id: "externalId",
    Title: "name",
    With: "people.unresponded",
  });
  await file.import("Id,Title,With\n1,Coffee,B");
  const meetingId = meetings.findOne({ ...scope, externalId: "1" })?._id;
  const rolesIds = event.rolesIds("requestor");
  // One person asks for the meeting here, and the invited one accepts here. Neither is something
  // the list has said.
  getCollection("meetings-memberships").insert({ ...scope, meetingId, personId: event.ann, rolesIds });
  const accepted = { $set: { rolesIds: event.rolesIds("attendee") } };
  getCollection("meetings-memberships").update({ ...scope, meetingId, personId: event.bob }, accepted);
  // The list still says "unresponded" of "B", but the answer given here stays. "E" is new and
  // comes as invited. The one who asked is not in the list and is not touched.
  await file.import('Id,Title,With\n1,Coffee,"B,E"');
  expect(peopleOf("1")).toEqual(
    expect.arrayContaining([
      [event.ann, rolesIds],
      [event.bob, event.rolesIds("attendee")],
      [event.eve, event.rolesIds("unresponded")],
    ]),
  );
  // "B" is no longer named and goes, although they had accepted, because the list brought them.
  // The one who asked stays, which makes two with "E".
  await file.import("Id,Title,With\n1,Coffee,E");
  expect(peopleOf("1").map(([personId]) => personId)).toEqual(expect.not.arrayContaining([event.bob]));
  expect(peopleOf("1")).toHaveLength(2);
});

test("speakers stand in the file's order as soon as that is another one", async () => {
  nameAll();
  const file = await startFile("Agenda", { Id: "externalId", Title: "name", Speakers: "people.speaker" });
  const send = (speakers: string) => file.import(`Id,Title,Speakers\n1,Talk,"${speakers}"`);
  const order = () => peopleOf("1").map(([personId]) => personId);
  await send("A,B");
  // The same two people in another order are an update. In the next list a third one is put
  // between them, so positions are set anew and the new person is not just added at the end.
  expect(await send("B,A")).toMatchObject(counts({ updatedCount: 1 }));
  expect(order()).toEqual([event.bob, event.ann]);
  await send("B,E,A");
  expect(order()).toEqual([event.bob, event.eve, event.ann]);
  expect(await send("B,E,A")).toMatchObject(counts({ updatedCount: 0 }));
});

test("a session moves with its talks, whichever row comes first; talks go with it unless the list has them elsewhere", async () => {
  nameAll();
  const mappings = {
    Id: "externalId",
    Title: "name",
    Start: "startsAt",
    End: "endsAt",
    Of: "parentExternalId",
    For: "people.attendee",
  };
  const file = await startFile("Agenda", mappings, {
    importSettings: {
      applyRemoveCriteria: true,
      removeCriteriaFieldName: "State",
      removeCriteriaCheckOperation: "equals",
      removeCriteriaFieldValue: "off",
    },
  });
  // The last two parameters call off the session together with its second talk, and choose where
  // the first talk belongs. With "" for that, the first talk stands by itself.
  const rows = (hour: number, symposium = "on", of = "1") =>
    [
      "Id,Title,Start,End,Of,For,State",
      `1,Symposium,2099-05-04 ${hour}:00,2099-05-04 ${hour + 1}:00,,,${symposium}`,
      `2,Kept,2099-05-04 ${hour}:00,2099-05-04 ${hour}:20,${of},"A,E",on`,
      `3,Dropped,2099-05-04 ${hour}:20,2099-05-04 ${hour}:40,1,"B,C",${symposium}`,
    ].join("\n");
  await file.import(rows(10));
  // All move from 10:00 to 14:00. Taken alone, no row could go first: the talk at 14:00 lies
  // outside of the old hour of its session, and the session at 14:00 would leave its talks
  // outside. So the three have to move together.
  expect(await file.import(rows(14))).toMatchObject(counts({ updatedCount: 3, errorCount: 0 }));
  const kept = meetings.findOne({ ...scope, externalId: "2" });
  // The session and its second talk are called off. The first talk no longer names a parent, so it
  // is kept as the same record with its audience and without a parentId.
  expect(await file.import(rows(14, "off", ""))).toMatchObject(counts({ removedCount: 2 }));
  expect(meetings.findOne({ ...scope, externalId: "2" })).toMatchObject({ _id: kept?._id });
  expect(meetings.findOne({ ...scope, externalId: "2" })).not.toHaveProperty("parentId");
  expect(peopleOf("2").map(([personId]) => personId)).toEqual([event.ann, event.eve]);
  expect(meetings.find(scope).count()).toBe(1);
  // Both of those who wanted to come to what was called off hear of it.
  expect(event.sent()).toEqual(["Public Meeting Canceled Notification"]);
});

test("hours at which booths can be called all move to a later time", async () => {
  const mappings = { Id: "externalId", Title: "name", Start: "startsAt", End: "endsAt", Calls: "isTalkNow" };
  const file = await startFile("Agenda", mappings);
  // Four hours in a row, each beginning where the last one ends. Moved by half an hour, 10:30 to
  // 11:30 overlaps the old 11:00 to 12:00 of the next row, so each of the first three is in the
  // way of its neighbour until that one has moved.
  const rows = (minute: string) =>
    [10, 11, 12, 13].map(
      (hour) => `${hour},Calls,2099-05-04 ${hour}:${minute},2099-05-04 ${hour + 1}:${minute},true`,
    );
  const send = (minute: string) => file.import(["Id,Title,Start,End,Calls", ...rows(minute)].join("\n"));
  await send("00");
  expect(await send("30")).toMatchObject(counts({ updatedCount: 4, errorCount: 0 }));
});

test("hours for calls, and private meetings in their rooms, change places with each other", async () => {
  const mappings = { Id: "externalId", Title: "name", Start: "startsAt", End: "endsAt" };
  // A row is an hour and a last cell, and its index is both id and title, so M0 is the first row
  // in each list. The last cell is a flag for the agenda and a room for private meetings. The
  // agenda does not read the column with people.
  const send = (
    file: Awaited<ReturnType<typeof startFile>>,
    rows: readonly (readonly [number, string])[],
  ) => {
    const lines = rows.map(
      ([hour, last], index) =>
        `${index},M${index},2099-05-04 ${hour}:00,2099-05-04 ${hour + 1}:00,${last},A;B`,
    );
    return file.import(["Id,Title,Start,End,Last,With", ...lines].join("\n"));
  };
  const agenda = await startFile("Agenda", { ...mappings, Last: "isTalkNow" });
  const call = (...hours: number[]) =>
    send(
      agenda,
      hours.map((hour) => [hour, "true"]),
    );
  const inOrder = () => meetings.find(scope, { sort: { startsAt: 1 } }).map(({ name }) => name);
  await call(10, 12, 14);
  // M0 and M1 swap 10:00 and 12:00. Neither can go first while the other is there, and still both
  // are updated. M2 is as before.
  expect(await call(12, 10, 14)).toMatchObject(counts({ updatedCount: 2, errorCount: 0 }));
  expect(inOrder()).toEqual(["M1", "M0", "M2"]);
  // The last one stays, so that nobody can take its place.
  expect(await call(10, 14, 14)).toMatchObject(counts({ errorCount: 2 }));
  expect(inOrder()).toEqual(["M1", "M0", "M2"]);
  // The sessions go before the second half, which counts on having just the private meetings in
  // this event.
  meetings.remove(scope);

  const locations = getCollection("resources-locations");
  const rooms = ["A", "B", "C"].map((name) => locations.insert({ ...scope, name, isReservable: true }));
  nameAll();
  const privately = { ...mappings, Last: "location", With: "people.attendee" };
  const file = await startFile("Private Meetings", privately);
  const meet = (...names: string[]) =>
    send(
      file,
      names.map((name) => [10, name]),
    );
  await meet("A", "B", "C");
  // The three rooms go round: M0 from A to B, M1 from B to C, M2 from C to A. Read room by room,
  // that is M2, M0, M1. With one booking in each room, it also shows that the old bookings are
  // gone.
  expect(await meet("B", "C", "A")).toMatchObject(counts({ updatedCount: 3, errorCount: 0 }));
  const bookings = rooms.flatMap((_id) => locations.findOne(_id)?.bookedPeriods ?? []);
  expect(bookings.map(({ meetingId }) => meetings.findOne(meetingId)?.name)).toEqual(["M2", "M0", "M1"]);
});

test("private meetings without ids change places, but for one that wants another's", async () => {
  nameAll();
  const tables = ["T0", "T1", "T2", "T3"];
  for (const name of tables)
    getCollection("resources-locations").insert({ ...scope, name, isReservable: true });
  const mappings = { Title: "name", Start: "startsAt", End: "endsAt", Table: "location" };
  const file = await startFile("Private Meetings", { ...mappings, With: "people.attendee" });
  const meet = (places: readonly string[], people: string) => {
    const lines = places.map(
      (table, index) => `M${index},2099-05-04 10:00,2099-05-04 11:00,${table},${people}`,
    );
    return file.import(["Title,Start,End,Table,With", ...lines].join("\n"));
  };
  await meet(tables, "A;B;E");
  // M0 and M1 both want T2. Three can move if M1 gets it: M2 goes to T3, M3 takes T1, which M1 has
  // left, and M0 stays at T0 with the error. If M0 had T2 instead, M1 would keep T1, and M3 and M2
  // could not move either.
  expect(await meet(["T2", "T2", "T3", "T1"], "A;B")).toMatchObject(
    counts({ updatedCount: 3, errorCount: 1 }),
  );
  // Who is no longer in a meeting does not hear where it is now.
  const audienceList = getCollection("people").findOne(event.eve)?.userId;
  const told = getCollection("communication-campaigns").find({ ...scope, audienceList });
  expect(new Set(told.map(({ name }) => name))).toEqual(new Set(["Private Meeting Taken Off Notification"]));
});

test("private meetings change places once a cancelled one has left its room", async () => {
  nameAll();
  for (const name of ["A", "B"])
    getCollection("resources-locations").insert({ ...scope, name, isReservable: true });
  const times = { Start: "startsAt", End: "endsAt" };
  const mappings = { Id: "externalId", Title: "name", ...times, Room: "location", With: "people.attendee" };
  const importSettings = {
    applyRemoveCriteria: true,
    removeCriteriaFieldName: "State",
    removeCriteriaFieldValue: "cancelled",
  };
  const file = await startFile("Private Meetings", mappings, { importSettings });
  // The first meeting lasts the whole hour. The other two share one room, the cancelled one until
  // 10:30 and the short one from then on.
  const meet = (long: string, short: string, state: string) =>
    file.import(`Id,Title,Start,End,Room,With,State
1,Long,2099-05-04 10:00,2099-05-04 11:00,${long},A;B,
2,Short,2099-05-04 10:30,2099-05-04 11:00,${short},A;B,
3,Gone,2099-05-04 10:00,2099-05-04 10:30,${short},A;B,${state}`);
  await meet("B", "A", "");
  // The long meeting needs room A for the whole hour, so both the short one and the cancelled one
  // have to be out of it. Cancelled rows are taken out after the others were written, and so the
  // held-up rows are tried once more after that.
  expect(await meet("A", "B", "cancelled")).toMatchObject(
    counts({ updatedCount: 2, removedCount: 1, errorCount: 0 }),
  );
});

test("a list that would take most people off is refused until somebody accepts that", async () => {
  const people = await startFile("People", { Id: "membership.externalId", First: "firstName" });
  const ids = Array.from({ length: 30 }, (_, index) => `P${index}`);
  await people.import(["Id,First", ...ids.map((id) => `${id},Ada`)].join("\n"));
  const file = await startFile("Agenda", { Id: "externalId", Title: "name", For: "people.attendee" });
  const send = (...some: string[]) => file.import(`Id,Title,For\n1,Talk,"${some.join(",")}"\n2,Walk,`);
  await send(...ids);
  // The cell for the talk is empty, so all 30 people would go. The run is refused before anything
  // is written, and all are still there.
  expect(await send()).toMatchObject({
    status: "errored",
    errorDetails: expect.stringContaining("30 of 30 people off their sessions"),
  });
  expect(peopleOf("1")).toHaveLength(30);
  // Ten of the 30 stay and 20 go, which is accepted without a question. The consent that is set
  // next is then needed for the remaining ten to go.
  expect(await send(...ids.slice(20))).toMatchObject(counts({ updatedCount: 1 }));
  jobs.update(file.id, { $set: { importSettings: { acceptsLosses: true } } });
  expect(await send()).toMatchObject(counts({ updatedCount: 1 }));
  expect(peopleOf("1")).toEqual([]);
  // The consent holds for one run and is then gone from the job, so the next loss of this kind is
  // asked about again.
  expect(jobs.findOne(file.id)?.importSettings).not.toHaveProperty("acceptsLosses");
  // So many cells are no accident either.
  expect(await people.import(["Id,First", ...ids.map((id) => `${id},`)].join("\n"))).toMatchObject({
    errorDetails: expect.stringContaining('30 of 30 values of "First name"'),
  });
});

/** Files as an organiser imports them, each by a job of its own. */
async function startFolder(dataModelName: string, mappings: object) {
  let text = "";
  // The text is read when the file is fetched. All jobs of this helper share one address, and so a
  // file is told from another by its name and not by where it lies.
  const { root } = await startOutsideSystem(() => text);
  return async (
    file: string | Readonly<{ fileName: string; list: string }>,
    ...lines: readonly string[]
  ): Promise<Readonly<Fields>> => {
    // A plain string is a file name without a list. An object can name the list too, and that goes
    // into fileInfo beside the name.
    const { fileName, ...named } = typeof file === "string" ? { fileName: file } : file;
    // The header is made of the keys of the mapping, so the cells of a line have to follow their
    // order, and all columns are in each file.
    text = [Object.keys(mappings).join(), ...lines].join("\n");
    // A new job for each file. It has no runs of its own, so whatever it knows of earlier imports
    // comes from the list that is found for it.
    const id = jobs.insert({
      ...scope,
      dataModelName,
      dataSource: "FileUpload",
      status: "queued",
      fileInfo: {
        fileType: "CSV",
        fileUrl: root,
        fileName: `lists/${fileName}`,
        ...named,
      },
      fieldMappings: { mappings },
    });
    await runImport(id, { signal: new AbortController().signal });
    return { ...jobs.findOne(id) };
  };
}

test("a file goes on with the list of its name, or with the one that is named for it", async () => {
  const labelSetId = getCollection("labels-labelSets").insert({
    ...scope,
    name: "Tags",
    collectionName: "people-profiles",
  });
  const bring = await startFolder("People", { Mail: "email", Tags: `labels.${labelSetId}` });
  const tags = () => profiles.findOne({ ...scope, labelsIds: { $ne: null } })?.labelsIds?.length;
  const first = await bring("Tags 2027-04-01.csv", "a@example.org,Press");
  // The source is the id of the job with which a list began. Wrapping by Object makes this
  // undefined, instead of an error, where a job has no fileInfo.
  const sourceOf = ({ fileInfo }: Readonly<Fields>) => Object(fileInfo).source;
  // Date, copy number, "v3" and capitals do not count as parts of the name, so both files are the
  // list "tags".
  expect(sourceOf(await bring("tags 2027-05-01 (2) v3.csv", "a@example.org,Press"))).toBe(first["_id"]);
  // "final" fits no list, and the refusal offers the one that exists by its latest file name. A
  // list that is misspelt is refused too, rather than begun as a new one.
  expect(await bring("final.csv", "a@example.org,Student")).toMatchObject({
    errorDetails: expect.stringContaining('--list "tags 2027-05-01 (2) v3"'),
  });
  expect(await bring({ fileName: "final.csv", list: "tgas" }, "a@example.org,Student")).toMatchObject({
    errorDetails: 'There is no list "tgas", only "tags 2027-05-01 (2) v3".',
  });
  // As a new list it adds its label beside that of the other one, which makes two.
  const beside = await bring({ fileName: "final.csv", list: "new" }, "a@example.org,Student");
  expect([sourceOf(beside), tags()]).toEqual([beside["_id"], 2]);
  // What it has brought by itself counts as brought by the other list, and goes with that.
  const instead = await bring({ fileName: "final.csv", list: "tags" }, "a@example.org,Speaker");
  expect([sourceOf(instead), tags()]).toEqual([first["_id"], 1]);
  expect(sourceOf(await bring("final.csv", "a@example.org,Speaker"))).toBe(first["_id"]);
});

test("a new file that names other films of the same sessions is asked about, and can take the old ones' place", async () => {
  const columns = { Id: "externalId", Title: "name", Videos: "videos" };
  const agenda = await startFolder("Agenda", columns);
  // More than a list may lose unasked: each gets another one.
  const ids = Array.from({ length: 25 }, (_, index) => index + 1);
  await agenda("agenda.csv", ...ids.map((id) => `${id},Talk ${id},https://live.example/${id}.m3u8`));
  // The second file has the same ids and no titles, and its films are all different. It could be
  // meant as an addition or as a replacement, and so it is asked which.
  const late = await startFolder("Agenda", { Id: "externalId", Videos: "videos" });
  const now = ids.map((id) => `${id},https://films.example/${id}.mp4`);
  expect(await late("streams.csv", ...now)).toMatchObject({
    errorDetails: expect.stringMatching(
      /^The list “agenda” names “Videos” of the same sessions.* --list "agenda"/,
    ),
  });
  // With the old list named, the new films replace the old ones. The first session has one file
  // afterwards and not two.
  await late({ fileName: "streams.csv", list: "agenda" }, ...now);
  const films = meetings.findOne({ ...scope, externalId: "1" })?.getFiles();
  expect(films?.map(({ url }) => url)).toEqual(["https://films.example/1.mp4"]);
});

test("a list goes on after another one was refused again and again", async () => {
  const bring = await startFolder("Organizations", { Id: "membership.externalId", Name: "name" });
  const booths = ["1,Ampere", "2,Volt", "3,Ohm"];
  const first = await bring("booths.csv", ...booths);
  // The refused file has the same ids with other names and is tried three times. None of these
  // attempts may become what the ids are compared with, or the next good file would be taken for a
  // foreign one.
  for (let time = 0; time < 3; time++)
    expect(await bring("sponsors.csv", "1,Alps", "2,Rhine", "3,Elbe")).toMatchObject({ status: "errored" });
  const next = await bring("booths.csv", ...booths);
  expect(next).toMatchObject({ status: "completed", fileInfo: { source: first["_id"] } });
});

test("a list whose people share the numbers of their orders comes again", async () => {
  const bring = await startFolder("People", { Order: "membership.externalId", First: "firstName" });
  // Four people have the number 1, so the ids do not tell the rows apart, which could make the
  // list look like another one when it returns. It is recognised, and just the new row is added.
  const orders = ["1,Ada", "1,Bob", "1,Cem", "1,Dee", "2,Eva"];
  await bring("orders.csv", ...orders);
  expect(await bring("orders.csv", ...orders, "3,Fin")).toMatchObject(counts({ addedCount: 1 }));
});

test("lists that differ by a number alone take nothing from each other, and one that has grown and got a column goes on", async () => {
  const labelSetId = getCollection("labels-labelSets").insert({
    ...scope,
    name: "Workshops",
    collectionName: "people-profiles",
  });
  const columns = { Id: "membership.externalId", Name: "lastName", For: `labels.${labelSetId}` };
  const bring = await startFolder("People", columns);
  const labelsOf = (id: string) =>
    sortBy(
      profiles
        .findOne({ ...scope, "membership.externalId": id })
        ?.labelsIds?.map((labelId) => getCollection("labels").findOne(labelId)?.name),
    );
  // Two rounds: in the first the second workshop is begun as a new list, in the second it is
  // called by its name. The first workshop is found by its name alone the second time. The person
  // in both has one label from each list throughout.
  for (const [day, list] of [
    ["2027-04-01", "new"],
    ["2027-04-02", "workshop 2"],
  ] as const) {
    await bring(`Workshop 1 ${day}.csv`, "A,Ash,Ships", "B,Birch,Ships", "C,Cedar,Ships");
    await bring({ fileName: `Workshop 2 ${day}.csv`, list }, "A,Ash,Harbours");
  }
  expect(labelsOf("A")).toEqual(["Harbours", "Ships"]);
  // The file has one more column and five new rows beside the three known ones, and is still the
  // list "Workshop 1". Its empty cell takes "Ships" away; "Harbours" came from the other list and
  // stays.
  const bringMore = await startFolder("People", { ...columns, Title: "credentials" });
  const others = ["F", "G", "H", "I", "J"].map((id) => `${id},Fir,Ships,Dr.`);
  await bringMore("Workshop 1 2027-04-03.csv", "A,Ash,,Dr.", "B,Birch,Ships,", "C,Cedar,Ships,", ...others);
  expect(labelsOf("A")).toEqual(["Harbours"]);
});

test("lists of one name in two folders, or of the same sessions, take nobody's seat; a corrected file in between is no other list", async () => {
  nameAll();
  const bring = await startFolder("Agenda", { Id: "externalId", Title: "name", For: "people.attendee" });
  // The first round begins the lists, the second one finds them again without a name being given.
  // Two files are called "export.csv" and are told apart by their folders. Each list has one
  // person of its own in the talk, so three remain as long as none is taken for another.
  for (const list of ["new", undefined]) {
    const of = (fileName: string) => (list ? { fileName, list } : fileName);
    await bring("tmp_members/export.csv", "1,Talk,A", "2,Walk,A");
    await bring(of("tmp_tickets/export.csv"), "1,Talk,B", "2,Walk,B");
    await bring(of("late.csv"), "1,Talk,E", "2,Walk,E");
    expect(peopleOf("1")).toHaveLength(3);
  }
  // The corrected file is imported for the list "late". The next "late.csv" goes on with that
  // list, so its empty cell takes off the one person it had in the first session. The second
  // session still has all three.
  await bring({ fileName: "late, corrected.csv", list: "late" }, "1,Talk,E", "2,Walk,E");
  await bring("late.csv", "1,Talk,", "2,Walk,E");
  expect(peopleOf("1")).toHaveLength(2);
  expect(peopleOf("2")).toHaveLength(3);
});

test("a list that a script writes into a new temporary folder each night takes off whom it no longer names", async () => {
  nameAll();
  const bring = await startFolder("Agenda", { Id: "externalId", Title: "name", For: "people.attendee" });
  // The folders differ in parts that look random, so they do not make other lists. Each night the
  // person of the night before goes and the new one comes. If a folder began a new list, people
  // would add up.
  for (const [folder, name] of [
    ["tmp.x8Kq2LmA0z", "A"],
    ["tmpq_3k8a1b", "B"],
    ["tmp.PoWmZqRtYe", "E"],
    ["tmp.aBcDeF", "A"],
  ]) {
    await bring(`${folder}/sessions.csv`, `1,Talk,${name}`);
    expect(peopleOf("1")).toHaveLength(1);
  }
});

test("who speaks nowhere any more loses the label of speakers, unless the list of people gives it", async () => {
  nameAll();
  const collectionName = "people-profiles";
  const labelSetId = getCollection("labels-labelSets").insert({ ...scope, name: "Ribbons", collectionName });
  const labelId = getCollection("labels").findOrCreate({
    ...scope,
    name: "Speaker",
    collectionName,
    labelSetId,
  });
  // Speakers get the label by their role, and the list of people gives the same one to "B" as
  // well. It has to go when the last reason for it is gone, and not earlier.
  getCollection("meetings-roles").update({ ...scope, key: "speaker" }, { $set: { labelId } });
  const agenda = await startFile("Agenda", { Id: "externalId", Title: "name", Speakers: "people.speaker" });
  const people = await startFile("People", { Id: "membership.externalId", Ticket: `labels.${labelSetId}` });
  const labelled = () =>
    sortBy(profiles.find({ ...scope, labelsIds: labelId }).map(({ membership }) => membership.externalId));
  await agenda.import('Id,Title,Speakers\n1,Talk,"A,B"\n2,Walk,A');
  await people.import("Id,Ticket\nB,Speaker");
  // "B" speaks nowhere now and keeps the label by the list of people. "A" still speaks in the
  // second session. The next agenda takes that away too, and the label with it.
  await agenda.import("Id,Title,Speakers\n1,Talk,\n2,Walk,A");
  expect(labelled()).toEqual(["A", "B"]);
  await agenda.import("Id,Title,Speakers\n1,Talk,\n2,Walk,");
  expect(labelled()).toEqual(["B"]);
  // With the empty cell the list takes its own label back from "B", and nobody has it any more.
  await people.import("Id,Ticket\nB,");
  expect(labelled()).toEqual([]);
});

test("organisations come with their staff; old runs make room", async () => {
  profiles.update({ personId: event.eve }, { $set: { "membership.externalId": "E" } }, { noHooks: true });
  // Another booth has called them its own before.
  const { communityId } = event;
  const staff = getCollection("organizations-memberships");
  // The person belongs to another organization before the list comes, so it is a change and not a
  // first entry when they work for the imported one afterwards.
  staff.addMembers({ communityId, organizationId: "anotherAnother234", peopleIds: [event.eve] });
  const mappings = { Id: "membership.externalId", Name: "name", Booth: "location", Staff: "people.staff" };
  const file = await startFile("Organizations", mappings);
  const text = "Id,Name,Booth,Staff\nO1,Acme,B 12,E\n";
  expect(await file.import(text)).toMatchObject(counts({ addedCount: 1 }));
  // Together with the first one these are 12 runs. Ten are kept, and as each had one row, ten logs
  // are left: the logs go with their runs.
  for (let times = 0; times < 11; times++)
    expect(await file.import(text)).toMatchObject(counts({ ignoredCount: 1 }));
  expect([getCollection("import-runs").find({}).count(), logs.find({}).count()]).toEqual([10, 10]);
  const acme = getCollection("organizations-profiles").findOne({ ...scope, name: "Acme" });
  expect(getCollection("resources-locations").findOne(acme?.locationId)?.name).toBe("B 12");
  expect(profiles.findOne({ personId: event.eve })?.staffOrganizationId).toBe(acme?.organizationId);
  profiles.update({ personId: event.bob }, { $set: { "membership.externalId": "B" } }, { noHooks: true });
  const more = text.replace(",E\n", ',"E,B"\n');
  expect(await file.import(more)).toMatchObject(counts({ updatedCount: 1 }));
  expect(await file.import(more)).toMatchObject(counts({ ignoredCount: 1 }));
  // Who stands at two booths works for the last one, also when both name them again.
  const both = `${more}O2,Bolt,B 13,E\n`;
  const told = () =>
    logs
      .find({})
      .fetch()
      .flatMap(({ messages }) => messages?.map(({ message }) => message) ?? []);
  const worksFor = () => {
    const { staffOrganizationId: organizationId = "" } = profiles.findOne({ personId: event.eve }) ?? {};
    return getCollection("organizations-profiles").findOne({ ...scope, organizationId })?.name;
  };
  await file.import(both);
  expect(told()).toContainEqual(expect.stringContaining("works here now, and no longer for Acme"));
  expect(worksFor()).toBe("Bolt");
  expect(await file.import(both)).toMatchObject(counts({ ignoredCount: 2 }));
  expect(worksFor()).toBe("Bolt");
});

test("runs know no credentials, make room when they fail, and go with their job", async () => {
  const yourmembershipFeedSettings = { eventId: "5", apiKey: "secret", saPasscode: "secret" };
  const feedInfo = {
    name: "Members",
    dataSource: "yourmembership",
    active: false,
    yourmembershipFeedSettings,
  };
  // The feed carries settings with credentials. What the run stores of the feed has the name, the
  // source and the state, and the settings are left out.
  const file = await startFile("People", { Mail: "email" }, { feedInfo });
  await file.import("Mail\nada@example.org");
  // Reads the stored documents by the id of the job, so the comparison below sees just what was
  // written.
  const runs = () => getCollection("import-runs").table.find({ selector: { importJobId: file.id } });
  expect(runs()[0]?.["runFeedInfo"]).toEqual({
    name: "Members",
    dataSource: "yourmembership",
    active: false,
  });
  jobs.update(file.id, { $set: { fileInfo: { fileType: "XLSX", fileUrl: "https://files.example/a" } } });
  // A file type that cannot be read makes each run fail. With the one that succeeded there are 12,
  // and 10 are kept, so failed runs do not pile up.
  for (let times = 0; times < 11; times++) expect(await file.import("")).toMatchObject({ status: "errored" });
  expect(runs()).toHaveLength(10);
  jobs.remove(file.id);
  // Removing the job takes its runs along, and the raw contents that were kept for them.
  expect([runs().length, rawContents.find({}).count()]).toEqual([0, 0]);
});

test("what cannot be read, or would give rights, stands on the job", async () => {
  // The target is a field that would give administrator rights. The mapping is refused by the name
  // of the field, whatever the rows say.
  const file = await startFile("People", { Id: "membership.isKorvessaAdmin" });
  expect(await file.import("Id\n1")).toMatchObject({
    status: "errored",
    errorMessage: "Invalid Mapping",
    errorDetails: expect.stringContaining("isKorvessaAdmin"),
  });
  jobs.update(file.id, { $set: { fileInfo: { fileType: "XLSX", fileUrl: "https://files.example/a" } } });
  // The mapping is now one that is allowed, so the type of the file is what remains to be refused.
  jobs.update(file.id, { $set: { fieldMappings: { mappings: { Id: "email" } } } });
  expect(await file.import("")).toMatchObject({ errorMessage: "Invalid file type XLSX in the import job." });
});

test("a list makes staff of those for whom it plainly says so, and takes out nobody who has an office", async () => {
  const mappings = { Id: "membership.externalId", Name: "lastName", Helps: "membership.isEventStaff" };
  const importSettings = {
    applyRemoveCriteria: true,
    removeCriteriaFieldName: "State",
    removeCriteriaCheckOperation: "equals",
    removeCriteriaFieldValue: "cancelled",
  };
  const file = await startFile("People", mappings, { importSettings });
  // "TRUE" makes somebody staff. "Catering crew" is text that is not plainly a yes, and that
  // person is added without the office, as is the one with "no".
  const rows = (state: string) =>
    `Id,Name,Helps,State\n1,Lee,TRUE,${state}\n2,Moe,Catering crew,${state}\n3,Poe,no,`;
  expect(await file.import(rows(""))).toMatchObject(counts({ addedCount: 3 }));
  const staff = () => profiles.find({ "membership.isEventStaff": true }).map(({ lastName }) => lastName);
  expect(staff()).toEqual(["Lee"]);
  const told = logs.find({ "messages.message": NEW_STAFF }).map(({ inputRow }) => inputRow["Name"]);
  expect(told).toEqual(["Lee"]);
  // Rows 1 and 2 are to go. The first is event staff, so taking them out is refused with an error
  // and they stay. The second has no office and is removed.
  expect(await file.import(rows("cancelled"))).toMatchObject(counts({ removedCount: 1, errorCount: 1 }));
  expect(staff()).toEqual(["Lee"]);
});

test("an import ends when its event is removed, and brings nobody any more", async () => {
  const file = await startFile("People", { Mail: "email" });
  const users = getCollection("users");
  const before = users.find({}).count();
  // Given as the callback for progress, this removes the event while the run is under way, after
  // the first row has been dealt with.
  const removeEvent = () => void getCollection("communities").remove(event.communityId);
  expect(await file.import("Mail\nada@example.org\nbob@example.org", undefined, removeEvent)).toMatchObject({
    status: "errored",
    errorMessage: "Event Gone",
  });
  // One user more than before: the first row had come in when the event went, and the second was
  // not brought.
  expect(users.find({}).count()).toBe(before + 1);
});

test("an import that was stopped goes on where it was, with the same rows", async () => {
  const file = await startFile("People", { Mail: "email" });
  const rows = Array.from({ length: 40 }, (_, index) => `p${index}@example.org`);
  const stop = new AbortController();
  // Looks between the steps of the run whether five rows are logged, and then stops it. This works
  // because the run gives way to timers. That it is aborted again until the interval is cleared
  // has no effect.
  const watching = setInterval(() => {
    if (logs.find({}).count() >= 5) stop.abort(new Error("The server stops"));
  }, 0);
  await expect(file.import(`Mail\n${rows.join("\n")}`, stop.signal)).rejects.toThrow("The server stops");
  clearInterval(watching);
  expect(logs.find({}).count()).toBeLessThan(40);
  // The stopped run leaves the job as "importing", by which it can be found and queued again.
  expect(jobs.findOne(file.id)?.status).toBe("importing");

  queueStuckImports();
  // Queued twice on purpose: one entry for the job is expected, so a run that waits already is not
  // queued again.
  queueImports();
  queueImports();
  expect(
    getCollection("jobs")
      .find({ type: "IMPORT_FILE" })
      .map(({ data }) => data),
  ).toEqual([{ importJobId: file.id }]);
  // The source has another text by now, with a single row. The run goes on with the rows it had
  // read at first, and its summary counts all 40, those before the stop included. The 40 logs show
  // that no row was logged twice.
  expect(await file.import("Mail\nother@example.org")).toMatchObject(counts({ addedCount: 40 }));
  expect(logs.find({}).count()).toBe(40);
});

test("rows count once when an import was stopped while it tried refused ones again", async () => {
  const file = await startFile("People", { Mail: "email" });
  const stop = new AbortController();
  const text = "Mail\nada@example.org\nnobody";
  // Stops the run at the moment when all rows are done for the first time. The row that was
  // refused, "nobody", is then still to be tried again.
  const stopAtEnd = (done: number, total: number) => done === total && stop.abort(new Error("It stops"));
  await expect(file.import(text, stop.signal, stopAtEnd)).rejects.toThrow("It stops");
  // The second part of the run meets both rows again, and the counts are still one and one, not
  // two errors for the same row.
  expect(await file.import(text)).toMatchObject(counts({ addedCount: 1, errorCount: 1 }));
});

test("an active feed runs in its rhythm", () => {
  // Takes hours, also fractions of them, since the rhythm below is 90 minutes, that is 1.5 hours.
  const hoursAgo = (hours: number) => new Date(Date.now() - hours * 3_600_000);
  const feed = (name: string, given: object, active = true) =>
    jobs.insert({
      ...scope,
      dataSource: "DataFeed",
      dataModelName: "People",
      status: "completed",
      feedInfo: { name, dataSource: "fake-data", active },
      frequencyInMin: 90,
      ...given,
    });
  // A feed that has never run is due, and so is one that ran two hours ago. At 1.4999 hours about
  // a third of a second is missing, and that counts as due.
  const due = [
    feed("new", {}),
    feed("due", { lastRanAt: hoursAgo(2) }),
    // It is asked again a moment before an hour and a half are over.
    feed("just due", { lastRanAt: hoursAgo(1.4999) }),
  ];
  // These three are not to be queued: one ran an hour ago, one is switched off, and one still
  // waits for its mapping. The last two have never run and would be due otherwise.
  feed("early", { lastRanAt: hoursAgo(1) });
  feed("off", {}, false);
  feed("unmapped", { status: "awaiting-mapping" });
  queueImports();
  const queued = getCollection("jobs").find({ type: "IMPORT_DATA_FEED" });
  expect(queued.map(({ data }) => data)).toEqual(due.map((importJobId) => ({ importJobId })));
});
