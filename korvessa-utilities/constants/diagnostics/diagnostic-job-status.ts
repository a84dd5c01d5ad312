import { table, type ValueOf } from "../table";

export const DIAGNOSTIC_JOB_STATUS = table({
  QUEUED: "queued",
  RUNNING: "running",
  COMPLETED: "completed",
  ERRORED: "errored",
});

export type DiagnosticJobStatus = ValueOf<typeof DIAGNOSTIC_JOB_STATUS>;
