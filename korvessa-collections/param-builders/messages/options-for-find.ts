/*
 * Builds the find options for messages by combining the shared builders for sorting, limit, skip,
 * fields and namespace with a default order of its own.
 */
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { combineParamBuilders } from "korvessa-utilities/lib/query-builder/query-builder";
import { fieldsBuilder } from "korvessa-utilities/param-builders/fields-builder";
import { limitBuilder } from "korvessa-utilities/param-builders/limit-builder";
import { namespaceBuilder } from "korvessa-utilities/param-builders/namespace-builder";
import { skipBuilder } from "korvessa-utilities/param-builders/skip-builder";
import { sortBuilder } from "korvessa-utilities/param-builders/sort-builder";

const { DESCENDING } = SORT_ORDER;

/** Pinned messages first, then the most recently active. */
export const defaultSortOptions = [
  { field: "isPinned", order: DESCENDING },
  { field: "lastActivityAt", order: DESCENDING },
];

/**
 * The default sort fields apply in turn, so a pinned message last active a week ago comes before
 * an unpinned one active today.
 */
export default combineParamBuilders(
  sortBuilder({ defaults: defaultSortOptions }),
  limitBuilder,
  skipBuilder,
  fieldsBuilder,
  namespaceBuilder,
);
