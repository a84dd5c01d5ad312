/*
 * Builds the query that finds the label sets of a community, optionally for one collection name.
 */
import excludeIds from "korvessa-collections/param-builders/exclude-ids";
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCollectionNameBuilder } from "korvessa-utilities/param-builders/find-by-collection-name-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";

/**
 * Without a `collectionName` the cases expect the sets of every collection, still without removed
 * ones. The shared find options put the most recently updated first.
 */
export default createQueryBuilder(
  combineParamBuilders(excludeRemoved, excludeIds, findByCommunityIdBuilder, findByCollectionNameBuilder),
  optionsForFind,
);
