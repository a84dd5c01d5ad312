import type { RouterLocation } from "korvessa-ui/router/location";
import { memberOf } from "korvessa-utilities/common/operation";
import { debounce } from "korvessa-vendor/lodash";
import { useEffect } from "korvessa-vendor/react";

/** By these a reader turns to another place of a page or a list. */
export const READERS_MOVES = ["wheel", "touchmove", "keydown", "pointerdown"] as const;

/** Browsers allow only so many changes of the history at once. */
const REST_MS = 150;
/** What a page gets later than this is news, and moves nobody. */
const LOADING_MS = 20_000;

/**
 * Shows a new page from its top. The browser's history keeps how far each page was scrolled: whoever comes back gets
 * there again as the page grows, unless they turn to something else meanwhile.
 */
export function useWindowsPlace(location: RouterLocation): void {
  useEffect(() => {
    const { history } = window;
    const { pathname } = window.location;
    history.scrollRestoration = "manual";
    const wanted = location.action === "POP" ? Number(memberOf(history.state, "top") ?? 0) : 0;
    const way = new AbortController();
    const goOn = (): void => {
      window.scrollTo(0, wanted);
      // Some screens round to parts of a pixel.
      if (window.scrollY > wanted - 1) way.abort();
    };
    goOn();
    const growth = way.signal.aborted ? undefined : new ResizeObserver(goOn);
    growth?.observe(document.body);
    way.signal.addEventListener("abort", () => growth?.disconnect());
    const timer = setTimeout(() => way.abort(), LOADING_MS);
    const options = { capture: true, passive: true, signal: way.signal };
    for (const move of READERS_MOVES) document.addEventListener(move, () => way.abort(), options);

    const keep = debounce(() => {
      // The page before is still seen while the next one is on its way.
      if (way.signal.aborted && window.location.pathname === pathname)
        history.replaceState({ ...history.state, top: window.scrollY }, "");
    }, REST_MS);
    document.addEventListener("scroll", keep);
    return () => {
      document.removeEventListener("scroll", keep);
      keep.cancel();
      clearTimeout(timer);
      way.abort();
    };
  }, [location]);
}
