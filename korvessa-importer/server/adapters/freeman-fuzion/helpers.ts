/*
 * Holds what the agenda and people fetchers share: the settings they require, the paths, and the
 * signed reading of a paged list. `followPages` calls `read` with the state that `next` found in
 * the page before, and the items of all pages are joined at the end.
 */
import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { fetchJson, listedAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { fetched, type FetchResult } from "korvessa-importer/server/adapters/common/data-fetcher";
import { followPages } from "korvessa-importer/server/adapters/common/follow-pages";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { FreemanFuzionIntegrationSchema } from "korvessa-schema/models/communities/integrations/freeman-fuzion";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { textOf } from "korvessa-utilities/common/operation";
import { hmac } from "korvessa-vendor/crypto";

/**
 * Makes the three settings mandatory, so a missing one fails the import before a request is
 * signed.
 */
export const fuzionSettings = FreemanFuzionIntegrationSchema.extend(
  schema({ apiKey: String, apiSecret: String, eventId: String }),
);

export const SESSIONS = "/v1/event-sessions";
export const ATTENDEES = "/v1/attendees";

const PAGE_SIZE = 1000;
const TRIAL_SIZE = 5;
/** In milliseconds. */
const SIGNED_FOR = 60_000;

type FuzionRequest = Readonly<{
  dataFeedSettings: DocumentOf<typeof fuzionSettings>;
  path: string;
  isTest: boolean;
}>;

/** All items under a path. The signature holds for all of its pages, as long as they do not take minutes. */
export async function makeRequest({
  dataFeedSettings: { apiKey, apiSecret, eventId },
  path,
  isTest,
}: FuzionRequest): Promise<FetchResult> {
  const address = addressOf("fuzion");
  let timestamp = Date.now();
  const pages = await followPages({
    async read(name) {
      // The time is shared by all calls of `read`. At an age of 60,000 ms it is still used; at
      // 60,001 ms it is replaced, and the next pages are signed with the new one.
      if (Date.now() - timestamp > SIGNED_FOR) timestamp = Date.now();
      // Must contain the same time and key as the headers below, from which the receiver can
      // rebuild the text. The port is not part of it.
      const signed = `${new URL(address).hostname}${path}|GET|${timestamp}|${apiKey}`;
      const headers = {
        partner_app_key: apiKey,
        request_timestamp: timestamp,
        fuzion_event_id: eventId,
        partner_app_signature: hmac("sha256", signed, apiSecret, "base64"),
        page_size: isTest ? TRIAL_SIZE : PAGE_SIZE,
        page_state: name,
      };
      const page = await fetchJson({ url: address + path, headers });
      if (page === null) throw new ImporterError("Unable to parse the received body list.");
      return page;
    },
    // An empty state counts as none and ends the paging.
    next: (page) => textOf(page, "page_state") || undefined,
    isTest,
  });
  return fetched(pages.flatMap((page) => listedAt(page, "payload")));
}
