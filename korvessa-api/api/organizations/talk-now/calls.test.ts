/*
 * Plays booth calls through from the first ring to the hanging up, over the same server methods
 * that clients use, and checks what they leave behind in calls, leads, meetings and at the video
 * service. One event with its community, booth and connected people is shared by the tests, while
 * calls, leads, meetings and jobs are emptied before each. Delayed jobs run when a test moves the
 * mocked date and asks for them, so the order of ringing, responding and letting time pass is what
 * decides a result. Changed community settings and added staff outlast a test, so the tests put
 * them back themselves.
 */
import { randomId } from "korvessa-platform/random";
import { afterAll, afterEach, beforeEach, expect, test, vi } from "vitest";
import "korvessa-api/api/organizations/profiles/members";
import "korvessa-api/api/organizations/talk-now/call";
import "korvessa-api/api/organizations/talk-now/respond";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { fakeVideoService } from "korvessa-collections/collections/meetings/testing/video-service";
import { getCollection } from "korvessa-platform/collection/registry";
import { jobHandlers } from "korvessa-platform/jobs/handlers";
import { Job } from "korvessa-platform/jobs/job";
import { outbox } from "korvessa-platform/jobs/outbox";
import { ALL_COMMUNITY_FEATURES_VALUES } from "korvessa-utilities/constants/community-features";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { without } from "korvessa-vendor/lodash";

const video = fakeVideoService();
const event = await TestEvent.start();
outbox.start();
// Stops in the reverse order of the start, so the outbox no longer works when the event goes.
afterAll(async () => {
  await outbox.stop();
  await event.stop();
});

const C = COLLECTIONS_NAMES;
const { communityId, organizationId, people } = event;
const booth = {
  staffOrganizationId: organizationId,
  membership: { isTalkNowStaff: true },
};
const ann = event.addPerson(booth);
const bob = event.addPerson(booth);
const { member, otherMember, staff } = people;
type Person = typeof ann;

const attendee = event.store(C.MEETINGS_ROLES, { communityId, key: "attendee" });
/**
 * Serves both to store the template and to find the notices made from it. These differ in their
 * status, so the template itself is not counted as a notice.
 */
const missed = { name: SYSTEM_CAMPAIGNS.SEND_TALK_NOW_MISSED_CALL_NOTIFICATION, isSystem: true };
event.store(C.COMMUNICATION_CAMPAIGNS, {
  ...missed,
  communityId,
  status: "template",
  modalities: ["notification"],
  contentLayoutId: attendee,
});

const clients = new Map(
  await Promise.all(
    [member, otherMember, staff, ann, bob].map(
      async (person) => [person.userId, await event.connect(person)] as const,
    ),
  ),
);

/**
 * Turns a refusal into the text "code: reason" instead of throwing. A test that ignores the answer
 * therefore does not notice a refusal. Somebody without an entry in clients gets undefined, which
 * looks like a method that answers nothing.
 */
async function call(person: Person, method: string, argument: object): Promise<unknown> {
  const answer = await clients.get(person.userId)?.call(method, { communityId, ...argument });
  const error = answer?.["error"];
  return error ? `${Object(error).error}: ${Object(error).reason}` : answer?.["result"];
}

/**
 * What is given in more wins over the defaults, so a test can pass follows: false or name a
 * responderId.
 */
const ring = (caller: Person, more: object = {}) =>
  call(caller, "organizations/talkNow#call", { organizationId, follows: true, ...more });
const respond = (person: Person, _id: unknown, action: string) =>
  call(person, "organizations/talkNow#respond", { _id, action });

const calls = getCollection(C.ORGANIZATIONS_TALK_NOW);
/**
 * The order of the checks matters: a call that was answered and then hung up has both respondedAt
 * and endedAt, and counts as ended. While it rings, the answer is the person themselves, or an
 * empty text for somebody other than ann, bob and staff. An id without a call, such as the text of
 * a refusal, fails the test.
 */
