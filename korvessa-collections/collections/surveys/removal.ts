/*
 * Removes surveys found by a named query, then their instances and answers. The ids of the related
 * documents are collected first, through the ids of the surveys, and used for the removal
 * afterwards. Scope and options are the same for all three collections.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Queryable } from "korvessa-collections/collections/mixins/queryable2";
import type { RemoveManyOptions } from "korvessa-collections/collections/mixins/removable";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SELECTABLE_MODES } from "korvessa-utilities/constants/selectable";
import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";
import { pick } from "korvessa-vendor/lodash";

const { SURVEYS, SURVEYS_ANSWERS, SURVEYS_INSTANCES } = COLLECTIONS_NAMES;

/** Removes the surveys that a named query finds, with all their instances and answers. */
export function removeManyAndRelatedBy(
  filterType: string,
  terms: Terms,
  scope: Terms = {},
  options: RemoveManyOptions = {},
): void {
  const surveys: Queryable = getCollection(SURVEYS);
  const found = surveys.findBy(filterType, { ...terms, ...scope }, { fields: { _id: 1 } }).fetch();
  // With no survey found the list is empty, and $in with an empty list matches nothing.
  const surveyId = { $in: found.flatMap((survey) => textOf(survey, "_id") ?? []) };
  // This has to run before the surveys are removed: it depends on ids that the query may no longer
  // find afterwards.
  const related = ([SURVEYS_INSTANCES, SURVEYS_ANSWERS] as const).map((name) => {
    const documents = getCollection(name).table.find({ selector: { surveyId }, fields: { _id: 1 } });
    return { name, selected: documents.map(({ _id }) => _id) };
  });
  getCollection(SURVEYS).removeManyBy(filterType, terms, scope, options);
  // By their ids alone: what the query asks of surveys, their answers do not have.
  const own = { ...pick(terms, ["communityId", "accountId"]), mode: SELECTABLE_MODES.PARTIAL };
  // Instances go before answers, in the order of the list above.
  for (const { name, selected } of related)
    getCollection(name).removeManyBy("selection", { ...own, selected }, scope, options);
}
