/*
 * Ties each sort direction's number to its word and derives from both a list of choices, ascending
 * first.
 */
import { table, type ValueOf } from "./table";

export const SORT_ORDER = table({ ASCENDING: 1, DESCENDING: -1 });

export type SortOrder = ValueOf<typeof SORT_ORDER>;

export const SORT_ORDER_CONFIG = table({
  [SORT_ORDER.ASCENDING]: "ascending",
  [SORT_ORDER.DESCENDING]: "descending",
});

export const SORT_ORDER_OPTIONS = table(
  [SORT_ORDER.ASCENDING, SORT_ORDER.DESCENDING].map((key) => ({ key, text: SORT_ORDER_CONFIG[key] })),
);
