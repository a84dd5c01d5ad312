import { useEffect, useRef } from "korvessa-vendor/react";

/** Where an element is: still below what is in view, within it, or passed. */
type WaypointPosition = "below" | "inside" | "above";

type Listener = (change: Readonly<{ previous?: WaypointPosition; current: WaypointPosition }>) => void;

const positionOf = ({ isIntersecting, boundingClientRect, rootBounds }: IntersectionObserverEntry) => {
  if (isIntersecting) return "inside";
  return boundingClientRect.top < (rootBounds?.top ?? 0) ? "above" : "below";
};

/** Tells a listener when the element is scrolled into view or out of it. What covers the top is out of view. */
export function useWaypoint(listener: Listener | undefined, topOffset: number) {
  const element = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const { current } = element;
    if (!listener || !current) return undefined;
    let previous: WaypointPosition | undefined;
    const observer = new IntersectionObserver(
      (entries) => {
        const entry = entries.at(-1);
        const position = entry && positionOf(entry);
        if (!position || position === previous) return;
        listener({ ...(previous && { previous }), current: position });
        previous = position;
      },
      { rootMargin: `-${topOffset}px 0px 0px` },
    );
    observer.observe(current);
    return () => observer.disconnect();
  }, [listener, topOffset]);
  return element;
}
