/*
 * Checks live meetings from the collections down to the requests that reach a video service, which
 * is played by a local server. Tests write meetings and memberships, then compare three things:
 * what the documents hold, which meetings the service has, and which requests it got. The server,
 * its request list and the known hosts are shared, so they are set up anew before each test. Which
 * host a meeting gets shows whether an earlier booking was kept, moved or given up.
 */
import { KEYS, startVideoService } from "korvessa-utilities/lib/zoom/testing/service";
import { afterAll, beforeEach, expect, onTestFinished, test, vi } from "vitest";

const service = await startVideoService();
afterAll(service.stop);
// This has to stand between the start of the service, which makes its address known, and the
// imports below. Static imports of those modules would run before this assignment, so whatever
// reads settings while loading would not find them.
globalThis.korvessaSettings = {
  apiKeys: { zoom: KEYS },
  public: { addresses: { videoMeetingsApi: service.root } },
};

const { keepHostsCurrent } = await import("korvessa-api/services/video");
const { at, testEvent } = await import("korvessa-collections/collections/meetings/testing/event");
const { getCollection } = await import("korvessa-platform/collection/registry");
const { outbox } = await import("korvessa-platform/jobs/outbox");
const { settings } = await import("korvessa-platform/settings");
const { startJobs } = await import("korvessa-collections/testing/jobs");
const { removeVideoMeeting } = await import("korvessa-collections/collections/meetings/video/follow-meeting");
const { COMMUNITY_FEATURES } = await import("korvessa-utilities/constants/community-features");
const { registerMembership } = await import("korvessa-utilities/lib/zoom/manager/add-registrant");
const { endOverdueMeetings } = await import("korvessa-utilities/lib/zoom/manager/end-overdue-meetings");
const { refreshHosts } = await import("korvessa-utilities/lib/zoom/accounts");
const { bookHost, keepHosts, noteTold, setBooking } = await import("korvessa-utilities/lib/zoom/hosts");

const meetings = getCollection("meetings");
const memberships = getCollection("meetings-memberships");
/**
 * Work done in here can be awaited until the service has answered, and its refusal rejects the
 * promise. Tests that write without it have to poll with vi.waitFor.
 */
const during = (work: () => unknown): Promise<unknown> => Promise.resolve(outbox.during(work));

let event: ReturnType<typeof testEvent>;
// The order matters at the end: the hosts are fetched once the outbox runs and the old requests
// are gone, so the list of requests starts with those of the refresh. Setting its length to zero
// empties the very array that the service writes to.
beforeEach(async () => {
  event = testEvent([COMMUNITY_FEATURES.MEETINGS_ZEMLO.value]);
  const flags = { speaker: "enabledForWebinarPanelist", tradeShowMeetingHost: "enabledForWebinarHost" };
  for (const [key, flag] of Object.entries(flags))
    getCollection("meetings-roles").update({ key }, { $set: { [flag]: true } }, { noHooks: true });
  service.meetings.clear();
  service.requests.length = 0;
  outbox.start();
  await refreshHosts();
});

const plan = (day: number, mode = "GROUP_MEETING") => ({
  communityId: event.communityId,
  name: "Live",
  description: "<p>Ships &amp; cranes</p>",
  startsAt: at(day, "09:00"),
  duration: 60,
  enabledForZEMLO: true,
  meetingZEMLOMode: mode,
});
const hold = async (meeting: object) => String(await during(() => meetings.insert({ ...meeting })));
/**
 * A meeting that is missing or has no place at the service gives three undefined values instead of
 * an error.
 */
const heldAt = (id: string) => {
  const { id: number, zoomUserId, licenseCapacity } = meetings.findOne(id)?.externalWebinar ?? {};
  return { number, zoomUserId, licenseCapacity };
};
/**
 * Reading requests, such as those of refreshHosts, would get in the way where a test compares the
 * latest changes.
 */
const write = () => service.requests.filter((request) => !request.startsWith("GET"));

