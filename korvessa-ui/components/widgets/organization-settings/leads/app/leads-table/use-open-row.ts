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
  const findRow = useCallback((): HTMLElement | undefined => {
    const rows = listRef.current?.querySelectorAll("button") ?? [];
    return rows[Math.min(placeRef.current, rows.length - 1)];
  }, []);
  const goBack = useCallback(() => findRow()?.focus(), [findRow]);
  useEffect(() => {
    if (place >= 0) placeRef.current = place;
  }, [place]);
  // At once: the page would take the focus that goes with the details. It may have done so already.
  useLayoutEffect(() => {
    // Each lead begins with their name, however far the last one was read.
    if (openRef.current !== openId && detailsRef.current) detailsRef.current.scrollTop = 0;
    const isClosed = openRef.current !== undefined && openId === undefined;
    const focused = document.activeElement;
    if (isClosed && (focused?.contains(listRef.current) || detailsRef.current?.contains(focused))) {
      goBack();
      // A page begins at its top, also one that has its list back.
      setTimeout(() => findRow()?.scrollIntoView({ block: "nearest" }));
    }
    openRef.current = openId;
  }, [openId, goBack, findRow, detailsRef]);
  // A window that becomes wide enough shows the list again, which begins at its top.
  useEffect(() => {
    const { current: details } = detailsRef;
    let wasShown = true;
    const follow = (): void => {
      const isShown = listRef.current?.checkVisibility() ?? true;
      if (isShown && !wasShown && openRef.current !== undefined)
        findRow()?.scrollIntoView({ block: "nearest" });
      wasShown = isShown;
    };
    const resizes = "ResizeObserver" in window ? new ResizeObserver(follow) : undefined;
    if (details) resizes?.observe(details);
    return () => resizes?.disconnect();
  }, [detailsRef, findRow]);
  return { listRef, goBack };
}
