/*
 * Carries out aggregation pipelines over rows in memory, as a chain of functions that take rows
 * and answer rows. `plan` comes first: it moves matches forward and cuts off a leading one as the
 * selector for the collection. The rows found with it go to `aggregate` with the remaining stages,
 * and `run` finds the function for each by its name. A context travels along with the function
 * that asks other collections and the variables in force. Joins plan and run their inner pipelines
 * in the same way, with variables of their own added.
 */
import { type Scope, compileExpression, sum } from "korvessa-platform/documents/expression";
import { fieldChooser } from "korvessa-platform/documents/fields";
import { setAt } from "korvessa-platform/documents/modifier";
import { pluck } from "korvessa-platform/documents/path";
import { compileSelector } from "korvessa-platform/documents/selector";
import { compileSort } from "korvessa-platform/documents/sort";
import type { Selector, SortFields } from "korvessa-platform/documents/types";
import { compareValues, equalValues } from "korvessa-platform/documents/values";
import { type Fields, isFields, stringify } from "korvessa-platform/ejson";

/** Asks a collection by its name, so that joins can use its indexes. */
export type From = (collection: string, selector: Selector) => readonly Fields[];

/** Each stage is an object of one operator. */
export type Pipeline = readonly Selector[];

/**
 * `from` stays the same through a whole aggregation, while `variables` starts empty and grows with
 * each `$lookup` that a pipeline is nested in.
 */
type Context = Readonly<{ from: From; variables: Fields }>;
type Rows = readonly Fields[];
type Stage = (rows: Rows, operand: unknown, context: Context) => Rows;

function fieldsFor(stage: string, operand: unknown): Fields {
  if (!isFields(operand)) throw new TypeError(`${stage} needs fields`);
  return operand;
}

function textFor(name: string, value: unknown): string {
  if (typeof value !== "string") throw new TypeError(`"${name}" needs a text`);
  return value;
}

/**
 * Takes off one leading sign, so "$meeting.filesIds" and "meeting.filesIds" name the same path.
 */
const fieldName = (path: string): string => path.replace(/^\$/, "");

const scopeOf = (document: Fields, { variables }: Context): Scope => ({ document, variables });

/** All values at a path: those of a list one by one, and null where there is none. */
function valuesAt(row: Fields, path: string): readonly unknown[] {
  const value = pluck(row, path.split("."));
  // An empty list gives no values, so its row joins nothing, while an absent field counts as null
  // and is looked for as such. Lists within the list are opened one level: [["f1"], ["f2"]] gives
  // "f1" and "f2".
  return Array.isArray(value) ? value.flat() : [value ?? null];
}

/**
 * Beside what every selector knows, a match may hold an expression over the row and the variables of a join.
 */
function match(rows: Rows, operand: unknown, context: Context): Rows {
  const { $expr, ...conditions } = fieldsFor("$match", operand);
  // An expression with `$regexMatch` at its top is left to the selector. Others are compiled here,
  // since they may need the variables, which a selector is not given.
  const isForSelector = isFields($expr) && "$regexMatch" in $expr;
  const matches = compileSelector(isForSelector ? { ...conditions, $expr } : conditions);
  const holds = $expr === undefined || isForSelector ? () => true : compileExpression($expr);
  // The expression is evaluated just for rows that pass the conditions. Its value need not be a
  // boolean: 0, null and an empty text drop the row.
  return rows.filter((row) => matches(row).matches && Boolean(holds(scopeOf(row, context))));
}

function addFields(rows: Rows, operand: unknown, context: Context): Rows {
  const fields = Object.entries(fieldsFor("$addFields", operand)).map(
    ([path, expression]) => [path, compileExpression(expression)] as const,
  );
  // Every expression reads the row as it came in, not what the entries before it have made. With {
  // a: 1, b: "$a" }, `b` gets the former `a`.
  return rows.map((row) =>
    fields.reduce((changed, [path, value]) => setAt(changed, path, value(scopeOf(row, context))), row),
  );
}