test("each meeting gets the smallest host that is free, as long as there is one", async () => {
  const first = await hold(plan(1));
  // The smallest host that suffices is taken, here one with 300 places, though a larger one is
  // free.
  expect(heldAt(first)).toMatchObject({ zoomUserId: "hall", licenseCapacity: 300 });
  const [there] = service.meetings.values();
  expect(there).toMatchObject({
    topic: "Live",
    agenda: "Ships & cranes",
    start_time: at(1, "09:00").toISOString().replace(".000", ""),
    timezone: "Europe/Berlin",
    settings: { approval_type: 0, join_before_host: false, auto_recording: "none" },
  });
  // The first one may go on until a quarter past ten, and speakers of the next come half an hour early.
  const second = await hold({ ...plan(1), startsAt: at(1, "10:30") });
  // Half an hour before 10:30 is 10:00, which is earlier than 10:15, so the two overlap on the
  // hall and the larger host has to serve.
  expect(heldAt(second).zoomUserId).toBe("arena");
  // At 09:30 both larger hosts are taken: the hall until 10:15, and the arena from 10:00. This is
  // known without asking the service, so the insert throws at once. At 11:15 the speakers come at
  // 10:45, when the hall is free again.
  expect(() => meetings.insert({ ...plan(1), startsAt: at(1, "09:30") })).toThrow("license");
  expect(heldAt(await hold({ ...plan(1), startsAt: at(1, "11:15") })).zoomUserId).toBe("hall");

  await during(() => meetings.remove({ _id: second, communityId: event.communityId }));
  // The host is free again as soon as the service has answered.
  const third = await vi.waitFor(() => hold({ ...plan(1), startsAt: at(1, "09:30") }));
  expect(heldAt(third).zoomUserId).toBe("arena");
  // Three were made, one was removed and one was added. The insert that threw has left nothing at
  // the service.
  expect(service.meetings.size).toBe(3);
});

// Calls get no margins: the first takes minutes 0 to 40 and the second starts at 40, yet both fit
// on the same host.
test("calls follow each other on one host, and whoever hangs up ends the meeting there", async () => {
  const call = async (minutes: number): Promise<string> => {
    const startsAt = new Date(Date.now() + minutes * 60_000);
    const kind = { isPrivate: true, isTalkNow: true, enabledForZEMLO: true };
    const id = meetings.insert({ communityId: event.communityId, startsAt, duration: 40, ...kind });
    await vi.waitFor(() => expect(heldAt(id).zoomUserId).toBe("basic"));
    return id;
  };
  const id = await call(0);
  await call(40);
  const { number } = heldAt(id);
  const meeting = meetings.findOne(id);
  if (meeting) removeVideoMeeting(meeting);
  // The order counts: the running meeting is ended first, then deleted.
  await vi.waitFor(() =>
    expect(write().slice(-2)).toEqual([`PUT meetings/${number}/status`, `DELETE meetings/${number}`]),
  );
  // From minute -1 to 39 this overlaps the first call, but ends before the second begins at 40. It
  // only fits because hanging up has given back the first booking.
  await call(-1);
});

// Works on the bookings alone, without requests to the service. Each booking lasts 30 minutes, so
// one that started 31 minutes ago ended a minute ago.
test("a call goes to a host that nobody has just used, if there is one, or whose people have left", () => {
  const open = (...ids: string[]): void =>
    keepHosts(ids.map((_id) => ({ _id, type: 1, capacity: 100, webinarCapacity: 0 })));
  open("one", "two");
  const hold = (meetingId: string, minutes: number, isCall: boolean): string => {
    const startsAt = new Date(Date.now() + minutes * 60_000);
    const needs = { type: 1, isWebinar: false, duration: 30, capacity: 2 };
    return bookHost({ ...needs, meetingId, startsAt, isCall }).booking.zoomUserId;
  };
  // The first host was in use until a minute ago, so the call prefers the second. The next call
  // finds that one taken and has to make do with the first.
  expect([hold("private", -31, false), hold("call", 0, true), hold("next", 0, true)]).toEqual([
    "one",
    "two",
    "one",
  ]);
  // Without bookings, both hosts are free again for the second half.
  for (const id of ["private", "call", "next"]) setBooking(id, undefined);
  expect([hold("longer", -31, false), hold("over", -31, false)]).toEqual(["one", "two"]);
  // Both bookings are over by the clock, but what the service has told differs: people are still
  // in the first meeting, while the second has ended.
  noteTold("longer", new Date(), true);
  noteTold("over", new Date(), false);
  open("one", "two", "unused");
  // The unused host comes first. After it the second is preferred to the first, where the meeting
  // is still going on.
  expect([hold("call", 0, true), hold("next", 0, true)]).toEqual(["unused", "two"]);
});

