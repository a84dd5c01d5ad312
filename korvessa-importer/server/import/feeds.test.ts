/*
 * Runs whole imports against a simulated outside system and compares what the event then holds
 * with what that system says. Each test first installs its answers, then makes a job and gets back
 * a function that runs it, as often as needed, on the same job. The answers read variables of the
 * test at each request, so assigning to them between two runs is how the outside world changes.
 * The event, the abort controller and the faked date are shared through the module; a new event
 * and noon of the same day are set before each test.
 */
import { hurry } from "korvessa-importer/server/adapters/testing/hurry";
import {
  BreakOff,
  type Received,
  Refusal,
  startOutsideSystem,
} from "korvessa-importer/server/adapters/testing/outside-system";
import { runImport } from "korvessa-importer/server/import/run-import";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { Logger } from "korvessa-logs/logger";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { seeded } from "korvessa-platform/testing/seeded";
import { get, sortBy } from "korvessa-vendor/lodash";
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";

const HOUR = 3_600_000;

/** Whom an outside system knows, and what they have booked there. */
type Registration = {
  id: string;
  firstName: string;
  /** Few have answered it when the feed is set up. */
  company?: string;
  /**
   * Cancelling sets only this flag and keeps the sessions, so whoever changes their mind has the
   * same seats again.
   */
  isCancelled: boolean;
  sessions: string[];
  /**
   * Milliseconds by the outside system's own clock, which is what its lists are filtered by.
   */
  changedAt: number;
};

const SESSIONS = ["1", "2", "3"];

/** People who register, change their mind and cancel at any time, also while somebody reads their list. */
class OutsideEvent {
  readonly registrations: Registration[] = [];
  readonly #random: ReturnType<typeof seeded>;
  /** Their clock goes after ours. */
  readonly #isLateBy = HOUR / 2;

  constructor(seed: number) {
    this.#random = seeded(seed);
  }

  /**
   * One deed: somebody new registers, or somebody known changes. The first deed has to be a
   * registration, as there is nobody to pick from yet.
   */
  live(): void {
    const { below, chance, pick } = this.#random;
    // A deed at 12:00 is stamped 11:30. A feed that asked only for changes since its last import
    // at 12:00 would miss it; it is found because the feed asks from an hour earlier, 11:00.
    const changedAt = Date.now() - this.#isLateBy;
    if (this.registrations.length === 0 || chance(0.4)) {
      // Nobody is ever taken off the list, cancelled or not, so its length plus one is an id that
      // has not been used.
      const id = String(this.registrations.length + 1);
      const sessions = SESSIONS.filter(() => chance(0.3));
      this.registrations.push({ id, firstName: `Ada ${id}`, isCancelled: false, sessions, changedAt });
      return;
    }
    const one = pick(this.registrations);
    // The stamp is set whatever is drawn below, so somebody may be listed as changed with the same
    // name or sessions as before.
    one.changedAt = changedAt;
    // The chances apply one after another: 20% cancel or come back, 30% of the other 80% (24%) get
    // a company, and the remaining 56% are split evenly between a new name and new sessions.
    if (chance(0.2)) one.isCancelled = !one.isCancelled;
    else if (chance(0.3)) one.company = `Company ${below(9)}`;
    else if (chance(0.5)) one.firstName = `Ada ${below(99)}`;
    else one.sessions = SESSIONS.filter(() => chance(0.3));
  }

  /** What happens before the system answers. It may not answer at all. */
  interfere(): void {
    // Each request draws anew, so a change can fall between the list and the questions about its
    // people. It comes before the refusals, and therefore stands even when this request fails.
    const { chance } = this.#random;
    if (chance(0.05)) this.live();
    if (chance(0.03)) throw new Refusal(429, "", { "retry-after": "30" });
    if (chance(0.03)) throw new Refusal(503);
    if (chance(0.03)) throw new BreakOff();
    // Unlike the lines above, this does not throw: the request is still answered, while the run is
    // told through its signal to stop.
    if (chance(0.01)) server.abort(STOP);
  }

  changedSince = (since: number): Registration[] =>
    this.registrations.filter(({ changedAt }) => changedAt > since);
}

