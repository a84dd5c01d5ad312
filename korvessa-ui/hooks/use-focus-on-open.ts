import { useEffect, useRef } from "korvessa-vendor/react";
import type { RefObject } from "korvessa-vendor/react";

/**
 * For what opens beside its list: whoever has opened it from one of the rows goes on in the element with this reference,
 * and need not pass all other rows first. It needs the tab index -1.
 */
export function useFocusOnOpen(id: string | undefined, rows: string): RefObject<HTMLDivElement | null> {
  const ref = useRef<HTMLDivElement>(null);
  const seenRef = useRef(id);
  useEffect(() => {
    const focused = document.activeElement;
    const isFromList = !focused || focused === document.body || focused.matches(rows);
    if (id && seenRef.current !== id && isFromList) ref.current?.focus({ preventScroll: true });
    seenRef.current = id;
  }, [id, rows]);
  return ref;
}
