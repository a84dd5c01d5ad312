import { foldedText } from "korvessa-platform/documents/folded-text";
import { Path, type Visitor, valueAt } from "korvessa-platform/documents/path";
import type { Selector } from "korvessa-platform/documents/types";
import { compareValues, equalValues, kindOf } from "korvessa-platform/documents/values";
import { type Fields, clone, isFields } from "korvessa-platform/ejson";

/** Which element of each list, by the list's path, made the document match: what "$" means in a modifier's path. */
export type Positions = ReadonlyMap<string, number>;
export type Match = Readonly<{ matches: boolean; positions?: Positions }>;

type Condition = Visitor;
type Test = (value: unknown) => boolean;

const not =
  (condition: Condition): Condition =>
  (value) =>
    !condition(value);

const all = (conditions: readonly Condition[]): Condition =>
  conditions.length === 1 && conditions[0]
    ? conditions[0]
    : (value, note) => conditions.every((condition) => condition(value, note));

/** Only the alternative that holds may say through which elements. */
const any =
  (conditions: readonly Condition[]): Condition =>
  (value, note) => {
    const holding = conditions.find((condition) => condition(value));
    if (note) holding?.(value, note);
    return holding !== undefined;
  };

/** The value at the path passes the test. */
const whole =
  (path: Path, test: Visitor): Condition =>
  (value, note) =>
    path.some(value, test, note);

/** The value at the path passes the test, or one of its elements when it is a list. */
const some = (path: Path, test: Test): Condition =>
  whole(path, (value, note) => {
    if (test(value)) return true;
    if (!Array.isArray(value)) return false;
    const index = value.findIndex(test);
    if (index !== -1) note?.(path.text, index);
    return index !== -1;
  });

/** Characters that stand for themselves, some of them behind a backslash. */
const PLAIN = /^(?:[^\\^$.*+?()[\]{}|]|\\[^\da-z])+$/i;
const ASCII = /^\p{ASCII}*$/u;

/** The text that a pattern looks for, if it is just a text in whatever case. */
function plainText({ source, flags }: RegExp): string | undefined {
  if (flags !== "i" || !PLAIN.test(source) || !ASCII.test(source)) return undefined;
  return source.replace(/\\(.)/g, "$1").toLowerCase();
}

function patternTest(pattern: RegExp): Test {
  // A pattern that remembers its last place would answer differently each time.
  const stateless = new RegExp(pattern, pattern.flags.replace(/[gy]/g, ""));
  const test = (value: unknown) => typeof value === "string" && stateless.test(value);
  const text = plainText(pattern);
  if (text === undefined) return test;
  // Most searches are for what somebody types, each for something else: translating a pattern costs more than looking.
  return (value) =>
    typeof value === "string" && ASCII.test(value) ? value.toLowerCase().includes(text) : test(value);
}

function equalTest(operand: unknown): Test {
  if (operand === undefined || operand === null) return (value) => value === undefined || value === null;
  if (operand instanceof RegExp) return patternTest(operand);
  if (typeof operand !== "object") return (value) => value === operand;
  const own = clone(operand);
  return (value) => equalValues(value, own);
}

function inTest(operands: readonly unknown[]): Test {
  const isPlain = (operand: unknown) => typeof operand === "string" || typeof operand === "number";
  const plain = new Set<unknown>(operands.filter(isPlain));
  const tests = operands.filter((operand) => !isPlain(operand)).map(equalTest);
  return (value) => plain.has(value) || tests.some((test) => test(value));
}

/** Values are greater or less than others of their own kind only. */
function rangeTest(operand: unknown, holds: (difference: number) => boolean): Test {
  const kind = kindOf(operand);
  const own = clone(operand);
  return (value) => kindOf(value) === kind && holds(compareValues(value, own));
}

function regexTest(operand: unknown, options: unknown): Test {
  if (typeof operand !== "string" && !(operand instanceof RegExp))
    throw new TypeError("$regex needs a pattern");
  if (options !== undefined && typeof options !== "string") throw new TypeError("$options needs a text");
  return patternTest(new RegExp(operand, options));
}

