/*
 * Offers two queries on talk-now records: one by organization, shared with the profiles, and a
 * search by field, time and excluded ids.
 */
import excludeIds from "korvessa-collections/param-builders/exclude-ids";
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import findAfterUpdatedAt from "korvessa-utilities/param-builders/find-after-updated-at-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findWithinRangeBuilder } from "korvessa-utilities/param-builders/find-within-range-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

export { default as byOrganizationId } from "./profiles/by-organization-id";

/**
 * The time limit is strict: after day 1, records of day 3 and day 2 are found, in that order, but
 * not the one of day 1. No condition on removal is among these.
 */
export const bySearch = createQueryBuilder(
  combineParamBuilders(
    findByCommunityIdBuilder,
    searchByFieldBuilder,
    findAfterUpdatedAt,
    findWithinRangeBuilder,
    excludeIds,
  ),
  optionsForFind,
);
