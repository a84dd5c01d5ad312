/*
 * Follows surveys from saving through voting, moderation and recounting to copying and removal,
 * using the real collections. Most tests start from one poll at one session, then act through the
 * collections' methods and read the stored instance or survey again. Two figures have to agree
 * throughout: the results kept on each place, and the total kept on the survey. Where a test
 * writes to a table itself, it does so to set up a state that the methods would not leave behind.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { type Fields, stringify } from "korvessa-platform/ejson";
import { randomId } from "korvessa-platform/random";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { countNewAnswers } from "korvessa-collections/collections/surveys/follow-answers";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { mapValues, omit, range } from "korvessa-vendor/lodash";
import { expect, onTestFinished, test, vi } from "vitest";

const { ATTENDEE, SPEAKER } = ROLES_KEYS;
const surveys = getCollection("surveys");
const instances = getCollection("surveys-instances");
const answers = getCollection("surveys-answers");
const questions = getCollection("profiles-attributes");
const labels = getCollection("labels");

const entityCollectionName = "meetings";
/**
 * Choices made here have no _id, so saving them creates labels. A choice that is already stored is
 * passed with its _id and keeps its label.
 */
const choices = (...names: readonly string[]) => names.map((name) => ({ name }));

/** A session of Ann's that Bob and Eve attend, with a poll about lunch. */
function testPoll(attributes: readonly Fields[] = [{ label: "Lunch?", type: "Labels" }]) {
  // Ann is the speaker, which later lets her moderate and see restricted results; Bob and Eve only
  // attend.
  const event = testEvent([]);
  const { communityId, ann, bob, eve, as } = event;
  const people = as({ [ann]: SPEAKER, [bob]: ATTENDEE, [eve]: ATTENDEE });
  const entityId = getCollection("meetings").insert(
    { communityId, startsAt: at(1, "10:00"), duration: 30, _peopleRoles: people },
    {},
  );
  // With null for the id a new survey is made. The choices are keyed by 0, the position of the
  // question, because a new question has no _id yet; once saved, they are keyed by that _id, as in
  // edited below.
  const { insertedId: surveyId = "" } = surveys.upsertSurvey(null, {
    communityId,
    survey: { name: "Lunch" },
    attributes,
    labelsByAttribute: { 0: choices("Soup", "Salad") },
  });
  const place = { communityId, entityCollectionName, entityId };
  // Answers the number of places newly made, so 1 shows that the survey was not there before.
  expect(surveys.assignToEntity({ ...place, surveysIds: [surveyId] })).toBe(1);
  // A function rather than a value, so that each call reads the results as they are stored at that
  // moment.
  const instance = () => instances.findOne({ surveyId, entityId });
  const surveyInstanceId = instance()?._id ?? "";
  return {
    ...event,
    place,
    surveyId,
    surveyInstanceId,
    instance,
    // Answers and results are keyed by the name of a question, not by its _id or label. Tests read
    // it from the saved survey instead of assuming it.
    names: () =>
      surveys
        .findOne(surveyId)
        ?.getAttributes()
        .map(({ name = "" }) => name) ?? [],
    // What is in more comes last and wins, so a test can add shouldReplaceLastVote or send the
    // vote to another surveyInstanceId.
    vote: (personId: string, answersByAttributeKey: Fields, more: Fields = {}) =>
      instances.answer({ communityId, surveyInstanceId, personId, answersByAttributeKey, ...more }),
    /** The survey as its editor has it open. */
    edited: () => {
      // Questions go back as plain copies of their records, with the offered choices beside them
      // under the question's _id. Saving this unchanged therefore offers the same labels again.
      const attributes = surveys.findOne(surveyId)?.getAttributes() ?? [];
      const offered = attributes.map((question) => [question._id, question.getLabelSetLabels()]);
      return {
        communityId,
        attributes: attributes.map((question) => omit(question, [])),
        labelsByAttribute: Object.fromEntries(offered),
      };
    },
  };
}

