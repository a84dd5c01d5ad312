import { Id, type OneField, type Schema, schema } from "korvessa-platform/schema/schema";
import type { Fragment, Terms } from "./query-builder";

type Options<Optional> = Readonly<{ optional?: Optional }>;

/** An id in the terms; required unless the options say otherwise. */
export function idSchema<const Name extends string, const Optional extends boolean = false>(
  name: Name,
  options?: Options<Optional>,
): Schema<OneField<Name, string, Optional>>;
export function idSchema(name: string, { optional = false }: Options<boolean> = {}): Schema<object> {
  return schema({ [name]: { ...Id, optional } });
}

/** Records whose field holds the id, if there is one. */
export const equalsId =
  (name: string, field = name) =>
  (terms: Terms): Fragment =>
    terms[name] ? { [field]: terms[name] } : {};

/** A list of ids in the terms; required unless the options say otherwise. */
export function idsSchema<const Name extends string, const Optional extends boolean = false>(
  name: Name,
  options?: Options<Optional>,
): Schema<OneField<Name, string[], Optional>>;
export function idsSchema(name: string, { optional = false }: Options<boolean> = {}): Schema<object> {
  return schema({ [name]: { type: Array, optional }, [`${name}.$`]: Id });
}

/** Records whose field holds one of the ids. An empty list finds none, unless it is told to mean all. */
export const holdsOneOf =
  (name: string, field: string, { emptyMeansAll = false } = {}) =>
  (terms: Terms): Fragment => {
    const ids = terms[name];
    return Array.isArray(ids) && (ids.length > 0 || !emptyMeansAll) ? { [field]: { $in: ids } } : {};
  };
