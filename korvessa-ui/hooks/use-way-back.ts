import { pagesBehind } from "korvessa-ui/router/history";
import { stepToHash } from "korvessa-utilities/common/url/query-string-helper";
import { useEffect, useRef } from "korvessa-vendor/react";

/** What takes the place of a page is a step in the browser's history: the way back closes it, and stays on the page. */
export function useWayBack(isOpen: boolean, close: () => void): void {
  const closeRef = useRef(close);
  useEffect(() => void (closeRef.current = close));
  useEffect(() => {
    if (!isOpen) return undefined;
    stepToHash({});
    const place = pagesBehind();
    const { href } = window.location;
    const follow = (): void => {
      if (pagesBehind() < place) closeRef.current();
    };
    window.addEventListener("popstate", follow);
    return () => {
      window.removeEventListener("popstate", follow);
      // It was closed by its own button, and nobody has gone elsewhere, nor put another page in its place.
      if (pagesBehind() === place && window.location.href === href) window.history.back();
    };
  }, [isOpen]);
}
