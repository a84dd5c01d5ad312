/*
 * Binds the debug writer to the `metrics` channel and its prefix.
 */
import { debugTo } from "./helpers";

export const logMetrics = debugTo("metrics", "[metrics]");
