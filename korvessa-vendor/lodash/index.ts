import { isEqual, mergeWith, xorWith } from "lodash-es";

export * from "lodash-es";
export { default } from "lodash-es/lodash.default.js";

/**
 * A chain needs every function of the library at hand, so it comes with the default export alone:
 * `lodash.chain(list)`. All named functions cost a page only themselves.
 */
export type chain = never;

/** True for everything but an absent value: null, 0, false and the empty text exist. */
export const exists = <Value>(value: Value | undefined): value is Value => value !== undefined;

/** True when each element of either list has an equal one in the other, in whatever order and number. */
export const isArrayOfObjectEqual = (
  a: readonly unknown[] | null | undefined,
  b: readonly unknown[] | null | undefined,
): boolean => xorWith(a, b, isEqual).length === 0;

/** Merges deeply into the target; a list in the source takes the place of the target's. */
export const mergeWithoutCombiningArrays = <Target, Source>(
  target: Target,
  source: Source,
): Target & Source =>
  mergeWith(target, source, (_: unknown, incoming: unknown) =>
    Array.isArray(incoming) ? incoming : undefined,
  );
