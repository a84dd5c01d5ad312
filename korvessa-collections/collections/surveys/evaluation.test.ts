/*
 * Tests how the rating of an event's sessions is set up, answered and taken away again. ratedEvent
 * makes an event with one talk that has already begun, and returns helpers that add sessions, find
 * the rating of one and answer it. Each test makes its own event and must call evaluateSessions
 * before it rates anything, because a session has no rating until then.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { stringify } from "korvessa-platform/ejson";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import {
  evaluateSessions,
  findEvaluation,
  removeEvaluation,
} from "korvessa-collections/collections/surveys/evaluation";
import { ROLES_KEYS, type RoleKey } from "korvessa-utilities/constants/roles";
import { expect, test } from "vitest";

const { ATTENDEE, SPEAKER } = ROLES_KEYS;
const instances = getCollection("surveys-instances");
const HOUR = 3_600_000;

/** An event that has its sessions rated, and how one that began an hour ago is. */
function ratedEvent() {
  const event = testEvent([]);
  const { communityId, ann, as } = event;
  // The extra fields are spread last, so a test can replace a default such as startsAt or add
  // canceledAt.
  const hold = (people: Readonly<Record<string, RoleKey>>, fields: object = {}): string =>
    getCollection("meetings").insert(
      {
        communityId,
        startsAt: new Date(Date.now() - HOUR),
        duration: 30,
        _peopleRoles: as(people),
        ...fields,
      },
      {},
    );
  const talk = hold({ [ann]: SPEAKER });
  // Other surveys may be asked at the same session, so the rating is picked out by its kind. It is
  // undefined where the session is not rated.
  const ratingOf = (entityId: string) =>
    instances
      .find({ communityId, entityId })
      .fetch()
      .find((instance) => instance.isEvaluation());
  const rate = (personId: string, answersByAttributeKey: object, entityId = talk) =>
    instances.answer({
      communityId,
      personId,
      surveyInstanceId: ratingOf(entityId)?._id ?? "",
      answersByAttributeKey: { ...answersByAttributeKey },
    });
  return { ...event, talk, hold, ratingOf, rate };
}

test("sessions with speakers are rated, also those that come or get their speaker later", () => {
  const { communityId, ann, bob, talk, hold, ratingOf } = ratedEvent();
  const [quiet, lunch] = [
    hold({ [bob]: ATTENDEE }),
    hold({ [ann]: SPEAKER }, { isPrivate: true, startsAt: at(1, "10:00") }),
  ];
  expect(ratingOf(talk)).toBeUndefined();
  // Only the talk counts: quiet has nobody but an attendee, and lunch is private although it has a
  // speaker.
  expect(evaluateSessions(communityId)).toEqual({ all: 1, added: 1 });
  // The talk still counts among all, but assigning finds its instance already there, so none is
  // added.
  expect(evaluateSessions(communityId)).toEqual({ all: 1, added: 0 });
  const isForSpeakers = { onlySpeakersCanViewResults: true, hideFromAttendeesUntilSessionStart: true };
  expect(ratingOf(talk)).toMatchObject({ ...isForSpeakers, position: 0 });
  expect([ratingOf(quiet), ratingOf(lunch)]).toEqual([undefined, undefined]);

  getCollection("meetings").update(quiet, { $set: { _peopleRoles: { [bob]: { rolesIds: [] } } } });
  const membership = getCollection("meetings-memberships").findOne({ meetingId: quiet, personId: bob });
  const speaker = getCollection("meetings-roles").findOne({ communityId, key: SPEAKER })?._id;
  // The speaker's role is written on the membership itself, and the rating has to follow without
  // another call of evaluateSessions.
  getCollection("meetings-memberships").update(membership?._id ?? "", { $set: { rolesIds: [speaker] } });
  expect(ratingOf(quiet)).toMatchObject(isForSpeakers);

  // An agenda may be taken out as a whole, and come anew.
  getCollection("meetings").remove({ communityId });
  // The survey has to outlast its last session, since nothing here sets it up again before the new
  // talk comes.
  expect(ratingOf(hold({ [ann]: SPEAKER }))).toMatchObject(isForSpeakers);
});

test("members rate once, change it and leave questions out, and the results name nobody", () => {
  const { communityId, ann, bob, eve, talk, hold, ratingOf, rate } = ratedEvent();
  const later = hold({ [ann]: SPEAKER }, { startsAt: at(1, "10:00") });
  const canceled = hold({ [ann]: SPEAKER }, { canceledAt: new Date() });
  evaluateSessions(communityId);
  const text = { sessionFeedback: { text: "Great" } };
  rate(bob, { sessionContentRate: 2, ...text });
  rate(eve, { sessionContentRate: 4, sessionSpeakersRate: 5, ...text });
  rate(bob, { sessionContentRate: 3, ...text });
  // expect.fail throws, so a missing rating ends the test here and the lines below can rely on
  // one.
  const { summary, ...rating } = ratingOf(talk) ?? expect.fail();
  expect(rating).toMatchObject({ answersCount: 2 });
  // Bob's 3 replaces his 2, so the average is (3 + 4) / 2 = 3.5 from two answers. Had both of his
  // counted, it would be 3 from three. Only eve rated the speakers, hence the one answer there.
  expect(summary).toMatchObject({
    sessionContentRate: { average: 3.5 },
    sessionSpeakersRate: { answersCount: 1 },
    sessionFeedback: { answers: [{ text: "Great" }, { text: "Great" }] },
  });
  // Searches the whole summary as text, wherever an id might stand. In an evaluation the id of the
  // answer takes the place of its author's.
  expect([bob, eve].some((personId) => stringify(summary).includes(personId))).toBe(false);

  expect(() => rate(eve, {})).toThrow("Answer required");
  expect(() => rate(ann, { sessionContentRate: 5 })).toThrow("gives none");
  // A survey that is hidden from somebody gives the same error as one that doesn't exist.
  for (const session of [later, canceled])
    expect(() => rate(bob, { sessionContentRate: 5 }, session)).toThrow("could not be found");
  // A speaker who tries out who has written something learns nothing.
  const guess = { communityId, surveyInstanceId: ratingOf(talk)?._id ?? "", questionName: "sessionFeedback" };
  // Bob has written this text and ann has not, yet both guesses must end in the same error.
  for (const personId of [ann, bob])
    expect(() =>
      instances.toggleUpVote({ ...guess, answerText: "Great", personId, callerPersonId: ann }),
    ).toThrow("not authorized");
});

test("ratings are taken away from all sessions, and polls stay", () => {
  const { communityId, ann, talk, hold, ratingOf } = ratedEvent();
  hold({ [ann]: SPEAKER });
  evaluateSessions(communityId);
  removeEvaluation(findEvaluation(communityId) ?? expect.fail());
  expect([findEvaluation(communityId), ratingOf(talk)]).toEqual([undefined, undefined]);
  // removeEvaluation goes by the survey's id, so instances of other surveys in the community are
  // left.
  expect(instances.find({ communityId }).count()).toBe(2);
  // This looks beyond the one community, so a question left over from another event would fail it
  // too.
  expect(getCollection("profiles-attributes").find({ name: "sessionContentRate" }).count()).toBe(0);
});
