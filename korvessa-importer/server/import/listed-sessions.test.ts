/*
 * Runs whole imports from a served text to the stored records, and checks what becomes of
 * sessions, seats and private meetings when lists come again. `startList` queues a job and gives
 * back a function that puts a new text behind the job's address, runs the import and returns the
 * job as it stands afterwards. Calls of one such function are therefore successive versions of one
 * list, while two calls of `startList` mostly stand for two lists that speak of the same records.
 * The tests lean on the order of their runs, since each run is compared with what the earlier ones
 * have left. Lists of people come first where sessions name people by id. The helpers look in the
 * community of `event`, which is made anew before each test.
 */
import { startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { PeopleFinder } from "korvessa-importer/server/import/people-finder";
import { runImport } from "korvessa-importer/server/import/run-import";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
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

/**
 * The helpers below read this when they are called and not when they are defined, so they look
 * into the event of the running test. That lets tests use the same short ids, such as "1" or "A",
 * again and again.
 */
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
  // An object and not a plain string, because the server's callback reads `text` at each request.
  // The address in the job stays the same while what it serves changes.
  const file = { text: "" };
  const { root } = await startOutsideSystem(() => file.text);
  // One job per list, inserted once and run many times. A second job with the same columns would
  // be a further list with a memory of its own, and its silence about a record would not count as
  // the first list's silence.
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
  // What a caller sets by `acceptsLosses` is written to the job and not taken back, so it also
  // holds for later runs of the same list.
  return async (
    text: string,
    signal = new AbortController().signal,
    acceptsLosses = false,
  ): Promise<Readonly<Fields>> => {
    // Has to stand before `runImport`, which would otherwise fetch the text of the run before and
    // find nothing new.
    file.text = text;
    if (acceptsLosses) jobs.update(id, { $set: { "importSettings.acceptsLosses": true } });
    await runImport(id, { signal });
    // Read again after the run, since the summary, the status and `lastRunId` are written to the
    // job while it runs. The spread turns a job that is not found into an empty object.
    return { ...jobs.findOne(id) };
  };
}

/**
 * Passes over removed profiles, so `undefined` means either that nobody has come by this id or
 * that they are out again.
 */
const known = (externalId: string): Profile | undefined =>
  profiles.findOne({
    communityId: event.communityId,
    removedAt: null,
    "membership.externalId": externalId,
  });

const PEOPLE = { Id: "membership.externalId", First: "firstName", Mail: "email" };

/**
 * Unlike `known`, this does not ask for `removedAt`: a session that was taken out can still be
 * found by its id. Tests that care whether it is there have to look at that themselves.
 */
const session = (externalId: string) => meetings.findOne({ communityId: event.communityId, externalId });

/** The first names of those who take part. */
const whoIsIn = (externalId: string): readonly (string | undefined)[] =>
  sortBy(
    memberships
      .find({ meetingId: session(externalId)?._id ?? "" })
      .map(({ personId }) => profiles.findOne({ personId, communityId: event.communityId })?.firstName),
  );

