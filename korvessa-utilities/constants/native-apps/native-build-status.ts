/*
 * Fixes the five texts for a native build's state, from queued to its end.
 */
import { table } from "../table";

export const NATIVE_BUILD_STATUS = table({
  QUEUED: "queued",
  RUNNING: "running",
  CANCELLED: "cancelled",
  COMPLETED: "completed",
  ERRORED: "errored",
});
