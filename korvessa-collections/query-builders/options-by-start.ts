import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { combineParamBuilders } from "korvessa-utilities/lib/query-builder/query-builder";
import { limitBuilder } from "korvessa-utilities/param-builders/limit-builder";
import { skipBuilder } from "korvessa-utilities/param-builders/skip-builder";
import { sortBuilder } from "korvessa-utilities/param-builders/sort-builder";

const { ASCENDING } = SORT_ORDER;

/** A page of what happens at some time: the earliest first, by name what starts together. */
export default combineParamBuilders(
  sortBuilder({
    defaults: [{ field: "startsAt", order: ASCENDING }],
    staticDefaults: [{ field: "name", order: ASCENDING }],
  }),
  skipBuilder,
  limitBuilder,
);
