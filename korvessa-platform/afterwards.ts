const outside: (work: () => void) => void =
  KORVESSA_SIDE === "server"
    ? (await import("node:async_hooks")).AsyncLocalStorage.snapshot()
    : (work) => work();

/**
 * Does something right after what is running now, as work of its own. What a call leaves for later by itself belongs to it,
 * and writes nothing any more when the call has begun anew meanwhile.
 */
export const afterwards = (work: () => void): void => outside(() => queueMicrotask(work));
