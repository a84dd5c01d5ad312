import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import {
  addAnswerToSummary,
  removeAnswerFromSummary,
  resetAnswersSummary,
  type Summary,
} from "korvessa-collections/collections/surveys/helpers";
import { wholeSummary, withHiddenApart } from "korvessa-collections/collections/surveys/helpers/hidden";
import type SurveyAnswer from "korvessa-collections/models/survey-answer";
import type SurveyInstance from "korvessa-collections/models/survey-instance";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { groupBy } from "korvessa-vendor/lodash";

/** An answer that has come (nothing before), gone (nothing after) or changed. */
type Change = Readonly<{ before?: SurveyAnswer | undefined; after?: SurveyAnswer | undefined }>;

/** Brings the results up to date by one answer, without reading the others. */
export function followAnswer({ before, after }: Change): void {
  const answer = after ?? before;
  if (!answer) return;
  const { surveyInstanceId: _id, communityId } = answer;
  const instance = getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES).findOne({ _id, communityId });
  const summary = instance && changedSummary(instance, { before, after });
  store(answer, { ...(summary && withHiddenApart(summary)), ...(!before && { lastResponseAt: new Date() }) });
}

/** Of several answers that have gone from one place at once, each would change the results: they are counted anew. */
export function followRemoval(removed: readonly SurveyAnswer[]): void {
  for (const answers of Object.values(groupBy(removed, "surveyInstanceId"))) {
    const [before] = answers;
    if (!before) continue;
    const { surveyInstanceId: _id, communityId } = before;
    const instance = getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES).findOne({ _id, communityId });
    if (answers.length === 1) followAnswer({ before });
    else store(before, instance ? withHiddenApart(countSummary(instance)) : {});
  }
}

/** Survey and instance say how many answers they have. */
function store({ surveyInstanceId, surveyId, communityId }: SurveyAnswer, results: Readonly<Fields>): void {
  const answers = getCollection(COLLECTIONS_NAMES.SURVEYS_ANSWERS).table;
  const quietly = { noHooks: true, communityId };
  const count = (selector: Selector): number =>
    answers.count({ selector: { ...selector, communityId, removedAt: null } });
  getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES).update(
    { _id: surveyInstanceId, communityId },
    { $set: { ...results, answersCount: count({ surveyInstanceId }) } },
    quietly,
  );
  getCollection(COLLECTIONS_NAMES.SURVEYS).update(
    { _id: surveyId, communityId },
    { $set: { answersCount: count({ surveyId }) } },
    quietly,
  );
}

function changedSummary(instance: SurveyInstance, { before, after }: Change): Summary {
  // A text that somebody has written twice stands in the results once: taking out one of the two takes a new count.
  if (before && hasOtherAnswers(before)) return countSummary(instance);
  const questions = instance.getSurvey()?.getAttributes() ?? [];
  const summary = wholeSummary(instance);
  const others = before ? removeAnswerFromSummary(summary, questions, before) : summary;
  return after ? addAnswerToSummary(others, questions, after) : others;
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
  return resetAnswersSummary(instance.getSurvey()?.getAttributes() ?? [], given);
}
