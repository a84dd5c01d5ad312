/*
 * Builds the search for people of an account from removal, account, field, visibility and range
 * conditions, and adds the options of a search.
 */
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import { excludeKorvessaAdmin } from "korvessa-collections/param-builders/people";
import excludeNonVisible from "korvessa-collections/param-builders/people/exclude-non-visible";
import optionsForSearch from "korvessa-collections/query-builders/options-for-search";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByAccountIdBuilder } from "korvessa-utilities/param-builders/find-by-account-id-builder";
import { findWithinRangeBuilder } from "korvessa-utilities/param-builders/find-within-range-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

/**
 * For a plain account search the cases expect bob and ada, newest first: the removed person drops
 * out, and so does the admin whose membership is not visible.
 */
export default createQueryBuilder(
  combineParamBuilders(
    excludeRemoved,
    findByAccountIdBuilder,
    searchByFieldBuilder,
    excludeKorvessaAdmin(),
    excludeNonVisible,
    findWithinRangeBuilder,
  ),
  optionsForSearch,
);
