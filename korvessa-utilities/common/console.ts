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
const isHeard = (name: string): boolean => !Array.isArray(channels) || channels.includes(name);

const heard: ChannelLogger = { ..._console, info: (...line) => console.info(...line) };
const quiet: ChannelLogger = { ...heard, debug: () => undefined };

/**
 * The logger of a named channel. All channels are heard unless the public setting `packages.logs.channels` lists
 * those whose debug lines are wanted; warnings and errors are always written.
 */
export const logger = (channel: string): ChannelLogger => (isHeard(channel) ? heard : quiet);