test("who was on the way when an import broke off within a session still comes, and who has left stays away", async () => {
  const ids = Array.from({ length: 12 }, (_, index) => `P${10 + index}`);
  await (
    await startList("People", PEOPLE)
  )(`Id,First\n${ids.map((id) => `${id},${id}`).join("\n")}`);
  const agenda = await startList("Agenda", { Id: "externalId", Title: "name", For: "people.attendee" });
  const send = (some: readonly string[]) => agenda(`Id,Title,For\n1,Talk,"${some.join()}"`);
  await send(ids.slice(0, 2));
  // P10 goes by hand after the list has brought them. Later runs still name P10, and must not take
  // that for a new booking.
  memberships.remove({ meetingId: session("1")?._id, personId: known("P10")?.personId });
  // Seven calls pass and the eighth throws. As the agenda has a single row with twelve people, the
  // import breaks off in the middle of that row, with some of them seated and others not.
  let left = 7;
  const isHere = vi.spyOn(PeopleFinder.prototype, "isHere").mockImplementation(() => {
    if (--left < 0) throw new Error("The power is gone");
    return true;
  });
  await send(ids);
  // The counter stays below zero once it has run out, so without restoring the method the next run
  // would throw at its first call as well.
  isHere.mockRestore();
  // P11 was there before the break and is left out, so that these are the ones whom the broken run
  // itself has brought.
  const came = whoIsIn("1").filter((id) => id !== "P11");
  expect(came).toHaveLength(5);
  // Now one of them leaves too. The next run has to tell those whom the break kept from coming,
  // who are still due, from this one, who came and left. At the end all twelve are expected but
  // P10 and `came[0]`.
  memberships.remove({ meetingId: session("1")?._id, personId: known(came[0] ?? "")?.personId });
  await send(ids);
  expect(whoIsIn("1")).toEqual(ids.slice(1).filter((id) => id !== came[0]));
});

test("a row for each speaker, seat or tag makes one record that has all of them, and one that says something else fails", async () => {
  const set = getCollection("labels-labelSets").insert({
    ...{ communityId: event.communityId, collectionName: "people-profiles", name: "Tags" },
  });
  const people = await startList("People", { ...PEOPLE, Tag: `labels.${set}` });
  await people("Id,First,Tag\nA,Ada,Press\nB,Bob,\nC,Cem,\nA,Ada,Sailor");
  expect(known("A")?.labelsIds).toHaveLength(2);
  const booths = await startList("Organizations", { Name: "name", Staff: "people.staff" });
  await booths("Name,Staff\nPier Ltd,A\nPier Ltd,B");
  const staff = getCollection("organizations-memberships").find({ communityId: event.communityId });
  expect(staff.count()).toBe(2);
  const agenda = await startList("Agenda", { Id: "externalId", Title: "name", By: "people.speaker" });
  // Four rows, but two records: session 1 gets A, B and C although the row of session 2 stands
  // between them. That is why `addedCount` is 2. The row `2,,A` that is added further down has the
  // id of "Awards" without its title, contradicts the row before it and counts as an error.
  const rows = "Id,Title,By\n1,Panel,A\n1,Panel,B\n2,Awards,C\n1,Panel,C";
  expect(await agenda(rows)).toMatchObject({ lastRunSummary: { addedCount: 2, errorCount: 0 } });
  expect(whoIsIn("1")).toEqual(["Ada", "Bob", "Cem"]);
  // Where nothing else is new too.
  for (let time = 0; time < 2; time++)
    expect(await agenda(`${rows}\n2,,A`)).toMatchObject({
      lastRunSummary: { ignoredCount: 2, errorCount: 1 },
    });
  // This list knows of attendees alone. C speaks in session 2 by the agenda's word and so stays in
  // both rounds, while A, whom just this list has brought, leaves as soon as the row `2,A` is
  // gone.
  const bookings = await startList("Agenda", { Session: "externalId", For: "people.attendee" });
  for (const [text, coming] of [
    ["2,A\n2,B", ["Ada", "Bob", "Cem"]],
    ["2,B", ["Bob", "Cem"]],
  ] as const) {
    await bookings(`Session,For\n${text}`);
    expect(whoIsIn("2")).toEqual(coming);
  }
  // A column that is missing says nothing.
  await bookings("Session,Note\n2,early\n2,late");
  expect(whoIsIn("2")).toEqual(["Bob", "Cem"]);
});

