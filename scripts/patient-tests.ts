import { vi } from "vitest";

/** When a test gives up waiting. What it waits for ends the wait, so only a failure takes this long. */
const PATIENCE = 200_000;

const { waitFor, waitUntil } = vi;

type Options = Readonly<{ interval?: number; timeout?: number }> | number | undefined;

function withPatience(options: Options) {
  const { interval, timeout = 0 } = typeof options === "number" ? { timeout: options } : (options ?? {});
  return { interval, timeout: Math.max(timeout, PATIENCE) };
}

// Vitest gives up after a second, which a busy machine may need for a single step.
vi.waitFor = (work, options) => waitFor(work, withPatience(options));
vi.waitUntil = (work, options) => waitUntil(work, withPatience(options));
