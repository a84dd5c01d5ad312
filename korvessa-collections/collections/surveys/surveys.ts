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
import Survey from "korvessa-collections/models/survey";
import { surveysQueryBuilders } from "korvessa-collections/query-builders/surveys/surveys";
import { surveySchema } from "korvessa-schema/models/survey";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Polls and evaluations. Their questions are attributes. */
class Surveys extends mix(
  stored({
    name: COLLECTIONS_NAMES.SURVEYS,
    schema: surveySchema,
    record: Survey,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  removable,
  persistable,
  redisNamespaceble,
  queryable2(surveysQueryBuilders),
) {
  static readonly IS_PROFILE = true;
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    surveys: Surveys;
    "surveys-search": Surveys;
  }
}

export const SurveysCollection = builder(Surveys, COLLECTIONS_NAMES.SURVEYS);

export default SurveysCollection;

/** Takes the results of a search, beside what else the browser has. */
export const SurveysSearch = builder(Surveys, COLLECTIONS_NAMES.SURVEYS_SEARCH, SurveysCollection);
