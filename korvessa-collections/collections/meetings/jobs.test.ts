/*
 * Tests what happens to meetings in jobs and in reminders: mandatory meetings come onto agendas,
 * trade shows get their booths, and the right people are reminded. Each test builds its own event
 * with testEvent. Where a job is concerned, carryOut runs a worker until the jobs of that type are
 * completed, and only then are the results read. Two tests change data from an observer while the
 * job is at work, so that it meets the change halfway.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { jobHandlers } from "korvessa-platform/jobs/handlers";
import { Worker } from "korvessa-platform/jobs/worker";
import { isStillReminded } from "korvessa-collections/collections/meetings/reminders";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { fakeVideoService } from "korvessa-collections/collections/meetings/testing/video-service";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { expect, test, vi } from "vitest";

const meetings = getCollection("meetings");
const jobs = getCollection("jobs");

/** Runs the jobs of a type as a server does, until they have all ended. */
async function carryOut(type: string): Promise<void> {
  const handler = jobHandlers.get(type);
  if (!handler) throw new Error(`Nobody does jobs of type ${type}`);
  const worker = new Worker(jobs, new Map([[type, handler]]));
  // Inserting meetings may leave jobs of other types behind; they are dropped, since this worker
  // has a handler for one type only.
  jobs.remove({ type: { $ne: type } });
  worker.start();
  // Only the status completed counts as ended. A job that stays in any other status keeps the
  // count above 0 until waitFor gives up, and the test fails.
  await vi.waitFor(() => expect(jobs.find({ type, status: { $ne: "completed" } }).count()).toBe(0));
  await worker.stop();
}

test("a mandatory meeting comes onto every agenda, once", async () => {
  const { communityId, ann, bob, eve, as } = testEvent();
  const _peopleRoles = as({ [ann]: "speaker" });
  const id = meetings.insert({
    communityId,
    name: "Safety",
    startsAt: at(1, "09:00"),
    mandatory: true,
    _peopleRoles,
  });
  for (let times = 0; times < 2; times++) {
    await carryOut("MEETINGS_MAKE_MANDATORY");
    expect(new Set(meetings.findOne(id)?.peopleIds())).toEqual(new Set([ann, bob, eve]));
    // Set back to waiting, the same job runs again in the second round, now on a meeting that has
    // all its people.
    jobs.update({}, { $set: { status: "waiting" } });
  }
  // The sets above would hide duplicates; the plain count shows that the second run added nobody
  // twice.
  expect(meetings.findOne(id)?.memberships()).toHaveLength(3);
});

test("a mandatory meeting leaves out who has left the event while others were added", async () => {
  const { communityId, ann, bob, eve } = testEvent();
  const id = meetings.insert({ communityId, name: "Safety", startsAt: at(1, "09:00"), mandatory: true });
  const profiles = getCollection("people-profiles");
  // Eve's profile goes as soon as a membership of the meeting is added, while the job still works
  // through the list of people that it read at the start. The job looks each profile up again
  // before it adds the person, and so leaves her out.
  const stop = getCollection("meetings-memberships")
    .find({ meetingId: id })
    .observe({
      added: () => void profiles.remove({ personId: eve, communityId }),
    });
  await carryOut("MEETINGS_MAKE_MANDATORY");
  stop();
  expect(new Set(meetings.findOne(id)?.peopleIds())).toEqual(new Set([ann, bob]));
  expect(meetings.findOne(id)?.membershipsCount).toBe(2);
});