test("talks go with their session while the list has them there, stay out with it, and are back with it", async () => {
  const columns = { Id: "externalId", Title: "name", Of: "parentExternalId", State: "" };
  const agenda = await startList("Agenda", columns);
  const workshops = await startList("Agenda", columns);
  const here = () =>
    meetings
      .find({ communityId: event.communityId, removedAt: null }, { sort: { name: 1 } })
      .map(({ name }) => name);
  // A row may stand before the one to which it belongs.
  const talks = (of: string) => `4,Part,2,\n2,Talk,1,\n3,Other,${of},`;
  // The symposium stands last, so its state is read after the rows of its talks. `of` moves
  // "Other" to another parent: with "9", which no row has, it no longer belongs to session 1 and
  // must outlive it.
  const send = (state: string, of: string) =>
    agenda(`Id,Title,Of,State\n${talks(of)}\n1,Symposium,,${state}`);
  const sendWorkshop = () => workshops("Id,Title,Of,State\nW,Workshop,1,");
  await send("", "1");
  await sendWorkshop();
  expect(here()).toEqual(["Other", "Part", "Symposium", "Talk", "Workshop"]);
  // Part belongs to Talk and Talk to the symposium, so the removal has to go down two levels. It
  // also reaches the workshop, which another list has placed there. The log names them in one
  // message, on the row of the symposium.
  const { lastRunId: importRunId } = await send("off", "9");
  const log = getCollection("import-run-logs").findOne({ importRunId, removed: true });
  expect(log?.messages?.map(({ message }) => message)).toEqual(["Went: with it: Talk, Part, Workshop"]);
  for (let night = 0; night < 2; night++) {
    expect(here()).toEqual(["Other"]);
    // The rows of the talks are not called off themselves, here or in the other list. They still
    // must not bring the talks back while the symposium is off, in the first night or in the
    // second, when nothing in the files has changed.
    await send("off", "9");
    await sendWorkshop();
  }
  await send("", "9");
  await sendWorkshop();
  expect(here()).toEqual(["Other", "Part", "Symposium", "Talk", "Workshop"]);
  // It is not enough that the part is there again: it has to hang on the talk as before, though
  // its row stands above the talk's.
  expect(meetings.findOne({ externalId: "4" })?.parentId).toBe(session("2")?._id);
});

const WITH_TALKS = {
  Id: "externalId",
  Title: "name",
  Start: "startsAt",
  End: "endsAt",
  Of: "parentExternalId",
};

test("a session whose talks stand in another list moves after them, and the answer says so", async () => {
  const [sessions, talks] = [await startList("Agenda", WITH_TALKS), await startList("Agenda", WITH_TALKS)];
  // The list of sessions always goes first. When the hour changes from 10 to 14, it asks for a
  // session from 14:00 to 15:00 while the talk still stands at 10:00 to 10:30, which would then
  // lie outside.
  const send = async (hour: number) => [
    await sessions(`Id,Title,Start,End\n1,Day,2030-05-02 ${hour}:00,2030-05-02 ${hour + 1}:00`),
    await talks(`Id,Title,Start,End,Of\n2,Talk,2030-05-02 ${hour}:00,2030-05-02 ${hour}:30,1`),
  ];
  const failing = (errorCount: number) => ({ lastRunSummary: { errorCount } });
  expect(await send(10)).toMatchObject([failing(0), failing(0)]);
  expect(await send(14)).toMatchObject([failing(1), failing(0)]);
  expect(getCollection("import-run-logs").findOne({ errored: true })?.detailedError).toMatch(
    "that one first",
  );
  // The same texts as before. The row that failed must not count as already imported, or the
  // session would stay at 10:00 for good; now that its talk is at 14:00, it can follow.
  expect(await send(14)).toMatchObject([failing(0), failing(0)]);
  expect(session("1")?.startsAt).toEqual(session("2")?.startsAt);
});

