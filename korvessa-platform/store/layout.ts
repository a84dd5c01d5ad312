/*
 * Keeps a collection's documents in an SQLite table with a column for each indexed path, and their
 * list values and texts in side tables that refer to the row by its number. openLayout creates the
 * table, takes it as it is or adapts it; insert, replace and remove then write the row first and
 * have #index bring the side tables along. A Layout itself stays as it is: a changed plan yields a
 * new object, and after change the table has a new name too, so callers must go on with the
 * returned one. While a plan is filling, fill works through the stored documents in batches.
 */
import type { Indexes } from "korvessa-platform/collection/table";
import { embedded } from "korvessa-platform/store/dialect";
import { type SqlConnection, type SqlValue, quoted } from "korvessa-platform/store/engine";
import { type ChangingLayout, createUniqueIndexes, fillFurther } from "korvessa-platform/store/fill";
import { keyAt } from "korvessa-platform/store/keys";
import {
  type Declared,
  type Plan,
  type Replacement,
  checkCollectionName,
  hasTextsOf,
  isDeclared,
  isSame,
  isSameKey,
  isTextReady,
  listKeys,
  names,
  newPlan,
  newVersion,
  newlyOdd,
  readIndexes,
  readPlan,
  redeclare,
} from "korvessa-platform/store/plan";
import { textsAt } from "korvessa-platform/store/texts";

/**
 * NOCASE makes names that differ only in the case of ASCII letters the same collection, as SQLite
 * does with the names of tables.
 */
export const COLLECTIONS_SQL = `
  CREATE TABLE IF NOT EXISTS collections (
    name TEXT PRIMARY KEY COLLATE NOCASE,
    version TEXT NOT NULL,
    plan TEXT NOT NULL
  ) WITHOUT ROWID`;

/** A collection's table in the embedded database, with the side tables of its lists and texts. */
export class Layout implements ChangingLayout<Layout> {
  readonly dialect = embedded;
  readonly table: string;
  readonly #textTable: string;
  readonly #insertSql: string;
  readonly #columns: readonly Readonly<{ path: string; names: readonly string[]; sql: string }>[];
  readonly #lists: readonly Readonly<{ path: string; names: readonly string[]; table: string }>[];
  readonly #texts: readonly (readonly string[])[];
  readonly #ready: ReadonlySet<string>;

