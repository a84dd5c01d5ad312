import type { Document } from "korvessa-platform/documents/types";
import type { Origin } from "korvessa-collections/collections/helpers/stored";
import type { Schema } from "korvessa-platform/schema/schema";

/** A class of objects that have the fields of their document. */
export type DocumentClass<Fields extends object> = new (
  document: Document | Fields,
  origin?: Origin,
) => Fields & { _id: string };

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
      for (const [name, value] of Object.entries(document))
        if (!(name in this)) Reflect.set(this, name, value);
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