/** Letters count, not how their accents and upper or lower case are typed. */
function typedTest(
  operator: string,
  operand: unknown,
  holds: (text: string, typed: string) => boolean,
): Test {
  if (typeof operand !== "string") throw new TypeError(`${operator} needs a text`);
  const typed = foldedText(operand);
  return (value) => typeof value === "string" && holds(foldedText(value), typed);
}

function listFor(operator: string, operand: unknown): readonly unknown[] {
  if (!Array.isArray(operand)) throw new TypeError(`${operator} needs a list`);
  return operand;
}

type Operator = (path: Path, operand: unknown, siblings: Fields) => Condition;

const operators = new Map<string, Operator>([
  ["$eq", (path, operand) => some(path, equalTest(operand))],
  ["$ne", (path, operand) => not(some(path, equalTest(operand)))],
  ["$in", (path, operand) => some(path, inTest(listFor("$in", operand)))],
  ["$nin", (path, operand) => not(some(path, inTest(listFor("$nin", operand))))],
  [
    "$gt",
    (path, operand) =>
      some(
        path,
        rangeTest(operand, (difference) => difference > 0),
      ),
  ],
  [
    "$gte",
    (path, operand) =>
      some(
        path,
        rangeTest(operand, (difference) => difference >= 0),
      ),
  ],
  [
    "$lt",
    (path, operand) =>
      some(
        path,
        rangeTest(operand, (difference) => difference < 0),
      ),
  ],
  [
    "$lte",
    (path, operand) =>
      some(
        path,
        rangeTest(operand, (difference) => difference <= 0),
      ),
  ],
  ["$regex", (path, operand, { $options }) => some(path, regexTest(operand, $options))],
  [
    "$contains",
    (path, operand) =>
      some(
        path,
        typedTest("$contains", operand, (text, typed) => text.includes(typed)),
      ),
  ],
  [
    "$startsWith",
    (path, operand) =>
      some(
        path,
        typedTest("$startsWith", operand, (text, typed) => text.startsWith(typed)),
      ),
  ],
  [
    "$options",
    (_path, _operand, siblings) => {
      if (!("$regex" in siblings)) throw new TypeError("$options needs a $regex beside it");
      return () => true;
    },
  ],
  [
    "$exists",
    (path, operand) => {
      const exists = whole(path, (value) => value !== undefined);
      return operand ? exists : not(exists);
    },
  ],
  ["$size", (path, operand) => whole(path, (value) => Array.isArray(value) && value.length === operand)],
  [
    "$all",
    (path, operand) => {
      const elements = new Set(listFor("$all", operand));
      const conditions = Array.from(elements, (element) => compileCondition(path, element));
      return conditions.length > 0 ? all(conditions) : () => false;
    },
  ],
  [
    "$elemMatch",
    (path, operand) => {
      if (!isFields(operand)) throw new TypeError("$elemMatch needs conditions");
      const matches = compileElement(operand);
      return whole(path, (value, note) => {
        const index = Array.isArray(value) ? value.findIndex((element) => matches(element)) : -1;
        if (index !== -1) note?.(path.text, index);
        return index !== -1;
      });
    },
  ],
  [
    "$not",
    (path, operand) => {
      if (!(operand instanceof RegExp) && !isOperators(operand))
        throw new TypeError("$not needs a pattern or operators");
      return not(compileCondition(path, operand));
    },
  ],
]);

const THE_VALUE = new Path("");

/** Elements are tested themselves when the conditions are operators, by their fields otherwise. */
export function compileElement(conditions: Fields): (element: unknown) => boolean {
  if (Object.keys(conditions).some((name) => operators.has(name)))
    return compileCondition(THE_VALUE, conditions);
  const condition = compileFields(conditions);
  return (element) => isFields(element) && condition(element);
}

