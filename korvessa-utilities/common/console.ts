import { isClient } from "korvessa-platform/environment";
import { setting, settings } from "korvessa-platform/settings";
import { isDevelopment } from "korvessa-utilities/constants/environments";

type Log = (message?: unknown, ...values: unknown[]) => void;

/** One-off messages. Looks the console up at each call, since the client's log capture replaces its operations. */
export const _console = {
  log: (...line: unknown[]) => console.log(...line),
  error: (...line: unknown[]) => console.error(...line),
  warn: (...line: unknown[]) => console.warn(...line),
  debug: (...line: unknown[]) => console.debug(...line),
  trace: (...line: unknown[]) => console.trace(...line),
} satisfies Record<string, Log>;

export type ChannelLogger = Record<"debug" | "log" | "info" | "warn" | "error", Log>;

const channels = setting("packages.logs.channels", settings.public);
const isHeard = (name: string): boolean =>
  Array.isArray(channels) ? channels.includes(name) : isClient && isDevelopment();

const heard: ChannelLogger = { ..._console, info: (...line) => console.info(...line) };
const quiet: ChannelLogger = { ...heard, debug: () => undefined };

/**
 * The logger of a named channel. The public setting `packages.logs.channels` lists those whose debug lines are
 * wanted. Without it the browser has all of them in development, and none elsewhere: even unseen each takes a tenth
 * of a millisecond. The server's output has none: every call and query would write there. All other lines are always
 * written.
 */
export const logger = (channel: string): ChannelLogger => (isHeard(channel) ? heard : quiet);
