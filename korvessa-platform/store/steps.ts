import { join } from "node:path";
import { setTimeout as wait } from "node:timers/promises";
import { backUp } from "korvessa-platform/store/backup";
import { Engine, IN_MEMORY, isBusy } from "korvessa-platform/store/engine";
import type { Store } from "korvessa-platform/store/store";

/** A change to stored data that a new version of the program needs. */
export type DataStep = Readonly<{
  /** Higher than those of all earlier steps, and never changed. */
  number: number;
  name: string;
  /** After a stop in the middle it runs again, so it must not do anything twice: `eachInBatches` helps with a mark. */
  run(store: Store): void | Promise<void>;
}>;

const LOCK_FILE = "steps.lock";
const TRY_EVERY = 100;

/** Runs when no other process does the same. The lock is the system's: it goes with the process that holds it. */
async function alone(store: Store, work: () => Promise<void>): Promise<void> {
  if (store.options.folder === IN_MEMORY) return work();
  const lock = new Engine(join(store.options.folder, LOCK_FILE), 0);
  try {
    for (let isHeld = false; !isHeld;) {
      try {
        lock.begin();
        isHeld = true;
      } catch (error) {
        if (!isBusy(error)) throw error;
        await wait(TRY_EVERY);
      }
    }
    await work();
  } finally {
    lock.rollback();
    lock.close();
  }
}

/**
 * Brings stored data to the state that this program expects, before it serves: one process does what is missing,
 * after a backup, while the others wait. Data that a newer program has changed is refused.
 */
export async function runSteps(store: Store, steps: readonly DataStep[]): Promise<void> {
  const { engine } = store;
  const ordered = steps.toSorted((one, other) => one.number - other.number);
  const known = ordered.at(-1)?.number ?? 0;
  const missing = () => {
    const done = Number(engine.first("SELECT ifnull(max(number), 0) FROM steps")?.[0]);
    if (done > known)
      throw new Error(
        `The stored data is newer than this program: it has step ${done}, the program ends with ${known}`,
      );
    return ordered.filter(({ number }) => number > done);
  };
  if (missing().length === 0) return;
  await alone(store, async () => {
    const steps = missing();
    const isNew = engine.first("SELECT 1 FROM collections LIMIT 1") === undefined;
    if (steps.length > 0 && !isNew && store.options.folder !== IN_MEMORY) await backUp(store);
    for (const { number, name, run } of steps) {
      await run(store);
      store.atomic(() =>
        engine.run("INSERT INTO steps (number, name, done) VALUES (?, ?, ?)", [number, name, Date.now()]),
      );
    }
    await store.durable();
  });
}
