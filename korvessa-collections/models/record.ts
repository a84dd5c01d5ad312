import type { Document } from "korvessa-platform/documents/types";
import type { Origin } from "korvessa-collections/collections/helpers/stored";
import type { Schema } from "korvessa-platform/schema/schema";

/** A class of objects that have the fields of their document. */
export type DocumentClass<Fields extends object> = new (
  document: Document | Fields,
  origin?: Origin,
) => Fields & { _id: string };

/** By the prototype of a record class: which names of fields it has taken for what a record can be asked. */
const taken = new WeakMap<object, Map<string, boolean>>();

function takenBy(prototype: object): (name: string) => boolean {
  const known = taken.get(prototype) ?? new Map<string, boolean>();
  taken.set(prototype, known);
  return (name) => {
    let isTaken = known.get(name);
    if (isTaken === undefined) known.set(name, (isTaken = name in prototype));
    return isTaken;
  };
}

/**
 * The beginning of a record class: its instances have the fields that the schema describes, and a class body
 * adds what can be asked of them. A method may take the name of a field that is only written, not stored, when
 * the schema comes without it: `recordOf(labelSchema.omit("labelSet"))`.
 */
export function recordOf<Fields extends object>(schema: Schema<Fields>): DocumentClass<Fields>;
export function recordOf(): DocumentClass<object> {
  return class {
    declare _id: string;

    constructor(document: object) {
      // Communities name fields of their own; none of them may hide what a record can be asked.
      const isTaken = takenBy(new.target.prototype);
      const isHiding = Object.keys(document).some(isTaken);
      const free = () => Object.entries(document).filter(([name]) => !isTaken(name));
      Object.assign(this, isHiding ? Object.fromEntries(free()) : document);
    }
  };
}

/** The same for records that know the collection from which they come. */
export function collectedRecordOf<Fields extends object>(
  schema: Schema<Fields>,
): DocumentClass<Fields & { collectionName: string }>;
export function collectedRecordOf(schema: Schema<object>): DocumentClass<{ collectionName: string }> {
  return class extends recordOf(schema) {
    readonly collectionName: string;

    constructor(document: object, origin?: Origin) {
      super(document);
      this.collectionName = origin?._name ?? "";
    }
  };
}