const state = (id: unknown) => {
  const { responderId, respondedAt, endedAt, cancelledAt } = calls.findOne(String(id)) ?? expect.fail();
  if (cancelledAt) return "cancelled";
  if (endedAt) return "ended";
  return respondedAt ? "answered" : ([ann, bob, staff].find((each) => each.personId === responderId) ?? "");
};

/** Lets time pass, and then has done what was put off until now: all at once, as after a restart. */
async function pass(seconds: number): Promise<void> {
  // With 0 seconds the clock stays put, and only what is due already is run.
  vi.setSystemTime(Date.now() + seconds * 1000);
  const jobs = getCollection("jobs");
  const type = { $in: ["TALK_NOW_ROUTE_CALL", "TALK_NOW_END_CALL"] };
  // The list is read once, so a job that a handler creates meanwhile waits for a later pass.
  // Nothing in this loop takes a job away, so handlers have to bear being run again for a call
  // that has moved on.
  for (const job of jobs.find({ type, after: { $lte: new Date() } }, { sort: { after: 1 } }).fetch())
    await jobHandlers.get(job.type)?.(new Job(jobs, job));
}

/**
 * No count of calls is given, so this person counts as 0 and is rung before bob with 1 and ann
 * with 3. Profiles are not emptied between tests: whoever is added here must be out of the booth
 * by the end, or later calls would ring at them first.
 */
function addStaff(): Person {
  const person = event.addPerson({ ...booth, isInBooth: true });
  event.store(C.ORGANIZATIONS_MEMBERSHIPS, { communityId, organizationId, personId: person.personId });
  return person;
}

const change = ({ profileId }: Person, fields: object) =>
  event.change(C.PEOPLE_PROFILES, profileId, { ...fields });

beforeEach(() => {
  // Timers stay real, so that connections and waiting still work while the date is held.
  vi.useFakeTimers({ toFake: ["Date"] });
  for (const name of [C.ORGANIZATIONS_TALK_NOW, C.LEADS, C.MEETINGS, C.MEETINGS_MEMBERSHIPS, "jobs"])
    getCollection(name).table.remove({});
  // Undoes what declining and accepting change in the profiles. With 1 call against 3, bob is rung
  // first unless the caller has somebody assigned.
  for (const each of [ann, bob]) change(each, { isInBooth: true, talkNowCallCount: each === ann ? 3 : 1 });
  // The session began an hour ago and lasts three more, so a test can let an hour pass and still
  // be within the calling hours.
  const [startsAt, _endsAt] = [-1, 3].map((hours) => new Date(Date.now() + hours * 3_600_000));
  event.store(C.MEETINGS, { communityId, isTalkNow: true, startsAt, _endsAt });
});
afterEach(() => void vi.useRealTimers());

test("a call goes from one to the next, also when the server was away; nobody is rung twice", async () => {
  const id = await ring(member);
  expect(state(id)).toBe(bob);
  // Ringing again during an open call gives the same call, which is why the lead below counts 1
  // and not 2.
  expect(await ring(member)).toBe(id);
  await pass(60);
  expect(state(id)).toBe(bob);
  await pass(31);
  expect(state(id)).toBe(ann);
  // The first one's time is up once more, as when a job is repeated.
  await pass(1);
  // The repeated job names bob, but the call now has ann as its responder, so the handler finds no
  // call and leaves her ringing.
  expect(state(id)).toBe(ann);
  // The job for ann runs far too late, finds that the caller has waited long enough, and ends the
  // call.
  await pass(3600);
  expect(state(id)).toBe("ended");
  expect(await respond(ann, id, "accept")).toMatch(/^not-allowed/);
  expect(getCollection(C.LEADS).find({}).fetch()).toMatchObject([
    { personId: member.personId, talkNowCount: 1 },
  ]);
});