// Percentages are shares of the people who answered, not of the choices made. Bob takes soup and
// salad and Eve takes salad: two answers, soup 1 of 2 is 50 percent, salad 2 of 2 is 100.
test.each(["Lunch?", "???", ""])("everybody has one vote on %j, and the results follow it", (label) => {
  const { bob, eve, surveyId, surveyInstanceId, instance, names, vote } = testPoll([
    { label, type: "Labels" },
  ]);
  const [lunch = ""] = names();
  const [soup = "", salad = ""] = labels.find({ name: { $in: ["Soup", "Salad"] } }).map(({ _id }) => _id);
  vote(bob, { [lunch]: [soup, salad] });
  // Neither "constructor" nor the question other is on offer, and both are passed over while the
  // valid salad still counts. The first is also a property that plain objects inherit, so a
  // careless lookup by key would find it.
  vote(eve, { [lunch]: [salad, "constructor"], other: 1 });
  expect(instance()).toMatchObject({
    answersCount: 2,
    summary: { [lunch]: { answersCount: 2, [soup]: { count: 1, percentage: 50 }, [salad]: { count: 1 } } },
  });
  // A second vote replaces the first, and a single id may come without a list. Bob's soup goes
  // from 1 to 0, his salad stays, and there are still two stored answers.
  vote(bob, { [lunch]: salad });
  const results = { answersCount: 2, [soup]: { count: 0 }, [salad]: { count: 2, percentage: 100 } };
  expect(instance()?.summary).toMatchObject({ [lunch]: results });
  expect(answers.find({ surveyInstanceId }).count()).toBe(2);
  // Nothing valid is left of this vote, so it is refused instead of being stored without a choice.
  expect(() => vote(eve, { [lunch]: [randomId()] })).toThrow("Answer required");

  // Taking an answer away corrects both the place and the survey. Eve's salad alone remains.
  answers.remove({ personId: bob, surveyInstanceId });
  expect(instance()).toMatchObject({
    answersCount: 1,
    summary: { [lunch]: { answersCount: 1, [salad]: { count: 1 } } },
  });
  expect(surveys.findOne(surveyId)).toMatchObject({ answersCount: 1, entityCount: 1 });
  // Bob has no answer left here, so this shows that a closed poll also turns down a first vote.
  instances.update(surveyInstanceId, { $set: { isClosed: true } });
  expect(() => vote(bob, { [lunch]: [soup] })).toThrow("This poll is closed.");
});

test("the votes of a large audience are counted together, none of them twice", async () => {
  // All within one second, however long it takes.
  vi.useFakeTimers({ toFake: ["performance"] });
  // Only performance is held still; setTimeout remains real. The clock is given back when the test
  // ends, whether it passes or fails.
  onTestFinished(() => void vi.useRealTimers());
  const { surveyId, surveyInstanceId, instance, names, vote } = testPoll();
  const [lunch = ""] = names();
  const [soup = "", salad = ""] = labels.find({ name: { $in: ["Soup", "Salad"] } }).map(({ _id }) => _id);
  const results = (soups: number, salads: number) => ({
    answersCount: soups + salads,
    summary: { [lunch]: { [soup]: { count: soups }, [salad]: { count: salads } } },
  });
  // These people have no role at the session, yet their votes are taken.
  const audience = range(100).map(() => randomId());
  for (const person of audience) vote(person, { [lunch]: soup });
  // Some votes are stored but still wait to be counted. The test does not fix how many, only that
  // it is fewer than 100.
  expect(instance()?.answersCount).toBeLessThan(100);

  // Who thinks again, or takes back their vote, finds all of them counted.
  const [first = "", last = ""] = [audience[0], audience.at(-1)];
  // Changing a vote needs the old one to be in the count before it can be taken out. All 100 are
  // counted first, then one moves over: 99 soups and 1 salad.
  vote(last, { [lunch]: salad });
  expect(instance()).toMatchObject(results(99, 1));
  // Twenty more salads make 21. Removing the first person's soup leaves 98, and the 20 new votes
  // must be counted by then too.
  for (const person of range(20).map(() => randomId())) vote(person, { [lunch]: salad });
  answers.remove({ personId: first, surveyInstanceId });
  expect(instance()).toMatchObject(results(98, 21));
  // No change of mind follows this vote, so it has to be counted without a further call; hence the
  // wait. 99 soups and 21 salads make the survey's total of 120.
  vote(randomId(), { [lunch]: soup });
  await vi.waitFor(() => expect(instance()).toMatchObject(results(99, 21)));
  expect(surveys.findOne(surveyId)?.answersCount).toBe(120);
});

