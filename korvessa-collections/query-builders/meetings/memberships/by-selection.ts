/*
 * Turns a selection into a query: `selected` names single memberships, whereas mode "total" takes
 * all that match, up to `limit`.
 */
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findBySelectionBuilder } from "korvessa-utilities/param-builders/find-by-selection";

export const bySelection = createQueryBuilder(findBySelectionBuilder(), optionsForFind);
