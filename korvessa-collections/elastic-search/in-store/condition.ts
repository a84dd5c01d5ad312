import type { Selector } from "korvessa-platform/documents/types";
import type { BoolQuery, Clause } from "korvessa-utilities/korvessa-statistics/search";

/** A selector that finds all that is wanted; when it is exact, nothing else. */
export type Condition = Readonly<{ selector: Selector; isExact: boolean }>;

const EVERYTHING: Condition = { selector: {}, isExact: true };
/** What cannot be said of these documents. */
const UNKNOWN: Condition = { ...EVERYTHING, isExact: false };

/**
 * Where a field of the index stands in the documents. Of one that is worked out from others a function says what all
 * documents fulfil that have a value there.
 */
export type PathOf = (field: string) => string | ((value: unknown) => Selector) | undefined;

function all(conditions: readonly Condition[]): Condition {
  const said = conditions.filter(({ selector }) => Object.keys(selector).length > 0);
  return {
    selector: said.length > 0 ? { $and: said.map(({ selector }) => selector) } : {},
    isExact: conditions.every(({ isExact }) => isExact),
  };
}

function any(conditions: readonly Condition[]): Condition {
  if (conditions.length === 0) return EVERYTHING;
  if (conditions.some(({ selector }) => Object.keys(selector).length === 0)) return UNKNOWN;
  return {
    selector: { $or: conditions.map(({ selector }) => selector) },
    isExact: conditions.every(({ isExact }) => isExact),
  };
}

/** The opposite of a wider condition would leave out documents that are wanted. */
const not = ({ selector, isExact }: Condition): Condition =>
  isExact ? { selector: { $nor: [selector] }, isExact } : UNKNOWN;

function test(field: string, value: unknown, pathOf: PathOf): Condition {
  // The engine keeps texts also as a whole, under this name.
  const path = pathOf(field.replace(/\.keyword$/, ""));
  if (path === undefined) return UNKNOWN;
  return typeof path === "function"
    ? { selector: path(value), isExact: false }
    : { selector: { [path]: value }, isExact: true };
}

const combined = ({ must = [], must_not = [], should = [] }: BoolQuery, pathOf: PathOf): Condition =>
  all([
    ...must.map((clause) => toCondition(clause, pathOf)),
    ...must_not.map((clause) => not(toCondition(clause, pathOf))),
    any(should.map((clause) => toCondition(clause, pathOf))),
  ]);

/** What a question to the search index means for documents with those fields. */
export function toCondition(clause: Clause, pathOf: PathOf): Condition {
  if ("bool" in clause) return combined(clause.bool, pathOf);
  if ("exists" in clause) return test(clause.exists.field, { $nin: [null, []] }, pathOf);
  const [tests, toTest] =
    "match" in clause
      ? // Stored documents leave out a flag that is not set.
        [clause.match, (value: unknown) => (value === false ? { $ne: true } : value)]
      : [clause.range, toRange];
  return all(Object.entries(tests).map(([field, value]) => test(field, toTest(value), pathOf)));
}

const toRange = (bounds: object): Selector =>
  Object.fromEntries(Object.entries(bounds).map(([name, bound]) => [`$${name}`, bound]));
