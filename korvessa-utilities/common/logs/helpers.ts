import { isClient } from "korvessa-platform/environment";
import { logger } from "korvessa-utilities/common/console";
import { isDevelopment } from "korvessa-utilities/constants/environments";

export type LogLine = (message: unknown, ...values: unknown[]) => void;

/** A helper that writes debug lines to a channel, each beginning with the prefix. */
export const debugTo =
  (channel: string, prefix: string): LogLine =>
  (message, ...values) =>
    logger(channel).debug(`${prefix} ${String(message)}`, ...values);

/** Milliseconds: since the page was loaded on the client in development, since 1970 everywhere else. */
export const getNow = (): number =>
  (isClient && isDevelopment() && globalThis.performance?.now()) || Date.now();
