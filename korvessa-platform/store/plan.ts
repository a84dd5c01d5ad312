import type { Indexes } from "korvessa-platform/collection/table";
import { isFields } from "korvessa-platform/ejson";
import { randomId } from "korvessa-platform/random";
import type { Row, SqlConnection, SqlValue } from "korvessa-platform/store/engine";
import { isOdd, keyAt, visitAt } from "korvessa-platform/store/keys";
import type { Findable } from "korvessa-platform/store/narrow";
import { TEXT_FORM } from "korvessa-platform/store/texts";

/** What the database remembers about a collection's table. */
export type Plan = Readonly<{
  /** Fields with a column of their own. A column stays when no index needs it any more. */
  columns: readonly string[];
  /** Field lists with an index over their columns. */
  value: readonly (readonly string[])[];
  unique: readonly (readonly string[])[];
  /** Fields whose single values are indexed. */
  list: readonly string[];
  /** Fields whose texts are found by their parts. */
  text: readonly string[];
  /** How those texts were folded. */
  textForm?: number;
  /** Fields that have ever held a list or an object: their columns neither sort nor decide. */
  odd: readonly string[];
  /** While older documents are still being indexed: the number up to which they are, and what waits for it. */
  filling?: Readonly<{ to: number; columns: readonly string[]; list: readonly string[]; text: boolean }>;
}>;

/** The indexes that a collection's class declares. */
export type Declared = Readonly<Required<Pick<Plan, "value" | "unique" | "list" | "text">>>;

/**
 * How the documents of one collection lie in the database. The table's name carries the layout's version: when
 * one process changes the layout, statements of all others that still follow the old one fail before they do
 * anything, and these read the new one. So a query can rely on what its layout says, without asking.
 */
export interface TableLayout extends Findable {
  readonly version: string;
  readonly plan: Plan;
  /** The table's quoted name. */
  readonly table: string;
  /** The keys of a document's JSON, in the order of the columns. */
  keys(json: unknown): SqlValue[];
  /** Fields that hold something odd for the first time. */
  newlyOdd(keys: readonly SqlValue[]): string[];
  /** Stores a document with all that it is found by. Answers its number. */
  insert(
    connection: SqlConnection,
    id: string,
    text: string,
    json: unknown,
    keys: readonly SqlValue[],
  ): number;
  replace(connection: SqlConnection, stored: Replacement): void;
  remove(connection: SqlConnection, number: number, json: unknown): void;
  /** The next ones change the layout, and belong into a transaction. */
  withOdd(connection: SqlConnection, paths: readonly string[]): TableLayout;
  /** Indexes some more of the documents that were there before their index. Answers the layout when all are done. */
  fill(connection: SqlConnection): TableLayout;
  /** The fields of the unique index that refused a document. */
  refusedFields(error: Error): readonly string[];
}

export type Replacement = Readonly<{
  number: number;
  text: string;
  before: unknown;
  after: unknown;
  /** Those of the document as it will be. */
  keys: readonly SqlValue[];
}>;

const EMPTY: Plan = {
  columns: [],
  value: [],
  unique: [],
  list: [],
  text: [],
  textForm: TEXT_FORM,
  odd: [],
};

const COLLECTION_NAME = /^\w[\w.:-]*$/;
const FIELD_PATH = /^[\w-]+(\.[\w-]+)*$/;

/** Documents that are indexed between two looks at the clock. */
export const FILLED_AT_ONCE = 100;

/** Never one that has been there: a layout that was rolled back must not pass for a later one. */
export const newVersion = (): string => randomId(6);

export const names = (path: string): readonly string[] => path.split(".");
const unique = (values: readonly string[]): string[] => [...new Set(values)];
export const isSame = (one: unknown, other: unknown): boolean =>
  JSON.stringify(one) === JSON.stringify(other);

const isPlan = (plan: unknown): plan is Plan =>
  isFields(plan) &&
  ["columns", "value", "unique", "list", "text", "odd"].every((member) => Array.isArray(plan[member]));

/** The version and plan that a row of the table of collections holds. */
export function readPlan(name: string, [stored, version, text]: Row): { version: string; plan: Plan } {
  if (stored !== name)
    throw new Error(`The collections "${name}" and "${String(stored)}" differ by case only`);
  const plan: unknown = JSON.parse(String(text));
  if (!isPlan(plan))
    throw new Error(`The store holds a plan that this program does not know: ${String(text)}`);
  return { version: String(version), plan };
}