test("a change is told; a larger room or another kind of meeting needs a new one there", async () => {
  const id = await hold(plan(1));
  const { number } = heldAt(id);
  await during(() => meetings.update(id, { $set: { name: "Later", startsAt: at(2, "09:00") } }));
  // The same number means that the meeting there was changed in place, so links to it stay valid.
  expect(heldAt(id).number).toBe(number);
  expect(service.meetings.get(`meetings/${number}`)).toMatchObject({ topic: "Later" });

  const personId = event.ann;
  await during(() => memberships.insert({ meetingId: id, personId, communityId: event.communityId }));
  // The hall has 300 places, so 500 need the arena. A meeting there belongs to its host, hence a
  // new one is made and the old one goes.
  await during(() => meetings.update(id, { $set: { capacity: 500 } }));
  expect(heldAt(id)).toMatchObject({ zoomUserId: "arena", licenseCapacity: 500 });
  expect([...service.meetings.keys()]).toEqual([`meetings/${heldAt(id).number}`]);
  // The new meeting does not know who was registered for the old one, so a job is queued for the
  // one member.
  const jobs = getCollection("jobs").find({ type: "MEETINGS_ZEMLO_UPDATE_REGISTRANTS" }).fetch();
  expect(jobs).toMatchObject([{ data: { membershipId: memberships.findOne({ personId })?._id } }]);

  // Webinars have a path of their own at the service. The single key shows that the former meeting
  // was removed as well.
  await during(() => meetings.update(id, { $set: { meetingZEMLOMode: "WEBINAR" } }));
  expect([...service.meetings.keys()]).toEqual([`webinars/${heldAt(id).number}`]);
  // Somebody has removed it there.
  service.meetings.clear();
  // Even a mere change of name finds that the webinar is gone and makes another, whose number the
  // meeting then holds.
  await during(() => meetings.update(id, { $set: { name: "Again" } }));
  expect([...service.meetings.keys()]).toEqual([`webinars/${heldAt(id).number}`]);
});

test("what the service refuses leaves its host free and the meeting as it was", async () => {
  vi.spyOn(console, "error").mockReturnValue(undefined);
  // Only the creation on this host fails, and only once, so the second attempt below can succeed.
  service.failOnce("POST users/hall");
  await expect(hold(plan(1))).rejects.toThrow("Please try again later");
  expect(String(vi.mocked(console.error).mock.lastCall?.[1])).toContain("500, Not today");
  expect(meetings.findOne({})).not.toHaveProperty("enabledForZEMLO");
  const id = await hold(plan(1));
  // Had the failed attempt kept its booking, the same hour would now fall to the arena.
  expect(heldAt(id).zoomUserId).toBe("hall");

  service.failOnce("PATCH", 429);
  await expect(during(() => meetings.update(id, { $set: { startsAt: at(2, "09:00") } }))).rejects.toThrow();
  expect(meetings.findOne(id)?.startsAt).toEqual(at(1, "09:00"));
  // The refused move must give back day 2 as well: if it were still booked for the first meeting,
  // this one would get the arena.
  expect(heldAt(await hold(plan(2))).zoomUserId).toBe("hall");
});

