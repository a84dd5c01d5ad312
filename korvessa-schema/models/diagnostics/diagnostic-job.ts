/*
 * Describes the record of one diagnostic run, whose name and status must come from the shared
 * constant tables. Results, time and error are optional, so a job can be stored before it has any
 * outcome.
 */
import { schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import removable from "korvessa-schema/types/removable";
import timestamps from "korvessa-schema/types/timestamps";
import { DIAGNOSTIC_JOB_NAMES } from "korvessa-utilities/constants/diagnostics/diagnostic-job-names";
import { DIAGNOSTIC_JOB_STATUS } from "korvessa-utilities/constants/diagnostics/diagnostic-job-status";
import { valuesOf } from "korvessa-utilities/constants/table";

/**
 * There is no default, so a count that was not set stays absent and can be told from 0.
 */
const count = { type: Number, optional: true } as const;
/**
 * Accepts any keys, so checks can report in different forms without a change to this schema.
 */
const free = { type: Object, blackbox: true, optional: true } as const;

/** One run of a check of a community's data, with what it found and repaired. */
const diagnosticJobSchema = schema(
  {
    name: { type: String, allowedValues: valuesOf(DIAGNOSTIC_JOB_NAMES) },
    status: { type: String, allowedValues: valuesOf(DIAGNOSTIC_JOB_STATUS) },
    issuesFound: count,
    issuesFixed: count,
    issueDetails: free,
    fixDetails: free,
    ranAt: { type: Date, optional: true },
    errorDetails: { type: String, optional: true },
  },
  "administrators",
)
  .extend(communityOwned())
  .extend(timestamps)
  .extend(removable);

export default diagnosticJobSchema;