test("a session is held by a talk that no list has any more, the answer names it, and it can be called off", async () => {
  const agenda = await startList("Agenda", WITH_TALKS);
  const send = (hour: number, ropes: string) =>
    agenda(
      [
        "Id,Title,Start,End,Of,State",
        `1,Day,2030-05-02 ${hour}:00,2030-05-02 ${hour + 1}:00,,`,
        `2,Sails,2030-05-02 ${hour}:00,2030-05-02 ${hour}:30,1,`,
        ropes,
      ].join("\n"),
    );
  // Ends in a comma, so that the column "State" is empty as it stands and `${ropes}off` fills it.
  // The row keeps its old times in either case.
  const ropes = "3,Ropes,2030-05-02 10:30,2030-05-02 11:00,1,";
  await send(10, ropes);
  // Without its row, Ropes stays at 10:30 and holds the session back. Sails would be in the way as
  // well, but its own row moves it to 14:00 in the same file, so the error must not name it.
  expect(await send(14, "")).toMatchObject({ lastRunSummary: { errorCount: 1 } });
  const error = getCollection("import-run-logs").findOne({ errored: true })?.detailedError;
  expect(error).toMatch("“Ropes”");
  expect(error).not.toMatch("Sails");
  expect(await send(14, `${ropes}off`)).toMatchObject({ lastRunSummary: { errorCount: 0, removedCount: 1 } });
  expect(session("1")?.startsAt).toEqual(session("2")?.startsAt);
});

test("bookings that are called off take nobody's session out, but whom they name leaves it", async () => {
  await (
    await startList("People", PEOPLE)
  )("Id,First\nA,Ada\nB,Bob\nC,Cem");
  await (
    await startList("Agenda", { Id: "externalId", Title: "name" })
  )("Id,Title\n1,Workshop\n2,Panel");
  const bookings = await startList("Agenda", { Session: "externalId", For: "people.attendee" });
  const send = (...rows: string[]) => bookings(["Session,For,State", ...rows].join("\n"));
  await send("1,A,", "2,A,", "2,B,");
  // C takes a seat by hand, and no list has said so. Whatever the lists call off below, this seat
  // has to remain, which is why C turns up in each expectation for session 1.
  const cem = { meetingId: session("1")?._id ?? "", personId: known("C")?.personId ?? "" };
  memberships.insert({ ...cem, communityId: event.communityId });
  for (let night = 0; night < 2; night++) {
    // Session 3 does not exist, and calling off a booking for it is no error. `removedCount`
    // counts sessions and not seats: it stays 0 even though A leaves two of them. The second night
    // proves that calling off twice changes nothing more.
    expect(await send("1,A,off", "2,A,off", "2,B,", "3,B,off")).toMatchObject({
      lastRunSummary: { removedCount: 0, errorCount: 0 },
    });
    expect(whoIsIn("1")).toEqual(["Cem"]);
    expect(whoIsIn("2")).toEqual(["Bob"]);
  }
  // How the session itself goes is told with the list's own column.
  const told = getCollection("import-run-logs").find({ "inputRow.Session": "1" }).fetch();
  expect(told.flatMap(({ messages = [] }) => messages.map(({ message }) => message))).toContainEqual(
    expect.stringContaining('--map "For="'),
  );
  // Most lists of bookings have the title of the session too, and some no ids. At first each session has one booking.
  for (const [id, others] of [
    ["externalId", "Yoga,Yoga,A,\nYoga,Yoga,B,"],
    ["externalId", "Yoga,Yoga,A,"],
    ["", "Knots,Knots,A,"],
  ] as const) {
    // The first two lists have a mapped id column and the third leaves it empty, so that there a
    // session is known by its title. In the second and third each session has a single booking,
    // and nothing but the shape of the columns hints that rows are seats.
    const mappings = { Id: id, Title: "name", For: "people.attendee" };
    const titled = await startList("Agenda", mappings, { list: "new" });
    for (const [state, coming] of [
      ["", ["Ada", "Cem"]],
      ["off", ["Cem"]],
    ] as const) {
      // A has left session 1 before each of these lists begins, so the first round shows that a
      // list can seat A anew, and the second that calling the row off takes the seat and leaves
      // the session.
      await titled(`Id,Title,For,State\n${others}\n1,Workshop,A,${state}`);
      expect(whoIsIn("1")).toEqual(coming);
    }
  }
  // Some name the speaker beside each seat, who stays on stage.
  const columns = { Title: "name", By: "people.speaker", For: "people.attendee" };
  // No id here at all, and two roles in one row. Calling off the row of the workshop takes out A,
  // who attends, but not B, who speaks. The state "off" comes twice, to show that B does not go at
  // the second time either.
  const led = await startList("Agenda", columns, { list: "new" });
  for (const [state, coming] of [
    ["", ["Ada", "Bob", "Cem"]],
    ["off", ["Bob", "Cem"]],
    ["off", ["Bob", "Cem"]],
  ] as const) {
    await led(`Title,By,For,State\nYoga,,A,\nYoga,,B,\nWorkshop,B,A,${state}`);
    expect(whoIsIn("1")).toEqual(coming);
  }
  // Somebody books another session for two: that changes nothing here. Who names several calls off the session.
  const agenda = await startList("Agenda", columns, { list: "new" });
  for (const [invited, removedCount] of [
    ["A", 0],
    ["A,B", 1],
  ] as const)
    expect(await agenda(`Title,By,For,State\nYoga,,"A,B",\nWorkshop,B,"${invited}",off`)).toMatchObject({
      lastRunSummary: { removedCount },
    });
});

