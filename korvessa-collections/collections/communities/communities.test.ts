/*
 * Checks what follows when an event, stored as a community, is changed, launched or removed:
 * derived fields, refused dates, shifted times, queued jobs and deleted documents. Before each
 * test a new store gets one account and one event, whose ids the tests share through two
 * variables. Most tests write through one small update helper and then read the event again or
 * look at the jobs it has queued. Queued jobs are only inspected, except in the last test, which
 * claims the cleanup job and runs its handler itself.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { jobHandlers } from "korvessa-platform/jobs/handlers";
import { Job } from "korvessa-platform/jobs/job";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import { allCollections } from "korvessa-collections/collections/helpers/get-by-name";
import "korvessa-collections/jobs";
import "korvessa-communication/server/setup/communication";
import { beforeEach, expect, test, vi } from "vitest";

const communities = getCollection("communities");
const meetings = getCollection("meetings");
const jobs = getCollection("jobs");
let accountId: string;
let communityId: string;

/**
 * Gives a moment in July 2030 in UTC: day(3, "18:00") is 2030-07-03T18:00Z. The zero before the
 * date is fixed, so only 1 to 9 work.
 */
const day = (date: number, time = "00:00"): Date => new Date(`2030-07-0${date}T${time}:00Z`);

/**
 * Each event made here runs from midnight on 1 July to 18:00 on 3 July, in UTC. The limits tried
 * in the tests below are measured against these two moments.
 */
const createEvent = (name: string): string =>
  communities.insert({ accountId, name, timeZone: "Etc/UTC", startsAt: day(1), endsAt: day(3, "18:00") });

// The store must be new before anything is inserted. The jobs are emptied last, so that a test
// sees none left from setting up its event.
beforeEach(() => {
  testStore();
  for (const method of ["log", "warn"] as const) vi.spyOn(console, method).mockReturnValue(undefined);
  accountId = getCollection("accounts").insert({ companyName: "Acme" });
  communityId = createEvent("Spring Fair");
  jobs.remove({});
});

/**
 * Writes to the event of the current test through the collection's update, so its checks and hooks
 * run unless the options say otherwise.
 */
const change = ($set: Fields, options = {}): number => communities.update(communityId, { $set }, options);
const sentJobs = (type: string): unknown[] => jobs.find({ type }).map(({ data }) => data);

test("a new address is put into its form, and the event's own host follows", () => {
  // Capitals become small and the two spaces a single hyphen, and the host is built from the
  // result.
  change({ slug: "Summer  Fair" });
  expect(communities.findOne(communityId)).toMatchObject({
    slug: "summer-fair",
    domain: "summer-fair.localhost",
  });
  // Once the event has a domain of its own, a new slug no longer touches it.
  change({ domain: "fair.example" });
  change({ slug: "fair" });
  expect(communities.findOne(communityId)).toMatchObject({ slug: "fair", domain: "fair.example" });
});

test("mails in the event's name follow when it gets another, and keep a name of their own", () => {
  const sender = () => communities.findOne(communityId)?.fromName;
  change({ name: "Summer Fair" });
  expect(sender()).toBe("Summer Fair");
  // From here on the sender's name differs from the event's, and so the next renaming leaves it
  // alone.
  change({ fromName: "The Team" });
  change({ name: "Autumn Fair" });
  expect(sender()).toBe("The Team");
});

test("nothing ends before it begins, also when only one of the two changes", () => {
  const refused = (given: Fields) => expect(() => change(given)).toThrow("Must come after the start");
  change({ startsAt: day(2) });
  // The missing half is taken from the store: an end on 1 July is held against the stored start of
  // 2 July, and below a start on 4 July against the stored end of 3 July.
  refused({ endsAt: day(1) });
  refused({ startsAt: day(4) });
  // The start that was just refused passes when the end moves along, so the two new values are
  // compared with each other and not with the old ones.
  change({ startsAt: day(4), endsAt: day(5) });
  // The private meetings and the game have their own pairs of dates, which follow the same rule,
  // also where the field is given by a dotted path.
  change({ privateMeetingsStartsAt: day(4), "gameSettings.endsAt": day(4) });
  refused({ privateMeetingsEndsAt: day(3) });
  refused({ "gameSettings.startsAt": day(5) });
});

