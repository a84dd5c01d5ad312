/*
 * The channel is `offlineWatchdog`; its lines carry the hyphenated `[offline-watchdog]`.
 */
import { debugTo } from "./helpers";

export const logOfflineWatchdog = debugTo("offlineWatchdog", "[offline-watchdog]");
