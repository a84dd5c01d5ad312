/*
 * Checks what a scan at a meeting does to memberships, counts and credits, by calling checkIn on
 * the real collections and reading back what they hold. Each test starts from a new event in which
 * attendees may add meetings to their agenda. A test creates a meeting with session, sends people
 * through scan, and then compares the answer with the stored records. Credits are looked at in two
 * places, as single records and as the total on a person's profile. Work that is left to a job is
 * run by hand within the test.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { jobHandlers } from "korvessa-platform/jobs/handlers";
import { Job } from "korvessa-platform/jobs/job";
import "korvessa-collections/jobs";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { CRUD, GROUPS, SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { beforeEach, expect, test, vi } from "vitest";

const meetings = getCollection("meetings");
const memberships = getCollection("meetings-memberships");
const credits = getCollection("ceu-credits");

/**
 * Replaced before each test, so the helpers below read it when they are called and never keep a
 * copy.
 */
let event: ReturnType<typeof testEvent>;
beforeEach(() => {
  event = testEvent();
  const { communityId } = event;
  // Check-ins that create a membership depend on this permission: the last test takes it away and
  // gets "permission-denied".
  getCollection("permissions").createWithRoles({
    communityId,
    source: SOURCE_ROLES.ATTENDEE,
    can: [CRUD.CREATE],
    target: TARGET_ROLES.MEETINGS_MEMBERSHIP,
    group: GROUPS.MEETINGS,
  });
});

/**
 * The given fields are spread last, so a test can override the defaults, such as startsAt for a
 * session in the past.
 */
const session = (fields: object): string =>
  meetings.insert({
    communityId: event.communityId,
    name: "Keynote",
    startsAt: at(1, "09:00"),
    duration: 60,
    ...fields,
  });

/**
 * Reads the profile anew at each call, so the totals are current, and throws if there is none, so
 * a wrong id can't pass for a person without credits.
 */
const profileOf = (personId: string) => {
  const profile = getCollection("people-profiles").findOne({ personId, communityId: event.communityId });
  if (!profile) throw new Error("Nobody is there");
  return profile;
};

/** The person reads the room's code, or somebody at the door reads their badge. */
function scan(
  meetingId: string,
  personId: string,
  {
    by = personId,
    isForceCheckIn = false,
    isEntering,
    read,
  }: { by?: string; isForceCheckIn?: boolean; isEntering?: boolean; read?: Date } = {},
) {
  // The meeting is fetched for every scan, so checkIn gets the counts that earlier scans have
  // left.
  const meeting = meetings.findOne(meetingId);
  if (!meeting) throw new Error("There is no meeting");
  const { communityId } = event;
  const interactionProfile = profileOf(by);
  // Leaving out "by" makes it a scan of one's own. With it, the acting profile belongs to the
  // person at the door, while the name stays that of the person scanned.
  const isSelfCheckIn = by === personId;
  const personFullName = profileOf(personId).getFullName();
  const who = { personId, personFullName, interactionProfile, isSelfCheckIn };
  return memberships.checkIn({ ...who, meeting, communityId, isForceCheckIn, isEntering, at: read });
}

