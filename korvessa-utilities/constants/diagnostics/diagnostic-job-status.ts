/*
 * Names the states of a diagnostic job, from queued to completed or errored.
 */
import { table } from "../table";

export const DIAGNOSTIC_JOB_STATUS = table({
  QUEUED: "queued",
  RUNNING: "running",
  COMPLETED: "completed",
  ERRORED: "errored",
});