// Each row takes the person out by another path: a method, the removal of the profile, or a
// membership elsewhere. All three must make the call move on without waiting for the usual time.
test.each<[string, (person: Person) => unknown]>([
  [
    "taken off the booth's staff",
    ({ personId }) => call(staff, "organizations/profile#removeMember", { organizationId, personId }),
  ],
  [
    "taken out of the event",
    ({ personId }) => getCollection(C.PEOPLE_PROFILES).remove({ personId, communityId }),
  ],
  [
    "placed at another booth",
    ({ personId }) => {
      const place = { communityId, organizationId: randomId(), peopleIds: [personId] };
      getCollection(C.ORGANIZATIONS_MEMBERSHIPS).addMembers({ ...place, isByOrganizers: true });
    },
  ],
])("a call goes on to the next at once when whom it rings at is %s", async (_, takeOut) => {
  const cleo = addStaff();
  const id = await ring(member);
  // Read from the call itself, because state does not know anybody added later.
  expect(calls.findOne(String(id))?.responderId).toBe(cleo.personId);
  await takeOut(cleo);
  // The clock does not move, so a job that is due only after the staff's waiting time would not
  // run here.
  await pass(0);
  expect(state(id)).toBe(bob);
});

test("who looks after the caller is rung first; the caller waits no longer than is bearable", async () => {
  // With 3 calls ann would come after bob; being assigned to the caller's lead puts her first.
  event.store(C.LEADS, {
    communityId,
    organizationId,
    personId: member.personId,
    staffAssignedTo: ann.personId,
  });
  event.change(C.COMMUNITIES, communityId, { talkNowStaffWaitPeriod: 200 });
  const id = await ring(member);
  expect(state(id)).toBe(ann);
  await pass(200);
  expect(state(id)).toBe(bob);
  // By the staff's time alone bob would ring until 400 seconds after the start. The job is capped
  // by the caller's own limit, counted from createdAt, so at 270 seconds the call is over.
  await pass(70);
  expect(state(id)).toBe("ended");
  // Communities are not reset before each test, and later tests expect 91 seconds to be enough for
  // a ring to run out.
  event.change(C.COMMUNITIES, communityId, { talkNowStaffWaitPeriod: 90 });
});

test("who declines is away until they say otherwise; who accepts meets the caller", async () => {
  const id = await ring(member);
  // It rings at bob, and only the one being rung can accept.
  expect(await respond(ann, id, "accept")).toMatch(/^not-allowed/);
  await respond(bob, id, "decline");
  expect(state(id)).toBe(ann);
  expect(getCollection(C.PEOPLE_PROFILES).findOne(bob.profileId)?.isInBooth).toBe(false);
  expect(calls.findOne(String(id))?.declinedBy).toEqual([bob.personId]);

  // Whoever looked after the caller works at the booth no more.
  getCollection(C.LEADS).table.update({}, { $set: { staffAssignedTo: otherMember.personId } });
  // A refusal is a text, from which no meetingId can be taken, so the checks below would fail.
  const { meetingId } = Object(await respond(ann, id, "accept"));
  expect(getCollection(C.MEETINGS).findOne(meetingId)).toMatchObject({
    isPrivate: true,
    isTalkNow: true,
    duration: 40,
  });
  const seats = getCollection(C.MEETINGS_MEMBERSHIPS).find({ meetingId }).fetch();
  // The order counts here: the caller's seat is inserted before the responder's.
  expect(seats.map(({ personId, rolesIds }) => [personId, rolesIds])).toEqual([
    [member.personId, [attendee]],
    [ann.personId, [attendee]],
  ]);
  expect(getCollection(C.LEADS).find({}).fetch()).toMatchObject([{ staffAssignedTo: ann.personId }]);
  expect(getCollection(C.PEOPLE_PROFILES).findOne(ann.profileId)?.talkNowCallCount).toBe(4);
  // The job that ends the call is due after the 40 minutes of the meeting. The job for ann's
  // ringing time does run in this pass, but passes over a call that has been answered.
  await pass(39 * 60);
  expect([state(id), await ring(member)]).toEqual(["answered", "not-allowed: You are in a call already."]);
  await pass(120);
  expect(state(id)).toBe("ended");
});