test("a member comes, gets the credits, and leaves", () => {
  const { ann, bob } = event;
  const id = session({ ceuCredit: 2 });
  expect(scan(id, ann)).toEqual({
    isFastScan: true,
    pathToRedirect: `/meetings/${id}`,
    fastScanMessage: 'You are checked-in into "Keynote".',
  });
  // A scan right after the first is taken as a repetition: it neither checks Ann out nor counts
  // again, as the next assertion shows.
  expect(scan(id, ann, { by: bob })).toMatchObject({
    pathToRedirect: false,
    fastScanMessage: 'Ann Test is already checked-in into "Keynote".',
  });
  expect(meetings.findOne(id)).toMatchObject({ membershipsCount: 1, checkInsCount: 1 });

  // An hour passes. Only Date is faked, so timers and promises go on working as usual.
  vi.useFakeTimers({ now: Date.now() + 3_600_000, toFake: ["Date"] });
  // Who comes back to a live meeting after a break does not leave it.
  scan(id, ann, { isEntering: true });
  // The field may not be there before anybody has left, hence the fallback to 0.
  expect(meetings.findOne(id)?.checkOutsCount ?? 0).toBe(0);
  // The same moment without isEntering counts as leaving, which shows that the flag made the
  // difference.
  expect(scan(id, ann, { by: bob })).toMatchObject({ fastScanMessage: 'Ann Test checked-out of "Keynote".' });
  vi.useRealTimers();
  expect(meetings.findOne(id)).toMatchObject({ checkInsCount: 1, checkOutsCount: 1 });
  expect(memberships.findOne({ personId: ann })).toMatchObject({
    checkedInByPersonId: ann,
    checkedOutByPersonId: bob,
  });

  expect(credits.find({}).fetch()).toMatchObject([{ personId: ann, meetingId: id, credits: 2 }]);
  // A new amount replaces the old one for those who have it: the total is 5, not 2 + 5.
  meetings.update(id, { $set: { ceuCredit: 5 } });
  expect(profileOf(ann).ceuCredits).toBe(5);
  // A credit from elsewhere, with Bob's id standing in as another meeting's. When the membership
  // goes, the 5 of this session go with it and the other 1 remains.
  credits.insert({ personId: ann, meetingId: bob, communityId: event.communityId, credits: 1 });
  memberships.remove({ meetingId: id, personId: ann });
  expect(profileOf(ann).ceuCredits).toBe(1);
});

test("what doors have scanned without a connection tells who has come, and when the first time was", () => {
  const { ann, bob } = event;
  const id = session({});
  const ago = (minutes: number) => new Date(Date.now() - minutes * 60_000);
  // The scans arrive out of order. The earliest is the third, from 90 minutes ago, so scans[2] is
  // the expected time of arrival.
  const scans = [30, 20, 90, 60].map(ago);
  for (const read of scans) scan(id, ann, { by: bob, isForceCheckIn: true, read });
  const seat = memberships.findOne({ meetingId: id, personId: ann });
  // From the first scan to the last lie 70 minutes, more than the hour after which a live scan
  // checked Ann out above, and still these count as no departure.
  expect([seat?.checkedInAt, seat?.checkedOutAt]).toEqual([scans[2], undefined]);
  expect(meetings.findOne(id)).toMatchObject({ checkInsCount: 1 });
});

test("credits that a session gets or loses later reach those who were there", async () => {
  const { ann, bob } = event;
  const id = session({});
  scan(id, ann);
  // A session with credits that nobody attends: no credit may come from it.
  session({ ceuCredit: 1 });
  // Both now have a seat, but only Ann was scanned. Bob is there to show that a seat alone earns
  // nothing.
  meetings.update(id, { $set: { _peopleRoles: event.as({ [ann]: "attendee", [bob]: "attendee" }) } });
  const jobs = getCollection("jobs");
  // Runs the handlers of the stored jobs directly, so the test can await the outcome without a
  // worker.
  const giveCredits = async () => {
    for (const job of jobs.find({ type: "MEETINGS_GIVE_CREDITS" }).fetch())
      await jobHandlers.get(job.type)?.(new Job(jobs, job));
  };
  // Calling off comes before the credits are set, so the job finds a canceled session and must
  // give none.
  meetings.update(id, { $set: { canceledAt: new Date() } });
  meetings.update(id, { $set: { ceuCredit: 3 } });
  await giveCredits();
  expect(credits.find({}).count()).toBe(0);
  meetings.update(id, { $unset: { canceledAt: "" } });
  await giveCredits();
  // Once the session takes place again, the 3 credits reach Ann, who was there, and Bob stays at
  // 0.
  expect([ann, bob].map((person) => profileOf(person).ceuCredits ?? 0)).toEqual([3, 0]);
  // Taking credits away needs no job here: the total and the records are checked straight after
  // the update.
  meetings.update(id, { $set: { ceuCredit: 0 } });
  expect(profileOf(ann).ceuCredits).toBe(0);
  expect(credits.find({}).count()).toBe(0);
});

