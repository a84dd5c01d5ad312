/*
 * Pages through a community's messages for export. With `skip: 1` and `limit: 2` the cases expect
 * `news` and `hello`, as `rules` was updated last and comes first.
 */
import { findByIsPrivateBuilder } from "korvessa-collections/param-builders/find-by-is-private-builder";
import optionsForSearch from "korvessa-collections/query-builders/options-for-search";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";

/**
 * Shared with importers; keep it equal to the options passed below.
 */
export { optionsForSearch as optionsBuilder };

export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByIsPrivateBuilder()),
  optionsForSearch,
);
