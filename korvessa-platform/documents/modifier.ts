/*
 * Applies modifiers to documents by building new objects, leaving the given one as it is. `modify`
 * splits a modifier into edits, checks that their paths do not overlap and applies them in turn,
 * each to the result of the one before. For each edit, `ElementChoice` turns placeholders in the
 * path into element numbers, and `changeAt` rebuilds the containers along the way. Identity
 * carries meaning throughout: getting the same object back says that nothing changed.
 * `documentForUpsert` runs these steps twice, first for what the selector equals and then for the
 * modifier.
 */
import { Path, fieldOf, isIndex, valueAt } from "korvessa-platform/documents/path";
import {
  type Positions,
  compileElement,
  compileSelector,
  isOperators,
} from "korvessa-platform/documents/selector";
import type { Document, Modifier, Selector } from "korvessa-platform/documents/types";
import { compareValues, equalValues, kindOf } from "korvessa-platform/documents/values";
import { type Fields, checkKey, clone, isFields } from "korvessa-platform/ejson";
import { randomId } from "korvessa-platform/random";

export type ModifyOptions = Readonly<{
  /** Which element "$" in a path stands for: what the selector's match says. */
  positions?: Positions | undefined;
  /** Whether the document is new, so that `$setOnInsert` counts. */
  isInsert?: boolean | undefined;
  /** Conditions for the elements that `$[name]` in a path stands for. */
  arrayFilters?: readonly Selector[] | undefined;
}>;

type Names = readonly string[];

/** Turns what stands at a path into what shall stand there: nothing when it answers `undefined`. */
type Change = (present: unknown) => unknown;

/** The list at a path, an empty one when there is none yet. */
function listIn(present: unknown): readonly unknown[] {
  // Only an absent value counts as an empty list; null is refused like any other value. The list
  // itself is returned, so whoever changes it copies it first.
  if (present === undefined) return [];
  if (!Array.isArray(present)) throw new TypeError("there is no list");
  return present;
}

const isEach = (operand: unknown): operand is Fields => isFields(operand) && "$each" in operand;

function eachOf(operand: unknown): readonly unknown[] {
  const elements = isEach(operand) ? operand["$each"] : [operand];
  if (!Array.isArray(elements)) throw new TypeError("$each needs a list");
  return clone(elements);
}

function push(operand: unknown): Change {
  const added = eachOf(operand);
  // Options count only beside `$each`. Without it the operand is itself the one value to add,
  // whatever fields it has.
  const { $each: _, $position, $slice, ...others } = isEach(operand) ? operand : {};
  const unknown = Object.keys(others)[0];
  if (unknown !== undefined) throw new TypeError(`$push does not know "${unknown}"`);
  return (present) => {
    const list = [...listIn(present)];
    // Without a position the values go to the end. A negative one counts from there: 9 at -1 in
    // [1, 2, 3] gives [1, 2, 9, 3].
    list.splice(typeof $position === "number" ? $position : list.length, 0, ...added);
    if (typeof $slice !== "number") return list;
    // Cuts after the insertion: pushing 3 onto [1, 2] with `$slice` -2 leaves [2, 3]. A slice of 0
    // empties the list.
    return $slice < 0 ? list.slice($slice) : list.slice(0, $slice);
  };
}

function addToSet(operand: unknown): Change {
  const added = eachOf(operand);
  return (present) => {
    const list = [...listIn(present)];
    // Compares with the growing list, so a value that `$each` holds twice is added once. The list
    // is a new one even when nothing was added, which counts as a change.
    for (const value of added) if (!list.some((element) => equalValues(element, value))) list.push(value);
    return list;
  };
}

/**
 * An absent list stays absent instead of becoming an empty one.
 */
const without =
  (isPulled: (element: unknown) => boolean): Change =>
  (present) =>
    present === undefined ? undefined : listIn(present).filter((element) => !isPulled(element));

