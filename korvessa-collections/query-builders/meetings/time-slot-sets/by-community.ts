/*
 * Finds a community's time slot sets, within a day if both bounds are given. From `day(1)` to
 * `day(2)`, `night` is left out because it ends at `day(2, 2)`.
 */
import { findByDayBuilder } from "korvessa-collections/param-builders/meetings/time-slot-sets/find-by-day-builder";
import { optionsForFind } from "korvessa-collections/param-builders/meetings/time-slot-sets/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";

export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByDayBuilder),
  optionsForFind,
);
