import { isClient } from "korvessa-platform/environment";
import { setting, settings } from "korvessa-platform/settings";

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
const isHeard = (name: string): boolean => (Array.isArray(channels) ? channels.includes(name) : isClient);

const heard: ChannelLogger = { ..._console, info: (...line) => console.info(...line) };
const quiet: ChannelLogger = { ...heard, debug: () => undefined };

/**
 * The logger of a named channel. The public setting `packages.logs.channels` lists those whose debug lines are
 * wanted. Without it the browser's console has all of them, since it shows them only to those who ask, and the
 * server's output has none: every call and query would write there. All other lines are always written.
 */
export const logger = (channel: string): ChannelLogger => (isHeard(channel) ? heard : quiet);
