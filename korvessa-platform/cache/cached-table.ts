import type { Cache } from "korvessa-platform/cache/cache";
import {
  DuplicateKeyError,
  type Observer,
  type Query,
  type Table,
  type UpdateOptions,
  type UpdateResult,
} from "korvessa-platform/collection/table";
import { compileFields } from "korvessa-platform/documents/fields";
import { documentForUpsert, modify } from "korvessa-platform/documents/modifier";
import { Path, valueAt } from "korvessa-platform/documents/path";
import { type Match, compileSelector } from "korvessa-platform/documents/selector";
import { compileSort } from "korvessa-platform/documents/sort";
import type { Document, Modifier, Selector } from "korvessa-platform/documents/types";
import { equalValues } from "korvessa-platform/documents/values";
import { clone, isFields } from "korvessa-platform/ejson";
import type { Change } from "korvessa-platform/live/change";
import type { Computation } from "korvessa-platform/reactivity/computation";

/** A stored document never changes: a write puts another in its place, so that live queries can share it. */
type Entry = Readonly<{ number: number; document: Document }>;

/** The ids that a selector names, when it names them. */
function idsIn({ _id }: Selector): readonly unknown[] | undefined {
  if (typeof _id === "string") return [_id];
  return isFields(_id) && Array.isArray(_id["$in"]) ? _id["$in"] : undefined;
}

/** The documents of one collection in the browser. */
export class CachedTable implements Table {
  /** Field lists of which no two documents may hold the same values. */
  unique: readonly (readonly string[])[] = [];
  #entries = new Map<string, Entry>();
  #isOrdered = true;
  #last = 0;
  /** What stood in the place of the documents that changed since observers were told. */
  readonly #changed = new Map<string, Entry | undefined>();
  #originals: Map<string, Document | undefined> | undefined;
  /** The places of documents whose removal is being told: others are still put in order beside them. */
  readonly #leaving = new Map<string, number>();
  /** The places of documents that simulated calls removed: if the server refuses, they come back there. */
  readonly #vacant = new Map<string, number>();

  constructor(
    readonly name: string,
    readonly cache: Cache,
  ) {}

  /** The stored document itself: nobody may change it. */
  read(id: string): Document | undefined {
    return this.#entries.get(id)?.document;
  }

  /** The document's place in the order of insertion; its last one while observers still hear that it is gone. */
  order(id: string): number | undefined {
    return this.#entries.get(id)?.number ?? this.#leaving.get(id);
  }

