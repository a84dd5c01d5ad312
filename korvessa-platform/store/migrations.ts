import type { DocumentStore } from "korvessa-platform/store/document-store";
import type { SqlStore } from "korvessa-platform/store/sql-store";

/** A change to stored data that a new version of the program needs. */
export type Migration = Readonly<{
  /** Its place among the others. Where people work side by side a lower one may come later. */
  number: number;
  /** By it stored data knows that it was done: never changed. */
  name: string;
  /** After a stop in the middle it runs again, so it must not do anything twice: `eachInBatches` helps with a mark. */
  run(store: DocumentStore): void | Promise<void>;
}>;

function inOrder(migrations: readonly Migration[]): readonly Migration[] {
  for (const [index, { number, name }] of migrations.entries()) {
    const other = migrations.slice(0, index).find((one) => one.number === number || one.name === name);
    if (other)
      throw new Error(
        `Two migrations have the same number or name: ${other.number} "${other.name}" and ${number} "${name}"`,
      );
  }
  return migrations.toSorted((one, other) => one.number - other.number);
}

/** Usually a migration's number; where another one had it when that was done, the next that is free. */
const NOTE_SQL = `
  INSERT INTO steps (number, name, done)
  SELECT CASE WHEN EXISTS (SELECT 1 FROM steps WHERE number = ?) THEN max(number) + 1 ELSE ? END, ?, ? FROM steps`;

/**
 * Brings stored data to the state that this program expects, before it serves: one process does what is missing,
 * after a backup, while the others wait. Data that a newer program has changed is refused.
 */
export async function runMigrations(store: SqlStore, migrations: readonly Migration[]): Promise<void> {
  const { engine } = store;
  const ordered = inOrder(migrations);
  const missing = () => {
    const done = new Set(engine.all("SELECT name FROM steps").map(([name]) => String(name)));
    const due = ordered.filter(({ name }) => !done.delete(name));
    const [unknown] = done;
    if (unknown !== undefined)
      throw new Error(`The stored data is newer than this program, which does not know "${unknown}"`);
    return due;
  };
  if (missing().length === 0) return;
  await store.alone(async () => {
    const due = missing();
    const isNew = engine.first("SELECT 1 FROM collections LIMIT 1") === undefined;
    if (due.length > 0 && !isNew) await store.backUpFirst();
    for (const { number, name, run } of due) {
      await run(store);
      store.atomic(() => engine.run(NOTE_SQL, [number, number, name, Date.now()]));
    }
    await store.durable();
  });
}
