/*
 * Builds the find options for locations: by name, and among equal names the latest updated first.
 */
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { pageBuilder } from "korvessa-utilities/param-builders/page-builder";

export const optionsForFind = pageBuilder([
  { field: "name", order: SORT_ORDER.ASCENDING },
  { field: "updatedAt", order: SORT_ORDER.DESCENDING },
]);
