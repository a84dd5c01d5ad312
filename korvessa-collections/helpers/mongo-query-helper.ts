import type { Modifier } from "korvessa-platform/documents/types";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { get, omit } from "korvessa-vendor/lodash";

const membersOf = (value: unknown): [string, unknown][] =>
  Array.isArray(value) || isFields(value) ? Object.entries(value) : [];

function leavesOf(
  value: unknown,
  path: readonly string[],
  only?: readonly string[],
): (readonly [path: string, value: unknown])[] {
  const members = membersOf(value);
  if (members.length === 0) return path.length === 0 ? [] : [[path.join("."), value]];
  return members.flatMap(([name, member]) =>
    only && !only.includes(name) ? [[name, member] as const] : leavesOf(member, [...path, name]),
  );
}

/**
 * The fields inside an object by their dotted paths, so that a write leaves their neighbours alone. Of the
 * outermost object only the fields in `only` are taken apart, when it is given. An empty list or object inside
 * stays: it says that nothing is left of what was there.
 */
export const flattenKeys = (
  value: unknown,
  path: readonly string[] = [],
  { only }: Readonly<{ only?: readonly string[] }> = {},
): Fields => Object.fromEntries(leavesOf(value, path, only));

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