test("who is asked to a live meeting hears of it once the video service has taken it", async () => {
  vi.spyOn(console, "error").mockReturnValue(undefined);
  const _peopleRoles = event.as({ [event.ann]: "requestor", [event.bob]: "unresponded" });
  const ask = () => hold({ ...plan(1), isPrivate: true, _peopleRoles });
  const invited = () => getCollection("communication-campaigns").find({ status: "queued" }).count();
  service.failOnce("POST users");
  await expect(ask()).rejects.toThrow("Please try again later");
  // A refusal undoes the insert itself, so neither a meeting nor a queued invitation is left
  // behind.
  expect([meetings.find({}).count(), invited()]).toEqual([0, 0]);
  await ask();
  expect(invited()).toBe(1);
});

test.each([
  ["takes it", 0],
  ["refuses it", 1],
])(
  "who is asked as a meeting becomes a live one hears of it once, when the service %s",
  async (_what, fails) => {
    vi.spyOn(console, "error").mockReturnValue(undefined);
    const { ann, bob } = event;
    const before = { isPrivate: true, enabledForZEMLO: false };
    const id = await hold({ ...plan(1), ...before, _peopleRoles: event.as({ [ann]: "unresponded" }) });
    const invited = () => getCollection("communication-campaigns").find({ status: "queued" }).count();
    // The meeting is not live yet, so this first invitation does not depend on the service.
    expect(invited()).toBe(1);
    if (fails) service.failOnce("POST users");
    const _peopleRoles = event.as({ [ann]: "unresponded", [bob]: "unresponded" });
    const $set = { enabledForZEMLO: true, _peopleRoles };
    // The refusal is swallowed because both cases are judged by the same line below.
    await during(() => meetings.update(id, { $set })).catch(() => undefined);
    // One campaign from before and one from the change make two in both cases. With fails at 0 the
    // meeting has a number; with 1 it has none, but the newly asked person is still invited once.
    expect([Boolean(heldAt(id).number), invited()]).toEqual([!fails, 2]);
  },
);

test("a page of something in between is no success, and hosts that are not listed stay", async () => {
  vi.spyOn(console, "error").mockReturnValue(undefined);
  const id = await hold(plan(1));
  // The answer is a web page instead of the expected data, so the move has to be undone as after a
  // refusal.
  service.mistakeOnce("PATCH", "<html>Busy</html>");
  const move = { $set: { startsAt: at(2, "09:00") } };
  await expect(during(() => meetings.update(id, move))).rejects.toThrow("Please try again later");
  expect(meetings.findOne(id)?.startsAt).toEqual(at(1, "09:00"));
  // A web page, JSON that breaks off, and valid JSON without a list of users: none of them may be
  // taken for an empty list of hosts.
  for (const text of ["<html>Busy</html>", '{"users": [{"id"', "{}"]) {
    service.mistakeOnce("GET users", text);
    await expect(refreshHosts()).rejects.toThrow("The video service has");
  }
  // A host is still found, so the failed refreshes did not wipe the known ones.
  expect(heldAt(await hold(plan(3))).zoomUserId).toBe("hall");
});

