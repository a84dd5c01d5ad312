import type { CollectionOptions, NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import type { Table, UpdateResult } from "korvessa-platform/collection/table";
import type { Document, Modifier, Selector } from "korvessa-platform/documents/types";
import { noteUse, noteWrite } from "korvessa-collections/collections/helpers/result-cache";
import indexes from "korvessa-collections/indexes";
import type { ClassOf } from "korvessa-collections/helpers/mix";
import type { Schema } from "korvessa-platform/schema/schema";
import { type AttachOptions, SchemaCollection } from "korvessa-schema/schema-collection";
import { changeFeed } from "korvessa-utilities/lib/fast-methods/change-feed";

const indexesByName = new Map(Object.entries(indexes));

/** What all collections have in common, beneath their mixins. */
export class StoredCollection extends SchemaCollection {
  /** The class with all its mixins, for whoever needs another collection of the same kind. */
  readonly ownClass: CollectionClass;

  constructor(
    name: string | null,
    readonly options: CollectionOptions = {},
  ) {
    super(name, options);
    this.ownClass = new.target;
  }

  override get table(): Table {
    noteUse(this._name);
    return super.table;
  }

  protected override add(document: NewDocument, options: WriteOptions): string {
    noteWrite(this._name);
    return changeFeed.insert(this, options, () => super.add(document, options));
  }

  protected override write(selector: Selector, modifier: Modifier, options: WriteOptions): UpdateResult {
    noteWrite(this._name);
    return changeFeed.update(this, selector, options, () => super.write(selector, modifier, options));
  }

  protected override erase(selector: Selector, options: WriteOptions): number {
    noteWrite(this._name);
    return changeFeed.remove(this, selector, options, () => super.erase(selector, options));
  }
}

/** A collection class of which only what all have in common is known. */
export type CollectionClass = ClassOf<StoredCollection>;

/** What a record learns of the collection from which it comes. */
export type Origin = Readonly<{ _name: string | null }>;

export type RecordClass<Record> = new (document: Document, origin: Origin) => Record;

export type StoredDocument<Fields extends object> = Fields & { _id: string };

type Description<Fields extends object> = Readonly<{
  name: string;
  schema: Schema<Fields>;
  /** Documents of several kinds have a schema each, for those that match; `schema` is what they have in common. */
  kinds?: readonly (readonly [kind: Selector, schema: Schema<object>])[];
  associations?: AttachOptions["associations"];
}>;

/** A class of which instances are made. Those of the same class under other names hold other documents. */
type StoredClass<Record> = {
  new (name?: string | null, options?: CollectionOptions): StoredCollection & { readonly record: Record };
  /** Makes the record that readers get. */
  transform(document: Document, collection: Origin): unknown;
};

/**
 * What a collection keeps: the beginning of each collection's class, beneath its mixins. Readers get records of
 * the given class, or without one the documents as their schema describes them.
 */
export function stored<Fields extends object, Record>(
  description: Description<Fields> & { readonly record: RecordClass<Record> },
): StoredClass<Record>;
export function stored<Fields extends object>(
  description: Description<Fields>,
): StoredClass<StoredDocument<Fields>>;
export function stored({
  name: ownName,
  schema,
  kinds = [[{}, schema]],
  associations = {},
  record: RecordOf,
}: Description<object> & { readonly record?: RecordClass<unknown> }): StoredClass<unknown> {
  return class extends StoredCollection {
    static transform(document: Document, collection: Origin): unknown {
      return RecordOf ? new RecordOf(document, collection) : document;
    }

    constructor(name: string | null = ownName, options: CollectionOptions = {}) {
      super(name, { indexes: indexesByName.get(ownName), ...options });
      this._transform = (document) => new.target.transform(document, this);
      for (const [selector, described] of kinds) this.attachSchema(described, { selector, associations });
    }
  };
}
