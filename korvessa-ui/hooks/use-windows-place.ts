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

const heightOfPage = (): number => document.documentElement.scrollHeight;

/**
 * Shows a new page from its top. The browser's history keeps how far each page was scrolled, and how high it was: whoever
 * comes back is held at their place while the page grows, above it too, unless they turn to something else meanwhile.
 */
export function useWindowsPlace(location: RouterLocation): void {
  useEffect(() => {
    const { history } = window;
    const { pathname } = window.location;
    history.scrollRestoration = "manual";
    const kept = (name: string): number =>
      location.action === "POP" ? Number(memberOf(history.state, name) ?? 0) : 0;
    const [wanted, height] = [kept("top"), kept("height")];
    const way = new AbortController();
    const goOn = (): void => {
      if (way.signal.aborted) return;
      window.scrollTo(0, wanted);
      // Some screens round to parts of a pixel.
      if (wanted === 0 || (window.scrollY > wanted - 1 && heightOfPage() >= height)) way.abort();
    };
    goOn();
    const timer = setTimeout(() => way.abort(), LOADING_MS);
    const options = { capture: true, passive: true, signal: way.signal };
    for (const move of READERS_MOVES) document.addEventListener(move, () => way.abort(), options);

    const keep = debounce(() => {
      // The page before is still seen while the next one is on its way.
      if (way.signal.aborted && window.location.pathname === pathname)
        history.replaceState({ ...history.state, top: window.scrollY, height: heightOfPage() }, "");
    }, REST_MS);
    document.addEventListener("scroll", keep);
    const follow = (): void => {
      goOn();
      if (window.scrollY > 0) keep();
    };
    const growth = "ResizeObserver" in window ? new ResizeObserver(follow) : undefined;
    growth?.observe(document.body);
    return () => {
      growth?.disconnect();
      document.removeEventListener("scroll", keep);
      keep.cancel();
      clearTimeout(timer);
      way.abort();
    };
  }, [location]);
}