  constructor(
    readonly name: string,
    readonly version: string,
    readonly plan: Plan,
  ) {
    this.table = quoted(`${name}@${version}`);
    this.#textTable = textTable(name);
    this.#columns = plan.columns.map((path) => ({ path, names: names(path), sql: column(path) }));
    this.#lists = plan.list.map((path) => ({ path, names: names(path), table: listTable(name, path) }));
    this.#texts = plan.text.map(names);
    // A column that is still being filled holds NULL in rows not reached yet, which would read as
    // an absent value. So it does not count as ready.
    this.#ready = new Set(plan.columns.filter((path) => !plan.filling?.columns.includes(path)));
    const columns = ["id", "document", ...this.#columns.map(({ sql }) => sql)];
    // For the paths a and b.c in version 7 of notes this is INSERT INTO "notes@7"
    // (id,document,".a",".b.c") VALUES (?,?,?,?).
    this.#insertSql = `INSERT INTO ${this.table} (${columns.join()}) VALUES (${columns.map(() => "?").join()})`;
  }

  static read(connection: SqlConnection, name: string): Layout | undefined {
    const row = connection.first("SELECT name, version, plan FROM collections WHERE name = ?", [name]);
    if (!row) return undefined;
    const { version, plan } = readPlan(name, row);
    return new Layout(name, version, plan);
  }

  column(path: string): { sql: string; isOdd: boolean } | undefined {
    return this.#ready.has(path) ? { sql: column(path), isOdd: this.plan.odd.includes(path) } : undefined;
  }

  /**
   * Answers nothing while the list is being filled: a search in the side table would miss the
   * documents that are still to come.
   */
  listIndex(path: string): string | undefined {
    const isReady = this.plan.list.includes(path) && !this.plan.filling?.list.includes(path);
    return isReady ? listTable(this.name, path) : undefined;
  }

  textIndex(path: string): string | undefined {
    return isTextReady(this.plan, path) ? this.#textTable : undefined;
  }

  /**
   * The keys stand in the order of the plan's columns. The statements of insert, replace and fill
   * bind them by position, so another order would put them into the wrong columns.
   */
  keys(json: unknown): SqlValue[] {
    return this.#columns.map((one) => keyAt(json, one.names));
  }

  newlyOdd(keys: readonly SqlValue[]): string[] {
    return newlyOdd(this.plan, keys);
  }

  /**
   * `text` and `json` must be the same document, since one is stored and the other indexed. The
   * row goes first because the side tables need its number, and a refused duplicate then throws
   * before they are touched.
   */
  insert(
    connection: SqlConnection,
    id: string,
    text: string,
    json: unknown,
    keys: readonly SqlValue[],
  ): number {
    const { number } = connection.run(this.#insertSql, [id, text, ...keys]);
    this.#index(connection, number, undefined, json);
    return number;
  }

  /**
   * Writes only the columns whose keys differ, so SQLite can leave the indexes of the others
   * alone. If b goes from 1 to 2 and a stays, the statement sets document and ".b" and binds the
   * text, 2 and the number. `before` must be the document as it is stored, or a changed key could
   * be taken for an unchanged one.
   */
  replace(connection: SqlConnection, { number, text, before, after, keys }: Replacement): void {
    let changed = "";
    const values: SqlValue[] = [];
    const previous = this.keys(before);
    for (const [index, one] of this.#columns.entries()) {
      const key = keys[index] ?? null;
      if (isSameKey(key, previous[index] ?? null)) continue;
      changed += `, ${one.sql} = ?`;
      values.push(key);
    }
    connection.run(`UPDATE ${this.table} SET document = ?${changed} WHERE number = ?`, [
      text,
      ...values,
      number,
    ]);
    this.#index(connection, number, before, after);
  }

  remove(connection: SqlConnection, number: number, json: unknown): void {
    connection.run(`DELETE FROM ${this.table} WHERE number = ?`, [number]);
    this.#index(connection, number, json, undefined);
  }

  /** Brings the side tables from one state of a document to the next; `undefined` is none. */
  #index(connection: SqlConnection, number: number, before: unknown, after: unknown): void {
    // Only the difference is written: when a list goes from 1, 2 to 2, 3, the row for 1 is
    // deleted, the one for 3 is added and the one for 2 stays.
    for (const one of this.#lists) {
      const [old, now] = [listKeys(before, one.names), listKeys(after, one.names)];
      for (const [id, key] of old)
        if (!now.has(id))
          connection.run(`DELETE FROM ${one.table} WHERE key = ? AND number = ?`, [key, number]);
      // A document that was written during the filling may have its row here already when fill
      // comes to it, hence OR IGNORE.
      for (const [id, key] of now)
        if (!old.has(id))
          connection.run(`INSERT OR IGNORE INTO ${one.table} (key, number) VALUES (?, ?)`, [key, number]);
    }
    if (this.#texts.length === 0) return;
    // All texts of a document share one row under its number, so a change in one of them replaces
    // the whole row.
    const [old, now] = [textsAt(before, this.#texts), textsAt(after, this.#texts)];
    if (old === now) return;
    if (old) connection.run(`DELETE FROM ${this.#textTable} WHERE rowid = ?`, [number]);
    if (now) connection.run(`INSERT INTO ${this.#textTable} (rowid, texts) VALUES (?, ?)`, [number, now]);
  }

  /** Stores a changed plan, and with it a new version. Belongs into a transaction. */
  change(connection: SqlConnection, plan: Plan): Layout {
    // Indexes follow their table through the renaming, and the side tables have no version in
    // their names, so nothing else has to move. This object then names a table that is gone.
    const next = new Layout(this.name, newVersion(), plan);
    connection.execute(`ALTER TABLE ${this.table} RENAME TO ${next.table}`);
    next.save(connection);
    return next;
  }

  withOdd(connection: SqlConnection, paths: readonly string[]): Layout {
    return this.change(connection, { ...this.plan, odd: [...this.plan.odd, ...paths] });
  }

  save(connection: SqlConnection): void {
    connection.run("INSERT OR REPLACE INTO collections (name, version, plan) VALUES (?, ?, ?)", [
      this.name,
      this.version,
      JSON.stringify(this.plan),
    ]);
  }

  /**
   * Keeps the table's name and stores nothing until save is called; fillFurther notes its progress
   * this way without a new version.
   */
  withPlan(plan: Plan): Layout {
    return new Layout(this.name, this.version, plan);
  }

  fill(connection: SqlConnection): Layout {
    const assignments = this.#columns.map(({ sql }) => `, ${sql} = ?`).join("");
    return fillFurther<Layout>(this, connection, (number, json, keys) => {
      // Setting id to itself changes nothing, but lets every assignment begin with a comma: SET id
      // = id, ".a" = ?.
      if (assignments)
        connection.run(`UPDATE ${this.table} SET id = id${assignments} WHERE number = ?`, [...keys, number]);
      // A replace during the filling may have stored this document's texts already. #index is told
      // that there was no earlier state and would not delete that row itself.
      if (this.plan.text.length > 0)
        connection.run(`DELETE FROM ${this.#textTable} WHERE rowid = ?`, [number]);
      this.#index(connection, number, undefined, json);
    });
  }

  /**
   * Can be called again at any time, as indexes that exist are skipped. Their names carry no
   * version, so those from before a change are recognized.
   */
  createIndexes(connection: SqlConnection): void {
    for (const fields of this.plan.value)
      connection.execute(
        `CREATE INDEX IF NOT EXISTS ${indexName(this.name, "value", fields)} ON ${this.table} (${fields.map(column).join()})`,
      );
    createUniqueIndexes(this, (fields) =>
      connection.execute(
        `CREATE UNIQUE INDEX IF NOT EXISTS ${indexName(this.name, "unique", fields)} ON ${this.table} (${fields.map(column).join()})`,
      ),
    );
  }

  /** The database's message names them. */
  refusedFields({ message }: Error): readonly string[] {
    const isNamed = (path: string) => message.includes(`@${this.version}.${columnName(path)}`);
    // The table's own id is unique as well, so a message that fits none of the declared sets is
    // put down to _id.
    return this.plan.unique.find((fields) => fields.every(isNamed)) ?? ["_id"];
  }
}

// The point keeps the names of fields apart from those of the table's own columns.
const columnName = (path: string): string => `.${path}`;
const column = (path: string): string => quoted(columnName(path));
const textTable = (name: string): string => quoted(`${name}.text`);
const listTable = (name: string, path: string): string => quoted(`${name}.list.${path}`);
const indexName = (name: string, kind: string, fields: readonly string[]): string =>
  quoted(`${name}.${kind}.${fields.join("+")}`);

/** Creates a collection's table, or adapts it to indexes that are declared anew. Belongs into a transaction. */
export function openLayout(connection: SqlConnection, name: string, indexes: Indexes | undefined): Layout {
  checkCollectionName(name);
  const present = Layout.read(connection, name);
  // Whoever opens a collection without its class, a tool for example, leaves its indexes alone.
  if (present && !indexes) return present;

  const { declared, columns } = readIndexes(indexes);
  if (!present) {
    const layout = new Layout(name, newVersion(), newPlan(declared, columns));
    const columnsSql = columns.map((path) => `${column(path)}, `).join("");
    // The columns for paths have no type, so SQLite keeps numbers, texts and byte arrays as they
    // are bound and does not convert one into another.
    connection.execute(
      `CREATE TABLE ${layout.table} (number INTEGER PRIMARY KEY, id TEXT NOT NULL UNIQUE, ${columnsSql}document TEXT NOT NULL)`,
    );
    for (const path of declared.list) createListTable(connection, name, path);
    if (declared.text.length > 0) createTextTable(connection, name);
    layout.createIndexes(connection);
    layout.save(connection);
    return layout;
  }
  if (!isDeclared(present.plan, declared)) return adapt(connection, present, declared, columns);
  // Tries the unique indexes again that stored duplicates prevented at an earlier opening. During
  // a filling this waits, since fillFurther creates the indexes at its end.
  if (!present.plan.filling) present.createIndexes(connection);
  return present;
}

/**
 * With the key first, all documents that hold a value lie next to each other. The primary key also
 * keeps a document from being listed twice under the same value.
 */
const createListTable = (connection: SqlConnection, name: string, path: string): void =>
  connection.execute(
    `CREATE TABLE ${listTable(name, path)} (key, number INTEGER NOT NULL, PRIMARY KEY (key, number)) WITHOUT ROWID`,
  );

/** Holds which three letters in a row occur in a document's texts, not the texts themselves. */
const createTextTable = (connection: SqlConnection, name: string): void =>
  connection.execute(
    `CREATE VIRTUAL TABLE ${textTable(name)} USING fts5(texts, content='', contentless_delete=1, detail=none, tokenize='trigram case_sensitive 1')`,
  );

/**
 * Turns the table of the present plan into that of the declared one. The steps that name
 * present.table have to come before change, which renames it.
 */
function adapt(
  connection: SqlConnection,
  present: Layout,
  declared: Declared,
  columns: readonly string[],
): Layout {
  const { name, plan } = present;
  // An index of the plan may never have been created, because of duplicates or an unfinished
  // filling, hence IF EXISTS.
  for (const kind of ["value", "unique"] as const)
    for (const fields of plan[kind])
      if (!declared[kind].some((others) => isSame(others, fields)))
        connection.execute(`DROP INDEX IF EXISTS ${indexName(name, kind, fields)}`);

  // Rows that are there already get NULL in the new column until they are filled.
  for (const path of columns)
    if (!plan.columns.includes(path))
      connection.execute(`ALTER TABLE ${present.table} ADD COLUMN ${column(path)}`);

  for (const path of plan.list)
    if (!declared.list.includes(path)) connection.execute(`DROP TABLE ${listTable(name, path)}`);
  for (const path of declared.list) if (!plan.list.includes(path)) createListTable(connection, name, path);

  // A row holds the texts of all paths together, so the table cannot be adapted to other paths: it
  // is dropped and begun anew.
  const isNewText = !hasTextsOf(plan, declared);
  if (isNewText && plan.text.length > 0) connection.execute(`DROP TABLE ${textTable(name)}`);
  if (isNewText && declared.text.length > 0) createTextTable(connection, name);

  const next = present.change(connection, redeclare(plan, declared, columns));
  if (!next.plan.filling) next.createIndexes(connection);
  return next;
}
