import { Dependency, isReactive } from "korvessa-platform/reactivity/computation";

const MINUTE = 60_000;

const dependency = new Dependency();
let timer: ReturnType<typeof setTimeout> | undefined;

function waitForNextMinute(): void {
  timer = setTimeout(
    () => {
      timer = undefined;
      dependency.changed();
    },
    MINUTE - (Date.now() % MINUTE),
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
  return new Date(Math.floor(Date.now() / MINUTE) * MINUTE);
}
