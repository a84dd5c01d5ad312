/*
 * Runs the survey methods and publications against one test event, as people with different
 * standing. The event, its people and two talks are set up once and shared, while surveys,
 * answers, questions and choices are emptied before each test. Tests save a poll through the
 * upsert method, read the stored documents back for ids and generated question names, then call
 * further methods with them. A refused call yields its error code as the result, which is why
 * refusals are compared with toBe instead of caught.
 */
import { afterAll, beforeEach, expect, test } from "vitest";
import "korvessa-api/api/surveys/methods/answer";
import "korvessa-api/api/surveys/methods/delete";
import "korvessa-api/api/surveys/methods/destroy-answers";
import "korvessa-api/api/surveys/methods/move";
import "korvessa-api/api/surveys/methods/toggle-is-closed";
import "korvessa-api/api/surveys/methods/upsert";
import "korvessa-api/api/surveys/methods/written-answers";
import "korvessa-api/publications/surveys/surveys";
import "korvessa-api/api/offline/methods/bulk-fetchers/documents";
import { evaluateSessions } from "korvessa-collections/collections/surveys/evaluation";
import { type Role, TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { stringify } from "korvessa-platform/ejson";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

const event = await TestEvent.start();
afterAll(() => event.stop());
event.openToAll();
// Without this rule nobody could vote. One test below withdraws it and puts it back.
event.allow({ can: CRUD.CREATE, target: TARGET_ROLES.POLL_ANSWER, group: GROUPS.POLLS });

const C = COLLECTIONS_NAMES;
const { communityId, people } = event;
const { member, otherMember } = people;

/** The member speaks at the first meeting, the other one at the second. */
const speaker = event.store(C.MEETINGS_ROLES, { communityId, name: "Speaker" });
/**
 * Creates a meeting whose single membership makes the given person its speaker, which is what lets
 * them edit polls there. Extra fields can override the defaults, as the private meeting below
 * does.
 */
const talkOf = ({ personId }: Readonly<{ personId: string }>, fields: object = {}): string => {
  const meetingId = event.store(C.MEETINGS, { communityId, name: "Talk", ...fields });
  event.store(C.MEETINGS_MEMBERSHIPS, { communityId, meetingId, personId, rolesIds: [speaker] });
  return meetingId;
};
const [talk, otherTalk] = [talkOf(member), talkOf(otherMember)];

/**
 * Bound because it is used detached from the event.
 */
const call = event.call.bind(event);
const surveys = () => getCollection(C.SURVEYS).find({}).fetch();
/**
 * Sorted by position, so that the order of the array shows the effect of a move.
 */
const instances = () =>
  getCollection(C.SURVEYS_INSTANCES)
    .find({}, { sort: { position: 1 } })
    .fetch();
const answers = () => getCollection(C.SURVEYS_ANSWERS).find({}).fetch();
const questions = () => getCollection(C.PROFILES_ATTRIBUTES).find({}).fetch();

const at = (entityId: string) => ({ entityId, entityCollectionName: C.MEETINGS });
const freeText = { label: "Which?", type: "String", resultType: "LIST" };
const choice = { label: "Which?", type: "Labels", resultType: "COUNTS" };
/**
 * Whatever is passed in more replaces a whole top-level part and is not merged into it: a test
 * that gives surveyInstance has to repeat the place. The key 0 in labelsByAttribute is the index
 * of the new question in attributes.
 */
const poll = (entityId: string, more: object = {}) => ({
  survey: { name: "Poll", type: "poll" },
  attributes: [choice],
  labelsByAttribute: {
    0: [
      { name: "Cranes", color: "#ff0000" },
      { name: "Ships", color: "#00ff00" },
    ],
  },
  surveyInstance: at(entityId),
  ...more,
});
const save = (role: Role, argument: object) => call(role, "surveys/surveys#upsert", argument);

// Meetings, roles and permissions are not emptied, so a test that changes one of these has to
// restore it if later tests rely on it.
beforeEach(() => {
  for (const name of [
    C.SURVEYS,
    C.SURVEYS_INSTANCES,
    C.SURVEYS_ANSWERS,
    C.PROFILES_ATTRIBUTES,
    C.LABELS,
    C.LABEL_SETS,
  ])
    getCollection(name).table.remove({});
});

test("a speaker asks their audience, closes the poll and takes it away", async () => {
  const summary = { forged: {} };
  // Of these fields the first alone may be decided by whoever saves. The others must not reach the
  // stored instance, which keeps a count of 0 and the community of the event.
  const hidden = { onlySpeakersCanViewResults: true, summary, answersCount: 99, communityId: "elsewhere" };
  await save("member", poll(talk, { surveyInstance: { ...at(talk), ...hidden } }));
  // A second poll at the same talk gives the move below something to change places with.
  await save("member", poll(talk));
  const [first, second] = instances();
  expect(first).toMatchObject({
    ...at(talk),
    communityId,
    onlySpeakersCanViewResults: true,
    answersCount: 0,
  });
  expect(first?.summary).not.toHaveProperty("forged");

  const surveyInstanceId = first?._id;
  // Of two instances, position 1 is the last, so the first one ends up behind the second.
  await call("member", "surveys/surveysInstances#move", { surveyInstanceId, position: 1 });
  expect(instances().map(({ _id }) => _id)).toEqual([second?._id, first?._id]);

  const [offered] = getCollection(C.LABELS).find({}).fetch();
  const name = surveys()[0]?.getAttributes()[0]?.name ?? "";
  const vote = { surveyInstanceId, answersByAttributeKey: { [name]: [offered?._id] } };
  const turn = (to: object = {}) =>
    call("member", "surveys/surveys#toggleIsClosed", { surveyInstanceId, ...to });
  // Two colleagues close it in the same moment.
  await Promise.all([turn({ isClosed: true }), turn({ isClosed: true })]);
  expect(await call("staff", "surveys/surveysInstances#answer", vote)).toBe("not-allowed");
  // With no wanted state given the present one is inverted: closed becomes open, and the vote
  // refused above is now accepted.
  await turn();
  // The argument of toBe is evaluated after the awaited call, so answers() already holds the new
  // vote.
  expect(await call("staff", "surveys/surveysInstances#answer", vote)).toBe(answers()[0]?._id);
  expect(answers()).toMatchObject([
    { personId: people.staff.personId, answersByAttributeKey: vote.answersByAttributeKey },
  ]);

  await call("member", "surveys/surveys#delete", { surveyInstanceId });
  // Two surveys with an instance each were saved. Deleting by one instance takes its survey along
  // and leaves the other pair.
  expect([surveys().length, instances().length]).toEqual([1, 1]);
});

test("only those vote whom the community's rules let", async () => {
  await save("member", poll(talk));
  const rule = getCollection(C.PERMISSIONS).findOne({ group: GROUPS.POLLS })?._id ?? "";
  const chosen = getCollection(C.LABELS).findOne({})?._id;
  const answersByAttributeKey = { [surveys()[0]?.getAttributes()[0]?.name ?? ""]: [chosen] };
  const vote = { surveyInstanceId: instances()[0]?._id, answersByAttributeKey };
  event.change(C.PERMISSIONS, rule, { customRemovedAt: new Date() });
  expect(await call("staff", "surveys/surveysInstances#answer", vote)).toBe("permission-denied");
  // The rule is shared by the whole file, so it has to be valid again for the tests that follow.
  event.change(C.PERMISSIONS, rule, { customRemovedAt: null });
  expect(await call("staff", "surveys/surveysInstances#answer", vote)).toBe(answers()[0]?._id);
});

test("administrators edit the polls of every session, its audience none", async () => {
  // Staff hold no role at the talk, so they stand for its audience here.
  expect(await save("staff", poll(talk))).toBe("not-allowed");
  // A successful save answers nothing: the method does not pass on the survey's id.
  expect(await save("administrator", poll(talk))).toBeUndefined();
  expect(instances()).toMatchObject([at(talk)]);
});

test("who edits one survey reaches no other one, nor its questions and choices", async () => {
  await save("member", poll(talk));
  await save("otherMember", poll(otherTalk));
  const [own, other] = surveys();
  const [ownQuestion, question] = questions();
  const label = getCollection(C.LABELS).findOne({ labelSetId: question?.labelSetId });
  const edited = { survey: { ...poll(talk).survey, _id: own?._id, name: "Renamed" } };
  // Taken over all three collections, so the comparison after the loop also notices a refused call
  // that has written a part of its changes.
  const stored = () => [surveys(), questions(), getCollection(C.LABELS).find({}).fetch()];
  const before = stored();
  // Each entry reaches for something of the other speaker: their survey, their question, one of
  // their choices, their set of choices through a new label, and their talk as the place. The
  // middle three keep the member's own survey id, so that the borrowed part alone is the reason
  // for refusal.
  for (const forged of [
    { survey: { name: "Taken over", _id: other?._id } },
    { ...edited, attributes: [{ ...choice, _id: question?._id }] },
    { ...edited, labelsByAttribute: { 0: [{ _id: label?._id, name: "Taken over" }] } },
    { ...edited, labelsByAttribute: { 0: [{ labelSetId: question?.labelSetId, name: "Taken over" }] } },
    { surveyInstance: at(otherTalk) },
  ])
    expect(await save("member", poll(talk, forged))).toBe("not-allowed");
  expect(stored()).toEqual(before);

  const { _id } = ownQuestion ?? {};
  const choices = getCollection(C.LABELS).find({ labelSetId: ownQuestion?.labelSetId }).documents();
  // A question that is already stored has its choices listed under its id, where a new one uses
  // its index.
  const labelsByAttribute = { [String(_id)]: choices };
  await save("member", poll(talk, { ...edited, attributes: [{ ...choice, _id }], labelsByAttribute }));
  // Still two questions in all: sending the id has updated the member's question and not added
  // another.
  expect([surveys().map(({ name }) => name), questions().length]).toEqual([["Renamed", "Poll"], 2]);
});

test("what members write is agreed with, hidden and removed by those who may", async () => {
  await save("member", poll(talk, { attributes: [freeText], labelsByAttribute: {} }));
  const surveyInstanceId = instances()[0]?._id ?? "";
  const questionName = surveys()[0]?.getAttributes()[0]?.name ?? "";
  const write = (text: string) =>
    call("staff", "surveys/surveysInstances#answer", {
      surveyInstanceId,
      answersByAttributeKey: { [questionName]: { text } },
    });
  await write("Cranes");
  const { personId } = people.staff;
  const written = { surveyInstanceId, questionName, answerText: "Cranes", personId };
  const change = (role: Role, method: string, more = {}) =>
    call(role, `surveys/surveysAnswer#${method}ByQuestionAnswer`, { ...written, ...more });
  // Reads the entry anew at each use, because the calls in between change it.
  const stored = () => answers()[0]?.answersByAttributeKey[questionName];

  await change("otherMember", "toggleUpVote");
  expect(stored()).toMatchObject({ peopleIdsUpVoted: [otherMember.personId] });
  // Takes the vote back. The empty peopleIdsUpVoted expected further down is the proof.
  await change("otherMember", "toggleUpVote");
  expect(await change("otherMember", "changeVisibility", { isHidden: true })).toBe("not-allowed");
  await change("member", "changeVisibility", { isHidden: true });
  expect(stored()).toMatchObject({ isHidden: true, peopleIdsUpVoted: [] });
  // Once hidden, the text still reaches the speaker and the administrator. Staff are in the list
  // because they wrote it, and they no longer receive it either.
  for (const role of ["member", "administrator", "otherMember", "staff"] as const) {
    const client = await event.connect(role);
    await client.subscribe("surveys/surveysInstances#byId", { communityId, id: surveyInstanceId });
    // The whole document is searched as text, so the answer would be found in whichever field it
    // came along.
    const received = stringify(client.documents(C.SURVEYS_INSTANCES));
    expect(received.includes("Cranes"), role).toBe(role === "member" || role === "administrator");
  }
  expect(await change("otherMember", "remove")).toBe("not-allowed");
  await change("member", "remove");
  // The removed text was all this answer held, and the answer itself is gone with it.
  expect(answers()).toEqual([]);

  // Two texts by the same person are kept as two answers, which allows one to be destroyed by its
  // id while the other stays.
  await write("Ships");
  await write("Boats");
  const [ships, boats] = answers();
  await call("administrator", "surveys/surveysAnswers#destroy", { mode: "partial", ids: [ships?._id] });
  expect(answers()).toMatchObject([{ _id: boats?._id }]);
});

test("the poll of a private meeting is for its members", async () => {
  // The member is the only one with a membership here, so the other member is an outsider to this
  // meeting.
  const lunch = talkOf(member, { isPrivate: true });
  await save("member", poll(lunch, { attributes: [freeText], labelsByAttribute: {} }));
  const name = surveys()[0]?.getAttributes()[0]?.name ?? "";
  const vote = { surveyInstanceId: instances()[0]?._id, answersByAttributeKey: { [name]: { text: "Soup" } } };
  // The outsider is told that there is no such poll, not that they may not answer it.
  expect(await call("otherMember", "surveys/surveysInstances#answer", vote)).toBe("not-found");
  expect(await call("member", "surveys/surveysInstances#answer", vote)).toBe(answers()[0]?._id);
});

test("ratings of a session reach its speakers and the organisers, and nobody changes the questions of all", async () => {
  // Moves the start of the talk into the past before the sessions are evaluated. The rating looked
  // up next is the instance this has made for the talk.
  event.change(C.MEETINGS, talk, { startsAt: new Date(0) });
  evaluateSessions(communityId);
  const rating = getCollection(C.SURVEYS_INSTANCES).findOne({ entityId: talk });
  const surveyInstanceId = rating?._id;
  const answersByAttributeKey = { sessionContentRate: 4, sessionFeedback: { text: "Cranes" } };
  const answer = { surveyInstanceId, answersByAttributeKey };
  expect(await call("staff", "surveys/surveysInstances#answer", answer)).toBe(answers()[0]?._id);

  // The last entry connects without a role.
  for (const role of ["member", "administrator", "otherMember", undefined] as const) {
    const client = await event.connect(role);
    const place = { communityId, ...at(talk) };
    await client.subscribe("surveys/surveysInstances#byEntity", place);
    await client.subscribe("surveys/surveysInstances#byId", { communityId, id: surveyInstanceId });
    // Besides the two subscriptions, the offline fetch is another way to the same data. What all
    // of them deliver is joined into one string and held to the same rule.
    const kept = [C.SURVEYS_INSTANCES, C.SURVEYS_ANSWERS].map((collectionName) =>
      client.call("offline/documents#fetch", { collectionName, communityId }),
    );
    const received = stringify([client.documents(C.SURVEYS_INSTANCES), await Promise.all(kept)]);
    // Shows that the rating did arrive. Without this the checks for absent text would also pass on
    // an empty result.
    expect(received).toContain(surveyInstanceId);
    expect(received.includes("Cranes"), role).toBe(role === "member" || role === "administrator");
    // Holds for the speaker and the administrator too: they read what was written, but not by
    // whom.
    expect(received, role).not.toContain(people.staff.personId);
  }

  const _id = rating?.surveyId;
  // The speaker can neither rename the existing rating survey nor save a new one of that type at
  // their own talk.
  for (const forged of [{ survey: { _id, name: "Mine" } }, { survey: { name: "Mine", type: "evaluation" } }])
    expect(await save("member", poll(talk, forged))).toBe("not-allowed");
  // As a poll it would show its administrators who has answered.
  for (const forged of [
    { survey: { _id, type: "poll" } },
    { survey: { _id }, surveyInstance: { ...at(talk), type: "poll" } },
  ])
    expect(await save("administrator", poll(talk, forged))).toBe("not-allowed");
  // Speaking at the talk, which is enough to close or delete a poll there, is not enough for its
  // rating.
  for (const method of ["surveys/surveys#delete", "surveys/surveys#toggleIsClosed"])
    expect(await call("member", method, { surveyInstanceId })).toBe("not-allowed");
});
