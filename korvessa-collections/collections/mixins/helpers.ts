import type { Modifier } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { isEqual, pickBy } from "korvessa-vendor/lodash";

const sorted = (list: readonly unknown[]): unknown[] =>
  list.toSorted((one, other) => (String(one) < String(other) ? -1 : Number(String(one) > String(other))));

/** Two lists with the same elements are the same in whatever order. */
const isSame = (one: unknown, other: unknown): boolean =>
  Array.isArray(one) && Array.isArray(other) ? isEqual(sorted(one), sorted(other)) : isEqual(one, other);

/** Which of the fields a document has with another value than before. */
export const getChangedFields = ({
  fields = [],
  doc,
  prevDoc = {},
}: Readonly<{
  fields?: readonly string[];
  doc: Readonly<Fields>;
  prevDoc?: Readonly<Fields> | undefined;
}>): Fields =>
  pickBy(doc, (value, name) => fields.includes(name) && value !== undefined && !isSame(value, prevDoc[name]));

/** The fields of the document in which a modifier changes something. */
export const changedFields = (modifier: Modifier): string[] =>
  Object.values(modifier).flatMap((operands) =>
    Object.keys(operands).map((path) => path.split(".", 1)[0] ?? ""),
  );
