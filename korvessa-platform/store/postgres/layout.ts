import { createHash } from "node:crypto";
import { BeginAnewError, type Indexes } from "korvessa-platform/collection/table";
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
import { postgres } from "korvessa-platform/store/postgres/dialect";
import { arrayText, pack, packElement, packId } from "korvessa-platform/store/postgres/keys";
import { LOCKED_WITHIN } from "korvessa-platform/store/postgres/session";
import { textsAt, trigramsOf } from "korvessa-platform/store/texts";

/** `layouts` tells everybody that some collection's table has changed, without looking at each. */
export const COLLECTIONS_SQL = `
  CREATE TABLE IF NOT EXISTS collections (name text COLLATE "C" PRIMARY KEY, version text NOT NULL, plan text NOT NULL);
  CREATE UNIQUE INDEX IF NOT EXISTS "collections.names" ON collections (lower(name));
  CREATE SEQUENCE IF NOT EXISTS layouts`;

/** The database cuts longer names off, and two may then be the same. */
const LONGEST_NAME = 63;

function nameOf(text: string): string {
  if (text.length <= LONGEST_NAME) return text;
  return `${text.slice(0, 42)}~${createHash("sha256").update(text).digest("hex").slice(0, 20)}`;
}

const TEXTS = "texts";

/** In milliseconds. Everybody else waits behind whoever waits for a table. */
const BRIEF = 2000;

/**
 * Finds whoever has had a table for longer than that: a backup of the database reads for minutes. What the database does for
 * its own upkeep belongs to no user, and ends when somebody has waited for a second.
 */
const IN_USE_SQL = `
  SELECT 1 FROM pg_locks JOIN pg_stat_activity USING (pid)
  WHERE relation = ?::regclass AND datname = current_database() AND granted
    AND usesysid IS NOT NULL AND pid <> pg_backend_pid()
    AND (xact_start > clock_timestamp() - interval '${BRIEF} milliseconds') IS NOT TRUE
  LIMIT 1`;

/** A table is changed when nobody else has it. Belongs into a transaction. */
export function lockTable(connection: SqlConnection, name: string, table = quoted(name)): void {
  if (connection.first(IN_USE_SQL, [table]))
    throw new BeginAnewError(
      `"${name}" cannot be changed while somebody reads it for long, such as a backup of the database`,
    );
  connection.execute(`SET LOCAL lock_timeout = ${BRIEF}`);
  connection.execute(`LOCK TABLE ${table}`);
  connection.execute(`SET LOCAL lock_timeout = ${LOCKED_WITHIN}`);
}

// The point keeps the names of fields apart from those of the table's own columns.
const column = (path: string): string => quoted(nameOf(`.${path}`));
const listColumn = (path: string): string => quoted(nameOf(`${path}[]`));
const indexNameOf = (name: string, kind: string, fields: readonly string[]): string =>
  nameOf(`${name}.${kind}.${fields.join("+")}`);

/** A column that a document has beside its text, and what stands in it. */
type Column = Readonly<{ sql: string; read(json: unknown, keys: readonly SqlValue[]): SqlValue }>;

/** A collection's table in PostgreSQL. All that a document is found by stands in its own row: a write is one statement. */
export class PostgresLayout implements ChangingLayout<PostgresLayout> {
  readonly dialect = postgres;
  readonly table: string;
  readonly #paths: readonly (readonly string[])[];
  readonly #columns: readonly Column[];
  readonly #ready: ReadonlySet<string>;
  readonly #insertSql: string;

  constructor(
    readonly name: string,
    readonly version: string,
    readonly plan: Plan,
  ) {
    this.table = quoted(nameOf(`${name}@${version}`));
    this.#paths = plan.columns.map(names);
    this.#ready = new Set(plan.columns.filter((path) => !plan.filling?.columns.includes(path)));
    const texts = plan.text.map(names);
    this.#columns = [
      ...plan.columns.map((path, index) => ({
        sql: column(path),
        read: (_json: unknown, keys: readonly SqlValue[]) => keys[index] ?? null,
      })),
      ...plan.list.map((path) => ({
        sql: listColumn(path),
        read: (json: unknown) => readList(json, names(path)),
      })),
      ...(texts.length > 0 ? [{ sql: TEXTS, read: (json: unknown) => readTexts(json, texts) }] : []),
    ];
    const columns = ["id", "document", ...this.#columns.map(({ sql }) => sql)];
    const places = columns.map(() => "?").join();
    this.#insertSql = `INSERT INTO ${this.table} (${columns.join()}) VALUES (${places}) RETURNING number`;
  }

