import { memberOf } from "korvessa-utilities/common/operation";
import { DEFAULT_SORTS, FILTER_TARGETS } from "korvessa-utilities/constants/filter-targets";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";

const NAME: Sort = { field: "name", order: SORT_ORDER.ASCENDING };

const isSort = (value: unknown): value is Sort =>
  typeof memberOf(value, "field") === "string" && typeof memberOf(value, "order") === "number";

/** The order that a widget's configuration asks for in this field, else by the start. Of equal ones the names decide. */
export function meetingsSortOf(widgetConfig: unknown, field: string): readonly Sort[] {
  const chosen = memberOf(widgetConfig, field);
  return [...(isSort(chosen) ? [chosen] : DEFAULT_SORTS[FILTER_TARGETS.MEETINGS]), NAME];
}
