/*
 * Builds the query for a selection of people without the logged person, whose id is compared with
 * _id; the cases expect false when loggedPersonId is missing.
 */
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByNotLoggedPersonIdBuilder } from "korvessa-utilities/param-builders/find-by-not-logged-person-id-builder";
import { findBySelectionBuilder } from "korvessa-utilities/param-builders/find-by-selection";

export default createQueryBuilder(
  combineParamBuilders(findByNotLoggedPersonIdBuilder("_id"), findBySelectionBuilder()),
  optionsForFind,
);
