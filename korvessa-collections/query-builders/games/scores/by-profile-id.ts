/*
 * Builds the query that finds the scores of one profile within a community. Order and paging are
 * left to the shared `optionsForFind`, passed as the second argument.
 */
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByProfileIdBuilder } from "korvessa-utilities/param-builders/find-by-profile-id-builder";

export const byProfileId = createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByProfileIdBuilder),
  optionsForFind,
);