test("votes that wait to be counted count no more once another server has taken the poll off its place", () => {
  const { surveyId, surveyInstanceId, names, vote } = testPoll();
  const [lunch = ""] = names();
  const soup = labels.findOne({ name: "Soup" })?._id;
  // As in the test before, a hundred votes in quick succession leave some of them waiting.
  for (const person of range(100).map(() => randomId())) vote(person, { [lunch]: soup });
  // Removed from the table itself, not through the collection's own remove, so the waiting votes
  // are still there when the place is gone.
  instances.table.remove({ _id: surveyInstanceId });
  // With the total put to 0, a waiting vote that was wrongly added to the survey would show at
  // once.
  surveys.table.update({ _id: surveyId }, { $set: { answersCount: 0 } });
  countNewAnswers(surveyInstanceId);
  expect(surveys.findOne(surveyId)?.answersCount).toBe(0);
});

test("an audience asks, agrees and is moderated by the speaker", () => {
  const { communityId, ann, bob, eve, surveyInstanceId, instance, names, vote } = testPoll([
    { label: "Questions?", type: "String", resultType: "LIST" },
  ]);
  const [questionName = ""] = names();
  const entries = () => instance()?.writtenAnswers(questionName);
  // Each question claims up-votes from Ann and Eve that nobody gave. The counts of 0 below show
  // that such claims from the sender are dropped.
  const ask = (personId: string, text: string, more: Fields = {}) =>
    vote(personId, { [questionName]: { text, peopleIdsUpVoted: [ann, eve] } }, more);
  ask(bob, "  Why? ");
  // Without shouldReplaceLastVote a written answer is added beside the earlier ones, unlike a vote
  // for a choice. Bob now has two.
  ask(bob, "How?");
  ask(eve, "When?");
  // A written answer has no id here: it is found by its question, its author and its text after
  // trimming.
  const how = { communityId, surveyInstanceId, questionName, answerText: "How?", personId: bob };
  // Ann agrees once. Eve agrees and then takes it back, so one up-vote remains.
  for (const callerPersonId of [ann, eve, eve]) instances.toggleUpVote({ ...how, callerPersonId });
  // 5001 characters are too many, and the refused text leaves no entry behind.
  expect(() => ask(bob, "W".repeat(5001))).toThrow("too long");
  // The entry with an up-vote comes first although it was asked second. The others, at 0, follow
  // in the order they were asked.
  expect(entries()).toMatchObject([
    { text: "How?", personId: bob, peopleIdsUpVoted: [ann], upVotesCount: 1 },
    { text: "Why?", upVotesCount: 0 },
    { text: "When?", upVotesCount: 0 },
  ]);
  // Attending is not enough to hide an answer; the same call succeeds for Ann, who speaks at the
  // session.
  expect(() => instances.changeVisibility({ ...how, callerPersonId: eve, isHidden: true })).toThrow(
    "not authorized",
  );
  instances.changeVisibility({ ...how, callerPersonId: ann, isHidden: true });
  // The method writtenAnswers still gives the hidden entry with its up-vote, while the summary no
  // longer holds its text. Code that sends the summary to readers relies on that split.
  expect(entries()?.[0]).toMatchObject({ text: "How?", isHidden: true, upVotesCount: 1 });
  expect(stringify(instance()?.summary)).not.toContain("How?");
  // A hidden entry can still be agreed with, which takes it from 1 to 2.
  instances.toggleUpVote({ ...how, callerPersonId: eve });
  expect(entries()?.[0]).toMatchObject({ text: "How?", isHidden: true, upVotesCount: 2 });
  // Rewording replaces Bob's latest entry, "How?". It stays hidden, so nobody can undo the
  // moderation by asking again, and it starts from 0 because the up-votes were for the old text.
  ask(bob, "How!", { shouldReplaceLastVote: true });
  expect(entries()?.find(({ text }) => text === "How!")).toMatchObject({ isHidden: true, upVotesCount: 0 });
  instances.removeWrittenAnswer({ ...how, answerText: "How!", callerPersonId: ann });
  // Eve's "When?" turns into "Where?". With Bob's "Why?" that leaves two entries.
  ask(eve, "Where?", { shouldReplaceLastVote: true });
  expect(entries()).toMatchObject([{ text: "Why?" }, { text: "Where?" }]);
  expect(instance()).toMatchObject({ answersCount: 2 });

  // The results have been kept step by step through asking, hiding, rewording and removing.
  // Counting from the stored answers must give exactly the same, hidden entries included.
  const before = instance()?.summary;
  instances.resetSummary({ surveyInstanceId, communityId });
  expect(instance()?.summary).toEqual(before);
});