/** Names the fields that stay (1), that go (0), or that are computed. */
function project(rows: Rows, operand: unknown, context: Context): Rows {
  const entries = Object.entries(fieldsFor("$project", operand));
  const isNamed = (choice: unknown) => choice === 1 || choice === true;
  const isLeftOut = (choice: unknown) => choice === 0 || choice === false;
  const others = entries.filter(([path]) => path !== "_id");
  // `_id` has no say in whether fields are named or left out, because it may be dropped beside
  // named ones, as in { personId: 1, _id: 0 }.
  if (others.length > 0 && others.every(([, choice]) => isLeftOut(choice)))
    return rows.map(
      fieldChooser(
        entries.filter(([, choice]) => isLeftOut(choice)).map(([path]) => path),
        false,
      ),
    );
  const named = entries.filter(([, choice]) => isNamed(choice)).map(([path]) => path);
  // `_id` stays unless the stage mentions it.
  if (!entries.some(([path]) => path === "_id")) named.push("_id");
  const computed = entries.filter(([, choice]) => !isNamed(choice) && !isLeftOut(choice));
  const values = computed.map(([path, expression]) => [path, compileExpression(expression)] as const);
  const choose = fieldChooser(named, true);
  // Values are computed from the whole row and set into the chosen part, so a field can be made
  // from one that does not stay, such as `file` from "$meeting.filesIds".
  return rows.map((row) =>
    values.reduce((made, [path, value]) => setAt(made, path, value(scopeOf(row, context))), choose(row)),
  );
}

/**
 * Makes a row for each element of a list: `filesIds` of ["f1", "f2"] gives two rows, with "f1" and
 * with "f2". A single value that is no list leaves its row as it is. Rows with an empty list, null
 * or nothing there fall away unless they are to be preserved.
 */
function unwind(rows: Rows, operand: unknown): Rows {
  const { path, preserveNullAndEmptyArrays } = isFields(operand) ? operand : { path: operand };
  const name = fieldName(textFor("$unwind", path));
  return rows.flatMap((row): Rows => {
    const value = pluck(row, name.split("."));
    if (Array.isArray(value) && value.length > 0) return value.map((element) => setAt(row, name, element));
    if (value !== undefined && value !== null && !Array.isArray(value)) return [row];
    if (!preserveNullAndEmptyArrays) return [];
    // A preserved null stays null, but an empty list gives way to undefined, so that later stages
    // find no list where they expect an element.
    return [value === null ? row : setAt(row, name, undefined)];
  });
}

/** Finds rows by the values at a path, asking the collection once for all of them. */
class Join {
  /**
   * Rows by the text of a value that they hold at the path. A row with a list stands under each of
   * its elements.
   */
  readonly #found = new Map<string, Fields[]>();

  constructor(from: From, collection: string, path: string, values: readonly unknown[]) {
    // Values are told apart by their text, so equal ones from many rows are asked for once.
    const wanted = new Map(values.map((value) => [stringify(value), value]));
    // Without values there is nothing to find, and the collection is not asked.
    if (wanted.size === 0) return;
    for (const row of from(collection, { [path]: { $in: [...wanted.values()] } })) {
      // The set keeps a row whose list repeats a value from being entered twice under it.
      for (const key of new Set(valuesAt(row, path).map(stringify))) {
        const rows = this.#found.get(key);
        if (rows) rows.push(row);
        else this.#found.set(key, [row]);
      }
    }
  }

