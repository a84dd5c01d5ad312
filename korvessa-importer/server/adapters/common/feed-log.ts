import { Logger } from "korvessa-logs/logger";
import { debugTo, type LogLine } from "korvessa-utilities/common/logs/helpers";
import { camelCase } from "korvessa-vendor/lodash";

/** What an adapter writes to the log, each line with the name of its channel. */
export const feedLog = (channel: string): Readonly<Record<"debug" | "error", LogLine>> => ({
  debug: debugTo(camelCase(channel), `[${channel}]`),
  error: (message, ...details) => Logger.error(`[${channel}] ${String(message)}`, details),
});
