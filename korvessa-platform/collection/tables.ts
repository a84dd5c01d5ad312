import { type AtomicOptions, type Tables, isPassing } from "korvessa-platform/collection/table";

let present: Tables | undefined;

/**
 * Says where this process keeps its documents: the server's entry opens the store, the browser's the cache.
 * Collections open their table when they are first used, so modules may construct them before.
 */
export function keepDocumentsIn(tables: Tables): void {
  present = tables;
}

export function currentTables(): Tables {
  if (!present)
    throw new Error(
      "Documents are asked for before the store or the cache is there: call keepDocumentsIn first",
    );
  return present;
}

/** What the function reads and writes happens as a whole or not at all. It must not wait for anything. */
export const atomic = <Result>(work: () => Result, options?: AtomicOptions): Result =>
  currentTables().atomic(work, options);

/** The time that all servers share. By it they tell whether another one still works at something. */
export const commonTime = (): number => Date.now() - (currentTables().clockAhead ?? 0);

const TRY_AGAIN_AFTER = 250;

/**
 * Notes what has happened outside, and would happen twice if nobody knew of it: while the store is away this waits for
 * it, unless the signal says that there is no time. What is written must not depend on how often it is. Answers what the
 * function does.
 */
export async function noteSurely<Result>(note: () => Result, signal?: AbortSignal): Promise<Result> {
  for (;;) {
    try {
      const result = atomic(note, { mayRepeat: true });
      await currentTables().durable?.();
      return result;
    } catch (error) {
      // It may as well have waited in vain for what others were writing.
      if (!isPassing(error) || signal?.aborted) throw error;
      await new Promise((resolve) => setTimeout(resolve, TRY_AGAIN_AFTER));
    }
  }
}
