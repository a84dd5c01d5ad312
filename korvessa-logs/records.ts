import { isServer } from "korvessa-platform/environment";
import { setting, settings } from "korvessa-platform/settings";
import { oldConsoleMethods } from "./helpers";
import type { LogLevel } from "./utils";

/** Who the user is, in which community, account and site; whatever else helps to place a line. */
export type LogScope = Readonly<Record<string, unknown>>;

export type LogRecord = Readonly<{
  at: Date;
  level: LogLevel;
  message: unknown;
  values: readonly unknown[];
  scope: LogScope;
}>;

type LogTarget = (record: LogRecord) => void;

const KEPT = 500;
const SECRET = /password|secret|token|api_?key|authorization|cookie/i;

const recent: LogRecord[] = [];
const targets = new Set<LogTarget>();

/** The browser's last records, oldest first, for a report to the support. */
export const recentRecords = (): readonly LogRecord[] => recent;

/** Sends every further record to one more place, until the returned function is called. */
export function addLogTarget(target: LogTarget): () => void {
  targets.add(target);
  return () => void targets.delete(target);
}

const plain = (value: object): object =>
  value instanceof Error
    ? Object.assign(
        { name: value.name, message: value.message, stack: value.stack, cause: value.cause },
        value,
      )
    : value;

/** One line of JSON. Secrets are left out, errors are told with their stack, circles are cut. */
export function recordToText({ at, level, message, values, scope }: LogRecord): string {
  const above: { written: unknown; value: object }[] = [];
  const line = { at, level, message, ...(values.length > 0 && { values }), scope };
  return JSON.stringify(line, function (this: unknown, name, value: unknown) {
    if (SECRET.test(name) && typeof value === "string") return "…";
    if (typeof value === "bigint") return String(value);
    if (typeof value !== "object" || value === null) return value;
    // `this` holds the value: what was written before it, and does not hold it, is done.
    while (above.length > 0 && above.at(-1)?.written !== this) above.pop();
    if (above.some((outer) => outer.value === value)) return "[Circular]";
    const written = plain(value);
    above.push({ written, value });
    return written;
  });
}

const consoleOperation = (level: LogLevel) =>
  level === "error" || level === "warn" || level === "debug" ? level : "info";

const isDevelopment = setting("environment", settings.public) === "development";

/**
 * Records go to the server's output, as text for people in development and as lines of JSON elsewhere. The
 * browser keeps the latest; its console shows what is written to the console itself.
 */
export function write(record: LogRecord): void {
  if (!isServer) {
    recent.push(record);
    if (recent.length > KEPT) recent.shift();
  } else if (isDevelopment) {
    oldConsoleMethods[consoleOperation(record.level)](record.message, ...record.values);
  } else {
    oldConsoleMethods[consoleOperation(record.level)](recordToText(record));
  }
  for (const target of targets) target(record);
}
