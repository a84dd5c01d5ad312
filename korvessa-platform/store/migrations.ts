import type { DocumentStore } from "korvessa-platform/store/document-store";
import type { SqlStore } from "korvessa-platform/store/sql-store";

/** A change to stored data that a new version of the program needs. */
export type Migration = Readonly<{
  /** Higher than those of all earlier migrations, and never changed. */
  number: number;
  name: string;
  /** After a stop in the middle it runs again, so it must not do anything twice: `eachInBatches` helps with a mark. */
  run(store: DocumentStore): void | Promise<void>;
}>;

/**
 * Brings stored data to the state that this program expects, before it serves: one process does what is missing,
 * after a backup, while the others wait. Data that a newer program has changed is refused.
 */
export async function runMigrations(store: SqlStore, migrations: readonly Migration[]): Promise<void> {
  const { engine } = store;
  const ordered = migrations.toSorted((one, other) => one.number - other.number);
  const known = ordered.at(-1)?.number ?? 0;
  const missing = () => {
    const done = Number(engine.first("SELECT coalesce(max(number), 0) FROM steps")?.[0]);
    if (done > known)
      throw new Error(
        `The stored data is newer than this program: it has migration ${done}, the program ends with ${known}`,
      );
    return ordered.filter(({ number }) => number > done);
  };
  if (missing().length === 0) return;
  await store.alone(async () => {
    const due = missing();
    const isNew = engine.first("SELECT 1 FROM collections LIMIT 1") === undefined;
    if (due.length > 0 && !isNew) await store.backUpFirst();
    for (const { number, name, run } of due) {
      await run(store);
      store.atomic(() =>
        engine.run("INSERT INTO steps (number, name, done) VALUES (?, ?, ?)", [number, name, Date.now()]),
      );
    }
    await store.durable();
  });
}