test("results are for whom they are meant, and a poll waits for its session", () => {
  const { ann, bob, surveyInstanceId, instance, names, vote } = testPoll();
  // In order: the speaker, an attendee, a stranger, and somebody who is not known at all.
  const seers = () => [ann, bob, randomId(), undefined].map((person) => instance()?.canSeeResults(person));
  expect(seers()).toEqual([true, true, false, false]);
  // The first setting leaves the results to Ann. The second keeps the poll from attendees until
  // the session begins, so Bob is told that it does not exist, not that he is early.
  const $set = { onlySpeakersCanViewResults: true, hideFromAttendeesUntilSessionStart: true };
  instances.update(surveyInstanceId, { $set });
  expect(seers()).toEqual([true, false, false, false]);
  expect(() => vote(bob, { [names()[0] ?? ""]: [] })).toThrow("This poll could not be found.");
  expect(instance()?.getPath()).toMatch(new RegExp(`^/.+#/\\?surveyInstanceId=${surveyInstanceId}$`));
});

test("a survey is counted anew only when its answers count otherwise", () => {
  const { communityId, surveyId, edited } = testPoll();
  // The spy only watches; the recount itself still runs.
  const reset = vi.spyOn(instances, "resetSummary");
  // A new name changes no result, so nothing is recounted. The 99 sent along is ignored, since the
  // total follows the answers and cannot be set by saving.
  surveys.upsertSurvey(surveyId, { ...edited(), survey: { name: "Dinner", answersCount: 99 } });
  expect(reset).not.toHaveBeenCalled();
  expect(surveys.findOne(surveyId)).toMatchObject({ name: "Dinner", answersCount: 0 });

  // Read again after the first save, so that the second one starts from what is stored.
  const { attributes, labelsByAttribute } = edited();
  const [question] = attributes;
  const [soup] = Object.values<Fields[]>(labelsByAttribute).flat();
  // Soup keeps its _id, Salad is left out and Cake is new. Changed choices call for a recount,
  // here one call, as the survey has one place.
  const changed = {
    communityId,
    survey: {},
    attributes,
    labelsByAttribute: { [question?._id ?? ""]: [soup, ...choices("Cake")] },
  };
  surveys.upsertSurvey(surveyId, changed);
  expect(reset).toHaveBeenCalledTimes(1);
  const [saved] = surveys.findOne(surveyId)?.getAttributes() ?? [];
  expect(saved?.getLabelSetLabels().map(({ name }) => name)).toEqual(["Soup", "Cake"]);
  // The collection is shared by the tests below, which should find the method without a spy on it.
  reset.mockRestore();
});

