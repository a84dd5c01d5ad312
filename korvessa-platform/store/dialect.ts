import type { SqlValue } from "korvessa-platform/store/engine";

/** Some SQL with the values that its question marks stand for. */
export type Condition = Readonly<{ sql: string; values: readonly SqlValue[] }>;

/** What two databases say differently. Names in their SQL are quoted by whoever gives them. */
export type Dialect = Readonly<{
  /** An id as the column of ids holds it. */
  id(id: string): SqlValue;
  /** A key as an indexed column holds it. */
  key(key: SqlValue): SqlValue;
  /** The column holds one of many values; nothing when these cannot be handed over together. */
  among(column: string, values: readonly SqlValue[]): Condition | undefined;
  /** The index of lists holds one of these keys for a document. */
  listed(index: string, keys: readonly SqlValue[]): Condition | undefined;
  /** The index of texts holds all these groups of three letters for a document. */
  withTrigrams(index: string, trigrams: readonly string[]): Condition;
  /** A document's text contains the value. Empty where that is not asked. */
  contains: string;
  /** Where the numbers of a column end and its texts begin, and where these end. */
  texts: readonly [string, string];
  /** The least of those values that neither sort nor decide. */
  odd: string;
  /** How a column sorts up and down: what is absent comes before all values. */
  up: string;
  down: string;
  /** One row with all documents of a query as the text of a list, and their number. */
  together(rows: string): string;
}>;

/** So many operands get a place of their own; the statement is then one of a few. */
const FEW = [1, 2, 4, 8];

/** `column IN (…)` for values that the database can take. */
export function among(dialect: Dialect, column: string, values: readonly SqlValue[]): Condition | undefined {
  if (values.length === 0) return { sql: "FALSE", values: [] };
  const last = values[values.length - 1] ?? null;
  const places = FEW.find((count) => count >= values.length);
  if (places === undefined) return dialect.among(column, values);
  const all = [...values, ...Array.from({ length: places - values.length }, () => last)];
  return { sql: places === 1 ? `${column} = ?` : `${column} IN (${all.map(() => "?").join()})`, values: all };
}

/** What the embedded database says. */
export const embedded: Dialect = {
  // Half a character becomes this sign in the column, and has to be asked for in the same way.
  id: (id) => id.replace(/\p{Cs}/gu, "\ufffd"),
  key: (key) => key,
  among(column, values) {
    const fitJson = values.every((value) =>
      typeof value === "string" ? !value.includes("\0") : Number.isSafeInteger(value),
    );
    if (!fitJson) return undefined;
    return { sql: `${column} IN (SELECT value FROM json_each(?))`, values: [JSON.stringify(values)] };
  },
  listed(table, keys) {
    const found = among(embedded, "key", keys);
    return (
      found && { sql: `number IN (SELECT number FROM ${table} WHERE ${found.sql})`, values: found.values }
    );
  },
  withTrigrams: (table, trigrams) => ({
    sql: `number IN (SELECT rowid FROM ${table} WHERE ${table} MATCH ?)`,
    values: [trigrams.map((text) => `"${text.replaceAll('"', '""')}"`).join(" AND ")],
  }),
  contains: "instr(document, ?)",
  texts: ["''", "x''"],
  odd: "x'ff'",
  up: "",
  down: " DESC",
  together: (rows) => `SELECT '[' || group_concat(document) || ']', count(*) FROM (${rows})`,
};