test("two who call at once are not put through to the same person", async () => {
  const ids = await Promise.all([member, otherMember].map((caller) => ring(caller)));
  // Compared as sets, since it does not matter who of the two gets whom, only that nobody gets
  // both.
  expect(new Set(ids.map(state))).toEqual(new Set([ann, bob]));
  await Promise.all(
    [ann, bob].map((each) =>
      respond(
        each,
        ids.find((id) => state(id) === each),
        "accept",
      ),
    ),
  );
  expect(ids.map(state)).toEqual(["answered", "answered"]);
  // The caller's page has heard of it, and nobody else can say so.
  expect(await respond(otherMember, ids[0], "follow")).toMatch(/^not-allowed/);
  await respond(member, ids[0], "follow");
  // ids keeps the order of the callers, so the first call is the member's and only that one is
  // marked.
  expect(ids.map((id) => Boolean(calls.findOne(String(id))?.followedAt))).toEqual([true, false]);
  await respond(member, ids[0], "hangup");
  expect(ids.map(state)).toEqual(["ended", "answered"]);
  // Of the two only the one who has hung up is free.
  const again = await ring(member, { follows: false });
  // An earlier phone app never says so: whoever answers it is not left to think that nobody comes.
  expect(calls.findOne(String(again))?.followedAt).toBeDefined();
  await respond(member, again, "hangup");
  expect(state(again)).toBe("cancelled");
  // A cancelled call is no longer open to hanging up, so the second attempt finds nothing.
  expect(await respond(member, again, "hangup")).toMatch(/^not-allowed/);
});

test("the meeting of a call is over when one of the two hangs up, also at the video service", async () => {
  const id = await ring(member);
  const { meetingId } = Object(await respond(bob, id, "accept"));
  await vi.waitFor(() => expect(video.calls).toContain(`create ${meetingId}`));
  const { startsAt } = getCollection(C.MEETINGS).findOne(meetingId) ?? {};
  // vi.waitFor can move a mocked clock on while it checks. Started minutes are rounded up, so even
  // 50 milliseconds more than five minutes would give a duration of 6.
  vi.setSystemTime(Number(startsAt));
  await pass(5 * 60);
  await respond(member, id, "hangup");
  const meeting = getCollection(C.MEETINGS).findOne(meetingId);
  expect(meeting?.duration).toBe(5);
  expect(meeting?._endsAt).toEqual(new Date());
  await vi.waitFor(() => expect(video.calls).toContain(`remove ${meetingId}`));
});

test("a call that is over before the video service has answered keeps no host there", async () => {
  const { createZoomMeeting } = video.service;
  let answer: (() => void) | undefined;
  video.service.createZoomMeeting = async (meeting) => {
    // Holds the creation back until the test calls answer, so that the hanging up overtakes it.
    await new Promise<void>((resolve) => (answer = resolve));
    await createZoomMeeting(meeting);
  };
  const id = await ring(member);
  const { meetingId } = Object(await respond(bob, id, "accept"));
  await vi.waitFor(() => expect(answer).toBeDefined());
  // Put back before anything else is created. The creation that is being held goes on with the
  // function kept above.
  video.service.createZoomMeeting = createZoomMeeting;
  await respond(member, id, "hangup");
  answer?.();
  // The list is shared with earlier tests, so only its end is compared: the removal has to come
  // after the late creation.
  await vi.waitFor(() =>
    expect(video.calls.slice(-2)).toEqual([`create ${meetingId}`, `remove ${meetingId}`]),
  );
});

