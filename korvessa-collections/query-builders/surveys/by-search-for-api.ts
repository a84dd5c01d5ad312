/*
 * Finds the surveys of a community for the API, by typed fields and, if given, by ids.
 */
import optionsForSearch from "korvessa-collections/query-builders/options-for-search";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByIdsBuilder } from "korvessa-utilities/param-builders/find-by-ids-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

/**
 * The ids are optional, so a search without them still runs; the community stays a condition.
 */
export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, searchByFieldBuilder, findByIdsBuilder({ optional: true })),
  optionsForSearch,
);
