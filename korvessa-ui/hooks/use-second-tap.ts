import { useRef } from "korvessa-vendor/react";

/** In milliseconds, as desktops have it for double clicks. */
const DOUBLE_TAP = 500;

type Tap = Readonly<{ timeStamp: number; detail: number }>;

/**
 * Tells the second of two quick taps on a button that turns something on and off: it would take back what the first has
 * done. Not all phones count taps as desktops count clicks. Keys and scripts have no count at all.
 */
export function useSecondTap(): (tap: Tap) => boolean {
  const lastRef = useRef(-DOUBLE_TAP);
  return ({ timeStamp, detail }) => {
    const isSecond = detail > 0 && timeStamp - lastRef.current < DOUBLE_TAP;
    lastRef.current = timeStamp;
    return isSecond;
  };
}
