/*
 * Runs jobs of this directory against the registered collections and checks what is left in them
 * afterwards. Most tests set up an event, cause a job through an ordinary removal or update or
 * create it by hand, and pass its type to carryOutTwice, so what they expect must also hold after
 * a repeated run. Several expectations list everything that a collection holds, so a document
 * added to a test's setup may have to appear there too.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { stringify } from "korvessa-platform/ejson";
import { jobHandlers } from "korvessa-platform/jobs/handlers";
import { Job } from "korvessa-platform/jobs/job";
import { Worker } from "korvessa-platform/jobs/worker";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import "korvessa-collections/jobs";
import { randomId } from "korvessa-platform/random";
import { startTestWebServer } from "korvessa-platform/web/testing-server";
import { encrypt } from "korvessa-utilities/common/secrets";
import type { JobType } from "korvessa-utilities/constants/jobs/types";
import { updateQrCodeUrl } from "korvessa-utilities/lib/ddp/remote/generate-qr-code";
import { toBuffer } from "korvessa-vendor/qrcode";
import { beforeEach, expect, test, vi } from "vitest";

// vi.hoisted runs ahead of the imports, so the settings are in place for any module that reads
// them while it loads.
vi.hoisted(() => {
  globalThis.korvessaSettings = { public: { appHost: "https://app.example" } };
});

const noHooks = { noHooks: true };
const jobs = getCollection("jobs");

// `void` drops the spy. A spy is a function, and vitest would take a function returned from
// beforeEach for a clean-up and call it after the test.
beforeEach(() => void vi.spyOn(console, "error").mockReturnValue(undefined));

/** Does all waiting jobs of a type as a server does, then all of them once more, as after a stop in the middle. */
async function carryOutTwice(type: JobType): Promise<void> {
  for (let times = 0; times < 2; times++) {
    // Resets the jobs of the type whatever their status, which is what makes the second round
    // repeat finished work. The new `after` also makes those due that had been set for later.
    jobs.update({ type }, { $set: { status: "waiting", after: new Date() } }, { multi: true });
    // The map holds just the handler under test, so jobs of other types that the setup has caused
    // find none in this worker.
    const worker = new Worker(jobs, new Map([...jobHandlers].filter(([name]) => name === type)));
    jobs.pause({ type: { $ne: type } });
    worker.start();
    // What a job leaves for later is done the second time.
    const open = { type, status: { $in: ["waiting", "ready", "running"] }, after: { $lte: new Date() } };
    // `open` fixes its moment before the wait begins. A job that puts itself off to a later time
    // therefore drops out of the count and does not hold up the loop.
    await vi.waitFor(() => expect(jobs.find(open).count()).toBe(0), { interval: 2 });
    await worker.stop();
  }
}

/**
 * One entry for each job of the type, undefined where no failure is recorded. An expected
 * `[undefined]` thus also says that there was exactly one job.
 */
const failures = (type: JobType): unknown[] => jobs.find({ type }).map(({ failure }) => failure);

test("what a large removal has marked is removed for good, except what must stay or has come back", async () => {
  const { communityId, ann, bob, eve, as } = testEvent();
  const meetings = getCollection("meetings");
  const memberships = getCollection("meetings-memberships");
  const talk = { communityId, name: "Talk", startsAt: at(1, "09:00") };
  const _peopleRoles = as({ [ann]: "attendee", [bob]: "attendee" });
  const meetingId = meetings.insert({ ...talk, _peopleRoles });
  const mandatory = {
    ...talk,
    startsAt: at(2, "09:00"),
    mandatory: true,
    _peopleRoles: as({ [eve]: "attendee" }),
  };
  // Eve's membership cannot be removed because this session is mandatory, while Ann's has to go
  // all the same: one document that fails must not keep the others from being worked through.
  const safetyId = meetings.insert(mandatory);
  const idOf = (personId: string, ofMeeting = meetingId): string =>
    memberships.findOne({ personId, meetingId: ofMeeting })?._id ?? "";
  const [anns, bobs, eves] = [idOf(ann), idOf(bob), idOf(eve, safetyId)];
  memberships.removeManyBy("selection", { selected: [eves, anns, bobs] }, { communityId }, { defer: true });
  // Takes the mark back before the job runs. The job still names Bob's id among the selected ones,
  // but it looks for a removal date that is not null, so his membership stays.
  memberships.update(bobs, { $unset: { removedAt: "" } }, noHooks);
  await carryOutTwice("REMOVE_MANY");
  expect([anns, bobs, eves].map((id) => memberships.findOne(id)?.personId)).toEqual([undefined, bob, eve]);
  // Bob alone is left here: Ann's membership is gone, and Eve's belongs to the other session.
  expect(meetings.findOne(meetingId)).toMatchObject({ membershipsCount: 1 });
  expect(failures("REMOVE_MANY")).toMatchObject([{ message: expect.stringContaining("mandatory") }]);
});

