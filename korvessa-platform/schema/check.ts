/*
 * Compares a document or modifier with a compiled shape and lists what is wrong. The whole walk
 * happens in the constructor, so `errors` is complete as soon as a `Check` exists. A modifier is
 * split into operators and then into lines by `#modifier` and `#line`; a document goes straight to
 * `#fields`. Both lead to `#field` and `#kind`, which call each other again for lists and objects
 * inside. `errors` is the shared state: `#report` adds to it, and `#field` swaps it while it tries
 * several types.
 */
import type { FieldError } from "korvessa-platform/errors";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { findNode, isOfKind, itemOf } from "korvessa-platform/schema/clean";
import type { FieldNode, Kind, Shape } from "korvessa-platform/schema/compile";
import type { CheckOptions, FieldContext, FieldOptions, Given } from "korvessa-platform/schema/schema";
import { ADDING, eachOf, Write } from "korvessa-platform/schema/write";

/** What these take out of a list needs no check. */
const TAKING: ReadonlySet<string> = new Set(["$pull", "$pullAll", "$pop"]);

/** These leave the field without a value. */
const LEAVING: ReadonlySet<string> = new Set(["$unset", "$rename"]);

/** After so many faults nobody reads on: the rest of a value that was made to be wrong is not looked at. */
const MOST_FAULTS = 100;

type Fault = Readonly<{ type: string; [extra: string]: unknown }>;

/** Where the check stands: in what, under which path (with its last point), and inside which schema's path. */
type Where = Readonly<{ holder: Fields | unknown[]; path: string; operator: string | null; base: string }>;

const hasValue = ({ value }: Given): boolean => value !== undefined && value !== null;
/**
 * `Number` turns dates into milliseconds, so numbers and dates compare alike. What gives NaN is
 * never later, so "abc" as a value breaks no order.
 */
const isLater = (one: unknown, other: unknown): boolean => Number(one) > Number(other);

function faultOfText(value: string, { min, max, regEx }: FieldOptions): Fault | undefined {
  if (typeof max === "number" && value.length > max) return { type: "maxString", max };
  if (typeof min === "number" && value.length < min) return { type: "minString", min };
  if (!regEx) return undefined;
  const patterns = regEx instanceof RegExp ? [regEx] : regEx;
  const failed = patterns.find((pattern) => !pattern.test(value));
  return failed && { type: "regEx", regExp: String(failed) };
}

function faultOfNumber(value: number, { min, max }: FieldOptions, isWhole: boolean, isAdded: boolean) {
  // With `$inc` the value is an amount to add and not the result, so limits say nothing about it:
  // with max 50, adding 60 passes here, while 1.5 is still refused for an Integer.
  if (!isAdded && max !== undefined && isLater(value, max)) return { type: "maxNumber", max };
  if (!isAdded && min !== undefined && isLater(min, value)) return { type: "minNumber", min };
  return isWhole && !Number.isInteger(value) ? { type: "noDecimal" } : undefined;
}

function faultOfDate(value: Date, { min, max }: FieldOptions): Fault | undefined {
  // This comes first because the time of such a date is NaN, and no comparison with a limit would
  // refuse it.
  if (Number.isNaN(value.getTime())) return { type: "badDate" };
  if (min !== undefined && isLater(min, value)) return { type: "minDate", min };
  return max !== undefined && isLater(value, max) ? { type: "maxDate", max } : undefined;
}

function faultOfList(
  { length }: readonly unknown[],
  { minCount, maxCount }: FieldOptions,
): Fault | undefined {
  if (minCount !== undefined && length < minCount) return { type: "minCount", minCount };
  return maxCount !== undefined && length > maxCount ? { type: "maxCount", maxCount } : undefined;
}

function faultOfValue(kind: Kind, options: FieldOptions, value: unknown, operator: string | null) {
  if (!isOfKind(kind, value)) return { type: "expectedType", dataType: kind.name };
  if (typeof value === "string") return faultOfText(value, options);
  if (typeof value === "number")
    return faultOfNumber(value, options, kind.name === "Integer", operator === "$inc");
  if (value instanceof Date) return faultOfDate(value, options);
  return Array.isArray(value) ? faultOfList(value, options) : undefined;
}