test("no trade show and no time slot is left outside of the event", () => {
  const tradeShow = { communityId, name: "Show", isTradeShow: true };
  const time = { startsAt: day(3, "12:00"), duration: 60, _endsAt: day(3, "13:00") };
  // The show takes place on 3 July from 12:00 to 13:00, so an event that ends on the evening
  // before would leave it outside.
  meetings.insert({ ...tradeShow, ...time }, { noHooks: true });
  expect(() => change({ endsAt: day(2, "18:00") })).toThrow("previously created trade shows");
  // A refused update must leave nothing behind: the old end is still stored.
  expect(communities.findOne(communityId)?.endsAt).toEqual(day(3, "18:00"));
  // This end falls in the middle of the show and is accepted, so it is the beginning of a show
  // that must lie within the event.
  change({ endsAt: day(3, "12:30") });

  const slots = { communityId, startsAt: day(2, "22:00"), endsAt: day(2, "23:30") };
  getCollection("meetings-timeSlotSets").insert(slots, { noHooks: true });
  // Sets the days of private meetings as a form gives them, as text with the month first, and not
  // as moments in UTC.
  const open = (from: string, to: string) =>
    change({ _privateMeetingsStartsAt: { date: from }, _privateMeetingsEndsAt: { date: to } });
  // The slots from 22:00 to 23:30 UTC lie within 2 July as long as the event keeps UTC, so this
  // day is accepted and 1 July is not.
  open("07/02/2030", "07/02/2030");
  expect(() => open("07/01/2030", "07/01/2030")).toThrow("previously configured time slots");
  // By the clocks of Berlin the slots are in the night to the third.
  change({ timeZone: "Europe/Berlin" });
  // Berlin is two hours ahead in July, which makes the slots 00:00 to 01:30 on 3 July. The day
  // that was accepted before is now refused, and the next one fits.
  expect(() => open("07/02/2030", "07/02/2030")).toThrow("previously configured time slots");
  open("07/03/2030", "07/03/2030");
});

test("an event keeps its days and hours when its time zone is put right, and its trade shows with it", () => {
  const show = { startsAt: day(1, "08:00"), duration: 60, _endsAt: day(3, "23:30") };
  meetings.insert({ communityId, name: "Show", isTradeShow: true, ...show }, { noHooks: true });
  change({ privateMeetingsStartsAt: day(2), "gameSettings.endsAt": day(3, "12:00") });
  change({ timeZone: "America/Phoenix" });
  // Phoenix is seven hours behind UTC. Midnight there is 07:00 UTC, 18:00 on 3 July is 01:00 UTC
  // on the 4th, and the game's end at 12:00 becomes 19:00.
  expect(communities.findOne(communityId)).toMatchObject({
    startsAt: day(1, "07:00"),
    endsAt: day(4, "01:00"),
    privateMeetingsStartsAt: day(2, "07:00"),
    gameSettings: { endsAt: day(3, "19:00") },
  });
  const [startsAt, endsAt] = [day(1, "03:00"), day(3, "09:00")];
  // Times given together with the new zone are already meant for it, so they are stored as they
  // are and not shifted once more.
  change({ timeZone: "Asia/Tokyo", startsAt, endsAt, "gameSettings.endsAt": endsAt });
  expect(communities.findOne(communityId)).toMatchObject({ startsAt, endsAt, gameSettings: { endsAt } });
});