test("with a session go the answers to its poll, and no others", async () => {
  const { communityId, ann: personId } = testEvent();
  const [meetings, instances] = [getCollection("meetings"), getCollection("surveys-instances")];
  const answers = getCollection("surveys-answers");
  const [gone = "", here = ""] = ["Gone", "Here"].map((name) => {
    const entityId = meetings.insert({ communityId, name, startsAt: at(1, "09:00") });
    const { _id: surveyInstanceId = "", surveyId = "" } = instances.findOne({ entityId }) ?? {};
    // Two answers for each session make four in all, of which the two with the remaining session's
    // instance must be left.
    for (const text of ["Why?", "How?"])
      answers.insert({
        communityId,
        surveyId,
        surveyInstanceId,
        personId,
        answersByAttributeKey: { q: { text } },
      });
    return entityId;
  });
  const stays = instances.findOne({ entityId: here })?._id;
  meetings.remove({ _id: gone, communityId });
  await carryOutTwice("SURVEYS_REMOVE_ANSWERS");
  expect(answers.find({}).map(({ surveyInstanceId }) => surveyInstanceId)).toEqual([stays, stays]);
});

test("with a forum goes soon what a whole hall has written there, and nothing else", async () => {
  const { communityId, ann, bob } = testEvent();
  const [forums, messages] = [getCollection("messages-forums"), getCollection("messages")];
  const [gone = "", here = ""] = [1, 2].map((day) => {
    const meeting = { communityId, name: "Talk", startsAt: at(day, "09:00") };
    const forumId = forums.insert({ communityId, meetingId: getCollection("meetings").insert(meeting) });
    const question = { communityId, forumId, authorId: ann, body: "Why?" };
    // The question is message one of 251; the 250 replies that follow name it as both parent and
    // post.
    const parentId = messages.insert(question, noHooks);
    for (let count = 0; count < 250; count++)
      messages.table.insert({ ...question, _id: randomId(), authorId: bob, parentId, postId: parentId });
    return forumId;
  });
  forums.remove({ _id: gone, communityId });
  // All 251 are still there right after the forum's removal, which shows that clearing them is
  // left to the job.
  expect(messages.find({ forumId: gone }).count()).toBe(251);
  await carryOutTwice("MESSAGES_CLEAR_FORUM");
  expect([gone, here].map((forumId) => messages.find({ forumId }).count())).toEqual([0, 251]);
  expect(failures("MESSAGES_CLEAR_FORUM")).toEqual([undefined]);
});

test("with a private meeting goes at once what was said there, and nobody hears of it again", () => {
  const { communityId, ann, bob } = testEvent();
  const messages = getCollection("messages");
  const meetingId = getCollection("meetings").insert({ communityId, name: "Plans", isPrivate: true });
  const forumId = getCollection("messages-forums").insert({ communityId, meetingId, isPrivate: true });
  const line = { communityId, forumId, authorId: ann, recipientsIds: [bob], isPrivate: true, body: "Now?" };
  // As many messages as would wait for a job in a public forum. Here no job is carried out: they
  // must be gone by the time `remove` returns.
  for (let count = 0; count < 250; count++) messages.table.insert({ ...line, _id: randomId() });
  getCollection("meetings").remove({ _id: meetingId, communityId });
  expect(messages.find({ forumId }).count()).toBe(0);
});

/** Two sessions with the same people. */
const addSessions = (
  { communityId, as }: ReturnType<typeof testEvent>,
  roles: Parameters<typeof as>[0],
): readonly string[] =>
  [1, 2].map((day) => {
    // `day` sets the two sessions apart, and their ids come back in that order, so callers can
    // remove the first and keep the second.
    const session = { communityId, name: "Talk", startsAt: at(day, "09:00"), _peopleRoles: as(roles) };
    return getCollection("meetings").insert(session);
  });

