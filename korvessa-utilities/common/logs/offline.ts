/*
 * Binds the debug writer to the `offline` channel, separate from `offlineWatchdog`.
 */
import { debugTo } from "./helpers";

export const logOffline = debugTo("offline", "[offline]");
