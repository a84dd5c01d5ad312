import { listedAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import type { OutgoingRequest } from "korvessa-importer/server/adapters/common/request";
import { authenticatedRequest } from "korvessa-importer/server/adapters/splashthat/api-wrappers/authenticated-request";
import type { Credentials } from "korvessa-importer/server/adapters/splashthat/api-wrappers/token-request";
import type { Fields } from "korvessa-platform/ejson";
import { get } from "korvessa-vendor/lodash";

const PAGE_SIZE = 100;

/** The items of all pages, or of the first one only. */
export async function paginatedRequest(
  communityId: string,
  credentials: Credentials,
  options: OutgoingRequest,
  method?: string,
  isOnePage = false,
): Promise<Fields[]> {
  const items: Fields[] = [];
  for (let page = 1, pages = 1; page <= pages; page++) {
    const qs = { limit: PAGE_SIZE, page, ...options.qs };
    const answer = await authenticatedRequest(communityId, credentials, { ...options, qs }, method);
    items.push(...listedAt(answer, "data"));
    if (!isOnePage) pages = Number(get(answer, "pagination.pages")) || 1;
  }
  return items;
}
