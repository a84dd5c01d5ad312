import { READERS_MOVES } from "korvessa-ui/hooks/use-windows-place";
import { useLayoutEffect, useRef } from "korvessa-vendor/react";

/** Something of the index may have gone meanwhile, and what is new there changes how high it is. In pixels. */
const DIFFERENCE = 300;

const heightOfPage = (): number => document.documentElement.scrollHeight;

/**
 * Where an index and what is opened from it take turns, that begins at its top, and whoever comes back to the index
 * stands where they have left it as soon as it is all there again, unless they turn to something else meanwhile. Answers
 * what notes that place.
 */
export function useReturnToIndex(isIndexHidden: boolean): () => void {
  const leftRef = useRef<Readonly<{ top: number; height: number }>>(undefined);
  useLayoutEffect(() => {
    const left = leftRef.current;
    if (!left) return undefined;
    if (isIndexHidden) {
      window.scrollTo(0, 0);
      return undefined;
    }
    leftRef.current = undefined;
    const way = new AbortController();
    const { signal } = way;
    const growth = new ResizeObserver(() => {
      if (heightOfPage() < left.height - DIFFERENCE) return;
      way.abort();
      window.scrollTo(0, left.top);
    });
    signal.addEventListener("abort", () => growth.disconnect());
    const options = { capture: true, passive: true, signal };
    for (const move of READERS_MOVES) document.addEventListener(move, () => way.abort(), options);
    growth.observe(document.body);
    return () => way.abort();
  }, [isIndexHidden]);
  return () => {
    leftRef.current = { top: window.scrollY, height: heightOfPage() };
  };
}
