/*
 * Fetches meetings by a required list of ids within a community. Canceled meetings and trade show
 * children drop out even when their id is given, but private and child meetings stay.
 */
import { findByIsChildTradeShowBuilder } from "korvessa-collections/param-builders/find-by-trade-show-child-builder";
import { excludeCanceledBuilder } from "korvessa-collections/param-builders/meetings/exclude-canceled-builder";
import optionsForSearch from "korvessa-collections/query-builders/options-for-search";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByIdsBuilder } from "korvessa-utilities/param-builders/find-by-ids-builder";

/**
 * A named export, which the meetings index re-exports by that name.
 */
export const byIds = createQueryBuilder(
  combineParamBuilders(
    excludeCanceledBuilder,
    findByCommunityIdBuilder,
    findByIsChildTradeShowBuilder,
    findByIdsBuilder(),
  ),
  optionsForSearch,
);
