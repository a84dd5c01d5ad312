/*
 * Binds the debug writer to the `trackers` channel and its prefix.
 */
import { debugTo } from "./helpers";

export const logTrackers = debugTo("trackers", "[trackers]");