/** What a list's last import has told of its rows. */
const toldBy = ({ lastRunId }: Readonly<Fields>): readonly string[] =>
  getCollection("import-run-logs")
    .find({ importRunId: String(lastRunId) })
    .fetch()
    .flatMap(({ messages = [] }) => messages.map(({ message }) => message));

test("it is said who has booked a session that is full, also of one that is new", async () => {
  await (
    await startList("People", PEOPLE)
  )("Id,First\nA,Ada\nB,Bob\nC,Cem");
  const columns = { Id: "externalId", Title: "name", Seats: "capacity", Waits: "enabledForWaitList" };
  const workshops = await startList("Agenda", { ...columns, Guests: "people.attendee" });
  const send = (guests: string) => workshops(`Id,Title,Seats,Waits,Guests\n1,Knots,1,true,"${guests}"`);
  // One seat for two guests: A has it and B waits. Of a new session just the wait list is told.
  // When C joins a session that is already known, the message names C under the column "Guests"
  // too, and B, of whom it was told before, is not repeated.
  expect(toldBy(await send("A,B"))).toEqual(["Came: on the wait list: Bob"]);
  expect(toldBy(await send("A,B,C"))).toEqual(["Came: Guests: Cem; on the wait list: Cem"]);
  expect(toldBy(await send("A,B,C"))).toEqual([]);
});

test("two private meetings of one name and time stay two", async () => {
  await (
    await startList("People", PEOPLE)
  )("Id,First\nA,Ada\nB,Bob\nC,Cem\nD,Dee");
  const send = await startList("Private Meetings", {
    ...{ Title: "name", At: "startsAt", With: "people.attendee" },
  });
  await send('Title,At,With\nTalk,2030-05-02 09:00,"A,B"\nTalk,2030-05-02 09:00,"C,D"');
  const meeting = meetings.findOne({ communityId: event.communityId, isPrivate: true });
  // It does not matter which of the two is found. Had the rows been merged, the one meeting would
  // have four people instead of two.
  expect(memberships.find({ meetingId: meeting?._id ?? "" }).count()).toBe(2);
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
  // Puts A before everybody else, as somebody might do by hand. `noHooks` keeps the hooks of the
  // collection out of it.
  memberships.update(
    { ...ada, communityId: event.communityId },
    { $set: { position: -1 } },
    { noHooks: true },
  );
  expect(await send("B,A")).toMatchObject({ lastRunSummary: { ignoredCount: 1 } });
  // C is new, but B still stands before A in the list as at the last import. As the list's own
  // order has not changed, the order made by hand holds, and C goes to the end.
  await send("B,A,C");
  expect(order()).toEqual(["Ada", "Bob", "Cem"]);
});