test("a missed direct call is not passed on, and told once to the one who was called", async () => {
  const told = () =>
    getCollection(C.COMMUNICATION_CAMPAIGNS)
      .find({ ...missed, status: "queued" })
      .fetch();
  const id = await ring(member, { responderId: ann.personId });
  expect([state(id), told()]).toEqual([ann, []]);
  await pass(91);
  // The same job comes again, but the call has ended, so no second notice is queued.
  await pass(1);
  expect([state(id), told()]).toMatchObject(["ended", [{ audienceList: [ann.userId] }]]);

  await ring(otherMember, { responderId: ann.personId });
  // The other member's call is ringing at ann, so this one is missed at once, without any waiting,
  // and she is told of it.
  expect(state(await ring(member, { responderId: ann.personId }))).toBe("ended");
  expect(told()).toHaveLength(2);
  const declined = await ring(member, { responderId: bob.personId });
  await respond(bob, declined, "decline");
  // Declining a direct call ends it without passing it on, and bob needs no notice of a call he
  // has turned down himself.
  expect([state(declined), told().length]).toEqual(["ended", 2]);

  // Nor does it concern who has left the booth.
  const former = addStaff();
  const { personId } = former;
  // The shared clients were connected before this person was added.
  const client = await event.connect(former);
  const lost = await ring(member, { responderId: personId });
  await call(staff, "organizations/profile#removeMember", { organizationId, personId });
  const answer = { communityId, _id: lost, action: "accept" };
  // The call still names them as its responder until the job runs; it is their profile, no longer
  // of this booth, that keeps them from accepting.
  expect(await client.call("organizations/talkNow#respond", answer)).toHaveProperty("error");
  await pass(0);
  expect([state(lost), told().length]).toEqual(["ended", 2]);
});

test("nobody can keep a booth's phones ringing", async () => {
  // Nobody has called in this quarter of an hour.
  vi.setSystemTime(Date.now() + 3_600_000);
  // Each round is undefined only if both the ring and the hanging up succeed. Thirty calls go
  // through, and the next is refused although none of them is still open.
  for (let number = 0; number < 30; number++)
    expect(await respond(otherMember, await ring(otherMember), "hangup")).toBeUndefined();
  expect(await ring(otherMember)).toMatch(/^not-allowed: You have called very often/);
});

/**
 * Gives back a function, so that a table row can hold the change and have it made only when its
 * test runs.
 */
const noFeature = (feature: string) => () =>
  event.change(C.COMMUNITIES, communityId, { features: without(ALL_COMMUNITY_FEATURES_VALUES, feature) });

test("a booth's staff says whether it takes calls where the event has such calls", () => {
  const maySay = () => getCollection(C.PEOPLE_PROFILES).findOne(ann.profileId)?.canBeInBoothForTalkNow();
  const answers = ["TALK_NOW", "TRADE_SHOW", "CALL_NOW"].map((feature) => {
    noFeature(feature)();
    return maySay();
  });
  // Restored before the check, so that a failure here does not leave later tests without a
  // feature.
  event.change(C.COMMUNITIES, communityId, { features: ALL_COMMUNITY_FEATURES_VALUES });
  expect(answers).toEqual([false, false, true]);
});

test.each([
  ["Booths cannot be called in this event.", noFeature("TALK_NOW"), member, {}],
  ["Booths cannot be called in this event.", noFeature("TRADE_SHOW"), member, {}],
  ["You belong to this booth yourself.", () => {}, staff, {}],
  [
    "Booths take calls during the trade-show hours only.",
    () => vi.setSystemTime(Date.now() + 4 * 3_600_000),
    member,
    {},
  ],
  [
    "Booths take calls during the trade-show hours only.",
    () => getCollection(C.MEETINGS).update({}, { $set: { canceledAt: new Date() } }, { noHooks: true }),
    member,
    {},
  ],
  ["This organization takes no direct calls.", noFeature("CALL_NOW"), member, { responderId: ann.personId }],
  [
    "This organization takes no direct calls.",
    () => event.change(C.COMMUNITIES, communityId, { enableTradeShowByOrganization: true }),
    member,
    { responderId: ann.personId },
  ],
  ["This person takes no calls at the booth.", () => {}, member, { responderId: staff.personId }],
])("%s", async (reason, prepare, caller, more) => {
  prepare();
  expect(await ring(caller, more)).toBe(`not-allowed: ${reason}`);
  event.change(C.COMMUNITIES, communityId, {
    features: ALL_COMMUNITY_FEATURES_VALUES,
    enableTradeShowByOrganization: false,
  });
  // A refused call leaves neither a call nor a lead behind.
  expect(calls.find({}).count() + getCollection(C.LEADS).find({}).count()).toBe(0);
});