function pullAll(operand: unknown): Change {
  if (!Array.isArray(operand)) throw new TypeError("$pullAll needs a list");
  return without((element) => operand.some((value) => equalValues(element, value)));
}

function inc(operand: unknown): Change {
  if (typeof operand !== "number") throw new TypeError("$inc needs a number");
  // The default stands in for an absent field only, so a null there is refused.
  return (present = 0) => {
    if (typeof present !== "number") throw new TypeError(`there is a ${kindOf(present)} instead of a number`);
    return present + operand;
  };
}

/**
 * The direction turns the comparison round: for `$min`, 3 against a present 5 compares below zero,
 * times -1 is above, and 3 is taken. On a tie the present value stays.
 */
const extreme =
  (direction: 1 | -1) =>
  (operand: unknown): Change =>
  (present) =>
    present === undefined || compareValues(operand, present) * direction > 0 ? clone(operand) : present;

/** An absent value changes nothing, just as when the modifier is sent and it falls away. */
const set = (operand: unknown): Change =>
  operand === undefined ? (present) => present : () => clone(operand);

/**
 * Each entry checks its operand first and returns the change to make. `$rename` is missing because
 * it involves two paths. `$setOnInsert` equals `$set` here; `modifyFields` skips it for documents
 * that are not new.
 */
const operators = new Map<string, (operand: unknown) => Change>([
  ["$set", set],
  ["$setOnInsert", set],
  ["$unset", () => () => undefined],
  ["$inc", inc],
  ["$min", extreme(-1)],
  ["$max", extreme(1)],
  ["$push", push],
  ["$addToSet", addToSet],
  [
    "$pull",
    (operand) =>
      without(isFields(operand) ? compileElement(operand) : (element) => equalValues(element, operand)),
  ],
  ["$pullAll", pullAll],
  [
    "$pop",
    (operand) => (present) =>
      present === undefined
        ? undefined
        : operand === -1
          ? listIn(present).slice(1)
          : listIn(present).slice(0, -1),
  ],
]);

/** A list grows by at most so many empty places when a path names an element far behind its end. */
const MAX_GAP = 1000;

function changeElement(list: readonly unknown[], name: string, names: Names, change: Change): unknown {
  if (!isIndex(name)) throw new TypeError(`a list has no field "${name}"`);
  const index = Number(name);
  if (index > list.length + MAX_GAP) throw new TypeError(`the list has only ${list.length} elements`);
  const value = changeAt(list[index], names, change);
  // Removing an element behind the end stops here too, so it adds no empty places.
  if (value === list[index]) return list;
  const changed = [...list];
  // Fills the gap with null: setting element 3 of [1] gives [1, null, null, value].
  while (changed.length < index) changed.push(null);
  // A removed element leaves null behind, so the numbers of those after it stay valid for further
  // paths.
  changed[index] = value ?? null;
  return changed;
}

/** The container with the change made at the path inside. What the change does not touch is shared. */
function changeAt(container: unknown, names: Names, change: Change): unknown {
  const [name, ...inner] = names;
  if (name === undefined) return change(container);
  if (Array.isArray(container)) return changeElement(container, name, inner, change);
  // A missing container is treated as empty fields, so setting "a.b" creates `a`. A number in the
  // path creates a field of that name, not a list.
  const fields = isFields(container) ? container : {};
  const present = fieldOf(fields, name);
  const value = changeAt(present, inner, change);
  // This comes before the check below, so removing "a.b" where `a` is 5 changes nothing, while
  // setting it is an error.
  if (value === present) return container;
  if (container !== undefined && !isFields(container))
    throw new TypeError(`there is a ${kindOf(container)} where "${name}" should be a field`);
  if (value !== undefined) return { ...fields, [name]: value };
  const { [name]: _, ...others } = fields;
  return others;
}

/** The fields with another value at a path. */
export function setAt(fields: Fields, path: string, value: unknown): Fields {
  const changed = changeAt(fields, path.split("."), () => value);
  return isFields(changed) ? changed : fields;
}

