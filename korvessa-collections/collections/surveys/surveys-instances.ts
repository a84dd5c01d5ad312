/*
 * Keeps the places where a survey is asked, with the running results of each, and hangs answering
 * and moderating on the collection as methods. The work of those methods is done by functions in
 * neighbouring modules. What stands here is what happens after an insert and the full recount,
 * which replaces the running results with figures made from the answers. The same class is built
 * twice, once for the stored places and once for search results.
 */
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks, { type AfterInsert } from "korvessa-collections/collections/mixins/hooks";
import orderable from "korvessa-collections/collections/mixins/orderable";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { answer } from "korvessa-collections/collections/surveys/answering";
import { countNewAnswers, countSummary } from "korvessa-collections/collections/surveys/follow-answers";
import { withHiddenApart } from "korvessa-collections/collections/surveys/helpers/hidden";
import {
  changeVisibility,
  removeWrittenAnswer,
  toggleUpVote,
} from "korvessa-collections/collections/surveys/moderation";
import { mix } from "korvessa-collections/helpers/mix";
import SurveyInstance from "korvessa-collections/models/survey-instance";
import { surveysInstancesQueryBuilders } from "korvessa-collections/query-builders/surveys/surveys-instances";
import { surveyInstanceSchema } from "korvessa-schema/models/survey-instance";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Where surveys are asked: at a meeting, a booth, a page. */
class SurveysInstances extends mix(
  stored({
    name: COLLECTIONS_NAMES.SURVEYS_INSTANCES,
    schema: surveyInstanceSchema,
    record: SurveyInstance,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  persistable,
  removable,
  redisNamespaceble,
  queryable2(surveysInstancesQueryBuilders),
  orderable({ scopeTo: ["type", "entityId"], asc: true }),
) {
  /** Readers leave out the results, which grow with every answer. */
  static readonly FIELD_RESTRICTIONS = { _summary: 0, _summaryUpdateCount: 0, _summaryUpdatedAt: 0 } as const;

  /**
   * These four are imported functions held as fields, so callers reach them as methods, for
   * example getCollection("surveys-instances").answer(...).
   */
  readonly answer = answer;
  readonly removeWrittenAnswer = removeWrittenAnswer;
  readonly changeVisibility = changeVisibility;
  readonly toggleUpVote = toggleUpVote;

  /**
   * The hooks of the mixins run first. The address of the QR code is set on the server only, on
   * the record read back by its id, and is skipped if that record is not found.
   */
  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    super.afterInsert(id, document, options, context);
    if (isServer) this.findOne(id)?.updateQrCodeUrl();
  }

  /** Counts all answers anew. */
  resetSummary({
    surveyInstanceId: _id,
    communityId,
  }: Readonly<{ surveyInstanceId: string; communityId: string }>): void {
    // Votes can wait to be counted, so they are dealt with before the instance is read. Were they
    // left for later, a vote already in the full count could be added to it again.
    countNewAnswers(_id);
    // Looked up by id and community together: an id from another community finds nothing, and
    // nothing is written.
    const instance = this.findOne({ _id, communityId });
    if (instance)
      this.update(_id, { $set: withHiddenApart(countSummary(instance)) }, { noHooks: true, communityId });
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "surveys-instances": SurveysInstances;
    "surveys-instances-search": SurveysInstances;
  }
}

/**
 * Registers the class under its stored name; the search collection below is given this one as its
 * third argument.
 */
export const SurveysInstancesCollection = builder(SurveysInstances, COLLECTIONS_NAMES.SURVEYS_INSTANCES);

/** Takes the results of a search, beside what else the browser has. */
export const SurveysInstancesSearch = builder(
  SurveysInstances,
  COLLECTIONS_NAMES.SURVEYS_INSTANCES_SEARCH,
  SurveysInstancesCollection,
);