test("members get the way in that belongs to what they are", async () => {
  const { communityId, ann, bob, eve, rolesIds } = event;
  const users = getCollection("users");
  // Eve is left out on purpose: having no address, she cannot become a panelist further down.
  for (const personId of [ann, bob]) {
    const _id = getCollection("people").findOne(personId)?.userId ?? "";
    users.table.insert({ _id, emails: [{ address: `${personId}@example.org` }] });
  }
  const webinar = await hold(plan(1, "WEBINAR"));
  const join = (meetingId: string, personId: string, role: "attendee" | "speaker") =>
    during(() => memberships.insert({ meetingId, personId, communityId, rolesIds: rolesIds(role) }));
  const wayOf = (meetingId: string, personId: string) =>
    memberships.findOne({ meetingId, personId })?.externalWebinar;
  // Elsewhere she has another name.
  getCollection("people-profiles").table.update({ personId: ann }, { $set: { lastName: "Stage" } });
  await join(webinar, ann, "speaker");
  expect(service.meetings.get(`webinars/${heldAt(webinar).number}`)?.people).toMatchObject([
    { name: "Ann Stage" },
  ]);
  // The exact comparison also shows that a speaker gets no registrantId at first.
  expect(wayOf(webinar, ann)).toEqual({
    joinUrl: expect.stringContaining("tk="),
    zoomPanelistId: expect.stringMatching(/^p/),
  });
  // Nobody can present without an address to which the service belongs.
  vi.spyOn(console, "error").mockReturnValue(undefined);
  await expect(join(webinar, eve, "speaker")).rejects.toThrow("Email is required to add panelist.");
  await join(webinar, bob, "attendee");
  // Attendees are registered after the insert has returned, unlike speakers, whose way in is there
  // at once. Hence the waiting.
  await vi.waitFor(() => expect(wayOf(webinar, bob)?.registrantId).toMatch(/^p/));

  // Who presents may be registered too, and can still be taken off the stage.
  const onStage = memberships.findOne({ meetingId: webinar, personId: ann });
  // Registering must add its id beside that of the panelist. If it replaced it, the removal below
  // would not know whom to take off.
  if (onStage) await registerMembership(onStage);
  expect(wayOf(webinar, ann)).toMatchObject({
    registrantId: expect.stringMatching(/^p/),
    zoomPanelistId: expect.stringMatching(/^p/),
  });
  await during(() =>
    memberships.update({ meetingId: webinar, personId: ann }, { $set: { rolesIds: rolesIds("attendee") } }),
  );
  // The removal is the last change but one, as another request follows it.
  await vi.waitFor(() => expect(write().at(-2)).toMatch(/^DELETE webinars\/\d+\/panelists\/p/));

  // Among members who meet in private the meeting's own link does, with the name of who comes.
  const chat = await hold({ ...plan(1, "PRIVATE_MEETING"), isPrivate: true });
  expect(heldAt(chat).zoomUserId).toBe("basic");
  await join(chat, ann, "attendee");
  await vi.waitFor(() => expect(wayOf(chat, ann)).toBeDefined());
  const { searchParams, pathname } = new URL(wayOf(chat, ann)?.joinUrl ?? "");
  expect(pathname).toBe(`/j/${heldAt(chat).number}`);
  // Address and name travel in the link encoded as base64, so they are decoded before comparing.
  expect(atob(searchParams.get("email") ?? "")).toBe(`${ann}@example.org`);
  expect(atob(searchParams.get("username") ?? "")).toBe("Ann Stage");
});

test("where there is no video service, members meet in private without it, and no invitation speaks of it", () => {
  // The shared object is changed in place, so modules that have already imported it see the
  // change. The keys come back even if an expectation fails, since later tests need them.
  Object.assign(settings, { apiKeys: {} });
  onTestFinished(() => void Object.assign(settings, { apiKeys: { zoom: KEYS } }));
  const people = event.as({ [event.ann]: "requestor", [event.bob]: "unresponded" });
  const id = meetings.insert({ ...plan(1, "PRIVATE_MEETING"), isPrivate: true, _peopleRoles: people });
  expect(meetings.findOne(id)?.locationName()).toBe("");
  expect(memberships.find({ meetingId: id }).count()).toBe(2);
});

test("who has no way into a live meeting gets another chance, and wrong bookings are told", async () => {
  const { communityId, ann } = event;
  const id = await hold(plan(1));
  const userId = getCollection("people").findOne(ann)?.userId ?? "";
  getCollection("users").table.insert({ _id: userId, emails: [{ address: "ann@example.org" }] });
  // The service has refused for so long that nobody tries any more.
  const member = { meetingId: id, personId: ann, communityId, rolesIds: event.rolesIds("attendee") };
  // Without hooks nobody is registered on insert, which leaves a membership that has no way in.
  const membershipId = memberships.insert(member, { noHooks: true });
  const { zoomUserId = "" } = heldAt(id);
  const booking = { _id: id, meetingId: id, zoomUserId, type: 2, isWebinar: false };
  // The meeting is on day 1 but its booking says day 2, which is the mismatch that the cleanup job
  // reports.
  setBooking(id, { ...booking, startsAt: at(2, "09:00"), _endsAt: at(2, "10:00") });
  keepHostsCurrent();
  startJobs();
  // Recovery and report come from two separate jobs, so each is waited for by itself.
  await vi.waitFor(() => expect(memberships.findOne(membershipId)?.externalWebinar?.joinUrl).toBeDefined());
  const told = ["A live meeting's host is booked for another time", expect.objectContaining({ _id: id })];
  await vi.waitFor(() => expect(vi.mocked(console.warn).mock.calls).toContainEqual(told));
});

