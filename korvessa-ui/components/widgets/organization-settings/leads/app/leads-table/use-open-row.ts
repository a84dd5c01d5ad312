import { useCallback, useEffect, useLayoutEffect, useRef } from "korvessa-vendor/react";
import type { RefObject } from "korvessa-vendor/react";

type Place = Readonly<{
  /** For the element around the rows. */
  listRef: RefObject<HTMLUListElement | null>;
  /** Takes the focus back to the open row. */
  goBack: () => void;
}>;

/**
 * Keeps the place of the open lead among the rows: when its details close, the focus returns there, to the next lead if
 * this one has gone to another list.
 */
export function useOpenRow(
  leadIds: readonly string[],
  openId: string | undefined,
  detailsRef: RefObject<HTMLElement | null>,
): Place {
  const listRef = useRef<HTMLUListElement>(null);
  const placeRef = useRef(0);
  const openRef = useRef(openId);
  const place = openId === undefined ? -1 : leadIds.indexOf(openId);
  const goBack = useCallback(() => {
    const rows = listRef.current?.querySelectorAll("button") ?? [];
    rows[Math.min(placeRef.current, rows.length - 1)]?.focus();
  }, []);
  useEffect(() => {
    if (place >= 0) placeRef.current = place;
  }, [place]);
  // At once: the page would take the focus that goes with the details. It may have done so already.
  useLayoutEffect(() => {
    const isClosed = openRef.current !== undefined && openId === undefined;
    const focused = document.activeElement;
    if (isClosed && (focused?.contains(listRef.current) || detailsRef.current?.contains(focused))) goBack();
    openRef.current = openId;
  }, [openId, goBack, detailsRef]);
  return { listRef, goBack };
}
