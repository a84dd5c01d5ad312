import { isClient } from "korvessa-platform/environment";
import { setting, settings } from "korvessa-platform/settings";
import { logger } from "korvessa-utilities/common/console";

export type LogLine = (message: unknown, ...values: unknown[]) => void;

/** A helper that writes debug lines to a channel, each beginning with the prefix. */
export const debugTo =
  (channel: string, prefix: string): LogLine =>
  (message, ...values) =>
    logger(channel).debug(`${prefix} ${String(message)}`, ...values);

const isDevelopment = setting("environment", settings.public) === "development";

/** Milliseconds: since the page was loaded on the client in development, since 1970 everywhere else. */
export const getNow = (): number =>
  (isClient && isDevelopment && globalThis.performance?.now()) || Date.now();
