/*
 * Builds a query from the selection terms alone, with no options builder.
 */
import { createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findBySelectionBuilder } from "korvessa-utilities/param-builders/find-by-selection";

export default createQueryBuilder(findBySelectionBuilder());