test("a start that was changed here stays when a list comes without its column of ends", async () => {
  const times = { Id: "externalId", Title: "name", Start: "startsAt", End: "endsAt" };
  const agenda = await startList("Agenda", times);
  await agenda("Id,Title,Start,End\n1,Talk,2099-05-04 10:00,2099-05-04 11:00");
  const startsAt = new Date("2099-05-04T13:00:00Z");
  meetings.update(session("1")?._id ?? "", { $set: { startsAt } }, { communityId: event.communityId });
  // The start is the same as in the first file, so it is no news and the 13:00 UTC set by hand
  // stays. A missing column of ends must not be taken for a changed time.
  await agenda("Id,Title,Start\n1,Talk,2099-05-04 10:00");
  expect(session("1")?.startsAt).toEqual(startsAt);
  // Now the end is new, 12:00 instead of 11:00. Start, end and duration are news together or not
  // at all, so the start of the file comes back with it: 10:00 at the event is 08:00 UTC, and from
  // 10:00 to 12:00 makes 120 minutes.
  await agenda("Id,Title,Start,End\n1,Talk,2099-05-04 10:00,2099-05-04 12:00");
  expect(session("1")).toMatchObject({ startsAt: new Date("2099-05-04T08:00:00Z"), duration: 120 });
});

/** A list of private meetings between people whom another one has brought. */
async function startPrivateMeetings(columns: Readonly<Record<string, string>>) {
  // Has to run before the meetings are imported, since their columns name people by these ids.
  const people = await startList("People", PEOPLE);
  await people("Id,First\nA,Ada\nB,Bob\nE,Eve");
  return startList("Private Meetings", { Id: "externalId", Title: "name", Start: "startsAt", ...columns });
}

/** Somebody does not want to come to the only meeting. */
function decline(id: string): void {
  const { communityId } = event;
  const personId = known(id)?.personId ?? "";
  const membershipId = memberships.findOne({ meetingId: session("1")?._id, personId })?._id ?? "";
  // Goes by `updateRole` and not by a plain update, because the answer has consequences: with two
  // people in it, the meeting is called off at once, as a test below expects.
  memberships.updateRole("declined", { communityId, membershipId, personId });
}

test("it is said that nobody is told of a private meeting that a list has them accept, and a later list can ask them", async () => {
  const file = await startPrivateMeetings({ Accepted: "people.attendee", Asked: "people.unresponded" });
  const untold = expect.stringContaining("Nobody is told of it");
  const send = async (accepted: string, asked: string) =>
    toldBy(await file(`Id,Title,Start,Accepted,Asked\n1,Coffee,2099-05-04 10:00,"${accepted}","${asked}"`));
  expect(await send("A,B", "")).toContainEqual(untold);
  expect(await send("A,B", "")).not.toContainEqual(untold);
  // E takes the place of B and is a newcomer who has been made to accept unheard, so the notice is
  // due again, though A is told of nothing new.
  expect(await send("A,E", "")).toContainEqual(untold);
  const before = event.sent();
  // Both move from the accepted to the asked, and each gets one invitation. The messages sent so
  // far are cut off by their number, so the comparison sees those of the later runs alone.
  expect(await send("", "A,E")).not.toContainEqual(untold);
  const asked = SYSTEM_CAMPAIGNS.SEND_ANONYMOUS_PRIVATE_MEETING_NOTIFICATION;
  expect(event.sent().slice(before.length)).toEqual([asked, asked]);
  // Whoever was asked has heard of it, and is not asked again when others answer.
  expect(await send("A", "A,E")).not.toContainEqual(untold);
  expect(await send("A,E", "A,E")).not.toContainEqual(untold);
  expect(event.sent().slice(before.length)).toEqual([asked, asked]);
});