  static read(connection: SqlConnection, name: string): PostgresLayout | undefined {
    const row = connection.first("SELECT name, version, plan FROM collections WHERE lower(name) = lower(?)", [
      name,
    ]);
    if (!row) return undefined;
    const { version, plan } = readPlan(name, row);
    return new PostgresLayout(name, version, plan);
  }

  column(path: string): { sql: string; isOdd: boolean } | undefined {
    return this.#ready.has(path) ? { sql: column(path), isOdd: this.plan.odd.includes(path) } : undefined;
  }

  listIndex(path: string): string | undefined {
    const isReady = this.plan.list.includes(path) && !this.plan.filling?.list.includes(path);
    return isReady ? listColumn(path) : undefined;
  }

  textIndex(path: string): string | undefined {
    return isTextReady(this.plan, path) ? TEXTS : undefined;
  }

  keys(json: unknown): SqlValue[] {
    return this.#paths.map((path) => pack(keyAt(json, path)));
  }

  newlyOdd(keys: readonly SqlValue[]): string[] {
    return newlyOdd(this.plan, keys);
  }

  insert(
    connection: SqlConnection,
    id: string,
    text: string,
    json: unknown,
    keys: readonly SqlValue[],
  ): number {
    const values = this.#columns.map((one) => one.read(json, keys));
    // Whoever is told that a value is taken may go on with the transaction.
    return connection.savepoint(() => connection.run(this.#insertSql, [packId(id), text, ...values]).number);
  }

  replace(connection: SqlConnection, { number, text, before, after, keys }: Replacement): void {
    const previous = this.keys(before);
    const changed = this.#columns.flatMap((one) => {
      const value = one.read(after, keys);
      return isSameKey(value, one.read(before, previous)) ? [] : [{ sql: one.sql, value }];
    });
    const assignments = changed.map(({ sql }) => `, ${sql} = ?`).join("");
    const sql = `UPDATE ${this.table} SET document = ?${assignments} WHERE number = ?`;
    const values = [text, ...changed.map(({ value }) => value), number];
    const uniques = new Set(this.plan.unique.flat().map(column));
    if (changed.some((one) => uniques.has(one.sql))) connection.savepoint(() => connection.run(sql, values));
    else connection.post(sql, values);
  }

  remove(connection: SqlConnection, number: number): void {
    connection.post(`DELETE FROM ${this.table} WHERE number = ?`, [number]);
  }

  /** Stores a changed plan, and with it a new version. Belongs into a transaction. */
  change(connection: SqlConnection, plan: Plan): PostgresLayout {
    const next = new PostgresLayout(this.name, newVersion(), plan);
    lockTable(connection, this.name, this.table);
    connection.execute(`ALTER TABLE ${this.table} RENAME TO ${next.table}`);
    next.save(connection);
    return next;
  }

  withOdd(connection: SqlConnection, paths: readonly string[]): PostgresLayout {
    return this.change(connection, { ...this.plan, odd: [...this.plan.odd, ...paths] });
  }

  save(connection: SqlConnection): void {
    connection.run(
      `INSERT INTO collections (name, version, plan) VALUES (?, ?, ?)
       ON CONFLICT (name) DO UPDATE SET version = excluded.version, plan = excluded.plan`,
      [this.name, this.version, JSON.stringify(this.plan)],
    );
    connection.first("SELECT nextval('layouts')");
  }

  withPlan(plan: Plan): PostgresLayout {
    return new PostgresLayout(this.name, this.version, plan);
  }

  fill(connection: SqlConnection): PostgresLayout {
    const assignments = this.#columns.map(({ sql }) => `${sql} = ?`).join();
    return fillFurther<PostgresLayout>(this, connection, (number, json, keys) => {
      const values = this.#columns.map((one) => one.read(json, keys));
      connection.post(`UPDATE ${this.table} SET ${assignments} WHERE number = ?`, [...values, number]);
    });
  }

  createIndexes(connection: SqlConnection): void {
    const create = (kind: string, fields: readonly string[], rest: string) => {
      const unique = kind === "unique" ? "UNIQUE " : "";
      const name = quoted(indexNameOf(this.name, kind, fields));
      connection.execute(`CREATE ${unique}INDEX IF NOT EXISTS ${name} ON ${this.table} ${rest}`);
    };
    const inOrder = (fields: readonly string[]) => fields.map((path) => `${column(path)}${postgres.up}`);
    // Equals follow in the order of their insertion.
    for (const fields of this.plan.value)
      create("value", fields, `(${[...inOrder(fields), "number"].join()})`);
    for (const path of this.plan.list) create("list", [path], `USING gin (${listColumn(path)})`);
    if (this.plan.text.length > 0) create("text", this.plan.text, `USING gin (${TEXTS})`);
    createUniqueIndexes(this, (fields) =>
      connection.savepoint(() => create("unique", fields, `(${inOrder(fields).join()})`)),
    );
  }

