/*
 * Checks how what members do becomes scores, and how the scores add up on their profiles. Each
 * test sets up its own event through `testGame`, with just the activity rules it needs. The first
 * test writes scores itself; the others write memberships, meetings, profiles, leads or answers
 * and leave the awarding to what follows from those writes. The outcome is read back from the
 * profile's points, so a test covers both the award and the sum.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { outbox } from "korvessa-platform/jobs/outbox";
import { randomId } from "korvessa-platform/random";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { fakeVideoService } from "korvessa-collections/collections/meetings/testing/video-service";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { expect, onTestFinished, test, vi } from "vitest";

const { ATTENDEE, REQUESTOR, UNRESPONDED } = ROLES_KEYS;
const scores = getCollection("games-scores");
const profiles = getCollection("people-profiles");
const meetings = getCollection("meetings");
const memberships = getCollection("meetings-memberships");

/** An event with a game. Each activity has a label, as the schema wants it. */
function testGame(rules: Readonly<Record<string, Fields>>) {
  const event = testEvent([COMMUNITY_FEATURES.GAMIFICATION.value, COMMUNITY_FEATURES.MEETINGS_ZEMLO.value]);
  const { communityId } = event;
  // The label comes first in the spread, so a rule that brings its own label keeps it.
  const activityRules = Object.fromEntries(
    Object.entries(rules).map(([key, rule]) => [key, { label: key, ...rule }]),
  );
  getCollection("communities").update(
    communityId,
    { $set: { gameSettings: { activityRules } } },
    { noHooks: true },
  );
  // Adds helpers to what the event already offers. They close over its `communityId`, so whatever
  // they read or write stays within this event.
  return {
    ...event,
    // Reads the profile anew at each call, so it can be asked before and after a write. A missing
    // profile or missing points count as 0.
    pointsOf: (personId: string) => profiles.findOne({ personId, communityId })?.points ?? 0,
    // The given fields come last and win over the defaults, which is how a test makes a meeting
    // private.
    session: (fields: Fields = {}) =>
      meetings.insert({ communityId, name: "Talk", startsAt: at(1, "10:00"), duration: 30, ...fields }),
    // Joining twice finds the same membership again instead of adding a second. The selector is
    // returned so that a test can remove exactly this membership.
    join: (personId: string, meetingId: string) => {
      const selector = { personId, meetingId, communityId };
      memberships.upsert(selector, { $set: selector });
      return selector;
    },
  };
}

test("a profile has the sum of its scores", () => {
  const { communityId, ann, bob, pointsOf } = testGame({});
  const give = (personId: string, points: number) =>
    scores.insert({
      profileId: profiles.findOne({ personId, communityId })?._id,
      communityId,
      activity: "JOIN_MEETING",
      points,
    });
  // Keeps the id that `insert` returns, to remove this one score below.
  const first = give(ann, 10);
  give(ann, 5);
  give(bob, 2997);
  expect([pointsOf(ann), pointsOf(bob)]).toEqual([15, 2997]);
  // Removal by id takes back just that award: 15 - 10 = 5 for ann, while bob keeps his 2997.
  scores.remove(first);
  expect([pointsOf(ann), pointsOf(bob)]).toEqual([5, 2997]);
  // One removal that spans two profiles: each must lose its own sum, 5 and 2997, and not the total
  // of both.
  scores.remove({ communityId });
  expect([pointsOf(ann), pointsOf(bob)]).toEqual([0, 0]);
});

test("members earn points for sessions: once, or for each of them", () => {
  const { ann, bob, communityId, pointsOf, session, join } = testGame({
    JOIN_MEETING: { points: 20, awardFrequency: "EVERYTIME", multiplier: 3 },
  });
  const talk = session();
  const membership = join(ann, talk);
  // 20 points times the multiplier of 3.
  expect(pointsOf(ann)).toBe(60);
  expect(scores.findOne({ communityId })).toMatchObject({ multiplier: 3, refIds: { meetingId: talk } });
  // Leaving and joining again must not pay twice for the same meeting, even with EVERYTIME. The
  // points also stay when the membership goes.
  memberships.remove(membership);
  join(ann, talk);
  expect(pointsOf(ann)).toBe(60);
  // Another meeting does count again: 60 + 60 = 120.
  join(ann, session());
  expect(pointsOf(ann)).toBe(120);

  // The dotted path replaces the frequency alone; points and multiplier stay, so one award is
  // still worth 60.
  const once = { "gameSettings.activityRules.JOIN_MEETING.awardFrequency": "ONCE" };
  getCollection("communities").update(communityId, { $set: once }, { noHooks: true });
  // Three meetings, one award. Bob starts here without any points, so ann's earlier awards don't
  // use up his.
  for (const meetingId of [talk, session(), session()]) join(bob, meetingId);
  expect(pointsOf(bob)).toBe(60);
});

