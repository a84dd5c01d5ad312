import { foldedText } from "korvessa-platform/documents/folded-text";
import type { Selector } from "korvessa-platform/documents/types";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { type Condition, type Dialect, among } from "korvessa-platform/store/dialect";
import type { SqlValue } from "korvessa-platform/store/engine";
import { BOOLEANS, DATES, isFaithful, keyOf } from "korvessa-platform/store/keys";
import { tellingTrigramsOf } from "korvessa-platform/store/texts";

/** By what the documents of a collection can be found. */
export interface Findable {
  readonly dialect: Dialect;
  /** The column that holds a field's keys, if it can be relied on. */
  column(path: string): { sql: string; isOdd: boolean } | undefined;
  /** The index of a field's single values. */
  listIndex(path: string): string | undefined;
  /** The index of a field's texts. */
  textIndex(path: string): string | undefined;
}

/**
 * A condition in SQL that every matching document fulfils. When it is exact, no other document does; otherwise
 * the matcher decides among those that it leaves.
 */
export type Narrowing = Readonly<{
  sql: string;
  values: readonly SqlValue[];
  isExact: boolean;
  /** Whether an index can find the documents, so that not all are looked through. */
  isIndexed: boolean;
  /** Whether the documents are named by a few ids. */
  isById?: boolean;
  /** How many texts are looked for in a document. */
  searches?: number;
  /** What of the selector the condition leaves open; the whole selector without it. */
  open?: Selector;
}>;

const EVERYTHING: Narrowing = { sql: "", values: [], isExact: true, isIndexed: false };
/** What cannot be said in SQL: all documents remain for the matcher. */
const UNKNOWN: Narrowing = { ...EVERYTHING, isExact: false };

const condition = (
  sql: string,
  values: readonly SqlValue[] = [],
  isExact = false,
  isIndexed = true,
): Narrowing => ({
  sql,
  values,
  isExact,
  isIndexed,
});

const searchesOf = (parts: readonly Narrowing[]): number =>
  parts.reduce((sum, { searches = 0 }) => sum + searches, 0);

function and(parts: readonly Narrowing[]): Narrowing {
  const [only] = parts;
  if (only && parts.length === 1) return only;
  const said = parts.filter(({ sql }) => sql !== "");
  const byId = said.filter(({ isById }) => isById);
  const others = said.filter(({ isById }) => !isById);
  const together = (some: readonly Narrowing[]): string => some.map(({ sql }) => sql).join(" AND ");
  return {
    // Nothing is rarer than these. Behind "IS TRUE" no other condition offers its index, which the database might prefer.
    sql:
      byId.length > 0 && others.length > 0
        ? `${together(byId)} AND (${together(others)}) IS TRUE`
        : together(said),
    values: [...byId, ...others].flatMap(({ values }) => values),
    isExact: parts.every(({ isExact }) => isExact),
    isIndexed: said.some(({ isIndexed }) => isIndexed),
    isById: byId.length > 0,
    searches: searchesOf(said),
  };
}

function or(parts: readonly Narrowing[]): Narrowing {
  // One alternative that leaves everything makes the others pointless.
  if (parts.length === 0 || parts.some(({ sql }) => sql === "")) return UNKNOWN;
  return {
    sql: `(${parts.map(({ sql }) => `(${sql})`).join(" OR ")})`,
    values: parts.flatMap(({ values }) => values),
    isExact: parts.every(({ isExact }) => isExact),
    isIndexed: parts.every(({ isIndexed }) => isIndexed),
    searches: searchesOf(parts),
  };
}

/** Only an exact condition can be turned round: the opposite of a wider one would leave out documents that match. */
const not = (part: Narrowing): Narrowing =>
  part.isExact && part.sql ? condition(`(${part.sql}) IS NOT TRUE`, part.values, true, false) : UNKNOWN;

const exactly = (found: Condition | undefined): Narrowing | undefined =>
  found && condition(found.sql, found.values, true);

/** A half of a character beyond the basic plane would become another text in the database. */
const isWellFormed = (text: string): boolean => !/\p{Cs}/u.test(text);

