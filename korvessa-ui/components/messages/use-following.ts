import { NEAR } from "korvessa-ui/composers/paginable/scroller";
import { useCallback, useEffect, useRef, useState } from "korvessa-vendor/react";

/**
 * Keeps the end of a scrolled list in view while it grows, as long as the reader has not scrolled away from it. Answers
 * the list's reference, whether the reader is at the end, and how to go there. The list is one that grows from its end:
 * `flex-direction: column-reverse` counts its positions from there.
 */
export function useFollowing() {
  const [list, listRef] = useState<HTMLElement | null>(null);
  const isFollowingRef = useRef(true);
  const [isAtEnd, setIsAtEnd] = useState(true);
  const goToEnd = useCallback((): void => {
    isFollowingRef.current = true;
    list?.scrollTo({ top: 0 });
  }, [list]);
  useEffect(() => {
    if (!list) return undefined;
    const follow = (): void => {
      if (isFollowingRef.current) list.scrollTop = 0;
    };
    const look = (): void => {
      isFollowingRef.current = Math.abs(list.scrollTop) < NEAR;
      setIsAtEnd(isFollowingRef.current);
    };
    // Lines come and pictures grow: both before anything is painted.
    const growth = new ResizeObserver(follow);
    for (const child of list.children) growth.observe(child);
    list.addEventListener("scroll", look, { passive: true });
    return () => {
      growth.disconnect();
      list.removeEventListener("scroll", look);
    };
  }, [list]);
  return { listRef, isAtEnd, goToEnd };
}
