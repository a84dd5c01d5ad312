import { isEqual, isFunction, mergeWith, omitBy, pickBy } from "korvessa-vendor/lodash";
import { isDevelopment } from "korvessa-utilities/constants/environments";
import { _console } from "korvessa-utilities/common/console";

type AnyObject = Record<string, unknown>;

const isObject = (value: unknown): value is AnyObject => typeof value === "object" && value !== null;

/** True when the first object has all that the second has, at every depth. */
export function isSubset(superset: unknown, subset: unknown): boolean {
  if (!isObject(superset) || !isObject(subset)) return false;
  if (superset instanceof Date || subset instanceof Date) {
    return superset instanceof Date && subset instanceof Date && superset.getTime() === subset.getTime();
  }
  return Object.entries(subset).every(([key, value]) => {
    if (!Object.prototype.propertyIsEnumerable.call(superset, key)) return false;
    return isObject(value) ? isSubset(superset[key], value) : superset[key] === value;
  });
}

function differenceOf(a: AnyObject, b: AnyObject): AnyObject {
  const changed = Object.entries(a).filter(([key, value]) => !isEqual(value, b[key]));
  return Object.fromEntries(
    changed.map(([key, value]) => {
      const other = b[key];
      return [
        key,
        isObject(value) && isObject(other) && !(value instanceof Date) ? differenceOf(value, other) : value,
      ];
    }),
  );
}

/** In development what `a` has otherwise than `b`; nothing elsewhere, since it is for the eye alone. */
export const difference = (a: AnyObject, b: AnyObject): AnyObject | undefined =>
  isDevelopment() ? differenceOf(a, b) : undefined;

export function logDifference(a: AnyObject, b: AnyObject, label?: string): void {
  const found = difference(a, b);
  if (found && Object.keys(found).length > 0) _console.debug(...(label ? [label, found] : [found]));
}

export function logDifferences(a: AnyObject, b: AnyObject): void {
  logDifference(a, b, "->");
  logDifference(b, a, "<-");
}

export const omitFalsyValues = <Given extends object>(object: Given): Partial<Given> =>
  pickBy(object, Boolean);

export const omitNullAndUndefinedValues = <Given extends object>(object: Given): Partial<Given> =>
  omitBy(object, (value) => value == null);

/** Merges deeply into the object; where it has a list already, the incoming value is appended. */
export const mergeWithArrayConcat = <Target extends object>(object: Target, ...sources: object[]): Target => {
  for (const source of sources) {
    mergeWith(object, source, (present: unknown, incoming: unknown) =>
      Array.isArray(present) ? present.concat(incoming) : undefined,
    );
  }
  return object;
};

/**
 * Copies the sources' properties onto the target. Where a function meets a function both are kept: the new
 * one calls the one that was there first, then the other, and answers what the other answers.
 */
export function extendWithComposition<Target extends object>(target: Target, ...sources: object[]): Target {
  for (const source of sources) {
    for (const [name, incoming] of Object.entries(source)) {
      const present: unknown = Reflect.get(target, name);
      Reflect.set(
        target,
        name,
        isFunction(present) && isFunction(incoming) ? both(present, incoming) : incoming,
      );
    }
  }
  return target;
}

type Anything = (...given: unknown[]) => unknown;

const both = (first: Anything, second: Anything): Anything =>
  function (this: unknown, ...given) {
    first.apply(this, given);
    return second.apply(this, given);
  };

/** The names of all methods of a class and of the classes above it, from the class itself upwards. */
export function getAllMethodNames(of: unknown): string[] {
  if (typeof of !== "function" && !isObject(of)) throw new Error("Not a class");
  const names = new Set<string>();
  // A class has its methods on its prototype; an instance is asked itself.
  for (
    let level: unknown = typeof of === "function" ? of.prototype : of;
    level;
    level = Object.getPrototypeOf(level)
  ) {
    for (const [name, { value }] of Object.entries(Object.getOwnPropertyDescriptors(level))) {
      if (typeof value === "function") names.add(name);
    }
  }
  return [...names];
}