test("the profiles of its members forget a session that was removed, and no other one", async () => {
  const event = testEvent();
  const { communityId, ann, bob } = event;
  const [gone, here] = addSessions(event, { [ann]: "attendee", [bob]: "attendee" });
  getCollection("meetings").remove({ _id: gone, communityId });
  await carryOutTwice("MEETINGS_CLEAR_AGENDAS");
  const profiles = getCollection("people-profiles").find({ personId: { $in: [ann, bob] } });
  expect(profiles.map(({ meetingsIds }) => meetingsIds)).toEqual([[here], [here]]);
});

test("a session that thousands attend goes at once with its speakers, and soon with all others", async () => {
  const event = testEvent();
  const { communityId, ann, bob } = event;
  const memberships = getCollection("meetings-memberships");
  const [gone, here] = addSessions(event, { [ann]: "speaker", [bob]: "attendee" });
  // Bob's membership serves as the pattern for a crowd: 250 copies with random person ids, which
  // need no users of their own.
  const [like] = memberships.table.find({ selector: { personId: bob, meetingId: gone } });
  for (let count = 0; count < 250; count++)
    memberships.table.insert({ ...like, _id: randomId(), personId: randomId() });
  getCollection("meetings").remove({ _id: gone, communityId });
  // Ann speaks, so her place in the removed session is gone before any job has run.
  expect(memberships.find({ personId: ann }).map(({ meetingId }) => meetingId)).toEqual([here]);
  // Bob and his 250 copies are still waiting for the job.
  expect(memberships.find({ meetingId: gone }).count()).toBe(251);
  await carryOutTwice("MEETINGS_CLEAR_AGENDAS");
  // Ann's and Bob's places in the other session.
  expect(memberships.find({}).map(({ meetingId }) => meetingId)).toEqual([here, here]);
});

test("with an event goes who was in no other one, with their address, and nobody else", async () => {
  const { communityId } = testEvent();
  const communities = getCollection("communities");
  const accountId = communities.findOne(communityId)?.accountId ?? "";
  // A second event of the same account. Whoever is in it as well has to outlast the removal of the
  // first.
  const next = communities.insert({ accountId, name: "Next", hasLaunched: true }, noHooks);
  const users = getCollection("users");
  const people = getCollection("people");
  const organizations = getCollection("organizations");
  // Enters one address into the given events in turn and returns the person's id from the first of
  // them. The expectations below rely on the later events finding that same person again.
  const join = (email: string, ...events: readonly string[]) =>
    events.map((id) => users.findOrCreatePersonProfile({ email, accountId, communityId: id }).personId)[0];
  join("ada@example.org", communityId);
  const both = join("bob@example.org", communityId, next);
  const other = join("eve@example.org", next);
  // As earlier versions have left them.
  people.insert({ accountId, userId: users.create({ accountId, email: "left@example.org" }) });
  // A user without any person, the counterpart of the person above who is in no event.
  users.create({ accountId, email: "nobody@example.org" });
  // Being in this container counts like being in another event: the person listed here must stay.
  const list = communities.insert({ accountId, name: "All", type: "ACCOUNT_CONTAINER" }, noHooks);
  const listed = join("listed@example.org", list);
  const profiles = getCollection("people-profiles");
  const notes = getCollection("notes");
  const late = { personId: join("late@example.org", next) ?? "", communityId: "removed before" };
  // Moves the profile to a community id that no document has, as if an earlier removal had left it
  // behind. Person, user, profile and note must all go, though they never belonged to the event
  // that is removed here.
  profiles.table.update({ personId: late.personId }, { $set: late }, {});
  notes.table.insert({ ...late, _id: "note" });
  for (const [name, ...events] of [
    ["Acme", communityId],
    ["Blue", communityId, next],
  ] as const) {
    // Acme has a profile only in the removed event and must go with it; Blue has one in the next
    // event too and stays.
    const organizationId = organizations.insert({ accountId, name }, noHooks);
    for (const id of events)
      getCollection("organizations-profiles").insert({ communityId: id, organizationId, name }, noHooks);
  }

  communities.remove(communityId);
  await carryOutTwice("CLEANUP_DATABASE");
  // Jobs without a failure give undefined and are filtered out, so this holds for any number of
  // clean-up jobs.
  expect(failures("CLEANUP_DATABASE").filter(Boolean)).toEqual([]);
  expect(people.find({ accountId }).map(({ _id }) => _id)).toEqual([both, other, listed]);
  expect(users.find({ accountId }).map(({ emails }) => emails?.[0]?.address)).toEqual([
    "bob@example.org",
    "eve@example.org",
    "listed@example.org",
  ]);
  expect(organizations.find({}).map(({ name }) => name)).toEqual(["Blue"]);
  expect(new Set(profiles.find({}).map((profile) => profile.communityId))).toEqual(new Set([next, list]));
  expect(notes.find({}).count()).toBe(0);
  // Joining a removed event throws, and it must do so before a user is stored, which the next line
  // checks.
  expect(() => join("after@example.org", communityId)).toThrow("removed");
  expect(users.findOneByEmail("after@example.org", accountId)).toBeUndefined();
});