/** A system whose lists say little: who somebody is, is asked one by one. */
function answer(outside: OutsideEvent, { path, query }: Received): unknown {
  // "/api/v2/ereg/getSession.json" becomes "ereg/getSession". Whatever none of the names below
  // matches is taken as a question about one attendee.
  const name = path.replace("/api/v2/", "").replace(".json", "");
  if (name === "global/authorize") return { accesstoken: "t" };
  if (name === "ereg/listSpeakers") return [];
  if (name === "ereg/listSessions") return SESSIONS.map((id) => ({ sessionid: id, name: `Session ${id}` }));
  if (name === "ereg/getSession") return { sessiondate: "2030-05-02", starttime: "09:00:00" };
  if (name === "ereg/listAttendees") {
    // The time comes as "2030-01-01 11:00:00" and is read as UTC. Without it the date is NaN, no
    // comparison with that holds, and the list is empty.
    const since = Date.parse(`${query["lastmodified-gt"]?.replace(" ", "T")}Z`);
    const from = Number(query["offset"]);
    // The page is cut from the list as it is at this request. Somebody who changes between two
    // pages may enter it before the offset: this reading misses them, and the last one of the
    // previous page comes again.
    const page = outside.changedSince(since).slice(from, from + Number(query["limit"]));
    return page.map(({ id }) => ({ attendeeid: id }));
  }
  const one = outside.registrations.find(({ id }) => id === query["attendeeid"]);
  if (!one) throw new Refusal(404);
  // Tells how things are now, not when the list was read. A cancelled person reports no sessions,
  // and a missing company leaves out the whole answer instead of sending an empty one.
  return {
    email: `p${one.id}@example.org`,
    firstName: one.firstName,
    status: one.isCancelled ? "Cancelled" : "Confirmed",
    responses: one.company ? [{ fieldname: "employer", response: one.company }] : [],
    sessions: one.isCancelled ? [] : one.sessions.map((sessionid) => ({ sessionid })),
  };
}

let event: ReturnType<typeof testEvent>;
beforeEach(() => {
  event = testEvent();
  vi.spyOn(console, "log").mockReturnValue(undefined);
  const { communityId } = event;
  // Gives profiles a field of the event's own, to which the tests can map or match a column for
  // the company.
  getCollection("profiles-attributes").insert({
    ...{ communityId, collectionName: "people-profiles", name: "companyName", type: "String" },
  });
  // Only Date is faked, so that tests can move the day by hand while timers are left alone. Noon
  // leaves twelve hours before the UTC day changes, and with it the hash that makes a feed read
  // everything again.
  vi.useFakeTimers({ toFake: ["Date"], now: new Date("2030-01-01T12:00Z") });
  onTestFinished(() => void vi.useRealTimers());
  hurry();
});

const jobs = getCollection("import-jobs");

const STOP = new Error("The server stops");
let server = new AbortController();

function startFeed(
  dataModelName: string,
  mappings: Fields = {},
  given: object = {},
  errorCount: unknown = 0,
) {
  const { communityId } = event;
  const dataFeedSettings = { accountId: "a", accountKey: "k", eventId: "e" };
  const feedInfo = { name: dataModelName, dataSource: "aventri", active: true, dataFeedSettings };
  const fieldMappings = { mappings };
  const job = { communityId, dataModelName, dataSource: "DataFeed", status: "queued" };
  // What is given comes last and replaces the defaults, which is how fileAt() turns this into a
  // job for a file. The job is inserted once; later runs find on it what earlier ones have left
  // there.
  const id = jobs.insert({ ...job, feedInfo, fieldMappings, ...given });
  return async () => {
    // What a server that stops has begun, the next one ends.
    do {
      // An aborted signal stays aborted, so each attempt needs a new controller. It goes into the
      // shared variable because interfere() must stop the attempt that is under way.
      server = new AbortController();
      // A run may reject only with the very error it was aborted with. Anything else fails the
      // expectation inside the catch, and with it the test.
      await runImport(id, { signal: server.signal }).catch((error: unknown) => expect(error).toBe(STOP));
    } while (server.signal.aborted);
    // Checked after each run, so a test that expects refused rows has to pass its own errorCount,
    // such as expect.any(Number).
    expect(jobs.findOne(id)).toMatchObject({ status: "completed", lastRunSummary: { errorCount } });
  };
}

/**
 * Object() turns a missing membership into an empty object, so this gives undefined instead of
 * throwing.
 */
