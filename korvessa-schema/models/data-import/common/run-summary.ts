/*
 * Describes the tally of a run as one optional integer for each counter name, all starting at 0
 * when nothing was counted.
 */
import { Integer, schema } from "korvessa-platform/schema/schema";
import { sameFields } from "korvessa-schema/utils/same-fields";

const COUNTERS = [
  "pendingCount",
  "addedCount",
  "updatedCount",
  "removedCount",
  "ignoredCount",
  "errorCount",
  "imagesCount",
] as const;

/** What became of the rows of a run. */
const runSummarySchema = schema(sameFields(COUNTERS, { type: Integer, optional: true, defaultValue: 0 }));

export default runSummarySchema;