test("all records of a community change, and dates stay dates", async () => {
  const { communityId, ann, bob, eve } = testEvent();
  const profiles = getCollection("people-profiles");
  // Puts Eve's profile outside the community, so that the job's selector has to pass it over.
  profiles.update({ personId: eve }, { $set: { communityId: "elsewhere" } }, { ...noHooks, validate: false });
  const until = new Date("2030-01-01T00:00:00Z");
  // The date is the point of this change. Selector and modifier travel in the job as EJSON
  // strings, because plain JSON would bring `until` back as a string and the comparison with a
  // Date below would fail.
  const change = { $set: { "membership.firstVisibleAt": until }, $unset: { firstName: "" } };
  jobs.create("UPDATE_MANY", {
    filterType: "community",
    collectionName: "people-profiles",
    selector: stringify({ communityId }),
    modifier: stringify(change),
  });
  await carryOutTwice("UPDATE_MANY");
  expect(failures("UPDATE_MANY")).toEqual([undefined]);
  for (const personId of [ann, bob]) {
    const profile = profiles.findOne({ personId });
    expect(profile).toMatchObject({ membership: { firstVisibleAt: until } });
    expect(profile).not.toHaveProperty("firstName");
  }
  expect(profiles.findOne({ personId: eve })).toHaveProperty("firstName");
});

test("the system shows the pictures of its codes, and only to those who know their address", async () => {
  const { communityId } = testEvent();
  const users = getCollection("users");
  const userId = users.insert({ accountId: communityId, emails: [{ address: "ann@example.org" }] }, noHooks);
  // The token in this content is what must show up neither in warnings nor in a cache.
  const content = "https://app.example/?authToken=the-secret";
  // The first call names its field; the second does not and relies on the default, `qrCodeUrl`.
  // Both pictures belong to the same user, so the two jobs must not overwrite each other's
  // address.
  updateQrCodeUrl({ _id: userId, content, collectionName: "users", field: "loginQrCode" });
  updateQrCodeUrl({ _id: userId, content: userId, collectionName: "users" });
  expect(JSON.stringify(vi.mocked(console.warn).mock.calls)).not.toContain("the-secret");
  await carryOutTwice("GENERATE_QR_CODE");
  const { qrCodeUrl = "", loginQrCode = "" } = users.findOne(userId, { fields: {} }) ?? {};
  expect(loginQrCode).toMatch(/^\/qr-codes\/[\w-]+$/);
  // The content of this code is the user's id, and it must not be readable in the address.
  expect(qrCodeUrl).not.toContain(userId);

  const address = await startTestWebServer();
  const ask = (path: string) => fetch(address + path);
  const picture = await ask(loginQrCode);
  // The login code contains a web address and not an id, so it may not be stored. The code made
  // from the user's id may be kept for a time.
  expect(picture.headers.get("cache-control")).toBe("no-store");
  expect((await ask(qrCodeUrl)).headers.get("cache-control")).toMatch(/^max-age=\d+$/);
  // The bytes are equal only if the scale here is the same as in the route.
  expect(Buffer.from(await picture.arrayBuffer())).toEqual(await toBuffer(content, { scale: 8 }));
  // Four addresses that must be refused: arbitrary text, a bare id, the content encrypted with
  // `encrypt` instead of being made into an address, and a real code with its last two characters
  // replaced. `slice(10, -2)` cuts off the ten characters of `/qr-codes/` as well.
  for (const made of ["abc", userId, encrypt(content), `${loginQrCode.slice(10, -2)}AA`])
    expect((await ask(`/qr-codes/${made}`)).status).toBe(404);
});