test("each exhibitor of a trade show has a booth", async () => {
  const { communityId, ann, rolesIds } = testEvent([COMMUNITY_FEATURES.MEETINGS_ZEMLO.value]);
  fakeVideoService();
  vi.spyOn(console, "error").mockReturnValue(undefined);
  const noHooks = { noHooks: true };
  const profiles = getCollection("organizations-profiles");
  const [acme, oldco] = ["Acme", "Oldco"].map((name) => {
    const organizationId = getCollection("organizations").insert({ name, accountId: communityId }, noHooks);
    profiles.insert({ organizationId, communityId, name }, noHooks);
    return organizationId;
  });
  // Ann belongs to Acme alone, which is why she is expected as the host of its booth further down.
  getCollection("organizations-memberships").insert(
    { organizationId: acme, communityId, personId: ann },
    noHooks,
  );
  const show = {
    communityId,
    startsAt: at(1, "09:00"),
    duration: 480,
    isTradeShow: true,
    meetingZEMLOMode: "GROUP_MEETING",
  };
  const id = meetings.insert(show);
  await carryOut("MEETINGS_ZEMLO_CREATE_TRADE_SHOWS");
  const booths = () => meetings.find({ parentId: id }, { sort: { name: 1 } }).fetch();
  // The arrays must have the same length to match, so there are two booths and no more.
  expect(booths()).toMatchObject([
    { name: "Acme", isChildTradeShow: true, organizationIds: [acme], startsAt: at(1, "09:00") },
    { name: "Oldco" },
  ]);
  expect(booths()[0]?.getMembershipFor({ personId: ann })?.rolesIds).toEqual(rolesIds("tradeShowHost"));

  const labels = { communityId, collectionName: "meetings" } as const;
  const labelSetId = getCollection("labels-labelSets").insert({ ...labels, name: "Access" });
  const access = { ...labels, labelSetId, isUsedForPermissions: true };
  getCollection("profiles-attributes").insert({
    ...access,
    label: "Access",
    type: "Labels",
    group: "Basics",
  });
  const guests = getCollection("labels").insert({ ...labels, labelSetId, name: "Guests" });
  // Only the show gets the label, yet its booths must come out with the same roles.
  meetings.update(id, { $set: { labelsIds: [guests] } });
  const rolesOf = (meeting?: Meeting) => meeting?.getRoles().map((role) => role.nameOrLabel());
  expect(rolesOf(meetings.findOne(id))).toEqual(["meeting", "Guests"]);
  expect(rolesOf(booths()[0])).toEqual(["meeting", "Guests"]);

  // Oldco's booth is called off by itself before the show is. That tells the two apart below:
  // calling off the show and bringing it back must touch Acme's booth only, and Oldco's must stay
  // off.
  meetings.update({ name: "Oldco" }, { $set: { canceledAt: at(1, "08:00") } }, noHooks);
  const takePlace = () => booths().flatMap(({ name, canceledAt }) => (canceledAt ? [] : name));
  // What phones ask for when they are back.
  const takeNews = () => {
    // A booth is news when its updatedAt is later than the epoch, to which the next line sets it
    // back. A second call therefore names only what has been written since the first.
    const news = booths().flatMap(({ name, updatedAt }) => (Number(updatedAt) > 0 ? name : []));
    meetings.update({ parentId: id }, { $set: { updatedAt: new Date(0) } }, { ...noHooks, multi: true });
    return news;
  };
  // The result is thrown away: this call only clears the times that the steps so far have left.
  takeNews();
  meetings.findOne(id)?.cancel();
  expect([takePlace(), takeNews()]).toEqual([[], ["Acme"]]);
  meetings.update(id, { $unset: { canceledAt: "" } });
  expect([takePlace(), takeNews()]).toEqual([["Acme"], ["Acme"]]);

  profiles.update({ organizationId: oldco }, { $set: { removedAt: new Date() } }, noHooks);
  // The show's job has already completed, so the show is marked once more before the worker runs.
  // Since booths() also lists canceled ones, the check shows that Oldco's booth is gone and not
  // merely called off.
  meetings.markToProcessTradeShows({ _id: id });
  await carryOut("MEETINGS_ZEMLO_CREATE_TRADE_SHOWS");
  expect(booths().map(({ name }) => name)).toEqual(["Acme"]);
});

test("a trade show that is called off while its booths are made gets the others when it takes place again", async () => {
  const { communityId } = testEvent([COMMUNITY_FEATURES.MEETINGS_ZEMLO.value]);
  fakeVideoService();
  vi.spyOn(console, "error").mockReturnValue(undefined);
  for (const name of ["Acme", "Newco"]) {
    const organizationId = getCollection("organizations").insert(
      { name, accountId: communityId },
      { noHooks: true },
    );
    getCollection("organizations-profiles").insert({ organizationId, communityId, name }, { noHooks: true });
  }
  const show = { communityId, startsAt: at(1, "09:00"), duration: 480, isTradeShow: true };
  const parentId = meetings.insert({ ...show, meetingZEMLOMode: "GROUP_MEETING" });
  // The show is called off as soon as a booth is added, while the job may still have the other one
  // to make.
  const stop = meetings.find({ parentId }).observe({
    added: () => void meetings.update(parentId, { $set: { canceledAt: new Date() } }),
  });
  await carryOut("MEETINGS_ZEMLO_CREATE_TRADE_SHOWS");
  stop();
  const takingPlace = () => meetings.find({ parentId, canceledAt: null }).count();
  expect(takingPlace()).toBe(0);

  // Nothing here marks the show for processing by hand: the update alone has to lead to both
  // booths taking place.
  meetings.update(parentId, { $unset: { canceledAt: "" } });
  await carryOut("MEETINGS_ZEMLO_CREATE_TRADE_SHOWS");
  expect(takingPlace()).toBe(2);
});

