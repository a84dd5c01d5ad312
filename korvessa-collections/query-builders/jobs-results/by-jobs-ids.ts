/*
 * Builds the query that finds the results of the given jobs; the community condition keeps out
 * results of other communities.
 */
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByJobsIdsBuilder } from "korvessa-utilities/param-builders/find-by-jobs-ids-builder";

export const byJobsIds = createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByJobsIdsBuilder),
);