/** The rules that see the fields around; what they need of them is read only now. */
function faultByRules(options: FieldOptions, context: FieldContext): Fault | undefined {
  const { exclusiveWith = [], mustComeAfter, custom = [] } = options;
  // A field without a value, null included, cannot clash with its siblings; custom rules run even
  // then.
  if (hasValue(context)) {
    if (exclusiveWith.some((name) => hasValue(context.sibling(name)))) return { type: "notAllowed" };
    if (mustComeAfter !== undefined) {
      const start = context.sibling(mustComeAfter);
      if (hasValue(start) && isLater(start.value, context.value)) return { type: "startAtAfterEndsAt" };
    }
  }
  for (const rule of typeof custom === "function" ? [custom] : custom) {
    const type = rule(context);
    if (type !== undefined) return { type };
  }
  return undefined;
}

/** One pass over a value: `errors` says what is wrong with it, at most once for each field. */
export class Check {
  errors: FieldError[] = [];
  readonly #write: Write;
  readonly #options: CheckOptions;

  constructor(shape: Shape, value: object, options: CheckOptions) {
    const { modifier = false, upsert = false, write } = options;
    const fields: Fields = isFields(value) ? value : {};
    this.#options = options;
    // For a document the walk goes on with an empty object, so missing required fields are
    // reported besides this error with the empty name.
    if (fields !== value) this.#report("", value, { type: "expectedType", dataType: "Object" });
    // Needed before the walk starts, since `#context` and the upsert part of `#modifier` ask it.
    this.#write = new Write(fields, modifier, upsert ? "upsert" : write);
    if (modifier) this.#modifier(shape, fields, upsert);
    else this.#fields(shape, { holder: fields, path: "", operator: null, base: "" });
    // Asking for "home" keeps "home" and "home.zip" but not "homes". Filtering comes last, so the
    // walk must not stop early: an asked field could stand behind the first hundred errors.
    const { keys } = options;
    if (keys)
      this.errors = this.errors.filter(({ name }) =>
        keys.some((key) => name === key || name.startsWith(`${key}.`)),
      );
  }