const idOf = ({ membership }: Readonly<{ membership?: object }>): string => Object(membership).externalId;

/** Who is in the event, and in which sessions, as the outside system would say it. */
function findThere({ communityId }: typeof event) {
  // Profiles without an outside id are left out, since the outside system cannot know them.
  const people = getCollection("people-profiles")
    .find({ communityId, "membership.externalId": { $exists: true } })
    .fetch();
  // Seats name a person by the platform's id, the outside system by its own. A seat whose person
  // has no such profile would read "undefined in ..." and so fail the comparison.
  const ids = new Map(people.map((profile) => [profile.personId, idOf(profile)]));
  const seats = getCollection("meetings-memberships").find({ communityId }).fetch();
  const nameOf = (meetingId: unknown) => getCollection("meetings").findOne(String(meetingId))?.name;
  return {
    people: sortBy(
      people.map((profile) => [idOf(profile), profile.firstName, Object(profile).companyName ?? ""].join()),
    ),
    seats: sortBy(
      seats.map(({ personId, meetingId }) => `${ids.get(personId ?? "")} in ${nameOf(meetingId)}`),
    ),
  };
}

/** `SEED=2` tries another history. */
const seed = Number(process.env["SEED"] ?? 1);

test("after weeks the event holds what the outside system holds, whatever has come between", async () => {
  const outside = new OutsideEvent(seed);
  await startOutsideSystem((request) => {
    outside.interfere();
    return answer(outside, request);
  }, "aventri");
  const importSettings = {
    applyRemoveCriteria: true,
    removeCriteriaFieldName: "status",
    removeCriteriaFieldValue: "cancelled",
  };
  const importPeople = startFeed("People", { employer: "companyName" }, { importSettings });
  const importAgenda = startFeed("Agenda", { "Accepted event external ids": "people.attendee" });
  // Twenty rounds, five hours apart, add up to 100 hours. The UTC day changes several times, so
  // both readings of changes only and full daily ones take part.
  for (let time = 0; time < 20; time++) {
    // Nobody has registered when the feed is set up.
    for (let deed = 0; deed < 3 && time > 0; deed++) outside.live();
    await importPeople();
    await importAgenda();
    vi.setSystemTime(Date.now() + 5 * HOUR);
  }
  // interfere() calls the same method, so from here on nothing changes outside, though requests
  // may still fail. One more run of each feed must then catch up with all that changed during the
  // last reading.
  vi.spyOn(outside, "live").mockReturnValue(undefined);
  await importPeople();
  await importAgenda();
  // Cancelled people must be gone together with their seats, so the expected lists are built
  // without them.
  const coming = outside.registrations.filter(({ isCancelled }) => !isCancelled);
  expect(findThere(event)).toEqual({
    people: sortBy(coming.map((one) => [one.id, one.firstName, one.company ?? ""].join())),
    seats: sortBy(coming.flatMap((one) => one.sessions.map((id) => `${one.id} in Session ${id}`))),
  });
});

test("who is there already comes anew with other settings, and once a day; sessions do so always", async () => {
  const asked: string[] = [];
  await startOutsideSystem(({ path, query }) => {
    if (path.endsWith("authorize.json")) return { accesstoken: "t" };
    // Notes from when on each list is asked for, which shows whether a run wants everything or
    // only changes.
    if (/listAttendees|listSessions/.test(path)) asked.push(query["lastmodified-gt"] ?? "");
    return [];
  }, "aventri");
  const importPeople = startFeed("People");
  await importPeople();
  await importPeople();
  const people = jobs.findOne({ dataModelName: "People" })?._id ?? "";
  jobs.update(people, { $set: { "feedInfo.dataFeedSettings.eventId": "corrected" } });
  await importPeople();
  vi.setSystemTime("2030-01-01T13:00Z");
  await importPeople();
  vi.setSystemTime("2030-01-02T13:00Z");
  await importPeople();
  const ever = "1970-01-01 00:00:00";
  // The first run asks for everything and the second from an hour before the last import. The
  // corrected eventId changes the hash and starts over; at 13:00 the last import was at 12:00,
  // hence 11:00 again; the next day starts over once more.
  expect(asked).toEqual([ever, "2030-01-01 11:00:00", ever, "2030-01-01 11:00:00", ever]);
  const importAgenda = startFeed("Agenda");
  for (let time = 0; time < 2; time++) await importAgenda();
  expect(asked.slice(5)).toEqual(Array(4).fill(ever));
});