test("what was planned moves by the difference that the clocks will show at the event", () => {
  // A change that leaves the time zone alone must queue no such job; the list below would
  // otherwise begin with a third entry.
  change({ name: "Summer Fair" });
  change({ timeZone: "Europe/Berlin" });
  // Each job counts from the zone before it: from two hours ahead of Greenwich to seven behind
  // makes -9, not the -7 that counting from UTC would give.
  change({ timeZone: "America/Phoenix" });
  // Two hours from Greenwich to Berlin in July, whatever the month is now; Phoenix knows no summer time.
  expect(sentJobs("MEETINGS_UPDATE_STARTS_AT")).toEqual([
    { communityId, hoursDiff: 2 },
    { communityId, hoursDiff: -9 },
  ]);
});

test("rights, features, tracks and look follow the settings", () => {
  // Asks for a reader without a source, that is, for what the event's permission mode alone
  // allows.
  const mayVisit = (event: string, target: string): boolean =>
    getCollection("permissions").can({ communityId: event, source: null, action: "read", target });
  const visitorsMay = (target: string): boolean => mayVisit(communityId, target);
  const closed = communities.insert({ accountId, name: "Board", permissionsMode: "PRIVATE" });
  expect(mayVisit(closed, "home")).toBe(false);
  // Creating the second event may have queued jobs too; the exact list of template jobs further
  // down must hold only those of the changes made here.
  jobs.remove({});
  expect([visitorsMay("attendee-list"), visitorsMay("home")]).toEqual([false, true]);
  change({ permissionsMode: "PUBLIC" });
  expect(visitorsMay("attendee-list")).toBe(true);

  // Check-in is not among the features given, and its own flag is switched off with it.
  change({ features: ["MEETINGS"] });
  expect(communities.findOne(communityId)).toMatchObject({ isEventCheckInEnabled: false });

  // The list below has no job for this first theme. The second change names both the new theme and
  // the one before, and forceTheme queues a job though the theme stays the same.
  change({ theme: "GREENCON" });
  change({ theme: "BLUE_ROCK" });
  change({}, { forceTheme: true });
  expect(sentJobs("CREATE_TEMPLATE")).toEqual([
    { accountId, communityId, theme: "BLUE_ROCK", prevTheme: "GREENCON" },
    { accountId, communityId, theme: "BLUE_ROCK", prevTheme: "BLUE_ROCK" },
  ]);

  const labels = getCollection("labels");
  const { _id: labelSetId } =
    getCollection("labels-labelSets").findOne({ communityId, name: "Tracks" }) ?? {};
  const track = { communityId, collectionName: "meetings", labelSetId };
  // Inserted in the wrong order, with gaps and without hooks, so that the numbers 7 and 3 are
  // stored just as given.
  for (const [name, position] of [
    ["Second", 7],
    ["First", 3],
  ] as const)
    labels.insert({ ...track, name, position }, { noHooks: true });
  // Turning this on numbers the tracks anew without gaps: 3 becomes 1 and 7 becomes 2, behind the
  // Private track at 0, which this test has not inserted itself.
  change({ sortMeetingsInTimeBlockByTrack: true });
  const inOrder = labels.find({ labelSetId }, { sort: { position: 1 } });
  expect(inOrder.map(({ name, position }) => [name, position])).toEqual([
    ["Private", 0],
    ["First", 1],
    ["Second", 2],
  ]);
});

