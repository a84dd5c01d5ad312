import {
  getQueryStringObject,
  QUERY_PARAMS,
} from "korvessa-ui/components/shared/tables/url-encodable/helpers";
import type { ScrollRecord } from "korvessa-ui/composers/paginable/manager";
import { updateHash } from "korvessa-utilities/common/url/query-string-helper";

/*
 * The address keeps where the reader of a list is: whoever comes back, reloads the page or follows the link stands
 * there again. "skip" names the page of the list, "scroll" the element and how far it was passed.
 */

const { scroll: SCROLL } = QUERY_PARAMS;
const SEPARATOR = "~";

/** Two lists of a page must not take each other's place for their own. */
const shortId = (filterId: string): string => encodeURIComponent(filterId.slice(0, 8));

/** Keeps the reader's place, unless the address is to stay as it is. */
export function serializeScroll(place: ScrollRecord, options?: unknown): void {
  if (typeof options === "object" && options !== null && "skipHash" in options && options.skipHash) return;
  const { filterId, skip = 0, itemId = "", itemOffset, type, name } = place;
  const parts = [shortId(filterId), itemId, itemOffset, type, name].map(String).map(encodeURIComponent);
  updateHash({ skip, [SCROLL]: parts.join(SEPARATOR) });
}

/** The place that the address keeps for this search. */
export function deserializeScroll({
  filterId,
}: Readonly<{ filterId: string }>): Partial<ScrollRecord> | undefined {
  const values = getQueryStringObject(window.location.hash, [SCROLL, "skip"]);
  const [id, itemId, offset, type, name] = String(values[SCROLL] ?? "").split(SEPARATOR);
  if (!itemId || !type || !name || id !== shortId(filterId)) return undefined;
  return {
    filterId,
    skip: Number(values["skip"] ?? 0) || 0,
    itemId: decodeURIComponent(itemId),
    itemOffset: Number(offset) || 0,
    type: decodeURIComponent(type),
    name: decodeURIComponent(name),
  };
}

/** Another search begins at its beginning. */
export function resetScroll(): void {
  if (getQueryStringObject(window.location.hash, [SCROLL])[SCROLL] === undefined) return;
  updateHash({ skip: 0, [SCROLL]: [] });
}

export const KEPT_PLACE = { serializeScroll, deserializeScroll, resetScroll } as const;
export const NO_PLACE = { serializeScroll: false, deserializeScroll: false, resetScroll: false } as const;
