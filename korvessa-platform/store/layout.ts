import type { Indexes } from "korvessa-platform/collection/table";
import { type Engine, type SqlValue, isDuplicate, quoted } from "korvessa-platform/store/engine";
import { isOdd, keyAt, visitAt } from "korvessa-platform/store/keys";
import { isFields } from "korvessa-platform/ejson";
import { randomId } from "korvessa-platform/random";

/** What the database remembers about a collection's table. */
type Plan = Readonly<{
  /** Fields with a column of their own. A column stays when no index needs it any more. */
  columns: readonly string[];
  /** Field lists with an index over their columns. */
  value: readonly (readonly string[])[];
  unique: readonly (readonly string[])[];
  /** Fields whose single values stand in a side table. */
  list: readonly string[];
  /** Fields whose texts are found by their parts. */
  text: readonly string[];
  /** Fields that have ever held a list or an object: their columns neither sort nor decide. */
  odd: readonly string[];
  /** While older documents are still being indexed: the number up to which they are, and what waits for it. */
  filling?: Readonly<{ to: number; columns: readonly string[]; list: readonly string[]; text: boolean }>;
}>;

const EMPTY: Plan = { columns: [], value: [], unique: [], list: [], text: [], odd: [] };

const COLLECTION_NAME = /^\w[\w.:-]*$/;
const FIELD_PATH = /^[\w-]+(\.[\w-]+)*$/;

/** Documents that are indexed between two looks at the clock. */
const FILLED_AT_ONCE = 100;

/** Never one that has been there: a layout that was rolled back must not pass for a later one. */
const newVersion = (): string => randomId(6);

const names = (path: string): readonly string[] => path.split(".");
const unique = (values: readonly string[]): string[] => [...new Set(values)];
const isSame = (one: unknown, other: unknown): boolean => JSON.stringify(one) === JSON.stringify(other);

/** Texts are compared by this, so that each pattern that ignores case finds at least what it should. */
export const foldedText = (text: string): string => text.toLowerCase().toUpperCase();

export const COLLECTIONS_SQL = `
  CREATE TABLE IF NOT EXISTS collections (
    name TEXT PRIMARY KEY COLLATE NOCASE,
    version TEXT NOT NULL,
    plan TEXT NOT NULL
  ) WITHOUT ROWID`;

function readPlan(text: unknown): Plan {
  const plan: unknown = JSON.parse(String(text));
  if (!isPlan(plan))
    throw new Error(`The store holds a plan that this program does not know: ${String(text)}`);
  return plan;
}

const isPlan = (plan: unknown): plan is Plan =>
  isFields(plan) &&
  ["columns", "value", "unique", "list", "text", "odd"].every((member) => Array.isArray(plan[member]));

/**
 * How the documents of one collection lie in the database. The table's name carries the layout's version: when
 * one process changes the layout, statements of all others that still follow the old one fail before they do
 * anything, and these read the new one. So a query can rely on what its layout says, without asking.
 */
export class Layout {
  readonly table: string;
  readonly textTable: string;
  readonly insertSql: string;
  readonly #columns: readonly Readonly<{ path: string; names: readonly string[]; sql: string }>[];
  readonly #lists: readonly Readonly<{ path: string; names: readonly string[]; table: string }>[];
  readonly #ready: ReadonlySet<string>;

