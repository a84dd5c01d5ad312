import { getCollection } from "korvessa-platform/collection/registry";
import { Backlog } from "korvessa-platform/jobs/backlog";
import type { Fields } from "korvessa-platform/ejson";
import {
  addAnswerToSummary,
  type Answer,
  removeAnswerFromSummary,
  resetAnswersSummary,
  type Summary,
} from "korvessa-collections/collections/surveys/helpers";
import { asList } from "korvessa-collections/collections/surveys/helpers/fold";
import { wholeSummary, withHiddenApart } from "korvessa-collections/collections/surveys/helpers/hidden";
import type Attribute from "korvessa-collections/models/profiles/attribute";
import type SurveyAnswer from "korvessa-collections/models/survey-answer";
import type SurveyInstance from "korvessa-collections/models/survey-instance";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { groupBy, mapValues } from "korvessa-vendor/lodash";

/** Of a large audience's votes each second, most are counted together, a few times a second. */
const uncounted = new Backlog("survey-answers", countAnswers, {
  atOnce: 50,
  after: 250,
  together: 250,
  share: 0.25,
});

/** Brings the results up to date by an answer that has come. */
export const followNewAnswer = ({ _id, surveyInstanceId }: SurveyAnswer): void =>
  uncounted.add(_id, surveyInstanceId);

/** Has all answers in the results that have come so far: before any of them changes or goes. */
export const countNewAnswers = (surveyInstanceId: string): void => uncounted.settle(surveyInstanceId);

/** In the results of an evaluation a text belongs to its answer: who has written it, its readers must not learn. */
const authorOf = ({ _id, personId }: SurveyAnswer, instance: SurveyInstance): string =>
  instance.isEvaluation() ? _id : personId;

/** Answers as far as they count: since somebody has chosen it, a choice may have been taken out. */
function withPresentChoices(
  instance: SurveyInstance,
  questions: readonly Attribute[],
  answers: readonly SurveyAnswer[],
): Answer[] {
  const choicesOf = new Map(
    questions
      .filter((question) => question.isLabel())
      .map((question) => [question.name, new Set<unknown>(question.getLabelSetLabelsIds())]),
  );
  return answers.map((answer) => ({
    personId: authorOf(answer, instance),
    answersByAttributeKey: mapValues(answer.answersByAttributeKey, (value, name) => {
      const choices = choicesOf.get(name);
      return choices ? asList(value).filter((id) => choices.has(id)) : value;
    }),
  }));
}

function countAnswers(surveyInstanceId: string, ids: readonly string[]): void {
  const collection = getCollection(COLLECTIONS_NAMES.SURVEYS_ANSWERS);
  const answers = ids.flatMap((id) => collection.findOne({ _id: id, removedAt: null }) ?? []);
  const [first] = answers;
  if (!first) return;
  const { communityId } = first;
  const instances = getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES);
  const instance = instances.findOne({ _id: surveyInstanceId, communityId });
  // Another server may have taken the survey off this place since.
  if (!instance) return;
  const questions = instance.getSurvey()?.getAttributes() ?? [];
  const add = (summary: Summary, answer: SurveyAnswer) => {
    const { answersByAttributeKey } = answer;
    return addAnswerToSummary(summary, questions, {
      personId: authorOf(answer, instance),
      answersByAttributeKey,
    });
  };
  const results = withHiddenApart(answers.reduce(add, wholeSummary(instance)));
  store(first, { ...results, lastResponseAt: new Date() }, answers.length);
}

/** An answer that has gone (nothing after) or changed. */
type Change = Readonly<{ before: SurveyAnswer; after?: SurveyAnswer | undefined }>;

/** Brings the results up to date by one answer, without reading the others. */
export function followAnswer({ before, after }: Change): void {
  const { surveyInstanceId: _id, communityId } = before;
  const instance = getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES).findOne({ _id, communityId });
  const summary = instance && changedSummary(instance, { before, after });
  store(before, summary ? withHiddenApart(summary) : {}, after ? 0 : countGone(instance));
}

/** Of several answers that have gone from one place at once, each would change the results: they are counted anew. */
export function followRemoval(removed: readonly SurveyAnswer[]): void {
  for (const answers of Object.values(groupBy(removed, "surveyInstanceId"))) {
    const [before] = answers;
    if (!before) continue;
    const { surveyInstanceId: _id, communityId } = before;
    const instance = getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES).findOne({ _id, communityId });
    if (answers.length === 1) followAnswer({ before });
    else store(before, instance ? withHiddenApart(countSummary(instance)) : {}, countGone(instance));
  }
}

/**
 * By how much the answers in a place have become fewer. Those of one where the survey is no longer asked go later, and count
 * no more.
 */
function countGone(instance: SurveyInstance | undefined): number {
  if (!instance) return 0;
  const { _id: surveyInstanceId, communityId, answersCount = 0 } = instance;
  const selector = { surveyInstanceId, communityId, removedAt: null };
  return getCollection(COLLECTIONS_NAMES.SURVEYS_ANSWERS).table.count({ selector }) - answersCount;
}

/** Survey and instance know how many answers they have: so many more, since thousands may come within seconds. */
function store(
  { surveyInstanceId, surveyId, communityId }: SurveyAnswer,
  $set: Readonly<Fields>,
  more: number,
): void {
  const quietly = { noHooks: true, communityId };
  const $inc = { answersCount: more };
  getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES).update(
    { _id: surveyInstanceId, communityId },
    { $set, $inc },
    quietly,
  );
  if (more !== 0)
    getCollection(COLLECTIONS_NAMES.SURVEYS).update({ _id: surveyId, communityId }, { $inc }, quietly);
}

function changedSummary(instance: SurveyInstance, { before, after }: Change): Summary {
  // A text that somebody has written twice stands in the results once: taking out one of the two takes a new count.
  if (hasOtherAnswers(before)) return countSummary(instance);
  const questions = instance.getSurvey()?.getAttributes() ?? [];
  const [former, present] = withPresentChoices(instance, questions, after ? [before, after] : [before]);
  const whole = wholeSummary(instance);
  const others = former ? removeAnswerFromSummary(whole, questions, former) : whole;
  return present ? addAnswerToSummary(others, questions, present) : others;
}

function hasOtherAnswers({ _id, surveyInstanceId, communityId, personId }: SurveyAnswer): boolean {
  const selector = { _id: { $ne: _id }, surveyInstanceId, communityId, personId, removedAt: null };
  return getCollection(COLLECTIONS_NAMES.SURVEYS_ANSWERS).findOne(selector) !== undefined;
}

/** The results as all answers make them. */
export function countSummary(instance: SurveyInstance): Summary {
  const { _id: surveyInstanceId, communityId } = instance;
  const answers = getCollection(COLLECTIONS_NAMES.SURVEYS_ANSWERS);
  const given = answers.find({ surveyInstanceId, communityId, removedAt: null }).fetch();
  const questions = instance.getSurvey()?.getAttributes() ?? [];
  return resetAnswersSummary(questions, withPresentChoices(instance, questions, given));
}