test("who has met an exhibitor's staff in a private meeting is its lead, as long as they have met", async () => {
  const { communityId, ann, bob, eve, rolesIds } = testEvent();
  const leads = getCollection("leads");
  const exhibitors = getCollection("organizations-profiles");
  const organizationId = getCollection("organizations").insert(
    { name: "Acme", accountId: communityId },
    noHooks,
  );
  exhibitors.insert({ organizationId, communityId, name: "Acme" }, noHooks);
  getCollection("people-profiles").update(
    { personId: ann },
    { $set: { staffOrganizationId: organizationId } },
    noHooks,
  );
  // From two hours ago to one hour ago, which fits the duration of 60 minutes. The meeting is
  // over, so the job can count it at once and need not wait for the end.
  const [startsAt, _endsAt] = [new Date(Date.now() - 7_200_000), new Date(Date.now() - 3_600_000)];
  const meeting = { communityId, name: "Demo", isPrivate: true, startsAt, _endsAt, duration: 60 };
  const meetingId = getCollection("meetings").insert(meeting, noHooks);
  const memberships = getCollection("meetings-memberships");
  // Ann is the exhibitor's staff, Bob took part and Eve declined, so Bob alone may become a lead.
  for (const [personId, role] of [
    [ann, "requestor"],
    [bob, "attendee"],
    [eve, "declined"],
  ] as const)
    memberships.insert({ communityId, meetingId, personId, rolesIds: rolesIds(role) }, noHooks);
  // A function, because the number is read again after each run.
  const count = () => exhibitors.findOne({ organizationId })?.activesCount;

  jobs.create("PRIVATE_MEETING_LEAD_STAFF_COUNTER", { communityId, meetingId });
  await carryOutTwice("PRIVATE_MEETING_LEAD_STAFF_COUNTER");
  expect(leads.find({}).fetch()).toMatchObject([
    {
      personId: bob,
      organizationId,
      communityId,
      type: "ACTIVE",
      staffMet: [{ meetingId, staffPeopleIds: [ann] }],
    },
  ]);
  expect(leads.findOne({})?.getStaffMet()).toMatchObject([{ personId: ann }]);
  expect(count()).toBe(1);

  // Bob was not there after all, and Eve was, who has been a lead before.
  leads.insert({ personId: eve, organizationId, communityId, type: "PASSIVE", visitsCount: 1 }, noHooks);
  memberships.remove({ personId: bob }, noHooks);
  // Eve now takes Bob's place as the one whom Ann has met.
  memberships.update({ personId: eve }, { $set: { rolesIds: rolesIds("attendee") } }, noHooks);
  // No new job is created: the one from above is set back to waiting and must work from the
  // memberships as they are now.
  await carryOutTwice("PRIVATE_MEETING_LEAD_STAFF_COUNTER");
  // Bob's lead rested on this meeting alone and disappears. Eve's existing lead becomes active and
  // keeps its visit, instead of a second one being added.
  expect(leads.find({}).fetch()).toMatchObject([
    { personId: eve, type: "ACTIVE", visitsCount: 1, staffMet: [{ meetingId }] },
  ]);
  expect(count()).toBe(1);

  getCollection("meetings").remove(meetingId, noHooks);
  await carryOutTwice("PRIVATE_MEETING_LEAD_STAFF_COUNTER");
  // Without the meeting Eve falls back to a passive lead. She is not deleted, since her visit is
  // still on record.
  expect(leads.find({}).fetch()).toMatchObject([{ personId: eve, type: "PASSIVE", staffMet: [] }]);
  expect(count()).toBe(0);
});

test("a private meeting that was put off counts when it is over", async () => {
  const { communityId, ann, rolesIds } = testEvent();
  const type = "PRIVATE_MEETING_LEAD_STAFF_COUNTER";
  const staff = { $set: { staffOrganizationId: communityId } };
  getCollection("people-profiles").update({ personId: ann }, staff, noHooks);
  const meeting = { communityId, name: "Demo", isPrivate: true, startsAt: at(1, "09:00"), duration: 60 };
  // Has no start, so there is no end to wait for.
  const unplanned = { communityId, name: "Some day", isPrivate: true };
  for (const fields of [meeting, unplanned]) {
    const meetingId = getCollection("meetings").insert(fields, noHooks);
    const member = { communityId, meetingId, personId: ann, rolesIds: rolesIds("attendee") };
    getCollection("meetings-memberships").insert(member, noHooks);
    jobs.create(type, { communityId, meetingId });
    // The job is claimed and its handler called directly, because carryOutTwice would overwrite
    // `after`, the very value that is checked below.
    const running = jobs.claim("test", 60_000);
    if (running) await jobHandlers.get(type)?.(new Job(jobs, running));
  }
  // A start at 09:00 and 60 minutes give 10:00. The meeting without a start leaves no waiting job.
  expect(jobs.find({ type, status: "waiting" }).map(({ after }) => after)).toEqual([at(1, "10:00")]);
});

