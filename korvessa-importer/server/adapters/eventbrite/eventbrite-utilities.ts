import { fetchJson, listedAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { followPages } from "korvessa-importer/server/adapters/common/follow-pages";
import type { Fields } from "korvessa-platform/ejson";
import { memberOf, textOf } from "korvessa-utilities/common/operation";

type PaginatedRequest = Readonly<{
  url: string;
  /** The page with which to begin; the first, when it is absent. */
  continuation?: string | undefined;
  token: string | undefined;
  /** Only one page. */
  isTest?: boolean;
  dataTransformer?: (item: Fields) => Fields;
  dataPath: string;
  eventId: string;
}>;

/** All items of a list that comes in pages. The last page stands first, each in its own order. */
export async function fetchDataPaginated({
  url,
  continuation,
  token,
  isTest = false,
  dataTransformer = (item) => item,
  dataPath,
  eventId,
}: PaginatedRequest): Promise<Readonly<{ parsedResponses: unknown[]; finalList: Fields[] }>> {
  const callId = `eventbrite.fetchDataPaginated - eventId: ${eventId}`;
  const pages = await followPages({
    read: (name) => fetchJson({ url, qs: { continuation: name, token }, callId }),
    next(page) {
      const pagination = memberOf(page, "pagination");
      return memberOf(pagination, "has_more_items") ? (textOf(pagination, "continuation") ?? "") : undefined;
    },
    start: continuation,
    isTest,
  });
  const parsedResponses = pages.toReversed();
  const items = parsedResponses.flatMap((page) => listedAt(page, dataPath));
  return { parsedResponses, finalList: items.map((item) => dataTransformer(item)) };
}