test("those who come are reminded as they wish", () => {
  const { communityId, ann, bob, eve, as } = testEvent();
  const profiles = getCollection("people-profiles");
  // Ten minutes ahead is near enough for a reminder. The meeting named Later has the same people
  // and must not turn up.
  const soon = new Date(Date.now() + 10 * 60_000);
  getCollection("communities").update(
    communityId,
    { $set: { isPublicMeetingsReminderEnabled: true } },
    { noHooks: true },
  );
  const switchOff = (personId: string, kind: string) =>
    profiles.update(
      { personId },
      { $set: { "membership.communicationPreferences": { all: { [kind]: false } } } },
      { noHooks: true, validate: false, filter: false },
    );
  const _peopleRoles = as({ [ann]: "speaker", [bob]: "attendee", [eve]: "declined" });
  const talk = meetings.insert({ communityId, name: "Talk", startsAt: soon, _peopleRoles });
  meetings.insert({ communityId, name: "Later", startsAt: at(1, "09:00"), _peopleRoles });
  const reminded = () =>
    meetings
      .findMeetingsWithinMaxReminderTime({ isPrivate: false })
      .map(({ _id, memberships }) => [_id, new Set(memberships.map(({ personId }) => personId))]);
  // Eve has declined, so she is missing although she has a role in the meeting.
  expect(reminded()).toEqual([[talk, new Set([ann, bob])]]);
  // Who waits for a seat is reminded once there is one.
  const wait = (waitListedAt: Date | null) =>
    getCollection("meetings-memberships").table.update(
      { meetingId: talk, personId: bob },
      { $set: { waitListedAt } },
    );
  wait(new Date());
  expect(reminded()).toEqual([[talk, new Set([ann])]]);
  wait(null);
  // Ann switches off a kind of reminder that does not concern an ordinary talk and is still
  // reminded. Bob switches off the one for meetings and drops out.
  switchOff(ann, "virtual-tradeshow-reminder");
  switchOff(bob, "meeting-reminder");
  expect(reminded()).toEqual([[talk, new Set([ann])]]);
  // The talk is not private, so the search for private meetings must come back empty.
  expect(meetings.findMeetingsWithinMaxReminderTime({ isPrivate: true })).toEqual([]);

  // The same holds when they are reminded again.
  const again = (startsAt = soon) =>
    [ann, bob, eve].filter((personId) => isStillReminded({ meetingId: talk, startsAt }, personId));
  const change = (fields: Readonly<Record<string, unknown>>) =>
    void meetings.table.update({ _id: talk }, { $set: fields });
  // Bob is out by his preferences and Eve by her answer. A reminder planned for a start one minute
  // earlier no longer fits the stored time, so nobody gets it.
  expect([again(), again(new Date(soon.getTime() - 60_000))]).toEqual([[ann], []]);
  // First the talk is off; startsAt is undefined in that round, and again() falls back on soon.
  // Then it is on again but lies in the past. There the new start is passed along, so the times
  // agree and only the past can stop the reminder.
  for (const fields of [{ canceledAt: new Date() }, { canceledAt: null, startsAt: new Date(0) }]) {
    change(fields);
    expect(again(fields.startsAt)).toEqual([]);
  }
});

// A row gives the roles of Ann, Bob and Eve, then who is reminded. When Bob comes and Eve
// declines, Ann and Bob meet. When Bob declines and Eve has not answered, Ann has nobody to count
// on and is not reminded either.
test.each([
  ["requestor", "attendee", "declined", ["ann", "bob"]],
  ["requestor", "declined", "unresponded", []],
  ["requestor", "canceled", "attendee", ["ann", "eve"]],
  // Whoever may come meets who does; nobody can count on them.
  ["requestor", "tentative", "unresponded", ["bob"]],
] as const)(
  "of a private meeting those are reminded who meet somebody: %s, %s, %s",
  (anns, bobs, eves, expected) => {
    const { communityId, ann, bob, eve, as } = testEvent();
    const reminds = { $set: { isPrivateMeetingsReminderEnabled: true } };
    getCollection("communities").update(communityId, reminds, { noHooks: true });
    const startsAt = new Date(Date.now() + 10 * 60_000);
    const _peopleRoles = as({ [ann]: anns, [bob]: "unresponded", [eve]: "unresponded" });
    const meetingId = meetings.insert({
      communityId,
      isPrivate: true,
      name: "Coffee",
      startsAt,
      _peopleRoles,
    });
    // The answers are written straight to the table and not through the collection's own update,
    // so that the meeting stays as it was inserted whatever they are.
    for (const [personId, { rolesIds }] of Object.entries(as({ [bob]: bobs, [eve]: eves })))
      getCollection("meetings-memberships").table.update({ meetingId, personId }, { $set: { rolesIds } });
    const people = { ann, bob, eve };
    const reminded = meetings.findMeetingsWithinMaxReminderTime({ isPrivate: true });
    expect(
      reminded.flatMap(({ memberships }) => memberships.map(({ personId }) => personId)).toSorted(),
    ).toEqual(expected.map((name) => people[name]).toSorted());
    // The filter keeps the order Ann, Bob, Eve, in which the rows name people too, so nothing has
    // to be sorted here.
    const again = Object.values(people).filter((id) => isStillReminded({ meetingId, startsAt }, id));
    expect(again).toEqual(expected.map((name) => people[name]));
  },
);
