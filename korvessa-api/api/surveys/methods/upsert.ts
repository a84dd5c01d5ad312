/*
 * Saves an edited survey with its questions and choices, and asks it at an entity when one is
 * named. The method settles who may save what, then hands the same parts to the exported function,
 * which writes them inside one atomic call and checks no rights itself. A refusal has to be thrown
 * before that hand-over, since the results of the checks are not looked at.
 */
import { requireOwnParts } from "korvessa-api/api/surveys/methods/own-parts";
import { isAdministrator } from "korvessa-api/utils/access/standing";
import { scoped } from "korvessa-api/utils/methods";
import authorizeSurveyEdit from "korvessa-api/utils/methods/authorize-survey";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { Fields } from "korvessa-platform/ejson";
import { isServer } from "korvessa-platform/environment";
import { MethodError } from "korvessa-platform/errors";
import { surveyFormSchema } from "korvessa-schema/components/survey/form";
import { surveyInstanceSchema } from "korvessa-schema/models/survey-instance";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";
import { SURVEY_TYPES } from "korvessa-utilities/constants/surveys";
import { pick } from "korvessa-vendor/lodash";

/** What is decided for each place. The rest of an instance follows from the survey and its answers. */
const DECIDED = [
  "type",
  "isClosed",
  "onlySpeakersCanViewResults",
  "hideFromAttendeesUntilSessionStart",
] as const;

const PLACE = ["entityId", "entityCollectionName"] as const;
const placeSchema = surveyInstanceSchema.pick(...PLACE);

type EditedSurvey = Readonly<{
  communityId: string;
  survey?: Readonly<Fields> | undefined;
  attributes?: readonly Readonly<Fields>[] | undefined;
  labelsByAttribute?: Readonly<Fields> | undefined;
  surveyInstance?: Readonly<Fields> | undefined;
}>;

/** Saves a survey with its questions, and asks it in a place if one is given. Answers the survey's id. */
export function upsertSurvey({
  communityId,
  survey = {},
  attributes = [],
  labelsByAttribute = {},
  surveyInstance,
}: EditedSurvey): string | undefined {
  // A call outside the server writes nothing and gets no id.
  if (!isServer) return undefined;
  const surveys = getCollection(COLLECTIONS_NAMES.SURVEYS);
  return atomic(() => {
    const present = textOf(survey, "_id");
    const edited = { communityId, survey, attributes, labelsByAttribute };
    // A new survey takes its id from the insert. Without an inserted id the one that came in
    // stands: for a survey sent with _id "a" the answer is "a".
    const surveyId = surveys.upsertSurvey(present, edited).insertedId ?? present;
    // With no instance given, pick yields an empty object, so both parts of the place come out
    // undefined and the survey is saved without being asked anywhere.
    const { entityId, entityCollectionName } = placeSchema.parse(pick(surveyInstance, PLACE));
    if (!surveyInstance || !surveyId || !entityId || !entityCollectionName) return surveyId;
    // This has to come before the update below, which selects the instance by survey and entity
    // and so needs the assignment to exist.
    surveys.assignToEntity({ communityId, entityId, entityCollectionName, surveysIds: [surveyId] });
    // Fields outside the decided ones, such as a sent answersCount, are dropped here. Decided
    // fields that were not sent are left out of $set and keep their stored value.
    getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES).update(
      { communityId, surveyId, entityId },
      { $set: pick(surveyInstance, DECIDED) },
      { communityId },
    );
    return surveyId;
  });
}

const argumentSchema = surveyFormSchema.extend(scopedSchema.omit("communityId"));

/** Saves what somebody has edited who may edit the surveys of that place. */
export const upsertSurveyMethod = new ValidatedMethod<DocumentOf<typeof argumentSchema>, void>({
  name: "surveys/surveys#upsert",
  schema: argumentSchema,
  authorizable: { extractors: { getCommunityId: ({ communityId }) => communityId } },
  mixins: [scoped],
  run({ communityId, survey = {}, attributes, labelsByAttribute = {}, surveyInstance = {} }) {
    const { isSimulation, personId } = this;
    if (isSimulation) return;
    const place = { ...placeSchema.parse(pick(surveyInstance, PLACE)), communityId };
    // The kind can be stated on the survey, on its instance or on both. One mention of an
    // evaluation is enough: a poll sent with an evaluation instance is authorized as an
    // evaluation.
    const types = [survey, surveyInstance].map((part) => memberOf(part, "type"));
    const type = types.includes(SURVEY_TYPES.EVALUATION) ? SURVEY_TYPES.EVALUATION : undefined;
    authorizeSurveyEdit({ surveyInstance: { ...place, type }, personId });
    // Who has answered a poll its administrators read, and those who have rated a session were told otherwise.
    const rated = { _id: textOf(survey, "_id") ?? null, communityId, type: SURVEY_TYPES.EVALUATION };
    // A kind left out does not count as another one, so an edit of an evaluation that says nothing
    // about its type passes this check.
    const isOther = types.some((each) => each !== undefined && each !== SURVEY_TYPES.EVALUATION);
    if (isOther && getCollection(COLLECTIONS_NAMES.SURVEYS).findOne(rated))
      throw new MethodError(NOT_ALLOWED_ERROR, "Ratings of sessions do not become a poll.");
    // Administrators skip this. Others must show that the survey, its questions and its choices
    // belong to the place they edit.
    if (!isAdministrator(personId, communityId))
      requireOwnParts({ surveyId: textOf(survey, "_id"), place, attributes, labelsByAttribute });
    upsertSurvey({ communityId, survey, attributes, labelsByAttribute, surveyInstance });
  },
});
