import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { countNewAnswers } from "korvessa-collections/collections/surveys/follow-answers";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { sum } from "korvessa-utilities/common/math";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";

const { SURVEYS, SURVEYS_ANSWERS, SURVEYS_INSTANCES } = COLLECTIONS_NAMES;

type Kind = Readonly<{ communityId: string; entityCollectionName: string }>;

/** Asks surveys at a meeting, a booth or on a page. Answers how many were not asked there before. */
export const assignToEntity = ({
  surveysIds,
  ...place
}: Kind & Readonly<{ surveysIds: readonly string[]; entityId: string }>): number =>
  atomic(() => surveysIds.filter((surveyId) => assign(surveyId, place)).length);

/** Asks one survey in several places. */
export const assignFromEntities = ({
  surveyId,
  entitiesIds,
  ...kind
}: Kind & Readonly<{ surveyId: string; entitiesIds: readonly string[] }>): number =>
  sum(entitiesIds.map((entityId) => assignToEntity({ ...kind, surveysIds: [surveyId], entityId })));

/** A survey is asked once in a place, and in places of one kind only. */
function assign(surveyId: string, place: Kind & Readonly<{ entityId: string }>): boolean {
  const { communityId, entityCollectionName } = place;
  const surveys = getCollection(SURVEYS);
  const survey = surveys.findOne({ _id: surveyId, communityId });
  if (!survey) {
    _console.error(`No survey found on assign to entity. surveyId=${surveyId}`);
    return false;
  }
  const { type, entityCollectionName: present } = survey;
  const instance = { type, ...place, surveyId };
  const instances = getCollection(SURVEYS_INSTANCES);
  if ((present && present !== entityCollectionName) || instances.findOne(instance)) return false;
  instances.insert(instance);
  surveys.update(surveyId, { $set: { entityCollectionName }, $inc: { entityCount: 1 } }, { communityId });
  return true;
}

type Instance = Readonly<{ communityId: string; surveyInstanceId: string }>;

/** Asks a survey no longer in one of its places. Its answers there go soon; in the last one the survey may go too. */
export function unassignSurvey(
  { communityId, surveyInstanceId }: Instance,
  { shouldDeleteIfNoInstances = false }: Readonly<{ shouldDeleteIfNoInstances?: boolean }> = {},
): void {
  const [surveys, instances] = [getCollection(SURVEYS), getCollection(SURVEYS_INSTANCES)];
  atomic(() => {
    countNewAnswers(surveyInstanceId);
    const instance = instances.findOne({ _id: surveyInstanceId, communityId });
    if (!instance) return;
    const { surveyId, answersCount: given = 0 } = instance;
    if (getCollection(SURVEYS_ANSWERS).findOne({ surveyInstanceId, communityId }))
      createJob({ type: JOB_TYPES.SURVEYS_REMOVE_ANSWERS, params: { communityId, surveyInstanceId } });
    instances.remove({ _id: surveyInstanceId, communityId }, { communityId });

    const survey = surveys.findOne({ _id: surveyId, communityId });
    if (!survey) return;
    const isAskedElsewhere = instances.findOne({ surveyId, communityId }) !== undefined;
    if (!isAskedElsewhere && shouldDeleteIfNoInstances) surveys.remove({ _id: surveyId, communityId });
    else {
      const entityCount = Math.max((survey.entityCount ?? 0) - 1, 0);
      const answersCount = Math.max((survey.answersCount ?? 0) - given, 0);
      const $unset = isAskedElsewhere ? {} : { entityCollectionName: "" };
      surveys.update(surveyId, { $set: { entityCount, answersCount }, $unset }, { communityId });
    }
  });
}

export const deleteSurvey = (instance: Instance): void =>
  unassignSurvey(instance, { shouldDeleteIfNoInstances: true });

/** What is asked at a meeting or a booth goes with it. The event's next sessions are rated too, also after the last one. */
export function deleteSurveysOf(place: Readonly<{ communityId: string; entityId: string }>): void {
  const { communityId } = place;
  for (const instance of getCollection(SURVEYS_INSTANCES).find(place).fetch())
    unassignSurvey(
      { communityId, surveyInstanceId: instance._id },
      { shouldDeleteIfNoInstances: !instance.isEvaluation() },
    );
}
