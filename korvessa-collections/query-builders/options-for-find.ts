import { combineParamBuilders } from "korvessa-utilities/lib/query-builder/query-builder";
import { fieldsBuilder } from "korvessa-utilities/param-builders/fields-builder";
import { limitBuilder } from "korvessa-utilities/param-builders/limit-builder";
import { skipBuilder } from "korvessa-utilities/param-builders/skip-builder";
import { sortBuilder } from "korvessa-utilities/param-builders/sort-builder";

/** A page of a list, the latest change first unless the terms say otherwise. */
export default combineParamBuilders(sortBuilder(), limitBuilder, skipBuilder, fieldsBuilder);
