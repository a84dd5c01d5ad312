/*
 * Builds the campaign search, with one group of param builders for the selector and a second for
 * sort, limit and skip.
 */
import findByIsSystem from "korvessa-collections/param-builders/communication/find-by-is-system";
import findByStatus from "korvessa-collections/param-builders/communication/find-by-status";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { limitBuilder } from "korvessa-utilities/param-builders/limit-builder";
import { skipBuilder } from "korvessa-utilities/param-builders/skip-builder";
import { sortByCampaign } from "korvessa-utilities/param-builders/sort-by-campaigns";

/**
 * Campaigns have a sort builder of their own: the cases expect a sort by `status` to follow
 * `orderableStatus`, so 1, 1, 2 gives daily, never, once.
 */
export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByIsSystem, findByStatus),
  combineParamBuilders(sortByCampaign, limitBuilder, skipBuilder),
);
