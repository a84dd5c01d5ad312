/*
 * Draws a loading row and watches it, calling `onReached` once it comes within 200 pixels of the
 * visible area.
 */
import { useEffect, useRef } from "korvessa-vendor/react";

/** Asks for more when the end of the list comes into sight. */
export function ListEnd({ length, onReached }: Readonly<{ length: number; onReached: () => void }>) {
  const element = useRef<HTMLDivElement>(null);
  const reachedRef = useRef(onReached);
  // Keeps the latest callback at hand, so that a new function on each render does not rebuild the
  // observer.
  useEffect(() => void (reachedRef.current = onReached), [onReached]);
  useEffect(() => {
    if (!element.current) return undefined;
    const observer = new IntersectionObserver(
      ([entry]) => {
        if (!entry?.isIntersecting) return;
        // One report per observer; a changed `length` sets up the next, which reports again if the
        // row is still in sight.
        observer.disconnect();
        reachedRef.current();
      },
      { rootMargin: "200px" },
    );
    observer.observe(element.current);
    return () => observer.disconnect();
  }, [length]);
  return <div ref={element} className="loading-row" role="status" aria-label="Loading more" />;
}
