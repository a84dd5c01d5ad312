import type { Schema } from "korvessa-platform/schema/schema";

/** The type of whole numbers. */
export const Integer = "SimpleSchema.Integer" as const;

/** The type of what only a rule can tell: a handler, an element of the interface. */
export const Any = "Any" as const;

/** What a field may hold, as its definition says it. */
export type FieldType =
  | StringConstructor
  | NumberConstructor
  | typeof Integer
  | typeof Any
  | BooleanConstructor
  | DateConstructor
  | ObjectConstructor
  | ArrayConstructor
  | Schema<object>
  | OneOf<readonly FieldType[]>;

/** A field that may hold values of several types; the first that fits is taken. */
export class OneOf<const Types extends readonly FieldType[]> {
  constructor(readonly types: Types) {}
}

export const oneOf = <const Types extends readonly FieldType[]>(...types: Types): OneOf<Types> =>
  new OneOf(types);
