/*
 * Calls the event fetcher that an integration has registered, with the settings and the community
 * as given, and passes its answer on. Unlike fetchFrom, it encrypts nothing.
 */
import { getIntegrationByKey } from "korvessa-importer/constants/feed-data-source";
import type { FeedCommunity } from "korvessa-importer/server/adapters/common/data-fetcher";
import type { Fields } from "korvessa-platform/ejson";
import { FEED_DATA_SOURCE_NAMES } from "korvessa-utilities/constants/data-feeds";

/** The events that an administrator can choose from, by the registered integration. */
export async function listEvents(
  source: keyof typeof FEED_DATA_SOURCE_NAMES,
  dataFeedSettings: Readonly<Fields> = {},
  community: FeedCommunity = { _id: "community" },
): Promise<unknown> {
  const read = getIntegrationByKey(FEED_DATA_SOURCE_NAMES[source])?.eventFetcher;
  // An unknown integration and one without an event fetcher both end here.
  if (!read) throw new Error(`${source} lists no events`);
  return read({ community, dataFeedSettings });
}