/** Says which elements of a list "$", "$[]" and "$[name]" in a path stand for. */
class ElementChoice {
  readonly #positions: Positions | undefined;
  readonly #filters: ReadonlyMap<string, (element: unknown) => boolean>;

  constructor({ positions, arrayFilters = [] }: ModifyOptions) {
    this.#positions = positions;
    this.#filters = new Map(
      arrayFilters.map((filter) => {
        // The filter `{ "x.a": 1 }` belongs to `$[x]`. Each element is wrapped as field `x`, so
        // that the filter can run as an ordinary selector.
        const name = Object.keys(filter)[0]?.split(".")[0];
        if (!name || name.startsWith("$"))
          throw new TypeError("An array filter begins with the name of its elements");
        const condition = compileSelector(filter);
        return [name, (element) => condition({ [name]: element }).matches];
      }),
    );
  }

  /** The path once for each chosen element. `passed` is the way so far, without the numbers of elements. */
  *resolve(value: unknown, names: Names, passed: Names = []): Generator<Names> {
    // For "rows.$[].n" and two rows this yields rows, 0, n and then rows, 1, n.
    const [name, ...inner] = names;
    if (name === undefined) {
      yield [];
      return;
    }
    const isChoice = name.startsWith("$");
    for (const step of isChoice ? this.#choose(name, value, passed) : [name]) {
      const inside = Array.isArray(value) || isFields(value) ? Reflect.get(value, step) : undefined;
      // Numbers chosen by a placeholder are left out of `passed`, because positions are looked up
      // by the plain path of the list.
      for (const rest of this.resolve(inside, inner, isChoice ? passed : [...passed, name]))
        yield [step, ...rest];
    }
  }

  #choose(name: string, value: unknown, passed: Names): readonly string[] {
    if (name === "$") {
      const position = this.#positions?.get(passed.join("."));
      if (position === undefined) throw new TypeError("the selector matched no element of the list");
      return [String(position)];
    }
    // "$[]" captures an empty name and takes every element, "$[x]" takes those that pass the
    // filter `x`. Any other name with a leading "$" is refused.
    const filterName = /^\$\[(.*)\]$/.exec(name)?.[1];
    if (filterName === undefined) throw new TypeError(`"${name}" is no name of a field`);
    const filter = filterName === "" ? () => true : this.#filters.get(filterName);
    if (!filter) throw new TypeError(`there is no array filter "${filterName}"`);
    // An absent list has no elements, so no path comes out and the edit changes nothing.
    return [...listIn(value).entries()]
      .filter(([, element]) => filter(element))
      .map(([index]) => String(index));
  }
}

/** Two changes of one field, or of a field and one inside it, would depend on their order. */
function checkPaths(paths: readonly string[]): void {
  const all = new Set(paths);
  for (const [index, path] of paths.entries()) {
    const names = path.split(".");
    if (names.includes("")) throw new TypeError(`"${path}" is no path to a field`);
    names.forEach(checkKey);
    // Looks for each shorter beginning of the path among all paths: beside "a", the path "a.b" is
    // refused whatever their order.
    const isInside = names.some((_, depth) => depth > 0 && all.has(names.slice(0, depth).join(".")));
    if (isInside || paths.indexOf(path) < index)
      throw new TypeError(`A modifier changes "${path}" twice or together with a field around it`);
  }
}

function changeField(fields: Fields, path: string, change: Change, elements: ElementChoice): Fields {
  const names = path.split(".");
  // All paths are resolved against the fields as they were before this edit. That holds while they
  // are applied, since removing an element does not move the others.
  const resolved = path.includes("$") ? [...elements.resolve(fields, names)] : [names];
  return resolved.reduce<Fields>((changed, concrete) => {
    const next = changeAt(changed, concrete, change);
    return isFields(next) ? next : changed;
  }, fields);
}