test("events are found by their state, and a launch lets an event write to its members", () => {
  const past = createEvent("Last year");
  const before = (days: number): Date => new Date(Date.now() - days * 86_400_000);
  // The event is created with dates in 2030 and only then moved into the past; start and end go
  // together, so that the end does not come before the stored start.
  communities.update(past, { $set: { startsAt: before(4), endsAt: before(3), disabledAt: new Date() } });
  const namesOf = (found: readonly { name?: string | undefined }[]) => found.map(({ name }) => name);
  expect(namesOf(communities.findHasNotEnded())).toEqual(["Spring Fair"]);
  expect(namesOf(communities.findActive({ accountId }))).toEqual(["Spring Fair"]);
  // The number is the least count of days since the end: an event that ended three days ago is
  // found for 2 but not for 5.
  expect(namesOf(communities.getEndedEvents(2))).toEqual(["Last year"]);
  expect(namesOf(communities.getEndedEvents(5))).toEqual([]);
  expect(communities.getDataByQrCode("")).toBeNull();
  expect(communities.getDataByQrCode(randomId())).toMatchObject({ isSuccess: false });
  // Goes to the table directly, past the collection's own update, to put in the fields that the
  // answer below must leave out.
  communities.table.update(
    { _id: past },
    { $set: { apiKeys: [{ key: "secret" }], eventbriteIntegration: {} } },
  );
  const found = communities.getDataByQrCode(past);
  expect(found).toMatchObject({ isSuccess: true, community: { _id: past } });
  // The line above has made sure that a community is in the answer; without that, the empty object
  // used as a fallback would pass here too.
  expect(Object.keys(found?.community ?? {}).filter((name) => /apiKeys|Integration/.test(name))).toEqual([]);

  const member = { accountId, communityId, email: "ann@example.org" };
  const { profileId } = getCollection("users").findOrCreatePersonProfile(member, { firstName: "Ann" });
  // Reads the profile anew at each call, since the launch changes the stored one.
  const isSilent = (): unknown =>
    getCollection("people-profiles").findOne(profileId)?.membership?.communicationPreferences?.email
      ?.disableAll;
  expect(isSilent()).toBe(true);
  communities.launch(communityId, "somebody");
  expect(isSilent()).toBe(false);
  expect(communities.findOne(communityId)).toMatchObject({ hasLaunched: true, launchedByUserId: "somebody" });
});

/** All stored documents that belong to a community, and those that belong to none. */
const documentsOf = (owner: string | undefined): unknown[] =>
  allCollections()
    .filter(({ _name }) => _name && _name !== "jobs")
    .flatMap(({ table }) => table.find({ selector: { communityId: owner ?? null } }));

test("a removed event takes along all that is its own, and nothing of others", async () => {
  const other = createEvent("Autumn Fair");
  // Both events get the same contents and a member with the same address, so a cleanup that looked
  // at anything but the community would show in the other event's documents.
  for (const each of [communityId, other]) {
    const member = { accountId, communityId: each, email: "ann@example.org" };
    const { personId } = getCollection("users").findOrCreatePersonProfile(member, { firstName: "Ann" });
    const session = { communityId: each, name: "Talk", startsAt: day(1, "09:00"), duration: 60 };
    const meetingId = meetings.insert(session);
    getCollection("meetings-memberships").insert({ communityId: each, meetingId, personId });
    // Each change of these is noted for the event, their removal too.
    getCollection("styleSettings").table.insert({ _id: randomId(), communityId: each });
  }
  // The calendars follow right after.
  await new Promise((resolve) => setImmediate(resolve));
  // Guards the comparisons below: an event with hardly any documents would pass for removed
  // without proving much.
  expect(documentsOf(communityId).length).toBeGreaterThan(150);
  const kept = documentsOf(other);
  // The event's own record has no communityId and so appears among the shared documents. It is
  // left out here because it is to go as well.
  const shared = documentsOf(undefined).filter((document) => Object(document)._id !== communityId);
  jobs.remove({});
  communities.remove(communityId);
  // The cleanup runs twice, because a job may be repeated after it has done its work; the second
  // run must find nothing to do and harm nothing.
  for (let times = 0; times < 2; times++) {
    // Puts the job back among the waiting ones, so that the second round can claim it again.
    jobs.update({}, { $set: { status: "waiting" } }, { multi: true });
    const running = jobs.claim("test", 60_000);
    expect(running?.type).toBe("CLEANUP_DATABASE");
    // The handler is awaited directly, without a worker, so the documents can be compared as soon
    // as it has finished.
    if (running) await jobHandlers.get(running.type)?.(new Job(jobs, running));
    expect(documentsOf(communityId)).toEqual([]);
    expect(documentsOf(other)).toEqual(kept);
    expect(documentsOf(undefined)).toEqual(shared);
  }
});