test("a feed that waits says until when, and begins anew as soon as it has other keys", async () => {
  vi.spyOn(Logger, "warn").mockReturnValue(undefined);
  // Intervals are faked here too, so the test itself decides when the waiting run looks at its job
  // again.
  vi.useFakeTimers({ toFake: ["Date", "setInterval", "clearInterval"], now: new Date("2030-01-01T12:00Z") });
  await startOutsideSystem(({ path, query }) => {
    if (!path.endsWith("authorize.json")) return [];
    // Only the old key is refused. 3600 seconds from 12:00 give the 13:00 that is expected in
    // busyUntil.
    if (query["key"] === "k") throw new Refusal(429, "", { "retry-after": "3600" });
    return { accesstoken: "t" };
  }, "aventri");
  // Not awaited yet: the run stays pending until the key is replaced below.
  const run = startFeed("People")();
  const feed = () => jobs.findOne({ dataModelName: "People" });
  await vi.waitFor(() => expect(feed()?.busyUntil?.getUTCHours()).toBe(13));
  jobs.update(feed()?._id ?? "", { $set: { "feedInfo.dataFeedSettings.accountKey": "new" } });
  vi.advanceTimersByTime(10_000);
  await run;
  expect(feed()).not.toHaveProperty("busyUntil");
});

test("somebody who never gets in has the others read once a day, and of two columns the same one counts", async () => {
  const people = [
    { id: "1", organization: "Other Ltd" },
    { id: "2", companyName: "Right Ltd", organization: "Other Ltd" },
    { id: "3", email: "nonsense" },
  ];
  const asked: number[] = [];
  await startOutsideSystem(({ path, query }) => {
    if (path.endsWith("authorize.json")) return { accesstoken: "t" };
    if (path.endsWith("getAttendee.json")) {
      const one = people.find(({ id }) => id === query["attendeeid"]);
      // The spread comes last, so the third person's "nonsense" replaces the valid address and the
      // row is refused each time.
      return { email: `p${one?.id}@example.org`, firstName: "Ada", ...one };
    }
    if (!path.endsWith("listAttendees.json")) return [];
    const listed = query["lastmodified-gt"]?.startsWith("1970") ? people : [];
    asked.push(listed.length);
    return listed.map(({ id }) => ({ attendeeid: id }));
  }, "aventri");
  const importPeople = startFeed("People", {}, {}, expect.any(Number));
  for (let time = 0; time < 3; time++) await importPeople();
  const companies = () =>
    getCollection("people-profiles")
      .find({ firstName: "Ada" })
      .map((one) => Object(one).companyName);
  expect(companies()).toEqual(["Other Ltd", "Right Ltd"]);
  vi.setSystemTime("2030-01-02T13:00Z");
  // Now the person with both columns comes before the one with "organization" alone. Which column
  // counts must not depend on the one that turns up first.
  people.reverse();
  for (let time = 0; time < 3; time++) await importPeople();
  // On the first day the refused row leads to a second full reading, and the third run finds no
  // changes. On the next day one full reading is enough.
  expect(asked).toEqual([3, 3, 0, 3, 0, 0]);
  expect(companies()).toEqual(["Other Ltd", "Right Ltd"]);
});

test("a feed goes on when its system gives the whole agenda other titles", async () => {
  let titles = ["Opening", "Panel", "Awards"];
  await startOutsideSystem(({ path }) => {
    if (path.endsWith("authorize.json")) return { accesstoken: "t" };
    if (path.endsWith("getSession.json")) return { sessiondate: "2030-05-02", starttime: "09:00:00" };
    if (!path.endsWith("listSessions.json")) return [];
    return titles.map((name, index) => ({ sessionid: String(index + 1), name }));
  }, "aventri");
  const run = startFeed("Agenda");
  await run();
  titles = ["Eröffnung", "Podium", "Preise"];
  await run();
  const { communityId } = event;
  // All three are found under their new titles, and run() has already made sure that no row
  // failed.
  expect(
    getCollection("meetings")
      .find({ communityId, name: { $in: titles } })
      .count(),
  ).toBe(3);
});

const importSettings = {
  applyRemoveCriteria: true,
  removeCriteriaFieldName: "status",
  removeCriteriaFieldValue: "cancelled",
};

