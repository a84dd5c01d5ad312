import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import SurveyAnswer from "korvessa-collections/models/survey-answer";
import { surveysAnswersQueryBuilders } from "korvessa-collections/query-builders/surveys/surveys-answers";
import { surveyAnswerSchema } from "korvessa-schema/models/survey-answer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What members have answered. */
class SurveysAnswers extends mix(
  stored({
    name: COLLECTIONS_NAMES.SURVEYS_ANSWERS,
    schema: surveyAnswerSchema,
    record: SurveyAnswer,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  removable,
  persistable,
  redisNamespaceble,
  queryable2(surveysAnswersQueryBuilders),
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "surveys-answers": SurveysAnswers;
    "surveys-answers-search": SurveysAnswers;
  }
}

export const SurveysAnswersCollection = builder(SurveysAnswers, COLLECTIONS_NAMES.SURVEYS_ANSWERS);

export default SurveysAnswersCollection;

/** Takes the results of a search, beside what else the browser has. */
export const SurveysAnswersSearch = builder(
  SurveysAnswers,
  COLLECTIONS_NAMES.SURVEYS_ANSWERS_SEARCH,
  SurveysAnswersCollection,
);
