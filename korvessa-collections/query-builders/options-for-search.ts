import { combineParamBuilders } from "korvessa-utilities/lib/query-builder/query-builder";
import { limitBuilder } from "korvessa-utilities/param-builders/limit-builder";
import { skipBuilder } from "korvessa-utilities/param-builders/skip-builder";
import { sortBuilder } from "korvessa-utilities/param-builders/sort-builder";

/** A page of a search, the latest change first unless the terms say otherwise. Which fields it has, its caller says. */
export default combineParamBuilders(sortBuilder(), limitBuilder, skipBuilder);