/**
 * Carries the remove criteria too, so a file with a status column can call somebody off.
 */
const fileAt = (fileUrl: string) => ({
  importSettings,
  dataSource: "FileUpload",
  fileInfo: { fileType: "CSV", fileUrl },
});

test("whom a file brings with something new after a feed has called them off stays, though the feed tells of nobody else", async () => {
  let status = "Confirmed";
  let name = "Ada King";
  const { root } = await startOutsideSystem(({ path, query }) => {
    if (path === "/guests.csv") return `Id,First\n1,${name}`;
    if (path.endsWith("authorize.json")) return { accesstoken: "t" };
    if (query["attendeeid"]) return { status, email: "ada@example.org", firstName: "Ada" };
    return path.endsWith("listAttendees.json") ? [{ attendeeid: "1" }] : [];
  }, "aventri");
  const runFeed = startFeed("People", {}, { importSettings });
  const mappings = { Id: "membership.externalId", First: "firstName" };
  const bringAgain = startFeed("People", mappings, fileAt(`${root}/guests.csv`));
  const people = getCollection("people-profiles").find({ communityId: event.communityId, firstName: "Ada" });
  await bringAgain();
  await runFeed();
  status = "Cancelled";
  await runFeed();
  await bringAgain();
  expect(people.count()).toBe(0);
  name = "Ada";
  await bringAgain();
  // The feed goes on listing the same cancellation. As it says nothing new, it must not take out
  // whom the file has brought in the meantime.
  for (let time = 0; time < 2; time++) await runFeed();
  expect(people.count()).toBe(1);
});

test("who has registered twice stays when the feed tells alone that one of both is cancelled", async () => {
  let listed = ["1", "2"];
  await startOutsideSystem(({ path, query }) => {
    if (path.endsWith("authorize.json")) return { accesstoken: "t" };
    // While both are listed, both are confirmed; the first counts as cancelled once it is listed
    // alone.
    const isCancelled = query["attendeeid"] === "1" && listed.length === 1;
    if (query["attendeeid"])
      return { status: isCancelled ? "Cancelled" : "Confirmed", email: "ada@example.org", firstName: "Ada" };
    return path.endsWith("listAttendees.json") ? listed.map((attendeeid) => ({ attendeeid })) : [];
  }, "aventri");
  const run = startFeed("People", {}, { importSettings });
  const { communityId } = event;
  const here = () => getCollection("people-profiles").find({ communityId, firstName: "Ada" });
  await run();
  const [before] = here().fetch();
  // Both registrations have one address and make one profile, which carries the id of the first.
  expect(here().map(idOf)).toEqual(["1"]);
  listed = ["1"];
  await run();
  // The profile stays the same one and takes over the id of the registration that is still valid.
  expect(here().map((one) => [one._id, idOf(one)])).toEqual([[before?._id, "2"]]);
  // So does the badge that was printed with the former id.
  const scanned = getCollection("people").getByQrCode("1", { _id: communityId, accountId: "" });
  expect(scanned?._id).toBe(before?.personId);
});

test("two tickets of one person get a corrected name at once, or become one, and they are there once", async () => {
  let name = "Ada";
  let listed = ["1", "2"];
  await startOutsideSystem(({ path, query }) => {
    if (path.endsWith("authorize.json")) return { accesstoken: "t" };
    if (query["attendeeid"]) return { email: "ada@example.org", firstName: name, lastName: "Berg" };
    return path.endsWith("listAttendees.json") ? listed.map((attendeeid) => ({ attendeeid })) : [];
  }, "aventri");
  const run = startFeed("People");
  const here = () =>
    getCollection("people-profiles").find({ communityId: event.communityId, lastName: "Berg" });
  await run();
  const [before] = here().fetch();
  name = "Augusta";
  await run();
  // Both tickets bring the new name in the same run. The unchanged _id shows that the profile was
  // updated rather than replaced.
  expect(here().map(({ _id, firstName }) => [_id, firstName])).toEqual([[before?._id, "Augusta"]]);
  vi.setSystemTime(Date.now() + 24 * HOUR);
  listed = ["2"];
  name = "Ada";
  await run();
  expect(here().map(({ _id, firstName }) => [_id, firstName])).toEqual([[before?._id, "Ada"]]);
});

