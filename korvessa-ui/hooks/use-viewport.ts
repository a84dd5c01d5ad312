/*
 * Holds the window's inner size in state and follows its resize events, letting callers ignore
 * changes of one dimension.
 */
import type { Size } from "korvessa-ui/hooks/use-sizes-effect";
import { useEffect, useState } from "korvessa-vendor/react";

export type ViewportOptions = Readonly<{
  /** Only a change of the width counts. */
  onlyWidth?: boolean;
  /** Only a change of the height counts. */
  onlyHeight?: boolean;
}>;

const readViewport = (): Size => ({ width: window.innerWidth, height: window.innerHeight });

/** The size of the window's visible part. */
export function useViewport({ onlyWidth = false, onlyHeight = false }: ViewportOptions = {}): Size {
  const [viewport, setViewport] = useState(readViewport);
  useEffect(() => {
    const follow = (): void =>
      setViewport((last) => {
        const next = readViewport();
        const hasWidthChanged = next.width !== last.width;
        const hasHeightChanged = next.height !== last.height;
        // With onlyWidth, going from 390x800 to 390x700 does not count, so the returned height
        // stays 800 until the width changes too. With both options set, both dimensions must
        // change.
        const counts = (!onlyWidth || hasWidthChanged) && (!onlyHeight || hasHeightChanged);
        // Returning the same object lets React skip the render.
        return counts && (hasWidthChanged || hasHeightChanged) ? next : last;
      });
    window.addEventListener("resize", follow);
    return () => window.removeEventListener("resize", follow);
  }, [onlyWidth, onlyHeight]);
  return viewport;
}
