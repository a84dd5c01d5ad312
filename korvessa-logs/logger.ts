import { environmentVariable } from "korvessa-platform/environment";
import { settings } from "korvessa-platform/settings";
import { oldConsoleMethods } from "./helpers";
import { write } from "./records";
import type { LogScope } from "./records";
import type { LogLevel } from "./utils";

type Log = (message: unknown, ...values: unknown[]) => void;

/** The process's structured logger: one operation for each level, and a scope that goes with every record. */
export type Logger = Record<LogLevel, Log> & {
  /** Sets the scope's fields from the object; fields that it lacks stay. */
  setScope(fields: LogScope): void;
  setOnScope(name: string, value: unknown): void;
};

function createLogger(): Logger {
  let scope: LogScope = {};
  const logAt =
    (level: LogLevel): Log =>
    (message, ...values) =>
      write({ at: new Date(), level, message, values, scope });
  const setScope = (fields: LogScope): void => {
    scope = { ...scope, ...fields };
  };
  return {
    silly: logAt("silly"),
    input: logAt("input"),
    verbose: logAt("verbose"),
    prompt: logAt("prompt"),
    debug: logAt("debug"),
    info: logAt("info"),
    data: logAt("data"),
    help: logAt("help"),
    warn: logAt("warn"),
    error: logAt("error"),
    setScope,
    setOnScope: (name, value) => setScope({ [name]: value }),
  };
}

const isTestRun = Boolean(environmentVariable("isTest")) || settings.public["isTest"] === true;

/** In test runs its lines stand on the console, among those of the tests. */
export const Logger: Logger = isTestRun ? { ...createLogger(), ...oldConsoleMethods } : createLogger();
