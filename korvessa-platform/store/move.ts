import { createHash } from "node:crypto";
import { readDocument } from "korvessa-platform/store/documents";
import type { Row } from "korvessa-platform/store/engine";
import type { SqlStore } from "korvessa-platform/store/sql-store";
import type { Store } from "korvessa-platform/store/store";

/** Documents that one transaction copies. */
const AT_ONCE = 200;

/** Stands among the marks of the new database until all documents are there. */
const UNFINISHED = "unfinished move";

/** What a collection holds: how many documents, and a digest of all their texts in order. */
type Content = Readonly<{ count: number; digest: string }>;

function* inParts(store: SqlStore, collection: string): Generator<readonly Row[]> {
  const { table } = store.readLayout(collection) ?? {};
  if (!table) return;
  for (let after = -1; ;) {
    const rows = store.engine.all(
      `SELECT number, document FROM ${table} WHERE number > ? ORDER BY number LIMIT ${AT_ONCE}`,
      [after],
    );
    if (rows.length === 0) return;
    yield rows;
    after = Number(rows.at(-1)?.[0]);
  }
}

function readContent(store: SqlStore, collection: string): Content {
  const digest = createHash("sha256");
  let count = 0;
  for (const rows of inParts(store, collection))
    for (const [, text] of rows) {
      digest.update(`${String(text)}\n`);
      count++;
    }
  return { count, digest: digest.digest("hex") };
}

const namesIn = (store: SqlStore): string[] =>
  store.engine.all("SELECT name FROM collections ORDER BY name").map(([name]) => String(name));

/** Refuses a database that holds only some of an installation's documents. */
export function requireWhole(store: SqlStore): void {
  if (store.mark(UNFINISHED) !== undefined)
    throw new Error(
      'The database does not hold all documents yet, since "move-store" was broken off: run it again, and it goes on',
    );
}

/** Begins the mark that an embedded store keeps whose documents live in a database now. It names the place. */
const LEFT = "moved to ";

/** Has whoever opens a store later hear where its documents are. */
export function leave(store: SqlStore, databaseUrl: string): void {
  const { host, pathname } = new URL(databaseUrl);
  store.setMark(`${LEFT}${host}${pathname}`, Date.now());
}

/** Refuses a store that was left: nobody would see what is written there. */
export function requireInUse(store: SqlStore): void {
  const [mark] = store.engine.first("SELECT name FROM marks WHERE name LIKE ?", [`${LEFT}%`]) ?? [];
  if (typeof mark === "string")
    throw new Error(
      `The data in "${store.folder}" has ${mark}, a PostgreSQL database. SETTINGS has to name the file of settings whose databaseUrl leads there.`,
    );
}

/**
 * Copies all documents of an embedded store into an empty one, in their order and letter by letter, and compares what
 * both hold then. The embedded one stays as it is, and nobody may write to it meanwhile. Whatever breaks this off, it
 * goes on the next time. Answers the number of documents.
 */
export function moveStore(from: Store, to: SqlStore, tell: (line: string) => void = () => {}): number {
  if (to.mark(UNFINISHED) === undefined) {
    if (namesIn(to).some((name) => readContent(to, name).count > 0))
      throw new Error("The new database holds documents already: name an empty one");
    to.atomic(() => to.setMark(UNFINISHED, Date.now()));
  }
  let total = 0;
  for (const collection of namesIn(from)) {
    const { value, unique, list, text } = from.readLayout(collection)?.plan ?? {};
    const target = to.open(collection, { value, unique, list, text });
    let present = readContent(to, collection).count;
    for (const rows of inParts(from, collection)) {
      const missing = rows.slice(present);
      present -= rows.length - missing.length;
      if (missing.length > 0)
        to.atomic(() => missing.forEach(([, document]) => target.insert(readDocument(document))), {
          mayRepeat: true,
        });
    }
    const [before, after] = [readContent(from, collection), readContent(to, collection)];
    if (before.count !== after.count || before.digest !== after.digest)
      throw new Error(
        `${collection} is not the same there: ${before.count} documents have become ${after.count}. Empty the new database and try again`,
      );
    total += after.count;
    if (after.count > 0) tell(`${collection}: ${after.count}`);
  }
  to.atomic(() => {
    for (const [name, position] of from.engine.all("SELECT name, position FROM marks"))
      to.setMark(String(name), Number(position));
    for (const [number, name, done] of from.engine.all("SELECT number, name, done FROM steps"))
      to.engine.run("INSERT INTO steps (number, name, done) VALUES (?, ?, ?)", [
        Number(number),
        String(name),
        Number(done),
      ]);
    to.setMark(UNFINISHED, undefined);
  });
  return total;
}