function checked(pattern: RegExp, kind: string, name: string): string {
  if (!pattern.test(name)) throw new Error(`"${name}" is no name of a ${kind}`);
  return name;
}

export const checkCollectionName = (name: string): string => checked(COLLECTION_NAME, "collection", name);

/** What a collection's class declares, with the fields that need a column for it. */
export function readIndexes(indexes: Indexes | undefined): {
  declared: Declared;
  columns: readonly string[];
} {
  const { value = [], unique: uniques = [], list = [], text = [] } = indexes ?? {};
  const columns = unique([...value, ...uniques].flat());
  for (const path of [...columns, ...list, ...text]) checked(FIELD_PATH, "field", path);
  return { declared: { value, unique: uniques, list: unique(list), text: unique(text) }, columns };
}

/**
 * What a collection's class declares, beside the indexes that are there. Unique ones only come with a start: a newer version
 * may have dropped them on purpose, and its documents would be refused.
 */
export function addIndexes(plan: Plan, { value = [], list = [], text = [] }: Indexes): Indexes {
  const add = <Fields>(present: readonly Fields[], own: readonly Fields[]): Fields[] => [
    ...present,
    ...own.filter((fields) => !present.some((others) => isSame(others, fields))),
  ];
  return {
    value: add(plan.value, value),
    unique: plan.unique,
    list: add(plan.list, list),
    text: add(plan.text, text),
  };
}

export const newPlan = (declared: Declared, columns: readonly string[]): Plan => ({
  ...EMPTY,
  ...declared,
  columns,
});

export const isDeclared = (plan: Plan, declared: Declared): boolean =>
  isSame(declared, { value: plan.value, unique: plan.unique, list: plan.list, text: plan.text }) &&
  hasTextsOf(plan, declared);

/** Whether the index of texts holds those that are declared, as this program folds them. */
export const hasTextsOf = ({ text, textForm }: Plan, declared: Declared): boolean =>
  isSame(declared.text, text) && (text.length === 0 || textForm === TEXT_FORM);

/** Whether that index can be asked for a field. */
export const isTextReady = ({ text, textForm, filling }: Plan, path: string): boolean =>
  text.includes(path) && textForm === TEXT_FORM && !filling?.text;

/** The plan for indexes that are declared anew. What older documents lack is filled in afterwards. */
export function redeclare(plan: Plan, declared: Declared, wanted: readonly string[]): Plan {
  const newColumns = wanted.filter((path) => !plan.columns.includes(path));
  const newLists = declared.list.filter((path) => !plan.list.includes(path));
  const { filling: unfinished, ...rest } = plan;
  const filling = {
    to: 0,
    columns: [...(unfinished?.columns ?? []), ...newColumns],
    list: [...(unfinished?.list ?? []), ...newLists].filter((path) => declared.list.includes(path)),
    text: declared.text.length > 0 && (!hasTextsOf(plan, declared) || Boolean(unfinished?.text)),
  };
  const isFilled = filling.columns.length === 0 && filling.list.length === 0 && !filling.text;
  const columns = [...plan.columns, ...newColumns];
  return { ...rest, ...declared, textForm: TEXT_FORM, columns, ...(isFilled ? {} : { filling }) };
}

/** The columns that hold something odd for the first time. */
export const newlyOdd = (plan: Plan, keys: readonly SqlValue[]): string[] =>
  plan.columns.filter((path, index) => isOdd(keys[index] ?? null) && !plan.odd.includes(path));

export function isSameKey(one: SqlValue, other: SqlValue): boolean {
  if (one === other) return true;
  return one instanceof Uint8Array && other instanceof Uint8Array && Buffer.compare(one, other) === 0;
}

/** The different keys of all single values at a path, each under a text that tells them apart. */
export function listKeys(json: unknown, path: readonly string[]): Map<string, SqlValue> {
  const keys = new Map<string, SqlValue>();
  if (json === undefined) return keys;
  visitAt(json, path, (value) => {
    const key = keyAt(value, []);
    if (key === null || isOdd(key)) return;
    keys.set(key instanceof Uint8Array ? `b${Buffer.from(key).toString("hex")}` : `${typeof key}${key}`, key);
  });
  return keys;
}
