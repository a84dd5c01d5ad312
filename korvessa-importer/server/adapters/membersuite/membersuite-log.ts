/*
 * Gives the debug and error logs of this feed one common label.
 */
import { feedLog } from "korvessa-importer/server/adapters/common/feed-log";

export const { debug: debugMembersuite, error: errorMembersuite } = feedLog("membersuite-datafeed");
