import { fetchJson, recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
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
  const pages: unknown[] = [];
  const callId = `eventbrite.fetchDataPaginated - eventId: ${eventId}`;
  let hasMore = true;
  for (let next = continuation; hasMore;) {
    const page = await fetchJson({ url, qs: { continuation: next, token }, callId });
    pages.unshift(page);
    const pagination = memberOf(page, "pagination");
    hasMore = memberOf(pagination, "has_more_items") === true && !isTest;
    const following = textOf(pagination, "continuation");
    if (hasMore && (!following || following === next))
      throw new ImporterError("Unreadable Answer", "There are more pages, but the outside system names none");
    next = following;
  }
  return {
    parsedResponses: pages,
    finalList: pages.flatMap((page) => recordsAt(page, dataPath)).map((item) => dataTransformer(item)),
  };
}
