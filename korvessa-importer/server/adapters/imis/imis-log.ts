/*
 * Gives the adapter one pair of log functions under a common name.
 */
import { feedLog } from "korvessa-importer/server/adapters/common/feed-log";

export const { debug: debugImis, error: errorImis } = feedLog("imis-datafeed");
