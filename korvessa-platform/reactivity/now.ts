import { Dependency, isReactive } from "korvessa-platform/reactivity/computation";

const MINUTE = 60_000;

/** In milliseconds. The way from the server takes some time too, and so little keeps nobody out of a session. */
const NOTICEABLE = 30_000;

const dependency = new Dependency();
/** How far this device's clock is ahead of the server's. */
let ahead = 0;
let timer: ReturnType<typeof setTimeout> | undefined;

/** What the server's clock shows, in milliseconds: that of this device may have been set by hand. */
export const currentTime = (): number => Date.now() - ahead;

/** Goes on by the clock of a server that has just shown this time. */
export function followClock(time: number): void {
  const difference = Date.now() - time;
  const last = ahead;
  ahead = Math.abs(difference) < NOTICEABLE ? 0 : difference;
  if (Math.abs(ahead - last) < NOTICEABLE) return;
  clearTimeout(timer);
  timer = undefined;
  dependency.changed();
}

function waitForNextMinute(): void {
  timer = setTimeout(
    () => {
      timer = undefined;
      dependency.changed();
    },
    MINUTE - (currentTime() % MINUTE),
  );
  // Only the server's timers keep a process alive.
  if (typeof timer === "object") timer.unref();
}

/**
 * The minute that has begun, as a reactive source: what depends on the time runs again once a minute. Because
 * everybody reads the same moment, equal conditions on the time are equal queries.
 */
export function now(): Date {
  if (isReactive()) {
    dependency.depend();
    if (timer === undefined) waitForNextMinute();
  }
  return new Date(Math.floor(currentTime() / MINUTE) * MINUTE);
}
