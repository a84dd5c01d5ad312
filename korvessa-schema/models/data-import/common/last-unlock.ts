import runSummarySchema from "korvessa-schema/models/data-import/common/run-summary";
import { schema } from "korvessa-platform/schema/schema";

/** Who freed a job that hung, and the state in which it was. */
const lastUnlockSchema = schema({
  personId: String,
  unlockedAt: Date,
  lastRunSummary: { type: runSummarySchema, optional: true },
  previousStatus: String,
  lastRanAt: { type: Date, optional: true },
  errorMessage: { type: String, optional: true },
  errorDetails: { type: String, optional: true },
});

export default lastUnlockSchema;
