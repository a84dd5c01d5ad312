/*
 * Defines the collection of survey answers and ties its writes to the code that keeps results up
 * to date. Hooks before an update or removal report the instances concerned, and hooks after a
 * write pass on what was added, changed or removed. The two halves share the context object, which
 * carries the earlier values and the removed documents across the write. This work is done on the
 * server; in the browser the hooks go on to the mixins with nothing to follow. A second collection
 * of the same class holds search results.
 */
import type { Modifier } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import { gamifiable } from "korvessa-collections/collections/mixins/gamifiable";
import hooks, {
  type AfterInsert,
  type AfterRemove,
  type AfterUpdate,
  type BeforeRemove,
  type BeforeUpdate,
} from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackable from "korvessa-collections/collections/mixins/virtual/trackable";
import {
  countNewAnswers,
  followAnswer,
  followNewAnswer,
  followRemoval,
} from "korvessa-collections/collections/surveys/follow-answers";
import { mix } from "korvessa-collections/helpers/mix";
import SurveyAnswer from "korvessa-collections/models/survey-answer";
import { surveysAnswersQueryBuilders } from "korvessa-collections/query-builders/surveys/surveys-answers";
import { surveyAnswerSchema } from "korvessa-schema/models/survey-answer";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { uniq } from "korvessa-vendor/lodash";

/** What members have answered. The results at each instance follow every answer that comes, changes or goes. */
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
  trackable(),
  gamifiable(["ANSWER_SURVEY"]),
  removable,
  persistable,
  redisNamespaceble,
  queryable2(surveysAnswersQueryBuilders),
) {
  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    // Read back by its id, so that a SurveyAnswer is followed and not the bare document of the
    // insert. If it is not found, nothing is followed.
    const answer = isServer ? this.findOne(id) : undefined;
    if (answer) followNewAnswer(answer);
    super.afterInsert(id, document, options, context);
  }

  override beforeUpdate(...[selector, modifier, options, context]: BeforeUpdate): Modifier {
    const changed = super.beforeUpdate(selector, modifier, options, context);
    // The earlier values are read after super has had the context. They name the instances that
    // the answers belonged to before the update; without them no instance is reported.
    const places = Object.values(context.prevValues ?? {}).flatMap(
      (answer) => textOf(answer, "surveyInstanceId") ?? [],
    );
    // Several answers of one instance report it once.
    if (isServer) uniq(places).forEach(countNewAnswers);
    return changed;
  }

  override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
    const { changedIds = [], prevValues = {} } = context;
    const gone: SurveyAnswer[] = [];
    for (const _id of isServer ? changedIds : []) {
      // The earlier values are plain fields, so a record is built from them, with the id they are
      // filed under, to compare like with like.
      const before = prevValues[_id] && new SurveyAnswer({ ...prevValues[_id], _id }, this);
      const after = this.findOne(_id);
      // No earlier value but a document now: the update has inserted it, so it counts as new.
      if (!before && after) followNewAnswer(after);
      else if (before && !after?.removedAt) followAnswer({ before, after });
      else if (before && !before.removedAt) gone.push(before);
    }
    // Removals are passed on together after the loop. In the browser the loop runs over nothing,
    // so the list is empty.
    followRemoval(gone);
    super.afterUpdate(selector, modifier, options, result, context);
  }

  override beforeRemove(...[selector, options, context]: BeforeRemove): boolean | void {
    if (isServer) {
      // The documents must be read now, because after the removal the selector can no longer find
      // them. The context keeps them for afterRemove.
      const removed = this.find(selector).fetch();
      uniq(removed.map(({ surveyInstanceId }) => surveyInstanceId)).forEach(countNewAnswers);
      context["removedAnswers"] = removed;
    }
    return super.beforeRemove(selector, options, context);
  }

  override afterRemove(...[selector, options, result, context]: AfterRemove): void {
    const { removedAnswers } = context;
    // In the browser beforeRemove puts nothing here. The context value has no certain type, so
    // both the array and its items are checked.
    if (Array.isArray(removedAnswers))
      followRemoval(removedAnswers.filter((answer) => answer instanceof SurveyAnswer));
    super.afterRemove(selector, options, result, context);
  }
}

/**
 * Lets getCollection know the type behind both names, which share one class.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "surveys-answers": SurveysAnswers;
    "surveys-answers-search": SurveysAnswers;
  }
}

export const SurveysAnswersCollection = builder(SurveysAnswers, COLLECTIONS_NAMES.SURVEYS_ANSWERS);

/** Takes the results of a search, beside what else the browser has. */
export const SurveysAnswersSearch = builder(
  SurveysAnswers,
  COLLECTIONS_NAMES.SURVEYS_ANSWERS_SEARCH,
  SurveysAnswersCollection,
);