test("what was planned keeps its time of day when the event moves to another time zone", async () => {
  const { communityId, ann, bob, as } = testEvent();
  const meetings = getCollection("meetings");
  const sets = getCollection("meetings-timeSlotSets");
  const locations = getCollection("resources-locations");
  const communities = getCollection("communities");
  const locationId = locations.insert({ communityId, name: "Lounge" });
  const id = meetings.insert({
    communityId,
    isPrivate: true,
    startsAt: at(1, "07:00"),
    duration: 30,
    locationId,
    _peopleRoles: as({ [ann]: "requestor", [bob]: "unresponded" }),
  });
  const setId = sets.insert({ communityId, startsAt: at(1, "07:00"), endsAt: at(1, "15:00") });
  // Hooks are off, and the job that moves the event's dates is created by hand instead.
  communities.update(communityId, { $set: { timeZone: "Etc/GMT+4" } }, noHooks);
  // From Berlin in summer to four hours behind Greenwich.
  jobs.create("MEETINGS_UPDATE_STARTS_AT", { communityId, hoursDiff: -6 });
  // Lets the clock move on, so that the next meeting is created measurably later than the job. It
  // is planned in the new zone already and must not be shifted.
  await new Promise((resolve) => setTimeout(resolve, 2));
  const planned = { startsAt: at(2, "13:00"), duration: 30 };
  const later = meetings.insert({ communityId, name: "Planned since", ...planned });

  // The second round must recognise what has been moved: another six hours would put the meeting
  // at 19:00.
  await carryOutTwice("MEETINGS_UPDATE_STARTS_AT");
  expect(failures("MEETINGS_UPDATE_STARTS_AT")).toEqual([undefined]);
  // 07:00 is nine o'clock in Berlin in summer, two hours ahead of Greenwich, and 13:00 is nine
  // o'clock four hours behind it. The difference of -6 therefore moves times forward by six hours.
  const moved = { startsAt: at(1, "13:00"), _endsAt: at(1, "13:30") };
  expect(meetings.findOne(id)).toMatchObject(moved);
  expect(locations.findOne(locationId)?.bookedPeriods).toMatchObject([moved]);
  expect(sets.findOne(setId)).toMatchObject({ startsAt: at(1, "13:00"), endsAt: at(1, "21:00") });
  expect(meetings.findOne(later)).toMatchObject(planned);
  const calendar = getCollection("meetings-calendars").findOne({ communityId, timeZone: "Etc/GMT+4" });
  // Midnight of the second day in the new zone is 04:00 in Greenwich. The day counts one meeting,
  // the public one; the private meeting does not appear.
  expect(calendar?.publicMeetingsDays).toMatchObject([{ startsAt: at(2, "04:00"), count: 1 }]);
});

test("what was there before an event wanted discussions has one place for them when it does", async () => {
  const { communityId } = testEvent();
  const features = { organizationId: "ORGANIZATION_MESSAGES", meetingId: "MEETINGS_MESSAGES" };
  const switchTo = (wanted: readonly string[]) =>
    getCollection("communities").update(communityId, { $set: { features: wanted } });
  // With no features switched on, the booth and the session below are stored without a forum.
  switchTo([]);
  const organizationId = randomId();
  getCollection("organizations-profiles").insert({ communityId, organizationId, name: "Booth" });
  const meetingId = getCollection("meetings").insert({ communityId, name: "Talk" });
  // Gives one id for each forum, so a second forum for the same owner would show up as a repeated
  // id.
  const owners = () =>
    getCollection("messages-forums")
      .find({ communityId, $or: [{ meetingId }, { organizationId }] })
      .map((forum) => forum.organizationId ?? forum.meetingId);
  switchTo([features.organizationId]);
  await carryOutTwice("OPEN_DISCUSSIONS");
  // The session has no forum yet, as its feature is still off.
  expect(owners()).toEqual([organizationId]);
  switchTo(Object.values(features));
  await carryOutTwice("OPEN_DISCUSSIONS");
  // The job of the first switch runs again here too, and the booth must still have just one forum.
  expect(owners()).toEqual([organizationId, meetingId]);
});