  /** Who asks about single fields wants to hear of them, wherever they stand. */
  get #isEnough(): boolean {
    return this.errors.length >= MOST_FAULTS && !this.#options.keys;
  }

  #report(name: string, value: unknown, fault: Fault): void {
    if (!this.errors.some((error) => error.name === name)) this.errors.push({ name, value, ...fault });
  }

  #modifier(shape: Shape, modifier: Fields, isUpsert: boolean): void {
    for (const [operator, operands] of Object.entries(modifier)) {
      if (!operator.startsWith("$"))
        throw new TypeError(`A modifier has operators, not fields like "${operator}"`);
      if (!isFields(operands) || TAKING.has(operator)) continue;
      for (const key of Object.keys(operands))
        if (!this.#isEnough) this.#line(shape, operator, operands, key);
    }
    if (!isUpsert) return;
    // An upsert may create the document, so fields that no operator reaches are checked as
    // missing. `$set` as the operator keeps them from counting as fields that are being removed.
    for (const [name, node] of shape.fields)
      if (!this.#write.places([name]).some(({ holder }) => holder))
        this.#field(node, name, undefined, { holder: {}, path: "", operator: "$set", base: "" });
  }

  #line(shape: Shape, operator: string, operands: Fields, key: string): void {
    const node = findNode(shape, key.split("."));
    const operand = operands[key];
    if (!node) {
      if (operator !== "$unset") this.#report(key, operand, { type: "keyNotInSchema" });
      return;
    }
    // The new name must be in the schema too, and the error carries that name: renaming "a" to an
    // unknown "b" reports "b".
    if (operator === "$rename" && !(typeof operand === "string" && findNode(shape, operand.split("."))))
      this.#report(String(operand), null, { type: "keyNotInSchema" });
    if (ADDING.has(operator)) this.#added(node, operator, operand, key);
    else {
      // Unset or renamed fields are checked as if they were missing, so unsetting a required field
      // gives "required".
      const value = LEAVING.has(operator) ? undefined : operand;
      this.#field(node, key, value, { holder: operands, path: "", operator, base: "" });
    }
  }

  #added(node: FieldNode, operator: string, operand: unknown, key: string): void {
    const item = itemOf(node);
    if (!item) {
      this.#report(key, operand, { type: "expectedType", dataType: "Array" });
      return;
    }
    // A single operand is checked like a list of one, so pushing "long" where elements may have
    // three characters reports "tags.0". The `maxCount` of the list is not looked at, as the
    // stored length is not known here.
    const holder = eachOf(operand) ?? [operand];
    const where = { holder, path: `${key}.`, operator, base: "" };
    for (const [index, element] of holder.entries())
      if (!this.#isEnough) this.#field(item, String(index), element, where);
  }

  #fields(shape: Shape, where: Where & { holder: Fields }): void {
    if (shape.isFree) return;
    const { holder, path } = where;
    for (const name of Object.keys(holder)) {
      if (this.#isEnough) return;
      const node = shape.fields.get(name);
      const value = holder[name];
      if (node) this.#field(node, name, value, where);
      else if (value !== undefined) this.#report(path + name, value, { type: "keyNotInSchema" });
    }
    // Fields that are present with undefined were checked above; `hasOwn` keeps them from being
    // checked twice.
    for (const [name, node] of shape.demanding)
      if (!Object.hasOwn(holder, name)) this.#field(node, name, undefined, where);
  }

  /** A field of several types is right when one of them is; else the errors of the last one count. */
  #field(node: FieldNode, name: string, value: unknown, where: Where): void {
    const { kinds } = node;
    if (kinds.length === 1) {
      this.#kind(node, kinds[0], name, value, where);
      return;
    }
    const before = this.errors;
    let failed: FieldError[] = [];
    // Each type starts with an empty list, so its own errors can be told from earlier ones. For a
    // String or Number given true, the error for String is dropped and the one for Number stays.
    for (const kind of kinds) {
      this.errors = [];
      this.#kind(node, kind, name, value, where);
      failed = this.errors;
      if (failed.length === 0) break;
    }
    this.errors = [...before, ...failed];
  }

  #kind({ options, hasRules }: FieldNode, kind: Kind, name: string, value: unknown, where: Where): void {
    const { operator } = where;
    const isMissing = value === undefined || value === null;
    const isLeaving = isMissing && operator !== null && LEAVING.has(operator);
    let fault = isMissing
      ? this.#faultOfAbsence(options, name, where)
      : (faultOfValue(kind, options, value, operator) ??
        (options.allowedValues?.includes(value) === false ? { type: "notAllowed" } : undefined));
    // Rules run only on a field without a fault so far, and not on one that is being removed.
    if (!fault && hasRules && !isLeaving) fault = faultByRules(options, this.#context(name, where));
    if (fault) this.#report(where.path + name, value, fault);
    if (kind.name === "Array" && Array.isArray(value)) {
      const inner = { ...where, holder: value, path: `${where.path}${name}.` };
      for (let index = 0; index < value.length && !this.#isEnough; index++)
        this.#field(kind.item, String(index), value[index], inner);
    } else if (kind.name === "Object" && (isFields(value) || (fault && isMissing && !isLeaving))) {
      // Of a required object that is missing, the required fields are named too.
      const holder = isFields(value) ? value : {};
      const path = `${where.path}${name}.`;
      // Inside a schema of its own, rules count paths from there: for "home" the base becomes
      // "home.". A plain nested object keeps the base of what surrounds it.
      this.#fields(kind.shape, { holder, path, operator, base: kind.isSchema ? path : where.base });
    }
  }

  #faultOfAbsence({ optional, virtual }: FieldOptions, name: string, where: Where): Fault | undefined {
    // A virtual field may be absent in a write, because `clean` takes it out of writes.
    if (optional === true || (virtual && this.#options.write)) return undefined;
    return optional && optional(this.#context(name, where)) ? undefined : { type: "required" };
  }

  #context(name: string, { holder, path, operator, base }: Where): FieldContext {
    return this.#write.context({ holder, name, key: path + name, operator }, () => base);
  }
}
