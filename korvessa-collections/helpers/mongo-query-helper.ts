import type { Modifier } from "korvessa-platform/documents/types";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { get, omit } from "korvessa-vendor/lodash";

const entriesOf = (value: unknown): [string, unknown][] | undefined =>
  Array.isArray(value) || isFields(value) ? Object.entries(value) : undefined;

/**
 * The fields inside an object by their dotted paths, so that a write leaves their neighbours alone. Of the
 * outermost object only the fields in `only` are taken apart, when it is given.
 */
export function flattenKeys(
  value: unknown,
  path: readonly string[] = [],
  { only }: Readonly<{ only?: readonly string[] }> = {},
): Fields {
  const entries = entriesOf(value);
  if (!entries) return { [path.join(".")]: value };
  return Object.assign(
    {},
    ...entries.map(([key, inner]) =>
      only && !only.includes(key) ? { [key]: inner } : flattenKeys(inner, [...path, key]),
    ),
  );
}

/** What a write says about a field, wherever it says it. */
export function getKey(key: string, document: unknown, modifier: Modifier = {}): unknown {
  const { $set, $addToSet, $setOnInsert } = modifier;
  return [document, modifier, $set, $addToSet, $setOnInsert]
    .map((place): unknown => get(place, key))
    .find((value) => value !== undefined);
}

/** A copy without a field, in a document as in the parts of a modifier that set it. */
export function omitKey(fields: Readonly<Fields>, key: string): Fields {
  const { $set, $setOnInsert } = fields;
  return {
    ...omit(fields, key),
    ...(isFields($set) && { $set: omit($set, key) }),
    ...(isFields($setOnInsert) && { $setOnInsert: omit($setOnInsert, key) }),
  };
}

/** Adds values to an operator that the modifier has. */
export function assignValues<Given extends Modifier>(
  modifier: Given,
  values: Readonly<Fields>,
  operator: keyof Modifier = "$set",
): Given {
  const present = modifier[operator];
  return present ? { ...modifier, [operator]: { ...present, ...values } } : modifier;
}
