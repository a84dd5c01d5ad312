/*
 * Builds the meetings query of one community, narrowed by date range and trade show flag. Nothing
 * here filters on privacy or removal, so the `gone`, `secret` and `call` documents of the meetings
 * cases are found, while canceled and child meetings stay out.
 */
import { findByIsChildTradeShowBuilder } from "korvessa-collections/param-builders/find-by-trade-show-child-builder";
import { excludeCanceledBuilder } from "korvessa-collections/param-builders/meetings/exclude-canceled-builder";
import excludeChildMeetings from "korvessa-collections/param-builders/meetings/exclude-child-meetings-builder";
import optionsForSearch from "korvessa-collections/query-builders/options-for-search";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findWithinRangeBuilder } from "korvessa-utilities/param-builders/find-within-range-builder";

/**
 * With `isChildTradeShow: true` the cases expect `booth`, although it has a `parentId`.
 */
export default createQueryBuilder(
  combineParamBuilders(
    excludeChildMeetings,
    excludeCanceledBuilder,
    findByCommunityIdBuilder,
    findWithinRangeBuilder,
    findByIsChildTradeShowBuilder,
  ),
  optionsForSearch,
);
