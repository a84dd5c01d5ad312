/*
 * Builds the find options for time slot sets, with the earliest start first by default.
 */
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { pageBuilder } from "korvessa-utilities/param-builders/page-builder";

export const defaultSortOptions = [{ field: "startsAt", order: SORT_ORDER.ASCENDING }];

export const optionsForFind = pageBuilder(defaultSortOptions);
