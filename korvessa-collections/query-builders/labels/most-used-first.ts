/*
 * Builds options that put the highest `usedCount` first and apply a limit.
 */
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { combineParamBuilders } from "korvessa-utilities/lib/query-builder/query-builder";
import { limitBuilder } from "korvessa-utilities/param-builders/limit-builder";
import { sortBuilder } from "korvessa-utilities/param-builders/sort-builder";

/**
 * The order is just a default: a `sortBy` in the terms replaces it.
 */
export default combineParamBuilders(
  sortBuilder({ defaults: [{ field: "usedCount", order: SORT_ORDER.DESCENDING }] }),
  limitBuilder,
);
