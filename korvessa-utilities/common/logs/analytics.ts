/*
 * Binds the debug writer to the `analytics` channel and its prefix.
 */
import { debugTo } from "./helpers";

export const logAnalytics = debugTo("analytics", "[analytics]");
