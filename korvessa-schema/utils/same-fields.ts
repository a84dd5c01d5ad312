import type { Field } from "korvessa-platform/schema/schema";

/** The same definition for several fields, whose names stand in a table: to be spread into a schema. */
export function sameFields<const Name extends string, const Given extends Field>(
  names: readonly Name[],
  field: Given,
): { readonly [Key in Name]: Given };
export function sameFields(names: readonly string[], field: Field): Readonly<Record<string, Field>> {
  return Object.fromEntries(names.map((name) => [name, field]));
}