test("a private meeting takes place again when a list names others for it, unless people have called it off", async () => {
  const file = await startPrivateMeetings({
    By: "people.requestor",
    With: "people.unresponded",
    End: "endsAt",
  });
  const ask = (guest: string) =>
    file(`Id,Title,By,With,Start,End\n1,Coffee,A,${guest},2099-05-04 10:00,2099-05-04 10:30`);
  await ask("B");
  // Without a guest A would sit there alone, so the import itself calls the meeting off. Such a
  // cancellation is the list's own, and the list can undo it by naming E.
  await ask("");
  expect(session("1")?.canceledAt).toBeInstanceOf(Date);
  await ask("E");
  expect(session("1")?.canceledAt ?? null).toBeNull();
  expect(whoIsIn("1")).toEqual(["Ada", "Eve"]);
  // This time people call it off. The list names B next, and neither does B come nor E leave: the
  // meeting is left as it is.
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
  // The list had A under "Yes" before and says the same again, which is no news against the answer
  // given here. The next line moves A to "Open", which is news, and so the meeting is on again.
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
  // E comes while the meeting is still off because of A, so nobody is asked yet. The invitation is
  // made up for in the next run, when A is out and B and E make two who can meet.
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
  // Hides the helper of the same name above, which reads the log. This one gives the campaigns
  // that the run has queued, with their audience: it counts those there before and cuts them off,
  // so it relies on new ones being found last.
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
  // A comes back in another role, as the one who asks for the meeting. That counts as being in it
  // again, and B and E hear nothing.
  expect(await toldBy("B,E", "10:00", "A")).toEqual([[CHANGED, [userOf("A")]]]);
  expect(await toldBy("A,E", "11:00")).toEqual([
    [TAKEN_OFF, [userOf("B")]],
    [CHANGED, [userOf("A"), userOf("E")]],
  ]);
  // One person is no meeting. E is told of being taken off, while A, still named but alone now,
  // hears that it is cancelled; the new time is not told to anybody.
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
    // Thirty sessions with three people each use up the ninety, so nobody is named twice and the
    // shares in the messages are easy to count. S0 is the parent of the others and has none
    // itself, hence 29 values and not 30.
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
      // The cells follow the order of the keys in `row`, which has to match the header below.
      // Spreading `changed` over it replaces values without moving their keys.
      return Object.values({ ...row, ...changed }).join();
    });
    return agenda(`Id,Title,For,By,Of,State\n${rows.join("\n")}`);
  };
  await send({});
  // The run as a whole is refused, with the reason on the job, instead of failing row by row.
  expect(await send(change)).toMatchObject({
    status: "errored",
    errorDetails: expect.stringContaining(reason),
  });
});

