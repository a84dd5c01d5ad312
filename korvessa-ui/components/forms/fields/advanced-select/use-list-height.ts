import { useSyncExternalStore } from "korvessa-vendor/react";

/** Eight options, as the kit has it. */
const MOST = 256;
/** Two options. */
const LEAST = 64;
/** Half of the field, and what the list has around its options. */
const AROUND = 36;

function follow(onChange: () => void): () => void {
  const screen = window.visualViewport ?? window;
  screen.addEventListener("resize", onChange);
  return () => screen.removeEventListener("resize", onChange);
}

const heightNow = (): number => {
  const seen = window.visualViewport?.height ?? window.innerHeight;
  return Math.max(LEAST, Math.min(MOST, Math.floor(seen / 2) - AROUND));
};

/**
 * How high the options of a list may be, so that it has room above or below its field. Beside a phone's keyboard it
 * would else lie over what is typed.
 */
export const useListHeight = (): number => useSyncExternalStore(follow, heightNow);