test("who asks for a private meeting and who accepts earn points; who only changes nothing does not", () => {
  const rule = { points: 5, awardFrequency: "EVERYTIME" };
  const { communityId, ann, bob, as, rolesIds, pointsOf, session } = testGame({
    JOIN_MEETING: rule,
    REQUEST_PRIVATE_MEETING: rule,
    ACCEPT_PRIVATE_MEETING: { ...rule, points: 7 },
  });
  const people = as({ [ann]: REQUESTOR, [bob]: UNRESPONDED });
  // The meeting brings its memberships along through `_peopleRoles`; the updates below rely on
  // them being there.
  const meetingId = session({ isPrivate: true, _peopleRoles: people });
  const ofAnn = { personId: ann, meetingId, communityId };
  // Changes the position but no role, so ann stays at the 5 points for her request.
  memberships.update(ofAnn, { $set: { position: 3 } });
  expect([pointsOf(ann), pointsOf(bob)]).toEqual([5, 0]);
  // Bob goes from not having responded to attending. He gets the 7 points for accepting and not
  // 12, so the JOIN_MEETING rule adds nothing here.
  memberships.update({ ...ofAnn, personId: bob }, { $set: { rolesIds: rolesIds(ATTENDEE) } });
  expect([pointsOf(ann), pointsOf(bob)]).toEqual([5, 7]);
});

test("who asks for a live meeting earns points once the video service has taken it", async () => {
  const rule = { points: 5, awardFrequency: "EVERYTIME" };
  const { ann, as, pointsOf, session } = testGame({ REQUEST_PRIVATE_MEETING: rule });
  const video = fakeVideoService();
  outbox.start();
  // Each call asks for a new meeting, so the second attempt doesn't lean on anything from the
  // first.
  const ask = () =>
    outbox.during(() =>
      session({ isPrivate: true, enabledForZEMLO: true, _peopleRoles: as({ [ann]: REQUESTOR }) }),
    );
  // Only the next creation fails; the one after it goes through.
  video.failOnce("create");
  await expect(ask()).rejects.toThrow("Please try again later");
  expect(pointsOf(ann)).toBe(0);
  await ask();
  // 5 and not 10: the failed request hasn't earned anything belatedly.
  expect(pointsOf(ann)).toBe(5);
});

test("a picture and a question to an exhibitor earn points", () => {
  const { communityId, ann, bob, pointsOf } = testGame({
    ADD_PROFILE_PICTURE: { points: 1, awardFrequency: "EVERYTIME" },
    REQUEST_INFORMATION: { points: 10 },
  });
  const picture = { url: "https://pictures.test/ann.png" };
  // Sets the same picture twice. The second write changes nothing and so earns nothing, in spite
  // of EVERYTIME.
  for (let times = 0; times < 2; times++)
    profiles.update({ personId: ann, communityId }, { $set: { picture } });
  expect(pointsOf(ann)).toBe(1);

  // Both contacts use this one selector, so the second adds an interaction to the same lead.
  const lead = { personId: bob, communityId, organizationId: randomId() };
  const contact = (type: string) =>
    getCollection("leads").upsert(lead, { $set: { type: "ACTIVE" }, $push: { interactions: { type } } });
  // A visit alone earns nothing; only the REQUEST interaction does.
  contact("VISIT");
  expect(pointsOf(bob)).toBe(0);
  contact("REQUEST");
  expect(pointsOf(bob)).toBe(10);
});

test("when very many earn points at the same time, they get them a little later", async () => {
  // All within one second, however long it takes.
  vi.useFakeTimers({ toFake: ["performance"] });
  // Gives the real clock back even when an expectation fails, so that later tests don't run with
  // the fake one.
  onTestFinished(() => void vi.useRealTimers());
  const { communityId, ann, pointsOf } = testGame({
    ANSWER_SURVEY: { points: 1, awardFrequency: "EVERYTIME" },
  });
  // New ids at each call make every answer one of its own, worth 1 point.
  const answer = () => ({
    communityId,
    personId: ann,
    surveyId: randomId(),
    surveyInstanceId: randomId(),
    answersByAttributeKey: {},
  });
  for (let times = 0; times < 80; times++) getCollection("surveys-answers").insert(answer());
  // Right after the loop some of the 80 awards are still due. The wait below shows that they are
  // put off, not lost.
  expect(pointsOf(ann)).toBeLessThan(80);
  await vi.waitFor(() => expect(pointsOf(ann)).toBe(80));
});

test("a game that fails keeps nobody from what they do", () => {
  const { communityId, ann, pointsOf, session, join } = testGame({ JOIN_MEETING: { points: 5 } });
  const warn = vi.spyOn(console, "warn").mockReturnValue(undefined);
  // Only the next insert of a score throws; later ones reach the real method.
  vi.spyOn(scores, "insert").mockImplementationOnce(() => {
    throw new Error("No room for more points");
  });
  join(ann, session());
  // The membership is there although its award failed: the error ends in a warning and doesn't
  // reach whoever joined.
  expect(memberships.find({ personId: ann, communityId }).count()).toBe(1);
  expect(pointsOf(ann)).toBe(0);
  expect(warn).toHaveBeenCalledWith("Error awarding points", expect.any(Error));
});
