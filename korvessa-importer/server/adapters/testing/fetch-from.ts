/*
 * Runs one registered data fetcher in a test without a real import job. It looks the fetcher up by
 * source and model, wraps the given settings in a minimal job, and calls it with a community, a
 * date and the trial flag. What the fetcher returns or throws goes on to the test unchanged.
 */
import { getIntegrationByKey } from "korvessa-importer/constants/feed-data-source";
import type { FeedCommunity, FetchResult } from "korvessa-importer/server/adapters/common/data-fetcher";
import type { Fields } from "korvessa-platform/ejson";
import { encrypt } from "korvessa-utilities/common/secrets";
import { FEED_DATA_SOURCE_NAMES } from "korvessa-utilities/constants/data-feeds";
import type { DATA_MODEL_NAMES } from "korvessa-utilities/constants/data-import";
import type { ValueOf } from "korvessa-utilities/constants/table";
import { mapValues } from "korvessa-vendor/lodash";

type Given = Readonly<{
  settings?: Readonly<Fields>;
  community?: Partial<FeedCommunity>;
  afterDate?: Date;
  isTest?: boolean;
}>;

/** Fetches as an import does, by the registered integration. The texts of the settings are encrypted, as stored ones can be. */
export async function fetchFrom(
  source: keyof typeof FEED_DATA_SOURCE_NAMES,
  model: ValueOf<typeof DATA_MODEL_NAMES>,
  { settings = {}, community, afterDate, isTest = false }: Given = {},
): Promise<FetchResult> {
  const fetch = getIntegrationByKey(FEED_DATA_SOURCE_NAMES[source])?.dataFetchers[model];
  if (!fetch) throw new Error(`${source} offers no ${model}`);
  // Only texts at the top level are encrypted; numbers, dates and nested objects go in as given.
  const stored = mapValues(settings, (value) => (typeof value === "string" ? encrypt(value) : value));
  const job = { _id: "job", feedInfo: { dataFeedSettings: stored } };
  // The spread comes last, so a given _id replaces the default one.
  return fetch(job, { _id: "community", ...community }, afterDate, { isTest });
}
