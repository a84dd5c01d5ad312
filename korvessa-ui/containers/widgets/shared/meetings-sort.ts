import { DEFAULT_SORTS, FILTER_TARGETS } from "korvessa-utilities/constants/filter-targets";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";

const NAME: Sort = { field: "name", order: SORT_ORDER.ASCENDING };

type Chosen = Readonly<{ field: string; order?: number | undefined }>;

const toOrder = (order: number | undefined) =>
  order === SORT_ORDER.ASCENDING ? SORT_ORDER.ASCENDING : SORT_ORDER.DESCENDING;

/** The order that a widget's configuration asks for, else by the start. Of equal ones the names decide. */
export const meetingsSortOf = (chosen: Chosen | undefined): readonly Sort[] => [
  ...(chosen
    ? [{ field: chosen.field, order: toOrder(chosen.order) }]
    : DEFAULT_SORTS[FILTER_TARGETS.MEETINGS]),
  NAME,
];