  constructor(
    readonly name: string,
    readonly version: string,
    readonly plan: Plan,
  ) {
    this.table = quoted(`${name}@${version}`);
    this.textTable = quoted(`${name}.text`);
    this.#columns = plan.columns.map((path) => ({ path, names: names(path), sql: column(path) }));
    this.#lists = plan.list.map((path) => ({ path, names: names(path), table: listTable(name, path) }));
    this.#ready = new Set(plan.columns.filter((path) => !plan.filling?.columns.includes(path)));
    const columns = ["id", "document", ...this.#columns.map(({ sql }) => sql)];
    this.insertSql = `INSERT INTO ${this.table} (${columns.join()}) VALUES (${columns.map(() => "?").join()})`;
  }

  static read(engine: Engine, name: string): Layout | undefined {
    const row = engine.first("SELECT name, version, plan FROM collections WHERE name = ?", [name]);
    if (!row) return undefined;
    const [stored, version, plan] = row;
    if (stored !== name)
      throw new Error(`The collections "${name}" and "${String(stored)}" differ by case only`);
    return new Layout(name, String(version), readPlan(plan));
  }

  /** The column that holds a field's keys, if it can be relied on. */
  column(path: string): { sql: string; isOdd: boolean } | undefined {
    return this.#ready.has(path) ? { sql: column(path), isOdd: this.plan.odd.includes(path) } : undefined;
  }

  /** The side table that holds a field's single values. */
  listTable(path: string): string | undefined {
    const isReady = this.plan.list.includes(path) && !this.plan.filling?.list.includes(path);
    return isReady ? listTable(this.name, path) : undefined;
  }

  hasText(path: string): boolean {
    return this.plan.text.includes(path) && !this.plan.filling?.text;
  }

  /** The keys of a document's JSON, in the order of the columns. */
  keys(json: unknown): SqlValue[] {
    return this.#columns.map((one) => keyAt(json, one.names));
  }

  /** Fields that hold something odd for the first time. */
  newlyOdd(keys: readonly SqlValue[]): string[] {
    return this.#columns
      .filter(({ path }, index) => isOdd(keys[index] ?? null) && !this.plan.odd.includes(path))
      .map(({ path }) => path);
  }

  /** The assignments of those columns whose keys differ. */
  changedColumns(
    before: readonly SqlValue[],
    after: readonly SqlValue[],
  ): { sql: string; values: SqlValue[] } {
    let sql = "";
    const values: SqlValue[] = [];
    for (const [index, one] of this.#columns.entries()) {
      const key = after[index] ?? null;
      const previous = before[index] ?? null;
      if (key === previous) continue;
      if (key instanceof Uint8Array && previous instanceof Uint8Array && Buffer.compare(key, previous) === 0)
        continue;
      sql += `, ${one.sql} = ?`;
      values.push(key);
    }
    return { sql, values };
  }

  /** Brings the side tables from one state of a document to the next; `undefined` is none. */
  index(engine: Engine, number: number, before: unknown, after: unknown): void {
    for (const one of this.#lists) {
      const [old, now] = [listKeys(before, one.names), listKeys(after, one.names)];
      for (const [id, key] of old)
        if (!now.has(id)) engine.run(`DELETE FROM ${one.table} WHERE key = ? AND number = ?`, [key, number]);
      for (const [id, key] of now)
        if (!old.has(id))
          engine.run(`INSERT OR IGNORE INTO ${one.table} (key, number) VALUES (?, ?)`, [key, number]);
    }
    if (this.plan.text.length === 0) return;
    const [old, now] = [this.#text(before), this.#text(after)];
    if (old === now) return;
    if (old) engine.run(`DELETE FROM ${this.textTable} WHERE rowid = ?`, [number]);
    if (now) engine.run(`INSERT INTO ${this.textTable} (rowid, texts) VALUES (?, ?)`, [number, now]);
  }

  #text(json: unknown): string {
    const texts: string[] = [];
    for (const path of json === undefined ? [] : this.plan.text)
      visitAt(json, names(path), (value) => {
        if (typeof value === "string") texts.push(foldedText(value));
      });
    // The index would end at the first character of this kind.
    return texts.join("\n").replaceAll("\0", " ");
  }

  /** Stores a changed plan, and with it a new version. Belongs into a transaction. */
  change(engine: Engine, plan: Plan): Layout {
    const next = new Layout(this.name, newVersion(), plan);
    engine.execute(`ALTER TABLE ${this.table} RENAME TO ${next.table}`);
    next.save(engine);
    return next;
  }

  withOdd(engine: Engine, paths: readonly string[]): Layout {
    return this.change(engine, { ...this.plan, odd: [...this.plan.odd, ...paths] });
  }

  save(engine: Engine): void {
    engine.run("INSERT OR REPLACE INTO collections (name, version, plan) VALUES (?, ?, ?)", [
      this.name,
      this.version,
      JSON.stringify(this.plan),
    ]);
  }

  /** Indexes some more of the documents that were there before their index. Answers the layout when all are done. */
  fill(engine: Engine): Layout {
    const { filling } = this.plan;
    if (!filling) return this;
    const rows = engine.all(
      `SELECT number, document FROM ${this.table} WHERE number > ? ORDER BY number LIMIT ${FILLED_AT_ONCE}`,
      [filling.to],
    );
    const assignments = this.#columns.map(({ sql }) => `, ${sql} = ?`).join("");
    const odd = new Set<string>();
    let to = filling.to;
    for (const [number, document] of rows) {
      to = Number(number);
      const json: unknown = JSON.parse(String(document));
      const keys = this.keys(json);
      for (const path of this.newlyOdd(keys)) odd.add(path);
      if (assignments)
        engine.run(`UPDATE ${this.table} SET id = id${assignments} WHERE number = ?`, [...keys, to]);
      if (this.plan.text.length > 0) engine.run(`DELETE FROM ${this.textTable} WHERE rowid = ?`, [to]);
      this.index(engine, to, undefined, json);
    }
    const plan: Plan = { ...this.plan, odd: [...this.plan.odd, ...odd], filling: { ...filling, to } };
    if (rows.length < FILLED_AT_ONCE) {
      const { filling: _done, ...filled } = plan;
      const next = this.change(engine, filled);
      next.createIndexes(engine);
      return next;
    }
    if (odd.size > 0) return this.change(engine, plan);
    const next = new Layout(this.name, this.version, plan);
    next.save(engine);
    return next;
  }

  createIndexes(engine: Engine): void {
    for (const fields of this.plan.value)
      engine.execute(
        `CREATE INDEX IF NOT EXISTS ${indexName(this.name, "value", fields)} ON ${this.table} (${fields.map(column).join()})`,
      );
    for (const fields of this.plan.unique) {
      try {
        engine.execute(
          `CREATE UNIQUE INDEX IF NOT EXISTS ${indexName(this.name, "unique", fields)} ON ${this.table} (${fields.map(column).join()})`,
        );
      } catch (error) {
        if (!isDuplicate(error)) throw error;
        console.error(
          `${this.name} holds documents with the same ${fields.join(" and ")}: that these are unique is enforced from the first start after they are gone`,
        );
      }
    }
  }

  /** The fields of the unique index that refused a document, by the database's message. */
  refusedFields(message: string): readonly string[] {
    const isNamed = (path: string) => message.includes(`@${this.version}.${columnName(path)}`);
    return this.plan.unique.find((fields) => fields.every(isNamed)) ?? ["_id"];
  }
}

// The point keeps the names of fields apart from those of the table's own columns.
const columnName = (path: string): string => `.${path}`;
const column = (path: string): string => quoted(columnName(path));
const listTable = (name: string, path: string): string => quoted(`${name}.list.${path}`);
const indexName = (name: string, kind: string, fields: readonly string[]): string =>
  quoted(`${name}.${kind}.${fields.join("+")}`);

/** The different keys of all single values at a path, each under a text that tells them apart. */
function listKeys(json: unknown, path: readonly string[]): Map<string, SqlValue> {
  const keys = new Map<string, SqlValue>();
  if (json === undefined) return keys;
  visitAt(json, path, (value) => {
    const key = keyAt(value, []);
    if (key === null || isOdd(key)) return;
    keys.set(key instanceof Uint8Array ? `b${Buffer.from(key).toString("hex")}` : `${typeof key}${key}`, key);
  });
  return keys;
}

function checked(pattern: RegExp, kind: string, name: string): string {
  if (!pattern.test(name)) throw new Error(`"${name}" is no name of a ${kind}`);
  return name;
}

/** Creates a collection's table, or adapts it to indexes that are declared anew. Belongs into a transaction. */
export function openLayout(engine: Engine, name: string, indexes: Indexes | undefined): Layout {
  checked(COLLECTION_NAME, "collection", name);
  const present = Layout.read(engine, name);
  // Whoever opens a collection without its class, a tool for example, leaves its indexes alone.
  if (present && !indexes) return present;

  const { value = [], unique: uniques = [], list = [], text = [] } = indexes ?? {};
  const declared = { value, unique: uniques, list: unique(list), text: unique(text) };
  const wanted = unique([...value, ...uniques].flat());
  for (const path of [...wanted, ...list, ...text]) checked(FIELD_PATH, "field", path);

  if (!present) {
    const layout = new Layout(name, newVersion(), { ...EMPTY, ...declared, columns: wanted });
    const columns = wanted.map((path) => `${column(path)}, `).join("");
    engine.execute(
      `CREATE TABLE ${layout.table} (number INTEGER PRIMARY KEY, id TEXT NOT NULL UNIQUE, ${columns}document TEXT NOT NULL)`,
    );
    for (const path of declared.list) createListTable(engine, name, path);
    if (declared.text.length > 0) createTextTable(engine, layout);
    layout.createIndexes(engine);
    layout.save(engine);
    return layout;
  }

  const { plan } = present;
  if (isSame(declared, { value: plan.value, unique: plan.unique, list: plan.list, text: plan.text })) {
    if (!plan.filling) present.createIndexes(engine);
    return present;
  }
  return redeclare(engine, present, declared, wanted);
}

const createListTable = (engine: Engine, name: string, path: string): void =>
  engine.execute(
    `CREATE TABLE ${listTable(name, path)} (key, number INTEGER NOT NULL, PRIMARY KEY (key, number)) WITHOUT ROWID`,
  );

/** Holds which three letters in a row occur in a document's texts, not the texts themselves. */
const createTextTable = (engine: Engine, layout: Layout): void =>
  engine.execute(
    `CREATE VIRTUAL TABLE ${layout.textTable} USING fts5(texts, content='', contentless_delete=1, detail=none, tokenize='trigram case_sensitive 1')`,
  );

type Declared = Readonly<Required<Pick<Plan, "value" | "unique" | "list" | "text">>>;

function redeclare(engine: Engine, present: Layout, declared: Declared, wanted: readonly string[]): Layout {
  const { name, plan } = present;
  for (const kind of ["value", "unique"] as const)
    for (const fields of plan[kind])
      if (!declared[kind].some((others) => isSame(others, fields)))
        engine.execute(`DROP INDEX IF EXISTS ${indexName(name, kind, fields)}`);

  const newColumns = wanted.filter((path) => !plan.columns.includes(path));
  for (const path of newColumns) engine.execute(`ALTER TABLE ${present.table} ADD COLUMN ${column(path)}`);

  const newLists = declared.list.filter((path) => !plan.list.includes(path));
  for (const path of plan.list)
    if (!declared.list.includes(path)) engine.execute(`DROP TABLE ${listTable(name, path)}`);
  for (const path of newLists) createListTable(engine, name, path);

  const isNewText = !isSame(declared.text, plan.text);
  if (isNewText && plan.text.length > 0) engine.execute(`DROP TABLE ${present.textTable}`);
  if (isNewText && declared.text.length > 0) createTextTable(engine, present);

  const { filling: unfinished, ...rest } = plan;
  const filling = {
    to: 0,
    columns: [...(unfinished?.columns ?? []), ...newColumns],
    list: [...(unfinished?.list ?? []), ...newLists].filter((path) => declared.list.includes(path)),
    text: declared.text.length > 0 && (isNewText || Boolean(unfinished?.text)),
  };
  const isFilled = filling.columns.length === 0 && filling.list.length === 0 && !filling.text;
  const next = present.change(engine, {
    ...rest,
    ...declared,
    columns: [...plan.columns, ...newColumns],
    ...(isFilled ? {} : { filling }),
  });
  if (isFilled) next.createIndexes(engine);
  return next;
}
