/*
 * Searches wordings by typed fields and within a range, among those of the community and those
 * that belong to none.
 */
import optionsForSearch from "korvessa-collections/query-builders/options-for-search";
import {
  type ParamBuilder,
  type TermsOf,
  always,
  combineParamBuilders,
  createQueryBuilder,
} from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdOrNotExistsBuilder } from "korvessa-utilities/param-builders/find-by-community-id-or-not-exists-builder";
import { findWithinRangeBuilder } from "korvessa-utilities/param-builders/find-within-range-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

/**
 * Wraps the condition on the community in always before it is combined with the others.
 */
const ofCommunityOrGlobal: ParamBuilder<TermsOf<typeof findByCommunityIdOrNotExistsBuilder>> = (terms) => {
  const condition = findByCommunityIdOrNotExistsBuilder(terms);
  // A falsy condition is handed on as it is, so always is not called without one.
  return condition && always(condition);
};

/** The community's own wordings with the global ones. */
export const termsBySearch = createQueryBuilder(
  combineParamBuilders(searchByFieldBuilder, findWithinRangeBuilder, ofCommunityOrGlobal),
  optionsForSearch,
);