test("the runs of old files make room for those of newer ones of the same list", async () => {
  const file = { fileName: "people.csv" };
  const files = [await startList("People", PEOPLE, file), await startList("People", PEOPLE, file)];
  // Two jobs whose file has the same name count as one list that was uploaded twice. `first` and
  // `second` bring the same text, so it is the number of runs that matters and not what they say.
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
    // The text is the same as at first, but the record holds "Augusta" by now. That differs from
    // what this list has brought and equals what the other one has, so it is not reported. "Lady
    // Ada" further down matches neither and is.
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

test.each([
  [
    "rows are numbered anew",
    ["1 Drawing 09", "2 Drawing 14", "3 Panel 16"],
    ["1 Coffee 08", "2 Drawing 09", "3 Drawing 14", "4 Panel 16"],
    ["Coffee 08 is new", "Drawing 09 was 09", "Drawing 14 was 14", "Panel 16 was 16"],
  ],
  [
    "a further one is given before it",
    ["1 Opening 08", "2 Drawing 14", "3 Panel 16"],
    ["1 Opening 08", "2 Drawing 09", "3 Drawing 14", "4 Panel 16"],
    ["Opening 08 was 08", "Drawing 09 is new", "Drawing 14 was 14", "Panel 16 was 16"],
  ],
  [
    "one moves past another session of a numbered agenda",
    ["1 Drawing 09", "2 Drawing 11", "3 Lunch 12", "4 Panel 16"],
    ["1 Drawing 09", "2 Lunch 12", "3 Drawing 14", "4 Panel 16"],
    ["Drawing 09 was 09", "Lunch 12 was 12", "Drawing 14 was 11", "Panel 16 was 16"],
  ],
  [
    "all others are given twice too, and rows are numbered anew",
    ["1 Drawing 08", "2 Drawing 11", "3 Knots 09", "4 Knots 12"],
    ["1 Baking 07", "2 Drawing 08", "3 Drawing 11", "4 Knots 09", "5 Knots 12"],
    ["Baking 07 is new", "Drawing 08 was 08", "Knots 09 was 09", "Drawing 11 was 11", "Knots 12 was 12"],
  ],
  [
    "one gets its final title, and a further one comes",
    ["W1 Workshop 09", "W2 Workshop 11", "P Panel 16"],
    ["W1 Ferries 09", "W2 Workshop 11", "P Panel 16", "W3 Workshop 17"],
    ["Ferries 09 was 09", "Workshop 11 was 11", "Panel 16 was 16", "Workshop 17 is new"],
  ],
  [
    "all begin an hour later",
    ["W1 Drawing 09", "W2 Drawing 10", "P Panel 16"],
    ["W1 Drawing 10", "W2 Drawing 11", "P Panel 17"],
    ["Drawing 10 was 09", "Drawing 11 was 10", "Panel 17 was 16"],
  ],
])("a workshop that is given twice keeps its audiences when %s", async (_, first, then, outcome) => {
  const agenda = await startList("Agenda", { Id: "externalId", Title: "name", Start: "startsAt" });
  // Turns "1 Drawing 09" into `1,Drawing,2099-05-04T09:00Z`. Titles have to be a single word: the
  // first group is greedy and would draw part of a longer title into the id.
  const bring = (rows: readonly string[]) =>
    agenda(
      ["Id,Title,Start", ...rows.map((row) => row.replace(/(.+) (.+) (.+)/, "$1,$2,2099-05-04T$3:00Z"))].join(
        "\n",
      ),
    );
  const find = () =>
    meetings
      .find({ communityId: event.communityId, removedAt: null }, { sort: { startsAt: 1 } })
      .map(({ _id, name, startsAt }) => ({ _id, name, hour: startsAt?.toISOString().slice(11, 13) }));
  await bring(first);
  // Ties each record to the hour it had after the first import. A record that is not in this map
  // was made later and is "new"; one with a wrong "was" has got the audience of another session.
  const before = new Map(find().map(({ _id, hour }) => [_id, `was ${hour}`]));
  for (let night = 0; night < 2; night++) {
    // In the first case id 2 was Drawing at 14 and is Drawing at 09 now, the start that id 1 had.
    // That shows new numbers, so starts decide between the two drawings. Where all begin an hour
    // later, W1 keeps its name, the ids hold, and 10 "was 09". The second night brings the same
    // text and must not shift anything again.
    await bring(then);
    const now = find().map(({ _id, name, hour }) => `${name} ${hour} ${before.get(_id) ?? "is new"}`);
    expect(now).toEqual(outcome);
  }
});

test("a session that is cut from a numbered agenda is named as missing, once", async () => {
  const agenda = await startList("Agenda", { Id: "externalId", Title: "name" });
  const missing = async (text: string) => {
    const { _id } = await agenda(text);
    return getCollection("import-runs").findOne({ importJobId: _id }, { sort: { ranAt: -1 } })?.missing;
  };
  await missing("Id,Title\n1,Opening\n2,Drawing\n3,Panel");
  // By ids alone, row 3 would be missing and Drawing renamed to Panel. The names show that Panel
  // has moved up to id 2, so it is Drawing that is gone. The same text once more names nobody, as
  // this was told already.
  expect(await missing("Id,Title\n1,Opening\n2,Panel")).toEqual(["Drawing"]);
  expect(await missing("Id,Title\n1,Opening\n2,Panel")).toBeUndefined();
});