/** The first key tells: a free object that is compared as a whole may hold keys with "$" further on. */
export const isOperators = (condition: unknown): condition is Fields =>
  isFields(condition) && Boolean(Object.keys(condition)[0]?.startsWith("$"));

function compileCondition(path: Path, condition: unknown): Condition {
  if (!isOperators(condition)) return some(path, equalTest(condition));
  return all(
    Object.entries(condition).map(([name, operand]) => {
      const operator = operators.get(name);
      if (!operator) throw new TypeError(`Unknown operator "${name}" in the conditions of "${path.text}"`);
      return operator(path, operand, condition);
    }),
  );
}

function compileAlternatives(operator: string, selectors: unknown): readonly Condition[] {
  const conditions = listFor(operator, selectors).map((selector) => {
    if (!isFields(selector)) throw new TypeError(`${operator} needs a list of selectors`);
    return compileFields(selector);
  });
  if (conditions.length === 0) throw new TypeError(`${operator} needs at least one selector`);
  return conditions;
}

const combinations = new Map<string, (operand: unknown) => Condition>([
  ["$and", (operand) => all(compileAlternatives("$and", operand))],
  ["$or", (operand) => any(compileAlternatives("$or", operand))],
  ["$nor", (operand) => not(any(compileAlternatives("$nor", operand)))],
  ["$expr", compileStoredPattern],
]);

function compileFields(selector: Fields): Condition {
  return all(
    Object.entries(selector).map(([name, condition]) => {
      if (!name.startsWith("$")) return compileCondition(new Path(name), condition);
      const combination = combinations.get(name);
      if (!combination) throw new TypeError(`Unknown operator "${name}" in a selector`);
      return combination(condition);
    }),
  );
}

/** Stored patterns by their text; null for those that are broken. */
const storedPatterns = new Map<string, RegExp | null>();
const KEPT_PATTERNS = 1000;

function storedPattern(text: string): RegExp | null {
  let pattern = storedPatterns.get(text);
  if (pattern === undefined) {
    try {
      pattern = new RegExp(text);
    } catch {
      pattern = null;
    }
    if (storedPatterns.size >= KEPT_PATTERNS) storedPatterns.clear();
    storedPatterns.set(text, pattern);
  }
  return pattern;
}

/**
 * The one expression that selectors know: a given text is tested against the pattern that a document holds,
 * `{$expr: {$regexMatch: {input: {$literal: "/people/7"}, regex: "$regexRoute"}}}`.
 * Without a pattern, or with a broken one, the document does not match.
 */
function compileStoredPattern(expression: unknown): Condition {
  const match = isFields(expression) ? expression["$regexMatch"] : undefined;
  const { input, regex } = isFields(match) ? match : {};
  const text = isFields(input) ? input["$literal"] : undefined;
  if (typeof text !== "string" || typeof regex !== "string" || !regex.startsWith("$"))
    throw new TypeError("$expr can only test a literal text against a pattern in a field");
  const path = new Path(regex.slice(1));
  return (document) => {
    const pattern = valueAt(document, path);
    return typeof pattern === "string" && (storedPattern(pattern)?.test(text) ?? false);
  };
}

const NO_MATCH: Match = { matches: false };

/** Few ask for the positions, so they are looked for when somebody does. */
class Found implements Match {
  readonly matches = true;

  constructor(
    readonly condition: Condition,
    readonly document: Fields,
  ) {}

  get positions(): Positions {
    const positions = new Map<string, number>();
    this.condition(this.document, (list, index) => positions.set(list, index));
    return positions;
  }
}

/** An unknown operator is an error at once. Nothing in a selector ever runs as code. */
export function compileSelector(selector: Selector): (document: Fields) => Match {
  const condition = compileFields(selector);
  return (document) => (condition(document) ? new Found(condition, document) : NO_MATCH);
}

export const matches = (selector: Selector, document: Fields): boolean =>
  compileSelector(selector)(document).matches;
