import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { combineParamBuilders } from "korvessa-utilities/lib/query-builder/query-builder";
import { fieldsBuilder } from "korvessa-utilities/param-builders/fields-builder";
import { limitBuilder } from "korvessa-utilities/param-builders/limit-builder";
import { skipBuilder } from "korvessa-utilities/param-builders/skip-builder";
import { sortBuilder } from "korvessa-utilities/param-builders/sort-builder";

export const defaultSortOptions = [{ field: "order", order: SORT_ORDER.ASCENDING }];

/** In the order that the requester has given to his list. */
export const optionsForFind = combineParamBuilders(
  sortBuilder({ defaults: defaultSortOptions }),
  limitBuilder,
  skipBuilder,
  fieldsBuilder,
);