/** So many documents are sooner looked up one by one than found in an order. */
const RARE = 500;

/** The document has one of these values at the path, or a list there holds one. */
function equalsOneOf(layout: Findable, path: string, operands: readonly unknown[]): Narrowing {
  if (operands.length === 0) return condition("FALSE", [], true);
  if (path === "_id" && !operands.some((id) => id instanceof RegExp)) {
    // Every document has one, and it is a text: nothing else finds any.
    const ids = operands.filter((id) => typeof id === "string");
    const found = among(layout.dialect, "id", ids.map(layout.dialect.id));
    return found
      ? { ...condition(found.sql, found.values, ids.every(isWellFormed)), isById: ids.length <= RARE }
      : UNKNOWN;
  }
  const found = byKeys(layout, path, operands);
  return found.isExact ? found : and([found, byText(layout, path, operands)]);
}

function byKeys(layout: Findable, path: string, operands: readonly unknown[]): Narrowing {
  const { dialect } = layout;
  const keys: SqlValue[] = [];
  for (const operand of operands) {
    const key = keyOf(operand);
    if (key === undefined) return UNKNOWN;
    if (key !== null) keys.push(dialect.key(key));
  }
  const wantsNothing = keys.length < operands.length;
  const column = layout.column(path);
  if (column) {
    const found = exactly(among(dialect, column.sql, keys));
    if (!found) return UNKNOWN;
    const alternatives = keys.length > 0 || !wantsNothing ? [found] : [];
    if (wantsNothing) alternatives.push(condition(`${column.sql} IS NULL`, [], true));
    if (column.isOdd) alternatives.push(condition(`${column.sql} >= ${dialect.odd}`));
    const [only] = alternatives;
    const all = alternatives.length === 1 && only ? only : or(alternatives);
    return { ...all, isExact: all.isExact && operands.every(isFaithful) };
  }
  const index = layout.listIndex(path);
  const found = index !== undefined && !wantsNothing ? dialect.listed(index, keys) : undefined;
  return found
    ? condition(found.sql, found.values, operands.every(isFaithful) && !/\.\d/.test(path))
    : UNKNOWN;
}

/** So many texts are worth looking for in each document. */
const MOST_TEXTS = 4;

/**
 * Without an index the document's own text tells most of those that cannot match, which costs a quarter of
 * reading them: a value that is there is written there.
 */
function byText({ dialect }: Findable, path: string, operands: readonly unknown[]): Narrowing {
  if (operands.length === 0 || operands.length > MOST_TEXTS) return UNKNOWN;
  const written = (operand: unknown) => writtenAs(path, operand).map((text) => contains(dialect, text));
  return or(operands.map((operand) => or(written(operand))));
}

const contains = ({ contains: sql }: Dialect, text: string): Narrowing =>
  sql ? { ...condition(sql, [text], false, false), searches: 1 } : UNKNOWN;

function writtenAs(path: string, operand: unknown): string[] {
  if (typeof operand === "string") return [JSON.stringify(operand)];
  if (operand instanceof Date && !Number.isNaN(operand.getTime())) return [`{"$date":${operand.getTime()}}`];
  const name = path.slice(path.lastIndexOf(".") + 1);
  const isShort = typeof operand === "boolean" || (typeof operand === "number" && Number.isFinite(operand));
  if (!isShort || /^\d*$/.test(name)) return [];
  const field = `${JSON.stringify(name)}:`;
  return [field + JSON.stringify(operand), `${field}[`];
}

const COMPARISONS = new Map([
  ["$gt", ">"],
  ["$gte", ">="],
  ["$lt", "<"],
  ["$lte", "<="],
]);

