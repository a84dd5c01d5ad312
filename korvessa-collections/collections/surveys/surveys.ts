/*
 * Keeps the surveys themselves and ties their questions to their lifetime. Saving, copying,
 * assigning and bulk removal are functions from neighbouring modules, held as fields. The removal
 * hooks work as a pair: the one before notes which questions belong to the surveys, and the one
 * after removes those whose survey has gone. A recount is handed on to the places, one after the
 * other.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks, { type AfterRemove, type BeforeRemove } from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import {
  assignFromEntities,
  assignToEntity,
  deleteSurvey,
  unassignSurvey,
} from "korvessa-collections/collections/surveys/assignment";
import { removeManyAndRelatedBy } from "korvessa-collections/collections/surveys/removal";
import { duplicateSurvey, upsertSurvey } from "korvessa-collections/collections/surveys/saving";
import { mix } from "korvessa-collections/helpers/mix";
import Survey from "korvessa-collections/models/survey";
import { surveysQueryBuilders } from "korvessa-collections/query-builders/surveys/surveys";
import { surveySchema } from "korvessa-schema/models/survey";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Polls and evaluations. Their questions are attributes; instances say where they are asked. */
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

  /**
   * Imported functions held as fields, so they are called on the collection like methods.
   */
  readonly upsertSurvey = upsertSurvey;
  readonly duplicateSurvey = duplicateSurvey;
  readonly assignToEntity = assignToEntity;
  readonly assignFromEntities = assignFromEntities;
  readonly unassignSurvey = unassignSurvey;
  readonly deleteSurvey = deleteSurvey;
  readonly removeManyAndRelatedBy = removeManyAndRelatedBy;

  /** Counts the results anew wherever the survey is asked. */
  resetSummaries({ surveyId, communityId }: Readonly<{ surveyId: string; communityId: string }>): void {
    const instances = getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES);
    // Only the ids are fetched, because resetSummary reads each place again itself. The community
    // is part of the query, so places of another community are left alone.
    for (const { _id } of instances.find({ surveyId, communityId }, { fields: { _id: 1 } }).fetch())
      instances.resetSummary({ surveyInstanceId: _id, communityId });
  }

  override beforeRemove(...[selector, options, context]: BeforeRemove): boolean | void {
    // The surveys have to be read now, since after the removal nothing would tell which questions
    // were theirs. The context carries the map to afterRemove.
    const surveys = this.find(selector).fetch();
    context["questionsBySurvey"] = new Map(
      surveys.map(({ _id, attributesIds = [] }) => [_id, attributesIds]),
    );
    // The answer of the mixins' hook is passed on, so this override does not swallow it.
    return super.beforeRemove(selector, options, context);
  }

  /** Questions go with their survey. */
  override afterRemove(...[selector, options, result, context]: AfterRemove): void {
    super.afterRemove(selector, options, result, context);
    const { questionsBySurvey } = context;
    // Without a map from beforeRemove there is nothing to go by, and no question is touched.
    if (!(questionsBySurvey instanceof Map)) return;
    // A survey that can still be found keeps its questions. If two were noted and one is still
    // stored, only the questions of the other are removed.
    for (const [_id, questions] of questionsBySurvey)
      if (!this.findOne(_id))
        getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES).remove({ _id: { $in: questions } });
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    surveys: Surveys;
    "surveys-search": Surveys;
  }
}

/**
 * Registers the class under its stored name; the search collection below is given this one as its
 * third argument.
 */
export const SurveysCollection = builder(Surveys, COLLECTIONS_NAMES.SURVEYS);

/** Takes the results of a search, beside what else the browser has. */
export const SurveysSearch = builder(Surveys, COLLECTIONS_NAMES.SURVEYS_SEARCH, SurveysCollection);
