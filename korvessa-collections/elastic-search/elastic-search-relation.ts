/*
 * Describes how one collection, or several under one relation, feed an index. The main relation
 * brings the documents that the index holds; for the others `getIds` turns a changed record into
 * the ids of main documents. `index` stays undefined until an `ElasticSearchIndex` receives the
 * relation and calls `setIndex`.
 */
import type { ElasticSearchIndex } from "korvessa-collections/elastic-search/elastic-search-index";
import type { Collection } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import type { CollectionName } from "korvessa-utilities/constants/collections-names";

type Options = Readonly<{
  name: CollectionName | readonly CollectionName[];
  instance?: Collection;
  /** Whether its documents are what the index holds. */
  isMain?: boolean;
  key?: string;
  /** The fields whose changes matter to the index. */
  fields?: readonly string[];
  /** Answers the main documents that a changed record concerns. */
  getIds?: (record: Document & Readonly<{ id: string }>) => readonly string[];
}>;

/** A collection that feeds an index. */
export class ElasticSearchRelation {
  readonly name: Options["name"];
  readonly instance: Options["instance"];
  readonly isMain: boolean;
  readonly key: string | undefined;
  readonly fields: readonly string[];
  readonly getIds: Options["getIds"];
  index: ElasticSearchIndex | undefined;

  constructor({ name, instance, isMain = false, key, fields = [], getIds }: Options) {
    // Without `getIds` nothing would tell which entries a change in a side collection concerns. A
    // main relation may leave it out, because its records are the main documents themselves.
    if (!isMain && !getIds)
      throw new Error("Every non-main relation must have a getter for main document identifiers.");
    this.name = name;
    this.instance = instance;
    this.isMain = isMain;
    this.key = key;
    this.fields = fields;
    this.getIds = getIds;
  }

  hasName(name: string): name is CollectionName {
    // Wrapping and flattening makes a list of a single name and of several alike.
    return [this.name].flat().some((own) => own === name);
  }

  /** Of several the first. */
  get collectionName(): CollectionName {
    const [name] = [this.name].flat();
    if (!name) throw new Error("This relation names no collection");
    return name;
  }

  getCollection(): Collection {
    return getCollection(this.collectionName);
  }

  getFields(): readonly string[] {
    // A main relation with the field `likedCount` answers `["_id", "likedCount"]`; the others
    // answer just what they were given.
    return this.isMain ? ["_id", ...this.fields] : this.fields;
  }

  setIndex(index: ElasticSearchIndex): void {
    this.index = index;
  }
}