  rowsFor(values: readonly unknown[]): Rows {
    // A row that several of the values lead to is the same object under each of them, so the set
    // lists it once. The order follows the values first, then the collection's answer.
    return [...new Set(values.flatMap((value) => this.#found.get(stringify(value)) ?? []))];
  }
}

/** Joins by equal fields, by a pipeline that may use variables of the row, or by both. */
function lookup(rows: Rows, operand: unknown, context: Context): Rows {
  const options = fieldsFor("$lookup", operand);
  const { localField, foreignField, pipeline = [] } = options;
  const [collection, as] = [textFor("from", options["from"]), textFor("as", options["as"])];
  if (!isPipeline(pipeline)) throw new TypeError("The pipeline of $lookup needs a list of stages");
  const { selector, stages } = plan(pipeline);
  const variables = compileExpression(options["let"] ?? {});

  let joined: (row: Fields) => Rows;
  if (localField === undefined) {
    // Without a local field the inner selector goes to the collection itself, once, and all rows
    // share the answer.
    const all = context.from(collection, selector);
    joined = () => all;
  } else {
    const path = textFor("localField", localField);
    const values = rows.flatMap((row) => valuesAt(row, path));
    const join = new Join(context.from, collection, textFor("foreignField", foreignField), values);
    // Here the collection was asked by the joined values alone, so the selector that `plan` cut
    // off the inner pipeline must still be applied to what was found.
    const matches = compileSelector(selector);
    joined = (row) => join.rowsFor(valuesAt(row, path)).filter((found) => matches(found).matches);
  }
  return rows.map((row) => {
    const own = variables(scopeOf(row, context));
    // A variable of this join hides one of the same name from an outer join; the others remain
    // visible further in.
    const inner = { ...context, variables: { ...context.variables, ...(isFields(own) ? own : {}) } };
    // The inner stages run anew for each row, because the variables differ: `community` is "c" for
    // "m1" and "d" for "m3". A join nested in them can therefore ask its collection once per row.
    return setAt(row, as, run(joined(row), stages, inner));
  });
}

/** Follows a relation from row to row, however far it leads. Each row that it reaches is listed once. */
function graphLookup(rows: Rows, operand: unknown, context: Context): Rows {
  const options = fieldsFor("$graphLookup", operand);
  const text = (name: string) => textFor(name, options[name]);
  const [collection, as] = [text("from"), text("as")];
  const [fromField, toField] = [text("connectFromField"), text("connectToField")];
  const startWith = compileExpression(options["startWith"]);
  return rows.map((row) => {
    // Keeps the rows in the order of their discovery, and also ends circles: a row already reached
    // does not lead any further. The row that the search starts from is not entered, so a circle
    // back to it lists it too.
    const reached = new Map<unknown, Fields>();
    const start = startWith(scopeOf(row, context));
    let values: readonly unknown[] = Array.isArray(start) ? start : [start ?? null];
    // Each round asks for the rows next to those the last round found. From "x" it finds "row",
    // from "row" it finds "root", and from "root" nothing new, which leaves no values and ends the
    // loop.
    while (values.length > 0) {
      const next = context
        .from(collection, { [toField]: { $in: values } })
        .filter((found) => !reached.has(found["_id"]));
      for (const found of next) reached.set(found["_id"], found);
      values = next.flatMap((found) => valuesAt(found, fromField));
    }
    return setAt(row, as, [...reached.values()]);
  });
}

type Accumulate = (values: readonly unknown[]) => unknown;

/**
 * Sorts the wanted end to the front and takes it: of 3 and 4, direction 1 gives 4 and -1 gives 3.
 * Absent values and null do not compete; if nothing else is there, the answer is null.
 */
const extreme =
  (direction: 1 | -1): Accumulate =>
  (values) =>
    values
      .filter((value) => value !== undefined && value !== null)
      .toSorted((one, other) => compareValues(other, one) * direction)[0] ?? null;

/**
 * Each function gets one value per row of the group, undefined where the row has none. `$first`
 * and `$last` answer null for such a row instead of looking at its neighbour, and `$push` leaves
 * it out but keeps null. `$addToSet` keeps the first of equal values, and compares each with those
 * before it, which grows costly in large groups.
 */
const accumulators = new Map<string, Accumulate>([
  ["$sum", sum],
  ["$first", (values) => values[0] ?? null],
  ["$last", (values) => values.at(-1) ?? null],
  ["$push", (values) => values.filter((value) => value !== undefined)],
  [
    "$addToSet",
    (values) =>
      values.filter(
        (value, index) =>
          value !== undefined && values.findIndex((other) => equalValues(other, value)) === index,
      ),
  ],
  ["$max", extreme(1)],
  ["$min", extreme(-1)],
]);

function group(rows: Rows, operand: unknown, context: Context): Rows {
  const { _id, ...fields } = fieldsFor("$group", operand);
  const keyOf = compileExpression(_id);
  const groups = new Map<string, { _id: unknown; scopes: Scope[] }>();
  for (const row of rows) {
    const scope = scopeOf(row, context);
    // Rows without a key share the group of those whose key is null.
    const key = keyOf(scope) ?? null;
    // Keys may be objects, such as { person: "p" }, which a map would tell apart by identity;
    // their text brings equal ones together. The map also keeps groups in the order of their first
    // rows.
    const text = stringify(key);
    const present = groups.get(text);
    if (present) present.scopes.push(scope);
    else groups.set(text, { _id: key, scopes: [scope] });
  }
  // Operators are looked up and compiled once for all groups, so an unknown one is refused even
  // when there are no rows.
  const computed = Object.entries(fields).map(([field, accumulation]) => {
    const [name = "", expression] = Object.entries(fieldsFor(field, accumulation))[0] ?? [];
    const accumulate = accumulators.get(name);
    if (!accumulate) throw new TypeError(`Unknown operator "${name}" in $group`);
    return { field, accumulate, evaluate: compileExpression(expression) };
  });
  return [...groups.values()].map(({ _id: key, scopes }) => ({
    _id: key,
    ...Object.fromEntries(
      computed.map(({ field, accumulate, evaluate }) => [field, accumulate(scopes.map(evaluate))]),
    ),
  }));
}

/**
 * Zero is a number like others here: `$limit` of 0 leaves no rows, whereas in a table's query it
 * means all.
 */
function count(operand: unknown): number {
  if (!Number.isInteger(operand) || Number(operand) < 0)
    throw new TypeError("$skip and $limit need a whole number");
  return Number(operand);
}

const isSort = (operand: unknown): operand is SortFields => isFields(operand);

function sort(rows: Rows, operand: unknown): Rows {
  if (!isSort(operand)) throw new TypeError("$sort needs fields");
  // Rows that compare as equal keep their order, and the rows given are not rearranged, since
  // `toSorted` makes a new list.
  return rows.toSorted(compileSort(operand));
}

/**
 * What is not in this map cannot run. `$count` answers one row even when none came in, with 0 in
 * the named field.
 */
const stages = new Map<string, Stage>([
  ["$match", match],
  ["$addFields", addFields],
  ["$project", project],
  ["$unwind", unwind],
  ["$lookup", lookup],
  ["$graphLookup", graphLookup],
  ["$group", group],
  ["$sort", sort],
  ["$skip", (rows, operand) => rows.slice(count(operand))],
  ["$limit", (rows, operand) => rows.slice(0, count(operand))],
  ["$count", (rows, operand) => [{ [textFor("$count", operand)]: rows.length }]],
]);

const isPipeline = (value: unknown): value is Pipeline => Array.isArray(value) && value.every(isFields);

function run(rows: Rows, pipeline: Pipeline, context: Context): Rows {
  return pipeline.reduce((current, entry) => {
    const [name = "", operand] = Object.entries(entry)[0] ?? [];
    // An entry must hold exactly one operator; an empty one gets the name "" and is refused as
    // well. The check comes when the stage is reached, after those before it have run.
    const stage = stages.get(name);
    if (!stage || Object.keys(entry).length > 1)
      throw new TypeError(`Unknown stage "${name}" in an aggregation`);
    return stage(current, operand, context);
  }, rows);
}

/** The first names of all fields that a selector looks at, or nothing when it holds an expression. */
function fieldsIn(selector: Fields): readonly string[] | undefined {
  const names: string[] = [];
  for (const [name, condition] of Object.entries(selector)) {
    if (!name.startsWith("$")) names.push(name.split(".")[0] ?? "");
    else if (!Array.isArray(condition)) return undefined;
    else {
      for (const part of condition) {
        const inner = isFields(part) ? fieldsIn(part) : undefined;
        if (!inner) return undefined;
        names.push(...inner);
      }
    }
  }
  return names;
}

/** The one field that a stage adds or takes apart while it leaves all others of a row as they are. */
function fieldMadeBy(stage: Selector): string | undefined {
  const { $lookup, $graphLookup, $unwind } = stage;
  const operand = $lookup ?? $graphLookup;
  const path = isFields(operand) ? operand["as"] : isFields($unwind) ? $unwind["path"] : $unwind;
  return typeof path === "string" ? fieldName(path).split(".")[0] : undefined;
}

/** Moves each match before the joins that it does not depend on: nothing is joined for rows that fall away. */
function matchEarly(pipeline: Pipeline): Pipeline {
  const ordered: Selector[] = [];
  for (const stage of pipeline) {
    const { $match } = stage;
    const names = isFields($match) ? fieldsIn($match) : undefined;
    let place = ordered.length;
    // Steps back over one stage at a time. A match stops behind an earlier match too, so matches
    // keep their order among themselves.
    while (names && place > 0) {
      const made = fieldMadeBy(ordered[place - 1] ?? {});
      if (made === undefined || names.includes(made)) break;
      place--;
    }
    ordered.splice(place, 0, stage);
  }
  return ordered;
}

/**
 * Parts a pipeline into the selector with which its collection is asked, so that indexes serve it, and the
 * stages that remain for `aggregate`.
 */
export function plan(pipeline: Pipeline): Readonly<{ selector: Selector; stages: Pipeline }> {
  const ordered = matchEarly(pipeline);
  const first = ordered[0]?.["$match"];
  // A match with an expression remains a stage, because `from` takes no variables. Otherwise the
  // match is done by the collection and is dropped from the stages.
  return isFields(first) && fieldsIn(first)
    ? { selector: first, stages: ordered.slice(1) }
    : { selector: {}, stages: ordered };
}

/** Runs the stages over the rows. Neither these nor what `from` answers is changed; the result may share parts. */
export const aggregate = (rows: Rows, pipeline: Pipeline, from: From): Fields[] => [
  ...run(rows, pipeline, { from, variables: {} }),
];