test("votes for a choice that is taken out count no more, also when who gave them votes again", () => {
  const { bob, eve, surveyId, instance, names, vote, edited } = testPoll();
  const [lunch = ""] = names();
  const [soup = "", salad = ""] = labels.find({ name: { $in: ["Soup", "Salad"] } }).map(({ _id }) => _id);
  vote(bob, { [lunch]: soup });
  vote(eve, { [lunch]: salad });
  // What remains in survey is the community and the questions; the choices are taken out to be
  // replaced.
  const { labelsByAttribute, ...survey } = edited();
  const onlySoup = mapValues(labelsByAttribute, (offered: readonly Fields[]) =>
    offered.filter(({ _id }) => _id === soup),
  );
  surveys.upsertSurvey(surveyId, { ...survey, survey: {}, labelsByAttribute: onlySoup });
  // Eve's stored answer names only the removed salad, so she drops out: one answer, and soup is 1
  // of 1. The exact comparison also shows that no entry for salad is left over.
  expect(instance()?.summary).toEqual({
    [lunch]: { answersCount: 1, [soup]: { count: 1, percentage: 100 } },
  });
  // Eve's old vote is no longer in the results, so it must not be subtracted when the new one
  // replaces it. Soup goes to 2 of 2.
  vote(eve, { [lunch]: soup });
  expect(instance()?.summary).toEqual({
    [lunch]: { answersCount: 2, [soup]: { count: 2, percentage: 100 } },
  });
});

test("a stored question without a name can be answered once its survey is saved", () => {
  const { bob, surveyId, names, vote, edited } = testPoll();
  // Takes the names away in the table itself, which gives stored questions that have none.
  getCollection("profiles-attributes").table.update({}, { $unset: { name: "" } });
  const soup = labels.findOne({ name: "Soup" })?._id;
  surveys.upsertSurvey(surveyId, { ...edited(), survey: { name: "Lunch" } });
  // Read only after saving, because the name that answers are keyed by is filled in there.
  const [lunch = ""] = names();
  expect(vote(bob, { [lunch]: [soup] })).toBeTruthy();
});

test("nobody changes what is not their survey's", () => {
  const { communityId, surveyId, edited } = testPoll();
  const elsewhere = { communityId: randomId(), survey: { name: "Mine now" } };
  // The survey exists, but under another community, so the id alone gives no right to change it.
  expect(() => surveys.upsertSurvey(surveyId, elsewhere)).toThrow();
  // This label is for meetings, not for the survey's question. Offering its _id as a choice would
  // otherwise rename it to "Stolen".
  const track = labels.insert({ communityId, name: "Track", collectionName: "meetings" });
  const attributes = edited().attributes;
  const labelsByAttribute = { [attributes[0]?._id ?? ""]: [{ _id: track, name: "Stolen" }] };
  expect(() =>
    surveys.upsertSurvey(surveyId, { communityId, survey: { name: "New" }, attributes, labelsByAttribute }),
  ).toThrow();
  // The refusal holds for the whole save: neither the foreign label nor the survey's own new name
  // has been written.
  expect(labels.findOne(track)?.name).toBe("Track");
  expect(surveys.findOne(surveyId)?.name).toBe("Lunch");
});

