import { logger } from "korvessa-utilities/common/console";
import type { LogLine } from "./helpers";

const tellsError = (value: unknown): boolean =>
  typeof value === "object" && value !== null && "error" in value && value.error != null;

/** Writes an error line when any of the values carries an `error`. */
export const logJobs: LogLine = (message, ...values) =>
  logger("jobs")[values.some(tellsError) ? "error" : "log"](`[jobs] ${String(message)}`, ...values);