  /** Puts a document in the place of another, or none. Live queries hear of it with `announce`. */
  putQuietly(id: string, document: Document | undefined): void {
    const present = this.#entries.get(id);
    if (present?.document === document) return;
    this.cache.remember(() => this.#place(id, present));
    if (this.#originals) {
      if (!this.#originals.has(id)) this.#originals.set(id, present?.document);
      if (present && !document) this.#vacant.set(id, present.number);
    }
    // A document that goes and comes back before anybody heard of it keeps its place too.
    const number = present?.number ?? this.#changed.get(id)?.number ?? this.#vacant.get(id) ?? ++this.#last;
    if (document) this.#vacant.delete(id);
    if (!this.#changed.has(id)) this.#changed.set(id, present);
    this.#place(id, document && { number, document });
  }

  /** Tells observers what has changed since they were told. */
  announce(): void {
    this.cache.announce(this);
  }

  put(id: string, document: Document | undefined): void {
    this.putQuietly(id, document);
    this.announce();
  }

  #place(id: string, entry: Entry | undefined): void {
    if (!entry) {
      this.#entries.delete(id);
      return;
    }
    if (!this.#entries.has(id) && entry.number < this.#last) this.#isOrdered = false;
    this.#entries.set(id, entry);
  }

  takeChanges(): Change[] {
    const changes: Change[] = [];
    for (const [id, entry] of this.#changed) {
      const [before, after] = [entry?.document, this.read(id)];
      if (entry && !after) this.#leaving.set(id, entry.number);
      if (before !== after && !equalValues(before, after))
        changes.push({ collection: this.name, id, before, after });
    }
    this.#changed.clear();
    return changes;
  }

  /** Observers have heard of all changes that were taken. */
  settle(): void {
    this.#leaving.clear();
  }

  /** Notes from now on how each document was before it was first written. */
  saveOriginals(): void {
    if (this.#originals) throw new Error(`The originals of ${this.name} are being saved already`);
    this.#originals = new Map();
  }

  /** Ends that, and answers how those documents were that have changed. */
  retrieveOriginals(): ReadonlyMap<string, Document | undefined> {
    const originals = this.#originals;
    if (!originals) throw new Error(`The originals of ${this.name} are not being saved`);
    this.#originals = undefined;
    for (const [id, document] of originals) if (this.read(id) === document) originals.delete(id);
    return originals;
  }

  *#candidates(selector: Selector): Generator<Document> {
    const ids = idsIn(selector);
    if (!this.#isOrdered) {
      this.#entries = new Map([...this.#entries].sort(([, one], [, other]) => one.number - other.number));
      this.#isOrdered = true;
    }
    const entries = ids
      ? [...new Set(ids)]
          .flatMap((id) => (typeof id === "string" ? (this.#entries.get(id) ?? []) : []))
          .sort((one, other) => one.number - other.number)
      : this.#entries.values();
    for (const { document } of entries) yield document;
  }

  /** The stored documents that answer a query, with all fields. They belong to the cache. */
  select(query: Query): readonly Document[] {
    const isKnown = this.cache.isSettled && this.#changed.size === 0;
    const answer = isKnown ? this.cache.live.answer(this.name, query) : undefined;
    if (answer) return answer;
    const { selector, sort, skip = 0, limit } = query;
    const end = limit ? skip + limit : Infinity;
    const matches = compileSelector(selector);
    const found: Document[] = [];
    for (const document of this.#candidates(selector)) {
      if (!sort && found.length === end) break;
      if (matches(document).matches) found.push(document);
    }
    if (sort) found.sort(typeof sort === "function" ? sort : compileSort(sort));
    return skip > 0 || found.length > end ? found.slice(skip, end) : found;
  }

  find(query: Query): Document[] {
    const documents = this.select(query);
    if (!query.fields) return documents.map((document) => clone(document));
    const choose = compileFields(query.fields);
    return documents.map((document) => clone(choose(document)));
  }

  count(query: Query): number {
    return this.select(query).length;
  }

  insert(document: Document): void {
    const { _id: id } = document;
    if (typeof id !== "string" || id === "")
      throw new TypeError(`A document of ${this.name} needs a text as its id`);
    if (this.#entries.has(id)) throw new DuplicateKeyError(this.name, ["_id"]);
    this.#checkUnique(document);
    this.put(id, clone(document));
  }

  /** Values that are null or absent are not compared. */
  #checkUnique(document: Document): void {
    for (const fields of this.unique) {
      const values = fields.map((field) => [field, { $eq: valueAt(document, new Path(field)) }] as const);
      const selector = { ...Object.fromEntries(values), _id: { $ne: document._id } };
      if (values.every(([, { $eq }]) => $eq != null) && this.count({ selector, limit: 1 }) > 0)
        throw new DuplicateKeyError(this.name, fields);
    }
  }

  update(selector: Selector, modifier: Modifier, options: UpdateOptions = {}): UpdateResult {
    const { multi, upsert, arrayFilters } = options;
    return this.cache.atomic(() => {
      const found = this.#forWriting(selector, !multi);
      const changed = found.map(([document, { positions }]) =>
        modify(document, modifier, { positions, arrayFilters }),
      );
      for (const document of changed) {
        this.#checkUnique(document);
        this.put(document._id, document);
      }
      if (found.length > 0 || !upsert) return { numberAffected: found.length };
      const document = documentForUpsert(selector, modifier);
      this.insert(document);
      return { numberAffected: 1, insertedId: document._id };
    });
  }

  remove(selector: Selector): number {
    return this.cache.atomic(() => {
      const found = this.#forWriting(selector, false);
      for (const [{ _id: id }] of found) this.put(id, undefined);
      return found.length;
    });
  }

  #forWriting(selector: Selector, isOne: boolean): (readonly [Document, Match])[] {
    const matches = compileSelector(selector);
    const found: (readonly [Document, Match])[] = [];
    for (const document of this.#candidates(selector)) {
      const match = matches(document);
      if (match.matches) found.push([document, match]);
      if (isOne && found.length > 0) break;
    }
    return found;
  }

  aggregate(): never {
    throw new Error(`Aggregations run on the server: the browser holds only a part of ${this.name}`);
  }

  observe(query: Query, observer: Observer): () => void {
    return this.cache.live.observe(this.name, query, {
      added: (document, before) => observer.added?.(clone(document), before),
      changed: (document, previous) => observer.changed?.(clone(document), clone(previous)),
      moved: (document, before) => observer.moved?.(clone(document), before),
      removed: (document) => observer.removed?.(clone(document)),
    });
  }

  watch(query: Query, changed: () => void): () => void {
    return this.cache.live.watch(this.name, query, changed);
  }

  depend(query: Query, computation: Computation): void {
    this.cache.live.depend(this.name, query, computation);
  }
}
