/*
 * Compiles expressions over a document into functions that can run for many scopes.
 * `compileExpression` walks an expression once and hands operands to the operators in a table,
 * which compile their own parts through it again. An unknown operator therefore fails while
 * compiling, before a document is read. At run time the scope passes down through the nested
 * functions, and operators over lists extend its variables for each element.
 */
import { pluck } from "korvessa-platform/documents/path";
import { compareValues, equalValues } from "korvessa-platform/documents/values";
import { type Fields, isFields } from "korvessa-platform/ejson";

/** What an expression can name: the document's fields as "$field", and variables as "$$name". */
export type Scope = Readonly<{ document: Fields; variables: Fields }>;

type Evaluate = (scope: Scope) => unknown;
type Operator = (operand: unknown) => Evaluate;

/**
 * An empty text counts as true, unlike in JavaScript; 0, NaN, null and a missing value count as
 * false.
 */
const isTrue = (value: unknown): boolean => Boolean(value) || value === "";

const isNothing = (value: unknown): boolean => value === undefined || value === null;

/** An operator over the values of its operands; a single one may stand without a list. */
const over =
  (compute: (values: readonly unknown[]) => unknown): Operator =>
  (operand) => {
    // A list is read as the list of operands, so a constant list needs a list around it: `$size:
    // [[1, 2]]` gives 2.
    const operands = (Array.isArray(operand) ? operand : [operand]).map(compileExpression);
    // Every operand is evaluated before `compute` runs, so `$and`, `$or` and `$ifNull` do not stop
    // early.
    return (scope) => compute(operands.map((evaluate) => evaluate(scope)));
  };

const comparing = (holds: (difference: number) => boolean): Operator =>
  over(([one, other]) => holds(compareValues(one, other)));

/**
 * Whatever is no list counts as an empty one, so `$size` of a missing field is 0.
 */
const asList = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);

/** Operators that look at each element of a list, which they call "$$this" or by the name in `as`. */
const overElements =
  (
    part: string,
    compute: (list: readonly unknown[], evaluate: (element: unknown) => unknown) => unknown,
  ): Operator =>
  (operand) => {
    if (!isFields(operand)) throw new TypeError(`An operator over a list needs "input" and "${part}"`);
    const { input, as = "this" } = operand;
    const list = compileExpression(input);
    const inner = compileExpression(operand[part]);
    return (scope) => {
      const value = list(scope);
      // A missing input gives null, while another value that is no list is treated as an empty
      // list.
      if (isNothing(value)) return null;
      // The variables are copied for each element, so nested operators still see the outer names.
      // An inner one with the same name hides the outer.
      return compute(asList(value), (element) =>
        inner({ ...scope, variables: { ...scope.variables, [String(as)]: element } }),
      );
    };
  };

/**
 * Takes either fields `if`, `then` and `else` or a list of three. Only the chosen branch is
 * evaluated, unlike the operands of `over`.
 */
function condition(operand: unknown): Evaluate {
  const [when, then, otherwise] = (
    isFields(operand) ? [operand["if"], operand["then"], operand["else"]] : asList(operand)
  ).map(compileExpression);
  // These are compiled functions, so a constant such as 0 passes; a list of two operands is
  // refused.
  if (!when || !then || !otherwise) throw new TypeError("$cond needs a condition and two values");
  return (scope) => (isTrue(when(scope)) ? then(scope) : otherwise(scope));
}

export const sum = (values: readonly unknown[]): number =>
  values.reduce<number>((total, value) => total + (typeof value === "number" ? value : 0), 0);

/**
 * `$literal` returns its operand uncompiled, so "$a" stays a text. `$eq` and `$ne` take a missing
 * value as null. `$sum` flattens one level: with `a` as [2, 3], `["$a", 1]` gives 6. `$map` puts
 * null where an element gives nothing, which keeps the length.
 */
const operators = new Map<string, Operator>([
  ["$literal", (operand) => () => operand],
  ["$ifNull", over((values) => values.find((value) => !isNothing(value)) ?? values.at(-1))],
  ["$cond", condition],
  ["$eq", over(([one, other]) => equalValues(one ?? null, other ?? null))],
  ["$ne", over(([one, other]) => !equalValues(one ?? null, other ?? null))],
  ["$gt", comparing((difference) => difference > 0)],
  ["$gte", comparing((difference) => difference >= 0)],
  ["$lt", comparing((difference) => difference < 0)],
  ["$lte", comparing((difference) => difference <= 0)],
  ["$and", over((values) => values.every(isTrue))],
  ["$or", over((values) => values.some(isTrue))],
  ["$not", over(([value]) => !isTrue(value))],
  ["$in", over(([value, list]) => asList(list).some((element) => equalValues(element, value)))],
  ["$size", over(([list]) => asList(list).length)],
  ["$sum", over((values) => sum(values.flat()))],
  ["$arrayElemAt", over(([list, index]) => asList(list).at(Number(index)))],
  ["$reverseArray", over(([list]) => (Array.isArray(list) ? list.toReversed() : null))],
  ["$map", overElements("in", (list, evaluate) => list.map((element) => evaluate(element) ?? null))],
  ["$filter", overElements("cond", (list, evaluate) => list.filter((element) => isTrue(evaluate(element))))],
]);

/** An unknown operator is an error at once. */
export function compileExpression(expression: unknown): Evaluate {
  // This has to come before the test for a single "$", which would read "$$this.a" as a field
  // called "$this".
  if (typeof expression === "string" && expression.startsWith("$$")) {
    const [name = "", ...names] = expression.slice(2).split(".");
    return ({ document, variables }) => pluck(name === "ROOT" ? document : variables[name], names);
  }
  if (typeof expression === "string" && expression.startsWith("$")) {
    // A list on the way gives a list without gaps: "$rows.a" over [{ a: 1 }, {}, { a: 3 }] is [1,
    // 3].
    const names = expression.slice(1).split(".");
    return ({ document }) => pluck(document, names);
  }
  if (Array.isArray(expression)) {
    const elements = expression.map(compileExpression);
    // A missing value becomes null here so that the others keep their places; in an object, below,
    // its field is dropped.
    return (scope) => elements.map((evaluate) => evaluate(scope) ?? null);
  }
  if (!isFields(expression)) return () => expression;
  const entries = Object.entries(expression);
  // The first name decides whether this is an operator. Empty fields have none and compile to an
  // empty object.
  const [name, operand] = entries[0] ?? [];
  if (name?.startsWith("$")) {
    const operator = operators.get(name);
    if (!operator || entries.length > 1) throw new TypeError(`Unknown operator "${name}" in an expression`);
    return operator(operand);
  }
  const fields = entries.map(([field, value]) => [field, compileExpression(value)] as const);
  return (scope) =>
    Object.fromEntries(
      fields.map(([field, evaluate]) => [field, evaluate(scope)]).filter(([, value]) => value !== undefined),
    );
}
