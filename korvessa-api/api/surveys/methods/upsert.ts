import { requireOwnParts } from "korvessa-api/api/surveys/methods/own-parts";
import { isAdministrator } from "korvessa-api/utils/access/standing";
import { scoped } from "korvessa-api/utils/methods";
import authorizeSurveyEdit from "korvessa-api/utils/methods/authorize-survey";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { Fields } from "korvessa-platform/ejson";
import { isServer } from "korvessa-platform/environment";
import { surveyFormSchema } from "korvessa-schema/components/survey/form";
import { surveyInstanceSchema } from "korvessa-schema/models/survey-instance";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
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
  if (!isServer) return undefined;
  const surveys = getCollection(COLLECTIONS_NAMES.SURVEYS);
  return atomic(() => {
    const present = textOf(survey, "_id");
    const edited = { communityId, survey, attributes, labelsByAttribute };
    const surveyId = surveys.upsertSurvey(present, edited).insertedId ?? present;
    const { entityId, entityCollectionName } = placeSchema.parse(pick(surveyInstance, PLACE));
    if (!surveyInstance || !surveyId || !entityId || !entityCollectionName) return surveyId;
    surveys.assignToEntity({ communityId, entityId, entityCollectionName, surveysIds: [surveyId] });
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
    const types = [survey, surveyInstance].map((part) => textOf(part, "type"));
    const type = types.find((each) => each === SURVEY_TYPES.EVALUATION);
    authorizeSurveyEdit({ surveyInstance: { ...place, type }, personId });
    if (!isAdministrator(personId, communityId))
      requireOwnParts({ surveyId: textOf(survey, "_id"), place, attributes, labelsByAttribute });
    upsertSurvey({ communityId, survey, attributes, labelsByAttribute, surveyInstance });
  },
});