test("nobody checks themselves in at what was called off, or is over and kept for those who took part, but they leave", () => {
  const { communityId, ann, bob, eve } = event;
  const calledOff = session({ canceledAt: new Date() });
  expect(() => scan(calledOff, ann)).toThrow("This session has been canceled.");
  // Months count from 0, so this is the first of February 2020, long over. Ann still gets in,
  // because the community does not yet restrict what is left behind.
  const id = session({ startsAt: new Date(2020, 1) });
  scan(id, ann);
  const restricted = { restrictContentAfterMeeting: true };
  // Sets the flag without running the hooks of the community's collection.
  getCollection("communities").update(communityId, { $set: restricted }, { noHooks: true });
  expect(() => scan(id, bob)).toThrow("This session is over. Nobody can join it any more.");
  // Ann has a membership from before, so the refusal that met Bob as a newcomer doesn't apply to
  // her.
  expect(scan(id, ann)).toMatchObject({ isFastScan: true });
  scan(id, eve, { by: bob, isForceCheckIn: true });
  // Eve was let in by force from the door, while Bob's refused attempt has left no membership.
  expect(memberships.find({ meetingId: id }).map(({ personId }) => personId)).toEqual([ann, eve]);
});

test("who has no seat comes in when somebody at the door decides so", () => {
  const { communityId, ann, bob, eve, rolesIds } = event;
  const id = session({ capacity: 1, ceuCredit: 1 });
  const outcome = { isMeetingOverCapacity: false, isMissingMembership: true };
  // Somebody else scans Ann, who has no membership, so the answer only reports that and leaves the
  // decision to the door.
  expect(scan(id, ann, { by: bob })).toEqual(outcome);
  expect(scan(id, ann)).toMatchObject({ isFastScan: true });
  expect(scan(id, eve, { by: bob })).toEqual({ ...outcome, isMeetingOverCapacity: true });
  // With Ann inside, the capacity of 1 is used up. Eve scans for herself, so there is nobody to
  // ask and she is refused outright.
  expect(() => scan(id, eve)).toThrow('"Keynote" is already full.');
  // Neither the open questions nor the refusal has written anything: the one membership is Ann's.
  expect(memberships.find({}).count()).toBe(1);
  scan(id, eve, { by: bob, isForceCheckIn: true });
  // Force goes beyond the capacity: 2 members in a session for 1.
  expect(meetings.findOne(id)).toMatchObject({ membershipsCount: 2, checkInsCount: 2 });
  // Nobody has to decide about those who are inside.
  expect(scan(id, eve, { by: bob })).toMatchObject({ isFastScan: true });

  const full = session({ capacity: 1, enabledForWaitList: true });
  for (const personId of [ann, eve]) memberships.insert({ meetingId: full, personId, communityId });
  // Eve was second in a session for one, so she is on the wait list: she has a membership but no
  // seat, and the door is asked about capacity alone.
  expect(scan(full, eve, { by: bob })).toEqual({ isMeetingOverCapacity: true, isMissingMembership: false });
  expect(scan(full, ann, { by: bob })).toMatchObject({ isFastScan: true });
  scan(full, eve, { by: bob, isForceCheckIn: true });
  // Forcing the check-in turns her place on the wait list into a seat.
  expect(memberships.findOne({ meetingId: full, personId: eve })?.isWaitListed).toBe(false);

  // Whoever may not put the meeting on an agenda lets nobody in.
  getCollection("permissions").remove({ communityId });
  expect(() => scan(id, bob, { by: eve, isForceCheckIn: true })).toThrow("permission-denied");
  expect(memberships.findOne({ personId: bob })).toBeUndefined();

  // Those on the stage earn nothing.
  const speaker = { meetingId: id, personId: bob, communityId, rolesIds: rolesIds(ROLES_KEYS.SPEAKER) };
  // Inserted directly, because without the permission a check-in could no longer create it. With
  // the membership in place, the forced scan by Eve goes through.
  memberships.insert(speaker);
  scan(id, bob, { by: eve, isForceCheckIn: true });
  expect(credits.find({ personId: bob }).count()).toBe(0);
});
