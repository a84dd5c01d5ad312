/** In milliseconds, as desktops have it for double clicks. */
const DOUBLE_TAP = 500;

/** In pixels: no further apart are two quick taps of one finger. */
const SAME_PLACE = 24;

type Tap = Readonly<{ timeStamp: number; detail: number; clientX: number; clientY: number }>;

let last: Tap | undefined;

/**
 * Tells the second of two quick taps at one place from a first one: what the first has done can have moved another button there,
 * or it would be taken back. Not all phones count taps as desktops count clicks. Keys and scripts have no count at all.
 */
export function isSecondTap({ timeStamp, detail, clientX, clientY }: Tap): boolean {
  if (detail === 0) return false;
  const before = last;
  last = { timeStamp, detail, clientX, clientY };
  return (
    before !== undefined &&
    timeStamp - before.timeStamp < DOUBLE_TAP &&
    Math.hypot(clientX - before.clientX, clientY - before.clientY) <= SAME_PLACE
  );
}
