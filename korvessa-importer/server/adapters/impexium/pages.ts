import {
  excerptOf,
  fetchData,
  type FetchOptions,
  recordsAt,
} from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import type { ImpexiumTokens } from "korvessa-importer/server/adapters/impexium/get-impexium-tokens";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import { memberOf } from "korvessa-utilities/common/operation";

const MARKUP = /^\s*[<{[]/;

/** The service explains itself in plain text at times: that is a message too. A broken answer, or a page, is none. */
export function parseResponse(text: string, request?: FetchOptions): unknown {
  try {
    return JSON.parse(text);
  } catch {
    if (MARKUP.test(text))
      throw new ImporterError("Unreadable Answer", `This is no JSON: ${excerptOf(text, request)}`);
    return { message: text };
  }
}

/** With these the service says that there is no such page. All other errors are none of the list's. */
const NO_MORE = [400, 404];

type List = ImpexiumTokens &
  Readonly<{
    baseUrl: string;
    /** For the log. */
    eventCode?: string | undefined;
    /** Ends in a slash. */
    endPoint: string;
    pageNumber?: number;
    /** Only one page. */
    isTest?: boolean;
  }>;

/** The items of a page and of all after it. The list ends where the service has a message instead of items. */
export async function fetchDataRecursive({
  baseUrl,
  appToken,
  userToken,
  eventCode = "",
  endPoint,
  pageNumber = 1,
  isTest = false,
}: List): Promise<Fields[]> {
  const items: Fields[] = [];
  for (let page = pageNumber; ; page++) {
    const request = {
      url: `${baseUrl}/api/v1/${endPoint}/${page}`,
      headers: { AppToken: appToken, UserToken: userToken },
      qs: { includeDetails: true },
      callId: `impexium ${eventCode}`,
      readsErrors: NO_MORE,
    };
    const answer = parseResponse(await fetchData(request), request);
    if (memberOf(answer, "message")) return items;
    if (!Array.isArray(memberOf(answer, "dataList")))
      throw new ImporterError("Unreadable Answer", `Page ${page} of ${endPoint} has no dataList`);
    const found = recordsAt(answer, "dataList");
    items.push(...found);
    if (isTest || found.length === 0) return items;
  }
}
