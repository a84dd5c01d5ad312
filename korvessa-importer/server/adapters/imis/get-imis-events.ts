/*
 * Lists the open events of a site by id and name, up to 500 per request. `followPages` calls
 * `read` for each page and passes the `next` of one page to the following call as its offset. Each
 * page is reduced to what is needed as soon as it arrives, and the events are joined at the end.
 */
import { fetchJson, recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { eventFetcher } from "korvessa-importer/server/adapters/common/data-fetcher";
import { followPages } from "korvessa-importer/server/adapters/common/follow-pages";
import { getImisValidToken } from "korvessa-importer/server/adapters/imis/get-imis-valid-token";
import { debugImis } from "korvessa-importer/server/adapters/imis/imis-log";
import { ImisIntegrationSchema } from "korvessa-schema/models/communities/integrations/imis";
import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";
import { memberOf } from "korvessa-utilities/common/operation";

const PAGE_SIZE = 500;
const CLOSED = "C";

const settingsSchema = ImisIntegrationSchema.extend(
  schema({ baseUrl: String, username: String, password: String, importJobId: text }),
);

/** The site's events that are not closed. */
export const getImisEvents = eventFetcher(settingsSchema, async ({ settings, community }) => {
  const pages = await followPages({
    // The first call has no offset and starts at 0.
    async read(offset = "0") {
      // Asked for before each page, so a token that ends during a long listing is not used for the
      // next one.
      const token = await getImisValidToken({ communityId: community._id, ...settings });
      const page = await fetchJson({
        url: `${settings.baseUrl}/api/event?Offset=${offset}&Limit=${PAGE_SIZE}&status=ne:${CLOSED}`,
        headers: {
          Accept: "application/json",
          "Cache-Control": "no-cache",
          Authorization: `Bearer ${token}`,
        },
        communityId: community._id,
      });
      const hasNext = memberOf(page, "HasNext") === true;
      // `HasNext` decides whether to go on: true with an offset of 500 gives "500", while false
      // with an offset of 0 gives undefined and ends the paging.
      const nextOffset = Number(memberOf(page, "NextOffset")) || "";
      // The query already leaves out closed events. Filtering again keeps them out even if the
      // answer contains some.
      const events = recordsAt(page, "Items.$values")
        .filter(({ Status }) => Status !== CLOSED)
        .map(({ EventId, Name }) => ({ id: EventId, name: Name }));
      debugImis(`Amount of items found: ${events.length}.`);
      debugImis(`Paginating results. HasNext: ${hasNext}. NextOffset: ${nextOffset}`);
      return { events, next: hasNext ? String(nextOffset) : undefined };
    },
    next: (page) => page.next,
  });
  const events = pages.flatMap((page) => page.events);
  debugImis(`Events found: ${events.length}`);
  return events;
});
