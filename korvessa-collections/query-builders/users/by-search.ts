/*
 * Searches the supervisors by the fields of the users themselves. Entries that search everywhere
 * are taken out of searchBy first, and the builder for supervisors sees the same terms with those
 * entries still in. The options join the sort with the field restrictions.
 */
import findBySupervisor from "korvessa-collections/param-builders/users/find-by-supervisor";
import { SEARCH_ALL_FIELD } from "korvessa-utilities/constants/attribute-types";
import { isFields } from "korvessa-platform/ejson";
import {
  type ParamBuilder,
  type TermsOf,
  combineParamBuilders,
  createQueryBuilder,
} from "korvessa-utilities/lib/query-builder/query-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";
import { sortBuilder } from "korvessa-utilities/param-builders/sort-builder";
import { restrictedFields } from "./field-restrictions";

/**
 * An entry that is no object counts as an ordinary one and goes on to searchByFieldBuilder.
 */
const searchesEverywhere = (entry: unknown): boolean =>
  isFields(entry) && entry["fieldKey"] === SEARCH_ALL_FIELD;

/** Users have no search entries. The list of supervisors looks itself for the text that is searched for everywhere. */
const searchByOwnFields: ParamBuilder<TermsOf<typeof searchByFieldBuilder>> = ({ searchBy }) =>
  searchByFieldBuilder({
    searchBy: Array.isArray(searchBy) ? searchBy.filter((entry) => !searchesEverywhere(entry)) : searchBy,
  });

/** The supervisors. */
export default createQueryBuilder(
  combineParamBuilders(searchByOwnFields, findBySupervisor),
  combineParamBuilders(sortBuilder(), restrictedFields),
);