test("whom organisers have taken out stays out until the feed calls them otherwise", async () => {
  let firstName = "Ada";
  await startOutsideSystem(({ path, query }) => {
    if (path.endsWith("authorize.json")) return { accesstoken: "t" };
    if (query["attendeeid"]) return { email: "ada@example.org", firstName };
    return path.endsWith("listAttendees.json") ? [{ attendeeid: "1" }] : [];
  }, "aventri");
  const run = startFeed("People");
  const people = getCollection("people-profiles");
  const ada = { communityId: event.communityId, "membership.externalId": "1" };
  await run();
  people.remove(ada);
  // The feed still lists her, but with the same answer as before, and that must not undo the
  // removal.
  await run();
  expect(people.find(ada).count()).toBe(0);
  firstName = "Augusta";
  await run();
  expect(people.find(ada).count()).toBe(1);
});

test.each([
  ["People", "people-profiles", "firstName", "membership.externalId"],
  ["Agenda", "meetings", "name", "externalId"],
] as const)(
  "of %s, what a file has taken out stays out until the feed changes it, or has called it off itself",
  async (model, collectionName, field, idField) => {
    // The index of a name is its id outside, so "One" is the 0 that the file calls off.
    const names = ["One", "Two"];
    let status = "Confirmed";
    const { root } = await startOutsideSystem(({ path, query }) => {
      if (path === "/gone.csv") return "Id,status\n0,Cancelled";
      if (path.endsWith("authorize.json")) return { accesstoken: "t" };
      if (path.endsWith("getSession.json"))
        return { status, sessiondate: "2030-05-02", starttime: "09:00:00" };
      if (path.endsWith("listSessions.json"))
        return names.map((name, index) => ({ sessionid: String(index), name }));
      const id = query["attendeeid"];
      if (id) return { status, email: `p${id}@example.org`, firstName: names[Number(id)] };
      return model === "People" && path.endsWith("listAttendees.json")
        ? [{ attendeeid: "0" }, { attendeeid: "1" }]
        : [];
    }, "aventri");
    const runFeed = startFeed(model, {}, { importSettings });
    const run = async () => {
      // Each run falls on another day and so reads everything, which gives the feed every occasion
      // to bring back what was taken out.
      vi.setSystemTime(Date.now() + 24 * HOUR);
      await runFeed();
    };
    const takeOneOut = startFeed(model, { Id: idField }, fileAt(`${root}/gone.csv`));
    const collection = getCollection(collectionName);
    const { communityId } = event;
    const here = () => names.filter((name) => collection.find({ communityId, [field]: name }).count() > 0);
    await run();
    expect(here()).toEqual(["One", "Two"]);
    await takeOneOut();
    for (let day = 0; day < 2; day++) {
      await run();
      expect(here()).toEqual(["Two"]);
    }
    names[0] = "Changed";
    await run();
    expect(here()).toEqual(["Changed", "Two"]);
    await takeOneOut();
    // The loop assigns the status that the answers read. The feed first calls both off and then
    // confirms them; this change of its own brings back even the one that the file had taken out.
    for (status of ["Cancelled", "Confirmed"]) await run();
    expect(here()).toEqual(["Changed", "Two"]);
  },
);

test.each([
  ["People", "people-profiles", "firstName", "membership.externalId"],
  ["Agenda", "meetings", "name", "externalId"],
] as const)(
  "%s are the same when their system writes its ids in another case",
  async (model, collectionName, field, idField) => {
    let id = "ab1";
    await startOutsideSystem(({ path, query }) => {
      if (path.endsWith("authorize.json")) return { accesstoken: "t" };
      if (path.endsWith("getSession.json")) return { sessiondate: "2030-05-02", starttime: "09:00:00" };
      if (path.endsWith("listSessions.json")) return [{ sessionid: id, name: "One" }];
      if (query["attendeeid"]) return { email: "one@example.org", firstName: "One" };
      return model === "People" && path.endsWith("listAttendees.json") ? [{ attendeeid: id }] : [];
    }, "aventri");
    const run = startFeed(model);
    await run();
    id = "AB1";
    await run();
    const found = getCollection(collectionName).find({ communityId: event.communityId, [field]: "One" });
    // A single entry shows that no second record was made, and its id follows the latest spelling.
    expect(found.map((one) => get(one, idField))).toEqual(["AB1"]);
  },
);