  /** Whether the indexes are all there: asking costs less than creating them in vain. */
  hasIndexes(connection: SqlConnection): boolean {
    const { value, unique, list, text } = this.plan;
    const wanted = [
      ...value.map((fields) => indexNameOf(this.name, "value", fields)),
      ...unique.map((fields) => indexNameOf(this.name, "unique", fields)),
      ...list.map((path) => indexNameOf(this.name, "list", [path])),
      ...(text.length > 0 ? [indexNameOf(this.name, "text", text)] : []),
    ];
    const sql =
      "SELECT count(*) FROM pg_indexes WHERE schemaname = current_schema() AND indexname = ANY(?::text[])";
    return Number(connection.first(sql, [arrayText(wanted)])?.[0]) >= wanted.length;
  }

  refusedFields(error: Error): readonly string[] {
    const constraint = "constraint" in error ? error.constraint : undefined;
    return (
      this.plan.unique.find((fields) => indexNameOf(this.name, "unique", fields) === constraint) ?? ["_id"]
    );
  }
}

function readList(json: unknown, path: readonly string[]): SqlValue {
  const keys = [...listKeys(json, path).values()].map((key) => packElement(pack(key)));
  return keys.length > 0 ? arrayText(keys) : null;
}

function readTexts(json: unknown, paths: readonly (readonly string[])[]): SqlValue {
  const trigrams = new Set(
    trigramsOf(textsAt(json, paths)).filter((text) => !/[\n\ud800-\udfff]/.test(text)),
  );
  return trigrams.size > 0 ? arrayText([...trigrams]) : null;
}

/** Creates a collection's table, or adapts it to indexes that are declared anew. Belongs into a transaction. */
export function openPostgresLayout(
  connection: SqlConnection,
  name: string,
  indexes: Indexes | undefined,
): PostgresLayout {
  checkCollectionName(name);
  const present = PostgresLayout.read(connection, name);
  // Whoever opens a collection without its class, a tool for example, leaves its indexes alone.
  if (present && !indexes) return present;

  const { declared, columns } = readIndexes(indexes);
  if (!present) {
    const layout = new PostgresLayout(name, newVersion(), newPlan(declared, columns));
    const further = [
      ...columns.map((path) => `, ${column(path)} bytea`),
      ...declared.list.map((path) => `, ${listColumn(path)} bytea[]`),
      ...(declared.text.length > 0 ? [`, ${TEXTS} text[]`] : []),
    ];
    connection.execute(
      `CREATE TABLE ${layout.table} (
         number bigint GENERATED BY DEFAULT AS IDENTITY PRIMARY KEY,
         id text COLLATE "C" NOT NULL UNIQUE,
         document text NOT NULL${further.join("")})`,
    );
    layout.createIndexes(connection);
    layout.save(connection);
    return layout;
  }
  if (!isDeclared(present.plan, declared)) return adapt(connection, present, declared, columns);
  if (!present.plan.filling && !present.hasIndexes(connection)) present.createIndexes(connection);
  return present;
}

function adapt(
  connection: SqlConnection,
  present: PostgresLayout,
  declared: Declared,
  columns: readonly string[],
): PostgresLayout {
  const { name, plan } = present;
  const next = present.change(connection, redeclare(plan, declared, columns));
  const drop = (kind: string, fields: readonly string[]) =>
    connection.execute(`DROP INDEX IF EXISTS ${quoted(indexNameOf(name, kind, fields))}`);
  for (const kind of ["value", "unique"] as const)
    for (const fields of plan[kind])
      if (!declared[kind].some((others) => isSame(others, fields))) drop(kind, fields);

  const add = (sql: string) => connection.execute(`ALTER TABLE ${next.table} ADD COLUMN ${sql}`);
  const remove = (sql: string) => connection.execute(`ALTER TABLE ${next.table} DROP COLUMN ${sql}`);
  for (const path of columns) if (!plan.columns.includes(path)) add(`${column(path)} bytea`);
  for (const path of plan.list) if (!declared.list.includes(path)) remove(listColumn(path));
  for (const path of declared.list) if (!plan.list.includes(path)) add(`${listColumn(path)} bytea[]`);
  const isNewText = !hasTextsOf(plan, declared);
  if (isNewText && plan.text.length > 0) remove(TEXTS);
  if (isNewText && declared.text.length > 0) add(`${TEXTS} text[]`);

  if (!next.plan.filling) next.createIndexes(connection);
  return next;
}
