import { startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { PeopleFinder } from "korvessa-importer/server/import/people-finder";
import { runImport } from "korvessa-importer/server/import/run-import";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { findOrCreatePersonProfile } from "korvessa-collections/collections/users/sign-up";
import type Profile from "korvessa-collections/models/people/profile";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { sortBy } from "korvessa-vendor/lodash";
import { beforeEach, expect, test, vi } from "vitest";

const jobs = getCollection("import-jobs");
const meetings = getCollection("meetings");
const memberships = getCollection("meetings-memberships");
const profiles = getCollection("people-profiles");

let event: ReturnType<typeof testEvent>;

beforeEach(() => {
  event = testEvent();
  vi.spyOn(console, "log").mockReturnValue(undefined);
});

/** A list that comes again and again; its rows go out where their column "State" says "off". */
async function startList(
  dataModelName: string,
  mappings: Readonly<Record<string, string>>,
  fileInfo: object = {},
) {
  const file = { text: "" };
  const { root } = await startOutsideSystem(() => file.text);
  const id = jobs.insert({
    communityId: event.communityId,
    dataModelName,
    dataSource: "FileUpload",
    status: "queued",
    fileInfo: { fileType: "CSV", fileUrl: root, ...fileInfo },
    fieldMappings: { mappings },
    importSettings: {
      applyRemoveCriteria: true,
      removeCriteriaFieldName: "State",
      removeCriteriaCheckOperation: "equals",
      removeCriteriaFieldValue: "off",
    },
  });
  return async (
    text: string,
    signal = new AbortController().signal,
    acceptsLosses = false,
  ): Promise<Readonly<Fields>> => {
    file.text = text;
    if (acceptsLosses) jobs.update(id, { $set: { "importSettings.acceptsLosses": true } });
    await runImport(id, { signal });
    return { ...jobs.findOne(id) };
  };
}

const known = (externalId: string): Profile | undefined =>
  profiles.findOne({
    communityId: event.communityId,
    removedAt: null,
    "membership.externalId": externalId,
  });

test("somebody new without an address is not taken for one who has cancelled", async () => {
  const people = await startList("People", {
    Id: "membership.externalId",
    First: "firstName",
    Mail: "email",
  });
  await people("Id,First,Mail\n1,Ada,ada@example.org");
  const ada = known("1");
  const { lastRunSummary } = await people("Id,First,State\n1,Ada,off\n3,Carl,");
  expect(lastRunSummary).toMatchObject({ addedCount: 1, removedCount: 1 });
  expect(known("3")?.personId).not.toBe(ada?.personId);
});

const PEOPLE = { Id: "membership.externalId", First: "firstName", Mail: "email" };

const session = (externalId: string) => meetings.findOne({ communityId: event.communityId, externalId });

/** The first names of those who take part. */
const whoIsIn = (externalId: string): readonly (string | undefined)[] =>
  sortBy(
    memberships
      .find({ meetingId: session(externalId)?._id ?? "" })
      .map(({ personId }) => profiles.findOne({ personId, communityId: event.communityId })?.firstName),
  );

const readdress = (externalId: string, address: string): void =>
  void getCollection("users").update(known(externalId)?.person()?.userId ?? "", {
    $set: { emails: [{ address, verified: true }] },
  });

test("who was on the way when an import broke off within a session still comes, and who has left stays away", async () => {
  const ids = Array.from({ length: 12 }, (_, index) => `P${10 + index}`);
  await (
    await startList("People", PEOPLE)
  )(`Id,First\n${ids.map((id) => `${id},${id}`).join("\n")}`);
  const agenda = await startList("Agenda", { Id: "externalId", Title: "name", For: "people.attendee" });
  const send = (some: readonly string[]) => agenda(`Id,Title,For\n1,Talk,"${some.join()}"`);
  await send(ids.slice(0, 2));
  memberships.remove({ meetingId: session("1")?._id, personId: known("P10")?.personId });
  let left = 7;
  const isHere = vi.spyOn(PeopleFinder.prototype, "isHere").mockImplementation(() => {
    if (--left < 0) throw new Error("The power is gone");
    return true;
  });
  await send(ids);
  isHere.mockRestore();
  const came = whoIsIn("1").filter((id) => id !== "P11");
  expect(came).toHaveLength(5);
  memberships.remove({ meetingId: session("1")?._id, personId: known(came[0] ?? "")?.personId });
  await send(ids);
  expect(whoIsIn("1")).toEqual(ids.slice(1).filter((id) => id !== came[0]));
});

const ADA = "1,Ada,ada@example.org";
const OFF = `Id,First,Mail,State\n${ADA},off\n2,Bob,bob@example.org,`;

const isRemoved = ({ lastRunSummary }: Readonly<Fields>): boolean =>
  Object(lastRunSummary).removedCount === 1;

test("who is called off goes, whichever other list has them, and comes again only with something new", async () => {
  const registrations = await startList("People", PEOPLE);
  const speakers = await startList("People", { ...PEOPLE, Title: "credentials" });
  const speak = (...rows: readonly string[]) => speakers(["Id,First,Mail,Title", ...rows].join("\n"));
  for (let week = 0; week < 2; week++) {
    await registrations(`Id,First,Mail\n${ADA}`);
    await speak(`${ADA},Dr.`);
  }
  expect(isRemoved(await registrations(OFF))).toBe(true);
  const { lastRunId } = await speak(`${ADA},Dr.`);
  expect(known("1")).toBeUndefined();
  expect(getCollection("import-run-logs").findOne({ importRunId: String(lastRunId) })).toMatchObject({
    messages: [{ message: expect.stringContaining("Another list has called it off") }],
  });
  await speak(`${ADA},Prof.`);
  const { _id } = known("1") ?? {};
  for (let night = 0; night < 2; night++) expect(isRemoved(await registrations(OFF))).toBe(false);
  expect(known("1")?._id).toBe(_id);
  expect(isRemoved(await registrations(OFF, undefined, true))).toBe(true);
  // Who was not in the list for a while is new there.
  await speak("2,Bob,bob@example.org,");
  await speak(`${ADA},Prof.`);
  expect(known("1")).toBeDefined();
  // Registered anew and cancelled again is news.
  await registrations(`Id,First,Mail\n${ADA}`);
  expect(isRemoved(await registrations(OFF))).toBe(true);
});

test("who had left before a list calls them off is brought back by no other list", async () => {
  const registrations = await startList("People", PEOPLE);
  const register = () => registrations(`Id,First,Mail\n${ADA}`);
  const speakers = await startList("People", { ...PEOPLE, Title: "credentials" });
  const speak = () => speakers(`Id,First,Mail,Title\n${ADA},Dr.`);
  for (const isRegistered of [false, true]) {
    await register();
    await speak();
    profiles.remove({ _id: known("1")?._id, communityId: event.communityId });
    if (isRegistered) await register();
    await registrations(OFF);
    await speak();
    expect(known("1")).toBeUndefined();
  }
});

test("of two lists, one of them of nothing but cancellations, the one that has changed counts", async () => {
  const registrations = await startList("People", PEOPLE);
  const cancellations = await startList("People", { Id: "membership.externalId" });
  const others = "Id,First,Mail\n2,Bob,bob@example.org";
  for (let time = 0; time < 2; time++) {
    await registrations(`${others}\n${ADA}`);
    expect(known("1")).toBeDefined();
    await registrations(others);
    expect(isRemoved(await cancellations("Id,State\n1,off\n3,off"))).toBe(true);
    // They have registered again, and the other list may tell of it later.
    await registrations(`${others}\n${ADA}`);
    await cancellations("Id,State\n1,off\n3,off");
    expect(known("1")).toBeDefined();
    await cancellations("Id,State\n3,off");
  }
});

test.each([
  ["", ""],
  [" with somebody valid", "\n3,\n4,off\n5,off"],
])(
  "a short file of cancellations is no part of a longer list%s, which goes on leaving who came again",
  async (_, others) => {
    const registrations = await startList("People", PEOPLE, { fileName: "people.csv" });
    const columns = { Id: "membership.externalId" };
    const cancellations = await startList("People", columns, { fileName: "cancelled.csv" });
    const again = await startList("People", columns, { fileName: "again.csv" });
    const register = (...rows: readonly string[]) => registrations(["Id,First,Mail", ...rows].join("\n"));
    const [bob, cleo] = ["2,Bob,bob@example.org", "3,Cleo,cleo@example.org"];
    const off = `Id,State\n1,off\n2,off${others}`;
    await register(ADA, bob, cleo);
    await register(cleo);
    await cancellations(off);
    await register(ADA, bob, cleo);
    expect(isRemoved(await again(`Id,State\n1,off${others && "\n4,off"}`, undefined, true))).toBe(true);
    await cancellations(off);
    expect([known("1"), known("2")?.firstName]).toEqual([undefined, "Bob"]);
  },
);

test("who signs up again after a list has called them off stays, though it goes on saying so", async () => {
  const registrations = await startList("People", PEOPLE);
  // Nobody else is in the list.
  const off = `Id,First,Mail,State\n${ADA},off`;
  await registrations(`Id,First,Mail\n${ADA}`);
  await registrations(off);
  const { communityId } = event;
  const { accountId = "" } = getCollection("communities").findOne(communityId) ?? {};
  findOrCreatePersonProfile({ email: "ada@example.org", accountId, communityId }, { firstName: "Ada" });
  expect(await registrations(off)).toMatchObject({ lastRunSummary: { removedCount: 0 } });
  expect(profiles.find({ communityId, firstName: "Ada", removedAt: null }).count()).toBe(1);
});

test("a corrected file of another name continues its list also when most of it has cancelled", async () => {
  const nightly = await startList("People", PEOPLE, { fileName: "people.csv" });
  const corrected = await startList("People", PEOPLE, { fileName: "corrected.csv" });
  const rows = (state: string) =>
    ["Id,First,Mail,State", ...["1", "3", "4"].map((id) => `${id},Ada,,${state}`), "2,Bob,,"].join("\n");
  await nightly(rows(""));
  const { _id } = await nightly(rows("off"));
  expect(await corrected(rows("off"))).toMatchObject({ fileInfo: { source: _id } });
});

test("speakers stand in the order of the list when that changes, and until then as somebody has put them here", async () => {
  await (
    await startList("People", PEOPLE)
  )("Id,First\nA,Ada\nB,Bob\nC,Cem");
  const agenda = await startList("Agenda", { Id: "externalId", Title: "name", By: "people.speaker" });
  const order = () =>
    memberships
      .find({ meetingId: session("1")?._id ?? "" }, { sort: { position: 1 } })
      .map(({ personId }) => profiles.findOne({ personId, communityId: event.communityId })?.firstName);
  const send = (speakers: string) => agenda(`Id,Title,By\n1,Talk,"${speakers}"`);
  await send("A,B");
  expect(order()).toEqual(["Ada", "Bob"]);
  expect(await send("B,A")).toMatchObject({ lastRunSummary: { updatedCount: 1 } });
  expect(order()).toEqual(["Bob", "Ada"]);
  const ada = { meetingId: session("1")?._id ?? "", personId: known("A")?.personId ?? "" };
  memberships.update(
    { ...ada, communityId: event.communityId },
    { $set: { position: -1 } },
    { noHooks: true },
  );
  expect(await send("B,A")).toMatchObject({ lastRunSummary: { ignoredCount: 1 } });
  await send("B,A,C");
  expect(order()).toEqual(["Ada", "Bob", "Cem"]);
});

test("who has another address or id here than a list is still meant by it", async () => {
  const people = await startList("People", PEOPLE);
  await people("Id,First,Mail\n1,Ada,ada@example.org");
  const agenda = await startList("Agenda", { Id: "externalId", Title: "name", By: "people.speaker" });
  const name = (speaker: string) => agenda(`Id,Title,By\n1,Talk,${speaker}`);
  await name("1");
  readdress("1", "new@example.org");
  await (
    await startList("People", { First: "firstName", Mail: "email" })
  )("First,Mail\nAda,ada@example.org");
  expect(profiles.find({ communityId: event.communityId, firstName: "Ada" }).count()).toBe(1);
  await name("ada@example.org");
  expect(whoIsIn("1")).toEqual(["Ada"]);
  await people("Id,First,Mail,State\n1,Ada,ada@example.org,off\n2,Ada,ada@example.org,");
  await name("1");
  expect(whoIsIn("1")).toEqual(["Ada"]);
});

test.each([
  ["somebody new has their address and surname", ["1,Ada,Berg,berg"], ["2,Bo,Berg,berg"]],
  ["theirs becomes that of their family", ["2,Bo,Berg,berg", "1,Ada,Berg,ada"], ["1,Ada,Berg,berg"]],
  ["an account of last year has their right one", ["1,Ada,Berg,typo"], ["1,Ada,Berg,last-year"]],
  ["so it does, and they have another name here", ["1,Ada,Berg,ada"], ["1,Ada,Berg,last-year"], "Kiki"],
  ["they marry, and have another first name here", ["1,Ada,Berg,berg"], ["1,Ada,Moos,moos"], "Kiki"],
  ["they were misspelt", ["1,Kathrin,Mayr,kathrin.mayr"], ["1,Katrin,Mayer,katrin.mayer"]],
  [
    "two tickets pass in turn, and somebody new has their address",
    ["1,Ada,Berg,ada", "2,Lee,Moos,lee"],
    ["7,Bo,Berg,ada", "1,Lee,Moos,lee", "8,Bo,Berg,ada", "2,Ada,Berg,ada"],
    "Ada",
  ],
  [
    "a relative gets their ticket, and they another",
    ["1,Ada,Berg,ada"],
    ["1,Bo,Berg,bo", "2,Ada,Berg,ada"],
    "Ada",
  ],
  [
    "one of their two tickets goes to a relative, and the list tells of that alone",
    ["1,Ada,Berg,ada", "2,Ada,Berg,ada"],
    ["1,Bo,Berg,bo"],
    "Ada",
  ],
  [
    "their ticket goes to a colleague with their address, and they get another",
    ["1,Ada,Berg,desk"],
    ["2,Ada,Berg,desk", "1,Bo,Moos,desk"],
    "Ada",
  ],
  ["a placeholder is named, and has an account of last year", ["1,Guest,One,"], ["1,Ada,Berg,last-year"]],
  ["they have registered twice", ["1,Ada,Berg,ada", "2,Ada,Berg,ada"], ["2,Ada,Berg,new", "1,Ada,Berg,new"]],
  [
    "they have registered twice, and are called by their whole name now",
    ["1,Ada,Berg,ada", "2,Ada,Berg,ada"],
    ["1,Adelheid,Berg,adelheid", "2,Adelheid,Berg,adelheid"],
  ],
])("nobody loses their place or their account where %s", async (_how, before, after, nickname = "") => {
  const { communityId } = event;
  const communities = getCollection("communities");
  const { accountId, timeZone } = communities.findOne(communityId) ?? expect.fail();
  const lastYear = communities.insert({ accountId, timeZone, name: "Last Year" }, { noHooks: true });
  const name = { firstName: "Ada", lastName: "Berg" };
  const member = { email: "last-year@example.org", accountId, communityId: lastYear };
  findOrCreatePersonProfile(member, name, name);
  const people = await startList("People", { ...PEOPLE, Last: "lastName" });
  const bring = (rows: readonly string[]) =>
    people(["Id,First,Last,Mail", ...rows.map((row) => row.replace(/[^,]$/, "$&@example.org"))].join("\n"));
  await bring(before);
  const ada = known("1") ?? expect.fail();
  if (nickname) profiles.update(ada._id, { $set: { firstName: nickname } }, { communityId });
  const meetingId = meetings.insert({ communityId, name: "Talk" });
  memberships.insert({ communityId, meetingId, personId: ada.personId });
  for (let night = 0; night < 2; night++) {
    await bring(after);
    const present = profiles.findOne({ _id: ada._id, removedAt: null });
    expect(present).toMatchObject(nickname ? { firstName: nickname } : {});
  }
  expect(memberships.find({ meetingId }).count()).toBe(1);
});

test("by a list without addresses nobody gets the name of who had their ticket before, or has it next", async () => {
  const registrations = await startList("People", PEOPLE);
  const badges = await startList("People", { Badge: "membership.externalId", Name: "firstName" });
  const names = () => ["1", "2"].map((id) => known(id)?.firstName);
  await registrations("Id,First,Mail\n1,Ada,ada@example.org\n2,Bob,bob@example.org");
  await registrations("Id,First,Mail\n1,Bob,bob@example.org\n2,Ada,ada@example.org");
  expect(await badges("Badge,Name\n1,Ada\n2,Bob")).toMatchObject({ lastRunSummary: { ignoredCount: 2 } });
  expect(names()).toEqual(["Bob", "Ada"]);
  const signedIn = { $set: { "membership.firstSignedInAt": new Date() } };
  profiles.update(known("1")?._id ?? "", signedIn, { communityId: event.communityId });
  expect(await badges("Badge,Name\n1,Cleo\n2,Cleo")).toMatchObject({
    lastRunSummary: { updatedCount: 1, errorCount: 1 },
  });
  expect(names()).toEqual(["Bob", "Cleo"]);
});

test("a list without addresses may call the next owner of a ticket otherwise than the one that has brought them", async () => {
  const registrations = await startList("People", PEOPLE);
  const badges = await startList("People", { Badge: PEOPLE.Id, Name: PEOPLE.First });
  await registrations(`Id,First,Mail\n${ADA}`);
  await badges("Badge,Name\n1,Ada");
  await registrations("Id,First,Mail\n1,Cleo,cleo@example.org");
  await badges("Badge,Name\n1,Kiki");
  expect(known("1")?.firstName).toBe("Kiki");
});

test("who is back by another list stays when the one that has called them off forgets their name", async () => {
  const registrations = await startList("People", PEOPLE);
  await registrations(`Id,First,Mail\n${ADA}\n2,Bob,bob@example.org`);
  await registrations(OFF);
  await (
    await startList("People", PEOPLE)
  )(`Id,First,Mail\n${ADA}`);
  for (let night = 0; night < 2; night++) await registrations(OFF.replace(ADA, "1,Deleted,x1@example.org"));
  expect(known("1")?.firstName).toBe("Ada");
});

test("a list of surnames alone corrects them also where somebody has signed in", async () => {
  const people = await startList("People", { ...PEOPLE, Last: "lastName" });
  const married = await startList("People", { Id: PEOPLE.Id, Last: "lastName" });
  await people("Id,First,Last,Mail\n1,Ada,Berg,ada@example.org");
  const signedIn = { $set: { "membership.firstSignedInAt": new Date() } };
  profiles.update(known("1")?._id ?? "", signedIn, { communityId: event.communityId });
  await married("Id,Last\n1,Moos");
  expect(known("1")).toMatchObject({ firstName: "Ada", lastName: "Moos" });
});

test("whoever gets the id of somebody who has cancelled keeps it when an older list comes, until they cancel too", async () => {
  const registrations = await startList("People", PEOPLE);
  const speakers = await startList("People", { No: PEOPLE.Id, Name: PEOPLE.First, Address: PEOPLE.Mail });
  await registrations(`Id,First,Mail\n${ADA}\n2,Bob,bob@example.org`);
  await registrations(`Id,First,Mail,State\n${ADA},off\n2,Bob,bob@example.org,`);
  await registrations("Id,First,Mail\n1,Cleo,cleo@example.org\n2,Bob,bob@example.org");
  const columns = "No,Name,Address,State";
  for (const state of ["", "off"]) await speakers([columns, `${ADA},${state}`].join("\n"));
  expect(known("1")?.firstName).toBe("Cleo");
  expect(isRemoved(await speakers([columns, "1,Cleo,cleo@example.org,off"].join("\n")))).toBe(true);
});

test("five people take each other's addresses, in whatever order their rows stand", async () => {
  const people = await startList("People", PEOPLE);
  const bring = (ids: readonly number[], step: number) =>
    people(["Id,First,Mail", ...ids.map((id) => `${id},P${id},desk${id + step}@example.org`)].join("\n"));
  await bring([1, 2, 3, 4, 5], 0);
  expect(await bring([3, 2, 1, 4, 5], 1)).toMatchObject({ lastRunSummary: { updatedCount: 5 } });
});

test("an address passes from who has cancelled to somebody else within one list", async () => {
  const people = await startList("People", PEOPLE);
  await people("Id,First,Mail\n1,Ada,desk@example.org\n2,Bob,bob@example.org");
  const text = "Id,First,Mail,State\n1,Ada,desk@example.org,off\n2,Bob,desk@example.org,";
  expect(await people(text)).toMatchObject({
    lastRunSummary: { updatedCount: 1, removedCount: 1, errorCount: 0 },
  });
  const { emails } = getCollection("users").findOne(known("2")?.person()?.userId) ?? {};
  expect(emails).toMatchObject([{ address: "desk@example.org" }]);
});

test("a start that was changed here stays when a list comes without its column of ends", async () => {
  const times = { Id: "externalId", Title: "name", Start: "startsAt", End: "endsAt" };
  const agenda = await startList("Agenda", times);
  await agenda("Id,Title,Start,End\n1,Talk,2099-05-04 10:00,2099-05-04 11:00");
  const startsAt = new Date("2099-05-04T13:00:00Z");
  meetings.update(session("1")?._id ?? "", { $set: { startsAt } }, { communityId: event.communityId });
  await agenda("Id,Title,Start\n1,Talk,2099-05-04 10:00");
  expect(session("1")?.startsAt).toEqual(startsAt);
  await agenda("Id,Title,Start,End\n1,Talk,2099-05-04 10:00,2099-05-04 12:00");
  expect(session("1")).toMatchObject({ startsAt: new Date("2099-05-04T08:00:00Z"), duration: 120 });
});

/** A list of private meetings between people whom another one has brought. */
async function startPrivateMeetings(columns: Readonly<Record<string, string>>) {
  const people = await startList("People", PEOPLE);
  await people("Id,First\nA,Ada\nB,Bob\nE,Eve");
  return startList("Private Meetings", { Id: "externalId", Title: "name", Start: "startsAt", ...columns });
}

/** Somebody does not want to come to the only meeting. */
function decline(id: string): void {
  const { communityId } = event;
  const personId = known(id)?.personId ?? "";
  const membershipId = memberships.findOne({ meetingId: session("1")?._id, personId })?._id ?? "";
  memberships.updateRole("declined", { communityId, membershipId, personId });
}

test("a private meeting takes place again when a list names others for it, unless people have called it off", async () => {
  const file = await startPrivateMeetings({
    By: "people.requestor",
    With: "people.unresponded",
    End: "endsAt",
  });
  const ask = (guest: string) =>
    file(`Id,Title,By,With,Start,End\n1,Coffee,A,${guest},2099-05-04 10:00,2099-05-04 10:30`);
  await ask("B");
  await ask("");
  expect(session("1")?.canceledAt).toBeInstanceOf(Date);
  await ask("E");
  expect(session("1")?.canceledAt ?? null).toBeNull();
  expect(whoIsIn("1")).toEqual(["Ada", "Eve"]);
  session("1")?.cancel();
  await ask("B");
  expect(whoIsIn("1")).toEqual(["Ada", "Eve"]);
});

test("a private meeting that a list has arranged stays off while one of two declines, here or in the list", async () => {
  const answers = { Yes: "people.attendee", Open: "people.unresponded", No: "people.declined" };
  const file = await startPrivateMeetings(answers);
  const isOff = async (yes: string, open: string, no: string) => {
    await file(`Id,Title,Start,Yes,Open,No\n1,Coffee,2099-05-04 10:00,"${yes}",${open},${no}`);
    return Boolean(session("1")?.canceledAt);
  };
  expect(await isOff("A", "B", "")).toBe(false);
  decline("A");
  expect(session("1")?.canceledAt).toBeInstanceOf(Date);
  expect(await isOff("A,B", "", "")).toBe(true);
  expect(await isOff("B", "A", "")).toBe(false);
  expect(await isOff("B", "", "A")).toBe(true);
});

test("who comes by a list into a private meeting that is off is asked once, when it takes place after all", async () => {
  const file = await startPrivateMeetings({ With: "people.unresponded" });
  const ask = async (people: string) => {
    const before = event.sent().length;
    await file(`Id,Title,Start,With\n1,Coffee,2099-05-04 10:00,"${people}"`);
    return event.sent().slice(before);
  };
  const invitation = SYSTEM_CAMPAIGNS.SEND_ANONYMOUS_PRIVATE_MEETING_NOTIFICATION;
  expect(await ask("A,B")).toEqual([invitation, invitation]);
  decline("A");
  expect(await ask("A,E")).toEqual([]);
  expect(await ask("B,E")).toEqual([invitation, invitation]);
  const takenOff = SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_TAKEN_OFF_NOTIFICATION;
  // Who would be there alone is not asked.
  expect(await ask("A")).toEqual([takenOff, takenOff]);
  expect(await ask("A,E")).toEqual([invitation, invitation]);
});

test("whom a list takes off a private meeting hears that alone, and that they are in it again", async () => {
  const file = await startPrivateMeetings({ With: "people.attendee", By: "people.requestor" });
  const campaigns = getCollection("communication-campaigns");
  const userOf = (id: string) => getCollection("people").findOne(known(id)?.personId)?.userId;
  const toldBy = async (people: string, time: string, requestor = "", state = "") => {
    const before = campaigns.find({ status: "queued" }).count();
    await file(`Id,Title,Start,With,By,State\n1,Coffee,2099-05-04 ${time},"${people}",${requestor},${state}`);
    const told = campaigns.find({ status: "queued" }).fetch().slice(before);
    return told.map(({ name, audienceList }) => [name, audienceList]);
  };
  const {
    SEND_PRIVATE_MEETING_CANCELED_NOTIFICATION: CANCELED,
    SEND_PRIVATE_MEETING_CHANGED_NOTIFICATION: CHANGED,
    SEND_PRIVATE_MEETING_TAKEN_OFF_NOTIFICATION: TAKEN_OFF,
  } = SYSTEM_CAMPAIGNS;
  // Until now nobody has heard of it.
  expect(await toldBy("A,B,E", "10:00", "", "off")).toEqual([]);
  expect(await toldBy("A,B,E", "10:00")).toEqual([]);
  expect(await toldBy("A,E", "10:00")).toEqual([[TAKEN_OFF, [userOf("B")]]]);
  expect(await toldBy("A,B,E", "10:00")).toEqual([[CHANGED, [userOf("B")]]]);
  expect(await toldBy("B,E", "10:00")).toEqual([[TAKEN_OFF, [userOf("A")]]]);
  expect(await toldBy("B,E", "10:00", "A")).toEqual([[CHANGED, [userOf("A")]]]);
  expect(await toldBy("A,E", "11:00")).toEqual([
    [TAKEN_OFF, [userOf("B")]],
    [CHANGED, [userOf("A"), userOf("E")]],
  ]);
  expect(await toldBy("A", "12:00")).toEqual([
    [TAKEN_OFF, [userOf("E")]],
    [CANCELED, [userOf("A")]],
  ]);
  // Who has heard that all of it was off, and was left out of it then, hears it too.
  expect(await toldBy("B,E", "12:00")).toEqual([[CHANGED, [userOf("B"), userOf("E")]]]);
  expect(await toldBy("A,B,E", "12:00")).toEqual([[CHANGED, [userOf("A")]]]);
  const all = ["A", "B", "E"].map(userOf);
  expect(await toldBy("A,B,E", "12:00", "", "off")).toEqual([[CANCELED, all]]);
  expect(await toldBy("A,B,E", "12:00")).toEqual([[CHANGED, all]]);
});

test.each([
  ["every session is cancelled", { State: "off" }, "take out 30 of 30 sessions"],
  ["no speaker is left", { By: "" }, '30 of 30 people off "speaker"'],
  ["no session belongs to another", { Of: "" }, '29 of 29 values of "Parent'],
])("a list in which %s is refused", async (_what, change, reason) => {
  const ids = Array.from({ length: 90 }, (_, index) => `P${index}`);
  await (
    await startList("People", PEOPLE)
  )(`Id,First\n${ids.map((id) => `${id},Ada`).join("\n")}`);
  const agenda = await startList("Agenda", {
    Id: "externalId",
    Title: "name",
    For: "people.attendee",
    By: "people.speaker",
    Of: "parentExternalId",
  });
  const send = (changed: object) => {
    const rows = ids.slice(0, 30).map((id, index) => {
      const For = `"${ids[index + 30]},${ids[index + 60]}"`;
      const row = {
        Id: `S${index}`,
        Title: `Talk ${index}`,
        For,
        By: id,
        Of: index > 0 ? "S0" : "",
        State: "",
      };
      return Object.values({ ...row, ...changed }).join();
    });
    return agenda(`Id,Title,For,By,Of,State\n${rows.join("\n")}`);
  };
  await send({});
  expect(await send(change)).toMatchObject({
    status: "errored",
    errorDetails: expect.stringContaining(reason),
  });
});

test("an exhibitor with a new contract under another id keeps what the booth has", async () => {
  const booths = getCollection("organizations-profiles");
  const list = await startList("Organizations", { Id: "membership.externalId", Name: "name" });
  await list("Id,Name\n1,Kelp");
  const { _id } = booths.findOne({ communityId: event.communityId }) ?? {};
  await list("Id,Name,State\n1,Kelp,off\n9,Kelp,");
  expect(booths.find({ communityId: event.communityId, removedAt: null }).fetch()).toMatchObject([
    { _id, membership: { externalId: "9" } },
  ]);
});

test("a file that ends within its last row is refused where its list did not: the last session would lose people", async () => {
  await (
    await startList("People", PEOPLE)
  )("Id,First\nA,Ada\nB,Bob");
  const agenda = { Id: "externalId", Title: "name", For: "people.attendee" };
  const whole = await startList("Agenda", agenda, { fileName: "agenda.csv", isEnded: true });
  await whole("Id,Title,For\n1,Talk,A;B\n");
  const cut = await startList("Agenda", agenda, { fileName: "agenda.csv", isEnded: false });
  expect(await cut("Id,Title,For\n1,Talk,A")).toMatchObject({ status: "errored" });
  expect(whoIsIn("1")).toEqual(["Ada", "Bob"]);
  await cut("Id,Title,For\n1,Talk,A", undefined, true);
  expect(whoIsIn("1")).toEqual(["Ada"]);
});

test("the runs of old files make room for those of newer ones of the same list", async () => {
  const files = [await startList("People", PEOPLE), await startList("People", PEOPLE)];
  const [first, second] = files.map((bring) => () => bring("Id,First\nA,Ada"));
  const { _id } = (await first?.()) ?? {};
  for (let night = 0; night < 10; night++) await second?.();
  expect(
    getCollection("import-runs")
      .find({ importJobId: String(_id) })
      .count(),
  ).toBe(0);
});

test("what another list has brought is not told as changed here", async () => {
  const registrations = await startList("People", PEOPLE);
  const speakers = await startList("People", { ...PEOPLE, Title: "credentials" });
  await registrations("Id,First\n1,Ada");
  await speakers("Id,First,Title\n1,Augusta,Dr.");
  const tell = async () => {
    const { lastRunId } = await registrations("Id,First\n1,Ada");
    return getCollection("import-run-logs").findOne({ importRunId: String(lastRunId) })?.messages;
  };
  expect(await tell()).toEqual([]);
  profiles.update(
    known("1")?._id ?? "",
    { $set: { firstName: "Lady Ada" } },
    { communityId: event.communityId },
  );
  expect(await tell()).toMatchObject([{ message: expect.stringContaining("was changed here") }]);
});
