import { useLayoutEffect, useRef } from "korvessa-vendor/react";
import type { RefObject } from "korvessa-vendor/react";

/** The height of what stands over an element on the page, and of bars below it, for the sheets: what is left is the element's. */
const TOP = "--list-top";

/** Lets an element fill the page below what stands over it. To be set as its reference. */
export function useRoomBelow<Shown extends HTMLElement = HTMLElement>(): RefObject<Shown | null> {
  const frame = useRef<Shown>(null);
  useLayoutEffect(() => {
    const measure = (): void => {
      const { current } = frame;
      const top = (current?.getBoundingClientRect().top ?? 0) + window.scrollY;
      current?.style.setProperty(TOP, `calc(${Math.max(0, Math.round(top))}px + var(--bars, 0px))`);
    };
    measure();
    const resizes = "ResizeObserver" in window ? new ResizeObserver(measure) : undefined;
    resizes?.observe(document.body);
    return () => resizes?.disconnect();
  }, []);
  return frame;
}
