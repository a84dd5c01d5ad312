import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { combineParamBuilders } from "korvessa-utilities/lib/query-builder/query-builder";
import { fieldsBuilder } from "./fields-builder";
import { limitBuilder } from "./limit-builder";
import { skipBuilder } from "./skip-builder";
import { sortBuilder } from "./sort-builder";

/** A page of a list in an order of its own, unless the terms say otherwise. */
export const pageBuilder = (defaults: readonly Sort[]) =>
  combineParamBuilders(sortBuilder({ defaults }), limitBuilder, skipBuilder, fieldsBuilder);