function rename(fields: Fields, from: string, to: unknown, elements: ElementChoice): Fields {
  if (typeof to !== "string") throw new TypeError("the new name must be a text");
  // The check in `modifyFields` sees just the old names, so the pair is checked here.
  checkPaths([from, to]);
  // This reads through no list, so a source inside one counts as absent and nothing is renamed.
  const value = valueAt(fields, new Path(from));
  if (value === undefined) return fields;
  const removed = changeField(fields, from, () => undefined, elements);
  return changeField(removed, to, () => value, elements);
}

type Edit = Readonly<{ operator: string; path: string; operand: unknown }>;

function editsOf(modifier: Modifier): readonly Edit[] {
  return Object.entries(modifier).flatMap(([operator, paths]): readonly Edit[] => {
    if (!operators.has(operator) && operator !== "$rename")
      throw new TypeError(`Unknown operator "${operator}" in a modifier`);
    if (paths === undefined) return [];
    if (!isFields(paths)) throw new TypeError(`${operator} needs fields`);
    return Object.entries(paths).map(([path, operand]) => ({ operator, path, operand }));
  });
}

function modifyFields(fields: Fields, modifier: Modifier, options: ModifyOptions): Fields {
  const edits = editsOf(modifier);
  // Covers all operators together, including a `$setOnInsert` that is skipped later.
  checkPaths(edits.map(({ path }) => path));
  const elements = new ElementChoice(options);
  let changed = fields;
  for (const { operator, path, operand } of edits) {
    if (operator === "$setOnInsert" && !options.isInsert) continue;
    // Only `$rename` has no entry, as `editsOf` has refused unknown operators.
    const makeChange = operators.get(operator);
    try {
      changed = makeChange
        ? changeField(changed, path, makeChange(operand), elements)
        : rename(changed, path, operand, elements);
    } catch (error) {
      const reason = error instanceof Error ? error.message : String(error);
      throw new TypeError(`${operator} cannot change "${path}": ${reason}`, { cause: error });
    }
  }
  return changed;
}

/**
 * The document as the modifier makes it: the same object when nothing changes, else a new one that shares with
 * the document what stayed the same.
 */
export function modify(document: Document, modifier: Modifier, options: ModifyOptions = {}): Document {
  const changed = modifyFields(document, modifier, options);
  if (changed === document) return document;
  // Also catches an id that was removed. Setting the same id again is allowed.
  if (changed["_id"] !== document._id) throw new TypeError("The id of a document cannot change");
  return { ...changed, _id: document._id };
}

/** What a selector says about each document that it finds: the fields that equal something. */
function* equalFields(selector: Selector): Generator<readonly [string, unknown]> {
  for (const [name, condition] of Object.entries(selector)) {
    // Only `$and` is followed, since all its parts hold; the branches of an `$or` say nothing
    // certain.
    if (name === "$and" && Array.isArray(condition)) for (const part of condition) yield* equalFields(part);
    if (name.startsWith("$") || condition === undefined || condition instanceof RegExp) continue;
    // `{ a: 1 }` and `{ a: { $eq: 1 } }` both give `a` as 1, while `{ a: { $gt: 1 } }` gives
    // nothing.
    if (!isOperators(condition)) yield [name, condition];
    else if ("$eq" in condition) yield [name, condition["$eq"]];
  }
}

/** The document that an upsert inserts when the selector finds none. */
export function documentForUpsert(selector: Selector, modifier: Modifier, newId = randomId): Document {
  // Going through `$set` turns a dotted name such as "a.b" into nested fields.
  const known = modifyFields({}, { $set: Object.fromEntries(equalFields(selector)) }, {});
  // The modifier may still set the id here, as the check in `modify` does not apply. A new id is
  // made only when neither gave one.
  const { _id = newId(), ...fields } = modifyFields(known, modifier, { isInsert: true });
  if (typeof _id !== "string" || _id === "") throw new TypeError("An id must be a text");
  return { _id, ...fields };
}