test("a copy shares nothing, and a survey goes with its last place", () => {
  const { communityId, place, bob, surveyId, surveyInstanceId, names, vote, edited } = testPoll();
  vi.spyOn(console, "error").mockReturnValue(undefined);
  const { labelsByAttribute, ...survey } = edited();
  // Salad now comes before Soup, so the copy can be seen to follow the saved order and not the
  // order in which the labels were made.
  const reversed = mapValues(labelsByAttribute, (offered) => offered.toReversed());
  surveys.upsertSurvey(surveyId, { ...survey, survey: {}, labelsByAttribute: reversed });
  const [lunch = ""] = names();
  vote(bob, { [lunch]: labels.find({ name: "Soup" }).map(({ _id }) => _id) });

  const { insertedId: copyId = "" } = surveys.duplicateSurvey({ surveyId, communityId });
  const copy = surveys.findOne(copyId);
  // A copy starts without answers or places, though Bob has voted on the original.
  expect(copy).toMatchObject({ name: 'Copy of "Lunch"', answersCount: 0, entityCount: 0 });
  expect(
    copy
      ?.getAttributes()[0]
      ?.getLabelSetLabels()
      .map(({ name }) => name),
  ).toEqual(["Salad", "Soup"]);
  // One Soup for each survey: the copy has labels of its own, so editing one survey cannot change
  // the other's choices.
  expect(labels.find({ name: "Soup" }).count()).toBe(2);

  // The first survey is already at this session and the second id belongs to no survey, so no
  // place is made.
  expect(surveys.assignToEntity({ ...place, surveysIds: [surveyId, randomId()] })).toBe(0);
  const page = { communityId, entityCollectionName: "pages", entityId: randomId() };
  // A survey is bound to one kind of place while it has places. The original is asked at meetings
  // and is passed over; the copy is still free and goes to the page.
  expect(surveys.assignToEntity({ ...page, surveysIds: [surveyId, copyId] })).toBe(1);
  const entitiesIds = [randomId(), place.entityId];
  // Again only the new place counts; the session has the survey already.
  expect(surveys.assignFromEntities({ communityId, entityCollectionName, surveyId, entitiesIds })).toBe(1);

  // Another place remains, so only this one goes, and Bob's answer with it. The survey stays with
  // one place and no answers.
  surveys.deleteSurvey({ communityId, surveyInstanceId });
  expect(surveys.findOne(surveyId)).toMatchObject({ entityCount: 1, answersCount: 0, entityCollectionName });
  const last = instances.findOne({ surveyId })?._id ?? "";
  // Unassigning the last place keeps the survey but frees it from meetings, which is why a page
  // can take it next.
  surveys.unassignSurvey({ communityId, surveyInstanceId: last });
  expect(surveys.findOne(surveyId)).not.toHaveProperty("entityCollectionName");
  expect(surveys.assignToEntity({ ...page, surveysIds: [surveyId] })).toBe(1);

  const terms = { mode: "partial", selected: [surveyId], searchBy: [{ field: "name", value: "Lunch" }] };
  surveys.removeManyAndRelatedBy("selection", terms, { communityId });
  // Looks in the four tables for the survey's own _id or a surveyId that points to it. The places,
  // answers and questions must be gone as well.
  expect(
    [surveys, instances, answers, questions].map((each) =>
      each.table.count({ selector: { $or: [{ _id: surveyId }, { surveyId }] } }),
    ),
  ).toEqual([0, 0, 0, 0]);
  // The copy's question outlives the original, as it is a record of its own.
  expect(surveys.findOne(copyId)?.getAttributes()).toHaveLength(1);
});

test("a survey has as many answers as the places where it is asked", () => {
  const { communityId, ann, bob, eve, surveyId, surveyInstanceId, names, vote } = testPoll([
    { label: "Questions?", type: "String" },
  ]);
  const [questionName = ""] = names();
  const places = { communityId, entityCollectionName, surveyId };
  // With the session from testPoll the survey now has three places.
  surveys.assignFromEntities({ ...places, entitiesIds: [randomId(), randomId()] });
  const [gone = "", other = ""] = instances
    .find({ surveyId, _id: { $ne: surveyInstanceId } })
    .map(({ _id }) => _id);
  const ask = (text: string, where: string) =>
    vote(bob, { [questionName]: { text } }, { surveyInstanceId: where });
  // Bob writes two answers at each of the three places and Eve adds one at the session, seven in
  // all.
  for (const where of [gone, other, surveyInstanceId]) for (const text of ["Why?", "How?"]) ask(text, where);
  vote(eve, { [questionName]: { text: "When?" } });
  // What was answered there goes later.
  surveys.unassignSurvey({ communityId, surveyInstanceId: gone });
  const why = { communityId, surveyInstanceId, questionName, answerText: "Why?", personId: bob };
  instances.removeWrittenAnswer({ ...why, callerPersonId: ann });
  // Written answers count one by one, not by person. Seven, less the two at the place that is
  // gone, less the removed "Why?", leaves four: two at the other place, and "How?" and "When?" at
  // the session.
  expect(surveys.findOne(surveyId)).toMatchObject({ answersCount: 4 });
});