test("one job for all servers keeps the hosts current, and ends meetings of whose end nobody has told", async () => {
  const id = await hold(plan(1));
  meetings.update(id, { $set: { "externalWebinar.isStarted": true } }, { noHooks: true });
  // Bookings are kept for 24 hours after their end, so one that ended 25 hours ago is forgotten
  // and its meeting marked as ended.
  const yesterday = new Date(Date.now() - 25 * 3_600_000);
  const booking = { _id: id, meetingId: id, zoomUserId: "hall", type: 2, isWebinar: false };
  setBooking(id, { ...booking, startsAt: yesterday, _endsAt: yesterday });
  const jobs = getCollection("jobs");
  keepHostsCurrent();
  keepHostsCurrent();
  // The other repeating jobs are dropped, so that only the cleanup can have changed the meeting.
  jobs.remove({ type: { $ne: "MEETINGS_ZEMLO_CLEANUP_BOOKED_PERIODS" } });
  startJobs();
  const states = () =>
    jobs.find({ type: "MEETINGS_ZEMLO_CLEANUP_BOOKED_PERIODS" }).map(({ status }) => status);
  // One run is done and its successor waits. If the second call had added a job of its own, there
  // would be more entries.
  await vi.waitFor(() => expect(states()).toEqual(["completed", "waiting"]));
  expect(meetings.findOne(id)?.externalWebinar?.isStarted).toBe(false);
});

test("what still runs a quarter of an hour after its end is ended, when the service answers and as often as it begins again", async () => {
  vi.spyOn(console, "error").mockReturnValue(undefined);
  const ids = [
    await hold(plan(1)),
    await hold(plan(1)),
    await hold({ ...plan(1), startsAt: at(2, "09:00") }),
  ];
  const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000);
  const [over = "", , prolonged = ""] = ids;
  for (const [index, id] of ids.entries()) {
    const { number = "", zoomUserId = "" } = heldAt(id);
    const booking = { _id: id, meetingId: id, zoomUserId, zoomMeetingId: number, type: 2, isWebinar: false };
    // The limit is 15 minutes: a booking that ended 16 minutes ago is overdue, one that ended 14
    // minutes ago is not.
    setBooking(id, { ...booking, startsAt: minutesAgo(90), _endsAt: minutesAgo(index === 1 ? 14 : 16) });
    // Started 90 minutes ago, 74 minutes end 16 minutes ago, while 180 last for another 90. The
    // prolonged meeting must go on although its booking is over.
    const duration = id === prolonged ? 180 : 74;
    meetings.update(id, { $set: { startsAt: minutesAgo(90), duration } }, { noHooks: true });
  }
  service.failOnce("PUT");
  service.requests.length = 0;
  for (let time = 0; time < 3; time++) await endOverdueMeetings();
  const end = `PUT meetings/${heldAt(over).number}/status`;
  // The first round is refused, the second succeeds, and the third has nothing left to do. The
  // other two meetings are not touched.
  expect(service.requests).toEqual([end, end]);
  // Word that it has started again makes it overdue anew, so three more rounds send exactly one
  // more request.
  noteTold(over, new Date(), true);
  for (let time = 0; time < 3; time++) await endOverdueMeetings();
  expect(service.requests).toEqual([end, end, end]);
});
