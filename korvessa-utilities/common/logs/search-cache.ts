/*
 * Channel and prefix share one spelling here, `searchCache`, without a space.
 */
import { debugTo } from "./helpers";

export const logSearchCache = debugTo("searchCache", "[searchCache]");
