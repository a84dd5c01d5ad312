/*
 * Finds the CEU credits of one person in a community. Without a `personId` no query results, and
 * the cases expect the latest updated credit first.
 */
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByPersonIdBuilder } from "korvessa-utilities/param-builders/find-by-person-id-builder";

export const byPersonId = createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByPersonIdBuilder),
  optionsForFind,
);
