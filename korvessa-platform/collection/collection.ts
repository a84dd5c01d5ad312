import { Cursor } from "korvessa-platform/collection/cursor";
import { registerCollection } from "korvessa-platform/collection/registry";
import {
  BeginAnewError,
  type Indexes,
  type Query,
  type Table,
  type Tables,
  type UpdateOptions,
  type UpdateResult,
} from "korvessa-platform/collection/table";
import { currentTables } from "korvessa-platform/collection/tables";
import type { Document, Modifier, Selector } from "korvessa-platform/documents/types";
import { newDocumentId } from "korvessa-platform/methods/document-ids";
import { randomId } from "korvessa-platform/random";

/** Makes the record that readers get of a stored document. */
export type Transform = (document: Document) => unknown;

export type CollectionOptions = Readonly<{
  transform?: Transform | null | undefined;
  indexes?: Indexes | undefined;
  /** Keeps the documents elsewhere than the rest of this process does. */
  tables?: Tables | undefined;
  [option: string]: unknown;
}>;

/** Options that no layer knows travel through all of them unchanged. */
export type FindOptions = Readonly<Omit<Query, "selector"> & { [option: string]: unknown }>;
export type WriteOptions = Readonly<UpdateOptions & { [option: string]: unknown }>;

/** A document on its way into a collection: it may lack its id. */
export type NewDocument = Readonly<{ _id?: string; [field: string]: unknown }>;

/** Takes a write's error, which is then not thrown. What the callback itself throws reaches the caller. */
export type WriteCallback = (error: unknown, result?: unknown) => void;

/** An id stands for the document that has it; a missing selector for none at all. */
export function toSelector(selector: Selector | string | null | undefined): Selector {
  if (typeof selector === "string") return { _id: selector };
  return selector ?? { _id: { $in: [] } };
}

/** The class says with `record` what its transform makes; the compiler takes its word for it here. */
function recordBy<Record>(transform: Transform | null): (document: Document) => Record;
function recordBy(transform: Transform | null): Transform {
  return transform ?? ((document) => document);
}

/**
 * The documents of one kind. One instance serves the whole process: over the store on the server, over what
 * the subscriptions brought in the browser. Behaviour is added by class mixins above this class, and the
 * last class of the chain names the type of its records: `declare readonly record: Meeting`.
 */
export class Collection {
  /** Exists only for the compiler. */
  declare readonly record: unknown;
  _name: string | null;
  _transform: Transform | null;
  readonly #options: CollectionOptions;
  #opened: Readonly<{ tables: Tables; table: Table }> | undefined;

  /** Without a name the documents stay in this process. */
  constructor(name: string | null, options: CollectionOptions = {}) {
    this._name = name;
    this._transform = options.transform ?? null;
    this.#options = options;
    if (name !== null) registerCollection(name, this);
  }

  /** A process may go on with another store, as tests do: its collections follow. */
  get table(): Table {
    const tables = this.#options.tables ?? currentTables();
    if (this.#opened?.tables !== tables) {
      const table = tables.open(this._name ?? `local-${randomId()}`, this.#options.indexes);
      this.#opened = { tables, table };
    }
    return this.#opened.table;
  }

  find(selector?: Selector | string | null, options: FindOptions = {}): Cursor<this["record"]> {
    const { sort, skip, limit, fields } = options;
    const query = { selector: toSelector(selector), sort, skip, limit, fields };
    return new Cursor(this.table, query, recordBy(this._transform));
  }

  findOne(selector?: Selector | string | null, options: FindOptions = {}): this["record"] | undefined {
    return this.find(selector, { ...options, limit: 1 }).fetch()[0];
  }

  /** Answers the new document's id, or an empty text when the callback took an error. */
  insert(document: NewDocument, options: WriteOptions = {}, callback?: WriteCallback): string {
    return settle("", callback, () => this.add(document, options));
  }

  /** Changes the first document that matches, or all with `multi`. Answers how many it changed. */
  update(
    selector: Selector | string,
    modifier: Modifier,
    options: WriteOptions = {},
    callback?: WriteCallback,
  ): number {
    return settle(0, callback, () => this.write(toSelector(selector), modifier, options).numberAffected);
  }

  /** Changes what matches, or inserts a document made of the selector and the modifier. */
  upsert(
    selector: Selector | string,
    modifier: Modifier,
    options: WriteOptions = {},
    callback?: WriteCallback,
  ): UpdateResult {
    return settle({ numberAffected: 0 }, callback, () =>
      this.write(toSelector(selector), modifier, { ...options, upsert: true }),
    );
  }

  /** Removes all that matches. Answers how many it removed. */
  remove(selector: Selector | string, options: WriteOptions = {}, callback?: WriteCallback): number {
    return settle(0, callback, () => this.erase(toSelector(selector), options));
  }

  /** Every insert comes through here: a layer above cleans, refuses or completes the document. */
  protected add(document: NewDocument, _options: WriteOptions): string {
    const stored = { ...document, _id: document._id ?? newDocumentId(this._name) };
    this.table.insert(stored);
    return stored._id;
  }

  /** Every update and upsert comes through here. */
  protected write(selector: Selector, modifier: Modifier, options: WriteOptions): UpdateResult {
    return this.table.update(selector, modifier, options);
  }

  /** Every removal comes through here. */
  protected erase(selector: Selector, _options: WriteOptions): number {
    return this.table.remove(selector);
  }
}

function settle<Result>(failed: Result, callback: WriteCallback | undefined, work: () => Result): Result {
  let result: Result;
  try {
    result = work();
  } catch (error) {
    // That others were faster is no failure of the write: it is done again.
    if (!callback || error instanceof BeginAnewError) throw error;
    callback(error);
    return failed;
  }
  callback?.(undefined, result);
  return result;
}

/** A collection whose readers get the stored documents as they are. */
export class DocumentCollection<Stored = Document> extends Collection {
  declare readonly record: Stored;
}