/** Values are greater or less than others of their own kind only. */
function inRange(layout: Findable, path: string, comparison: string, operand: unknown): Narrowing {
  const column = layout.column(path);
  const key = keyOf(operand);
  if (!column || key === undefined || key === null) return UNKNOWN;
  const { sql } = column;
  const { dialect } = layout;
  const [texts, textsEnd] = dialect.texts;
  const bound = dialect.key(key);
  const isUp = comparison.startsWith(">");
  let found: Narrowing;
  // Texts stand in the column in the order in which people read them, ranges go by their units.
  if (typeof key === "string") found = condition(`(${sql} >= ${texts} AND ${sql} < ${textsEnd})`);
  else if (typeof key === "number")
    found = condition(
      isUp ? `(${sql} ${comparison} ? AND ${sql} < ${texts})` : `${sql} ${comparison} ?`,
      [bound],
      true,
    );
  else {
    const [first, end] = typeof operand === "boolean" ? BOOLEANS : DATES;
    found = isUp
      ? condition(`(${sql} ${comparison} ? AND ${sql} < ?)`, [bound, end], true)
      : condition(`(${sql} >= ? AND ${sql} ${comparison} ?)`, [first, bound], true);
  }
  return column.isOdd ? or([found, condition(`${sql} >= ${dialect.odd}`)]) : found;
}

/** So many groups of three letters tell a text from nearly all others. */
const MOST_TRIGRAMS = 12;

const ESCAPED = /\\(?:x([\da-f]{2})|u([\da-f]{4})|([^\da-z]))|([^\\^$.*+?()[\]{}|])/giy;

/** The texts that every match of a pattern contains in this order, if it consists of nothing else. */
function literalsOf(source: string): string[] | undefined {
  const literals: string[] = [];
  for (const part of source
    .replace(/^\^/, "")
    .replace(/(?<!\\)\$$/, "")
    .split(/(?<!\\)\.\*/)) {
    let literal = "";
    ESCAPED.lastIndex = 0;
    while (ESCAPED.lastIndex < part.length) {
      const found = ESCAPED.exec(part);
      if (!found) return undefined;
      const [, short, long, escaped, plain] = found;
      const code = short ?? long;
      literal += code ? String.fromCharCode(parseInt(code, 16)) : (escaped ?? plain ?? "");
    }
    literals.push(literal);
  }
  return literals;
}

/** What no index of texts holds: the end of a text, and characters that not all databases count alike. */
const NOT_INDEXED = /[\0\n\ud800-\udfff]/;

/** By the index of texts: the document's texts hold all these parts, however they are typed. */
function byParts(layout: Findable, path: string, parts: readonly string[]): Narrowing | undefined {
  const index = layout.textIndex(path);
  if (index === undefined) return undefined;
  const trigrams = new Set(
    parts.flatMap((part) => foldedText(part).split(NOT_INDEXED)).flatMap(tellingTrigramsOf),
  );
  if (trigrams.size === 0) return undefined;
  const { sql, values } = layout.dialect.withTrigrams(index, [...trigrams].slice(0, MOST_TRIGRAMS));
  return condition(sql, values);
}

function byPattern(layout: Findable, path: string, pattern: unknown, options: unknown): Narrowing {
  const source = pattern instanceof RegExp ? pattern.source : pattern;
  const flags = typeof options === "string" ? options : pattern instanceof RegExp ? pattern.flags : "";
  if (typeof source !== "string" || flags.includes("v")) return UNKNOWN;
  const literals = literalsOf(source)?.filter((literal) => literal && !/[\0\ud800-\udfff]/.test(literal));
  if (!literals) return UNKNOWN;
  const found = byParts(layout, path, literals);
  if (found) return found;
  if (flags.includes("i")) return UNKNOWN;
  return and([
    UNKNOWN,
    ...literals.map((literal) => contains(layout.dialect, JSON.stringify(literal).slice(1, -1))),
  ]);
}

const isOperators = (value: unknown): value is Fields =>
  isFields(value) && Object.keys(value).some((name) => name.startsWith("$"));

