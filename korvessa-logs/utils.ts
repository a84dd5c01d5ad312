import { setting, settings } from "korvessa-platform/settings";

/** From the most talkative to the most severe. */
export const logLevels = [
  "silly",
  "input",
  "verbose",
  "prompt",
  "debug",
  "info",
  "data",
  "help",
  "warn",
  "error",
] as const;

export type LogLevel = (typeof logLevels)[number];

/** Whether the logging environment has a name. */
export const shouldEnableSend = (): boolean => Boolean(setting("packages.logs.env", settings.public));

/** Whether the browser's console also speaks to the Logger. */
export const shouldEnableClientSideSend = (): boolean =>
  setting("packages.logs.enableClientLogging", settings.public) === true;
