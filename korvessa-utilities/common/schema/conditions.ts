import { type Fields, isFields } from "korvessa-platform/ejson";

/*
 * Conditions come from browsers and end up in selectors. What they name as a field must be one, and the operators
 * among them come from this list. Patterns are missing in it, since one that is made for it keeps a server busy for
 * hours.
 */

const isPlain = (value: unknown): boolean =>
  typeof value !== "object" || value === null || value instanceof Date;
const isListOfPlain = (value: unknown): boolean => Array.isArray(value) && value.every(isPlain);

const OPERATORS: ReadonlyMap<string, (operand: unknown) => boolean> = new Map([
  ["$eq", isPlain],
  ["$ne", isPlain],
  ["$gt", isPlain],
  ["$gte", isPlain],
  ["$lt", isPlain],
  ["$lte", isPlain],
  ["$in", isListOfPlain],
  ["$nin", isListOfPlain],
  ["$all", isListOfPlain],
  ["$exists", isPlain],
]);

/** In characters. A longer path leads nowhere, and takes long to get there in each record. */
const LONGEST_PATH = 300;

/**
 * Nobody's list needs more. Each condition is asked of every record that is looked through, so a message full of them
 * would keep a server busy for seconds.
 */
export const MOST_CONDITIONS = 50;

/** Whether a text is the path of a record's field, and no operator. */
export const isFieldPath = (path: string): boolean =>
  path.length <= LONGEST_PATH &&
  path.split(".").every((name) => name !== "" && !name.startsWith("$") && name !== "__proto__");

/** Whether these are operators with fitting operands, as in `{ $ne: "campaign" }`. */
export const isCondition = (condition: Fields): boolean =>
  Object.entries(condition).every(([operator, operand]) => OPERATORS.get(operator)?.(operand) ?? false);

const isSafe = (selector: Fields): boolean =>
  Object.entries(selector).every(([name, wanted]) => {
    if (name === "$and" || name === "$or" || name === "$nor") return areSafe(wanted);
    return (
      isFieldPath(name) && (isFields(wanted) ? isCondition(wanted) : isPlain(wanted) || isListOfPlain(wanted))
    );
  });

const areSafe = (value: unknown): boolean =>
  Array.isArray(value) && value.length > 0 && value.every((part) => isFields(part) && isSafe(part));

const countConditions = (selector: unknown): number => {
  if (Array.isArray(selector)) return selector.reduce<number>((sum, part) => sum + countConditions(part), 0);
  if (!isFields(selector)) return 0;
  return Object.entries(selector).reduce(
    (sum, [name, wanted]) => sum + (name.startsWith("$") ? countConditions(wanted) : 1),
    0,
  );
};

/** Whether a selector from outside holds nothing but fields, known operators and values, and not too many of them. */
export const isSafeSelector = (selector: Fields): boolean =>
  countConditions(selector) <= MOST_CONDITIONS && isSafe(selector);