function onField(layout: Findable, path: string, wanted: unknown): Narrowing {
  if (wanted instanceof RegExp) return byPattern(layout, path, wanted, undefined);
  if (!isOperators(wanted)) return equalsOneOf(layout, path, [wanted]);
  return and(
    Object.entries(wanted).map(([operator, operand]) => {
      const comparison = COMPARISONS.get(operator);
      if (comparison) return inRange(layout, path, comparison, operand);
      switch (operator) {
        case "$eq":
          return operand instanceof RegExp ? UNKNOWN : equalsOneOf(layout, path, [operand]);
        case "$ne":
          return operand instanceof RegExp ? UNKNOWN : not(equalsOneOf(layout, path, [operand]));
        case "$in":
          return Array.isArray(operand) ? equalsOneOf(layout, path, operand) : UNKNOWN;
        case "$nin":
          return Array.isArray(operand) ? not(equalsOneOf(layout, path, operand)) : UNKNOWN;
        case "$all":
          return Array.isArray(operand) && operand.length > 0
            ? and([UNKNOWN, ...operand.map((element) => onField(layout, path, element))])
            : UNKNOWN;
        case "$not":
          return isOperators(operand) ? not(onField(layout, path, operand)) : UNKNOWN;
        case "$regex":
          return byPattern(layout, path, operand, wanted["$options"]);
        case "$contains":
        case "$startsWith":
          return (typeof operand === "string" && byParts(layout, path, [operand])) || UNKNOWN;
        case "$elemMatch":
          return and([UNKNOWN, inElement(layout, path, operand)]);
        default:
          return UNKNOWN;
      }
    }),
  );
}

/** Whether an element that fulfils this makes its list fulfil it too, as no negation does. */
const isOfElement = (wanted: unknown): boolean =>
  typeof wanted === "string" ||
  typeof wanted === "number" ||
  wanted instanceof Date ||
  (isOperators(wanted) && Object.keys(wanted).every((name) => ON_TEXTS.has(name)));

const ON_TEXTS = new Set(["$regex", "$options", "$contains", "$startsWith"]);

/** What an element must hold, the list holds; which element holds it, only the matcher tells. */
function inElement(layout: Findable, path: string, conditions: unknown): Narrowing {
  if (!isFields(conditions) || isOperators(conditions)) return UNKNOWN;
  const parts = Object.entries(conditions).map(([name, wanted]) =>
    isOfElement(wanted) ? onField(layout, `${path}.${name}`, wanted) : UNKNOWN,
  );
  return and(parts);
}

/** The database takes only so much in one statement. What goes beyond it is left to the matcher. */
const DEEPEST = 8;
const WIDEST = 100;

function narrowAt(depth: number, layout: Findable, selector: Selector): Narrowing {
  const conditions = Object.entries(selector);
  if (depth > DEEPEST || conditions.length > WIDEST) return UNKNOWN;
  const parts = conditions.map(([name, wanted]) => {
    if (!name.startsWith("$")) return onField(layout, name, wanted);
    if (!Array.isArray(wanted) || wanted.length === 0 || wanted.length > WIDEST) return UNKNOWN;
    if (!wanted.every(isFields)) return UNKNOWN;
    const inner = wanted.map((part) => narrowAt(depth + 1, layout, part));
    switch (name) {
      case "$and":
        return and(inner);
      case "$or":
        return or(inner);
      case "$nor":
        return not(or(inner));
      default:
        return UNKNOWN;
    }
  });
  const together = and(parts);
  if (depth > 0 || together.isExact) return together;
  return { ...together, open: Object.fromEntries(conditions.filter((_, place) => !parts[place]?.isExact)) };
}

/** In one document. Beyond that it is sooner read once, and compared with all conditions. */
const MOST_SEARCHES = 8;

const withoutTexts = (layout: Findable): Findable => ({
  dialect: { ...layout.dialect, contains: "" },
  column: (path) => layout.column(path),
  listIndex: (path) => layout.listIndex(path),
  textIndex: (path) => layout.textIndex(path),
});

/** Turns a selector into SQL, as far as that says the same. What the matcher would refuse stays with it. */
export function narrow(layout: Findable, selector: Selector): Narrowing {
  const found = narrowAt(0, layout, selector);
  return searchesOf([found]) > MOST_SEARCHES ? narrowAt(0, withoutTexts(layout), selector) : found;
}
