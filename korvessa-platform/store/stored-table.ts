import {
  type AtomicOptions,
  BeginAnewError,
  DuplicateKeyError,
  type Indexes,
  ONLY_IDS,
  type Observer,
  type Query,
  type UpdateOptions,
  type UpdateResult,
} from "korvessa-platform/collection/table";
import { compileFields } from "korvessa-platform/documents/fields";
import { documentForUpsert, modify } from "korvessa-platform/documents/modifier";
import { type Match, compileSelector } from "korvessa-platform/documents/selector";
import { compileSort, sortPairs } from "korvessa-platform/documents/sort";
import type { Document, Modifier, Selector } from "korvessa-platform/documents/types";
import { type Fields, clone, toJson } from "korvessa-platform/ejson";
import { type Computation, isReactive } from "korvessa-platform/reactivity/computation";
import type { Numbered, OrderedTable } from "korvessa-platform/store/document-store";
import { readDocument, readDocuments } from "korvessa-platform/store/documents";
import {
  type Row,
  type SqlConnection,
  type SqlValue,
  isDuplicate,
  isMissingTable,
} from "korvessa-platform/store/engine";
import { type Narrowing, narrow } from "korvessa-platform/store/narrow";
import { type TableLayout, addIndexes } from "korvessa-platform/store/plan";
import { Stored } from "korvessa-platform/store/recent-reads";
import { selectorShape } from "korvessa-platform/store/selector-shape";
import type { SqlStore } from "korvessa-platform/store/sql-store";
import { TEXT_FORM } from "korvessa-platform/store/texts";

/** So many documents are read as one text, which is faster than one by one. */
const READ_AT_ONCE = 500;

/** So many documents more than wanted are read when the matcher may refuse some. */
const SPARE = 20;

/** So many documents of a long work are found at once. */
const AHEAD = 500;

/** A limit that leaves everything. */
const ALL = Number.MAX_SAFE_INTEGER;

/** A single write has no effect but its documents. */
const REPEATABLE: AtomicOptions = { mayRepeat: true };

/** A search through documents that took longer is worth an index. */
const SLOW_SCAN = 50;
/** So few are looked through at once: then the machine was busy. */
const FEW = 1000;

export type Matcher = ReturnType<typeof compileSelector>;

export type Found = Readonly<{ number: number; text: string; document: Document; match: Match }>;

/** What comes next in a long work: the places of documents behind the one that it has come to. */
type Ahead = { selector: Selector; after: number; places: number[] };

/** The documents of one collection in a database. */
export class StoredTable implements OrderedTable {
  protected layout: TableLayout;
  #isForgotten = false;
  /** Whether the indexes are those that its class declares, but for documents that still wait for them. */
  #isAdapted = false;
  /** Whether it has been, and others may need the indexes that its class does not declare. */
  #isShared = false;
  #ahead: Ahead | undefined;

  constructor(
    readonly name: string,
    readonly store: SqlStore,
    readonly engine: SqlConnection,
    readonly indexes: Indexes | undefined,
  ) {
    // With other indexes it serves too, until it can be adapted.
    this.layout = store.readLayout(name) ?? this.#open();
  }

  /** Says that the layout may have changed. */
  forgetLayout(): void {
    this.#isForgotten = true;
  }

  /** Runs with the present layout. Other processes may change it again and again: a statement then finds no table. */
  protected withLayout<Result>(work: (layout: TableLayout) => Result): Result {
    if (this.#isForgotten) {
      // A table that was created in a transaction may have gone with it.
      this.#take(this.store.readLayout(this.name));
      this.#isForgotten = false;
    }
    for (;;) {
      try {
        return work(this.layout);
      } catch (error) {
        if (!isMissingTable(error)) throw error;
        const present = this.store.readLayout(this.name);
        if (present?.version === this.layout.version) throw error;
        this.#take(present);
      }
    }
  }

  #take(present: TableLayout | undefined): void {
    if (present && present.version !== this.layout.version && this.indexes) this.store.lookAfterIndexes(this);
    this.layout = present ?? this.#open();
  }

  #open(): TableLayout {
    const { name, indexes, store } = this;
    return store.write(() => {
      const present = indexes && this.#isShared ? store.readLayout(name) : undefined;
      // A newer version looks after them: the two would index all texts in turn, each in its own form.
      if (present && (present.plan.textForm ?? 0) > TEXT_FORM) return present;
      return store.openLayout(name, indexes && present ? addIndexes(present.plan, indexes) : indexes);
    }, REPEATABLE);
  }

  /** Has its indexes looked for anew, and those of others left alone. */
  restoreIndexes(): void {
    this.#isShared ||= this.#isAdapted;
    this.#isAdapted = false;
  }

  find(query: Query): Document[] {
    const standby = query.readPreference && this.store.standbyFor(this.name, query);
    if (standby) return standby.open(this.name).find({ ...query, readPreference: undefined });
    const { fields } = query;
    // Whoever reads in a computation follows the query: with ten thousand readers its answer is still read once.
    const known = isReactive() ? this.store.known(this.name, query) : undefined;
    const ids = !known && fields === ONLY_IDS ? this.#ids(query) : undefined;
    if (ids) return ids;
    const documents = known?.map((document) => clone(document)) ?? this.search(query);
    return fields ? documents.map(compileFields(fields)) : documents;
  }

  /** The ids alone, where the database knows them without the documents. */
  #ids({ selector, sort, skip, limit }: Query): Document[] | undefined {
    if (this.store.recent || sort || skip || limit) return undefined;
    return this.withLayout((layout) => {
      const part = narrow(layout, selector);
      if (!part.isExact) return undefined;
      const rows = this.engine.all(
        `SELECT id FROM ${layout.table}${where(part)} ORDER BY number`,
        part.values,
      );
      return rows.map(([id]) => ({ _id: String(id) }));
    });
  }

  /** The documents as they are now, in order. */
  protected search(query: Query): Document[] {
    const id = query.selector["_id"];
    if (typeof id === "string") return this.#findOne(id, query);
    return this.store.recent?.answer(this.name, query, () => this.#search(query)) ?? this.#search(query);
  }

  #findOne(id: string, { selector, skip }: Query): Document[] {
    const matches = Object.keys(selector).length > 1 ? compileSelector(selector) : undefined;
    const document = this.read(id);
    if (!document || skip) return [];
    return !matches || matches(document).matches ? [document] : [];
  }

  /** The document with this id as it is now. */
  read(id: string): Document | undefined {
    const document = this.#stored(id)?.document;
    return document && this.store.recent ? clone(document) : document;
  }

  #stored(id: string): Stored | undefined {
    const { recent } = this.store;
    const known = recent?.document(this.name, id);
    if (known) return known;
    const row = this.withLayout(({ table, dialect }) =>
      this.engine.first(`SELECT document, number FROM ${table} WHERE id = ?`, [dialect.id(id)]),
    );
    const stored = row && new Stored({ text: String(row[0]) }, Number(row[1]));
    if (stored?.document._id !== id) return undefined;
    recent?.keep(this.name, id, stored);
    return stored;
  }

  /** The document's place in the order of insertion. */
  order(id: string): number | undefined {
    const row = this.withLayout(({ table, dialect }) =>
      this.engine.first(`SELECT number FROM ${table} WHERE id = ?`, [dialect.id(id)]),
    );
    return row && Number(row[0]);
  }

  #search({ selector, sort, skip = 0, limit = 0 }: Query): Document[] {
    const start = performance.now();
    const found = this.withLayout((layout) => {
      const part = narrow(layout, selector);
      const order = typeof sort === "function" ? undefined : orderSql(layout, sort);
      if (order === undefined) {
        const compare = typeof sort === "function" ? sort : compileSort(sort ?? {});
        const documents = this.#matching(layout, part, selector, "number", 0).sort(compare);
        return documents.slice(skip, limit ? skip + limit : undefined);
      }
      if (part.isExact) return this.#rows(layout, part, order, limit, skip);
      return this.#matching(layout, part, selector, order, limit && skip + limit).slice(skip);
    });
    this.tellSlow(start, selector);
    return found;
  }

  /** What an SQL condition leaves, in order. */
  #rows(layout: TableLayout, part: Narrowing, order: string, limit: number, skip = 0): Document[] {
    const rows = `SELECT document FROM ${layout.table}${where(part)} ORDER BY ${order} LIMIT ? OFFSET ?`;
    if (!limit || limit <= READ_AT_ONCE) {
      const [text, count] =
        this.engine.first(layout.dialect.together(rows), [...part.values, limit || READ_AT_ONCE, skip]) ?? [];
      if (typeof text !== "string") return [];
      if (limit || Number(count) < READ_AT_ONCE) return readDocuments(text);
    }
    return this.engine.all(rows, [...part.values, limit || ALL, skip]).map(([text]) => readDocument(text));
  }

  /** The first documents that the matcher accepts, or all of them. */
  #matching(
    layout: TableLayout,
    part: Narrowing,
    selector: Selector,
    order: string,
    wanted: number,
  ): Document[] {
    if (part.isExact) return this.#rows(layout, part, order, wanted);
    const matches = compileSelector(part.open ?? selector);
    const accept = (document: Document) => matches(document).matches;
    // Most of what the condition leaves does match, so that a few more rows mostly suffice.
    for (const size of wanted ? [wanted + SPARE, READ_AT_ONCE] : []) {
      if (size > READ_AT_ONCE) break;
      const candidates = this.#rows(layout, part, order, size);
      const found = candidates.filter(accept);
      if (found.length >= wanted || candidates.length < size) return found.slice(0, wanted);
    }
    const found: Document[] = [];
    const rows = this.engine.all(
      `SELECT document FROM ${layout.table}${where(part)} ORDER BY ${order}`,
      part.values,
    );
    for (const [text] of rows) {
      const document = readDocument(text);
      if (accept(document)) found.push(document);
      if (wanted && found.length === wanted) break;
    }
    return found;
  }

  count(query: Query): number {
    const standby = query.readPreference && this.store.standbyFor(this.name, query);
    if (standby) return standby.open(this.name).count({ ...query, readPreference: undefined });
    const { selector, skip = 0, limit = 0 } = query;
    const start = performance.now();
    const rest = Math.max(this.countUpTo(selector, limit && skip + limit) - skip, 0);
    this.tellSlow(start, selector);
    return limit ? Math.min(rest, limit) : rest;
  }

  /** How many documents match; who wants to know of some only may get a smaller number. */
  protected countUpTo(selector: Selector, wanted: number): number {
    const id = selector["_id"];
    if (typeof id === "string") return this.#findOne(id, { selector }).length;
    return this.withLayout((layout) => {
      const part = narrow(layout, selector);
      if (!part.isExact) return this.#matching(layout, part, selector, "number", wanted).length;
      return Number(
        this.engine.first(`SELECT count(*) FROM ${layout.table}${where(part)}`, part.values)?.[0],
      );
    });
  }

  protected tellSlow(start: number, selector: Selector): void {
    const { onSlow } = this.store;
    const duration = performance.now() - start;
    if (onSlow && duration > SLOW_SCAN && this.#mayScan(selector))
      onSlow(this.name, selectorShape(selector), Math.round(duration));
  }

  /** Whether a search may have looked through many documents. With an index it has only waited for others. */
  #mayScan(selector: Selector): boolean {
    return this.withLayout(
      (layout) =>
        !narrow(layout, selector).isIndexed &&
        this.engine.first(`SELECT 1 FROM ${layout.table} LIMIT 1 OFFSET ${FEW}`) !== undefined,
    );
  }

  insert(document: Document): void {
    if (typeof document._id !== "string" || document._id === "")
      throw new TypeError(`A document of ${this.name} needs a text as its id`);
    this.store.write(() => this.#insert(document), REPEATABLE);
  }

  #insert(document: Document): void {
    const json = toJson(document);
    const text = JSON.stringify(json);
    this.put(document._id, text, json);
    this.store.note(this.name, document._id, undefined, new Stored({ text }));
  }

  /** Stores a new document. */
  protected put(id: string, text: string, json: unknown): void {
    this.#refusing(() =>
      this.withLayout((known) => {
        const keys = known.keys(json);
        this.#admitOdd(known, keys).insert(this.engine, id, text, json, keys);
      }),
    );
  }

  /** Before a column holds its first list or object, everybody must know that it no longer decides. */
  #admitOdd(layout: TableLayout, keys: readonly SqlValue[]): TableLayout {
    const paths = layout.newlyOdd(keys);
    if (paths.length > 0) this.layout = layout.withOdd(this.engine, paths);
    return this.layout;
  }

  #refusing<Result>(write: () => Result): Result {
    try {
      return write();
    } catch (error) {
      if (!isDuplicate(error)) throw error;
      throw new DuplicateKeyError(this.name, this.layout.refusedFields(error));
    }
  }

  update(selector: Selector, modifier: Modifier, options: UpdateOptions = {}): UpdateResult {
    const { multi, upsert, arrayFilters } = options;
    return this.store.write(() => {
      const found = this.forWriting(selector, !multi);
      const changed = found.flatMap((one) => {
        const next = modify(one.document, modifier, { positions: one.match.positions, arrayFilters });
        return next === one.document ? [] : [() => this.#replace(one, next)];
      });
      // Within a larger transaction too, all are changed or none.
      if (changed.length > 1) this.store.atomic(() => changed.forEach((change) => change()));
      else changed[0]?.();
      if (found.length > 0 || !upsert) return { numberAffected: found.length };
      const document = documentForUpsert(selector, modifier);
      this.#insert(document);
      return { numberAffected: 1, insertedId: document._id };
    }, REPEATABLE);
  }

  #replace(found: Found, next: Document): void {
    const after = toJson(next);
    const text = JSON.stringify(after);
    if (found.text === text) return;
    this.replace(found, text, after);
    this.store.note(this.name, next._id, new Stored(found), new Stored({ text }, found.number));
  }

  /** Stores a document in the place of the one that was found. */
  protected replace({ number, document }: Found, text: string, after: unknown): void {
    const before = toJson(document);
    this.#refusing(() =>
      this.withLayout((known) => {
        const keys = known.keys(after);
        this.#admitOdd(known, keys).replace(this.engine, { number, text, before, after, keys });
      }),
    );
  }

  remove(selector: Selector): number {
    return this.store.write(() => {
      const found = this.forWriting(selector, false);
      for (const one of found) {
        this.erase(one);
        this.store.note(this.name, one.document._id, new Stored(one), undefined);
      }
      return found.length;
    }, REPEATABLE);
  }

  protected erase({ number, document }: Found): void {
    this.layout.remove(this.engine, number, toJson(document));
  }

  /** The documents that a write concerns, with their numbers. */
  protected forWriting(selector: Selector, isOne: boolean): Found[] {
    const matches = compileSelector(selector);
    const id = selector["_id"];
    if (typeof id === "string") return this.#oneForWriting(id, matches);
    return this.withLayout((layout) => {
      const part = narrow(layout, selector);
      const limit = isOne && part.isExact ? " LIMIT 1" : "";
      const rows = this.engine.all(
        `SELECT number, document FROM ${layout.table}${where(part)} ORDER BY number${limit}`,
        part.values,
      );
      const found: Found[] = [];
      for (const row of rows) {
        const one = readFound(row, matches);
        if (one.match.matches) found.push(one);
        if (isOne && found.length > 0) break;
      }
      return found;
    });
  }

  #oneForWriting(id: string, matches: ReturnType<typeof compileSelector>): Found[] {
    const stored = this.#stored(id);
    const match = stored && matches(stored.document);
    if (!stored || !match?.matches) return [];
    const { text, document, number = this.order(id) ?? 0 } = stored;
    return [{ number, text, document, match }];
  }

  next(selector: Selector, after: number): Numbered | undefined {
    const matches = compileSelector(selector);
    return this.withLayout((layout) => {
      for (let last = after; ;) {
        const isAhead = this.#ahead?.selector === selector && this.#ahead.after === last;
        const ahead =
          isAhead && this.#ahead?.places.length ? this.#ahead : this.#lookAhead(layout, selector, last);
        const place = ahead.places.shift();
        if (place === undefined) return undefined;
        ahead.after = last = place;
        const found = this.at(layout, place, matches);
        // It may have been removed since.
        if (!found) continue;
        return { number: place, document: found.document, isMatching: found.match.matches };
      }
    });
  }

  /** The document at a place in the order of insertion. */
  protected at({ table }: TableLayout, place: number, matches: Matcher): Found | undefined {
    const row = this.engine.first(`SELECT number, document FROM ${table} WHERE number = ?`, [place]);
    return row && readFound(row, matches);
  }

  /** Finds the next documents of a long work in one go: the database may have to sort all that match. */
  #lookAhead(layout: TableLayout, selector: Selector, after: number): Ahead {
    const part = narrow(layout, selector);
    const rows = this.engine.all(
      `SELECT number FROM ${layout.table} WHERE number > ?${part.sql && ` AND ${part.sql}`} ORDER BY number LIMIT ${AHEAD}`,
      [after, ...part.values],
    );
    return (this.#ahead = { selector, after, places: rows.map(([number]) => Number(number)) });
  }

  aggregate(pipeline: readonly Selector[]): Fields[] {
    return this.store.aggregate(this.name, pipeline);
  }

  observe(query: Query, observer: Observer): () => void {
    return this.store.live.observe(this.name, query, observer);
  }

  watch(query: Query, changed: () => void): () => void {
    return this.store.live.watch(this.name, query, changed);
  }

  depend(query: Query, computation: Computation): void {
    this.store.live.depend(this.name, query, computation);
  }

  /** Whether an index is still to come, or documents wait for it. Who does not know the indexes leaves that to others. */
  get isFilling(): boolean {
    return !this.#isAdapted || (this.indexes !== undefined && this.layout.plan.filling !== undefined);
  }

  /** Has the indexes as they are declared, whatever became of the transaction that opened the table, or fills them further. */
  fillIndexes(): void {
    if (!this.#isAdapted) {
      this.layout = this.#open();
      this.#isAdapted = true;
      return;
    }
    const known = this.layout;
    const { isMine, layout } = this.store.atomic(() => {
      const present = this.store.readLayout(this.name) ?? known;
      const isMine = present.plan.filling?.to === known.plan.filling?.to;
      return { isMine, layout: isMine ? present.fill(this.engine) : present };
    });
    this.layout = layout;
    // Together they would be no faster, and nobody else could write.
    if (!isMine && this.isFilling) throw new BeginAnewError("another process is filling them");
  }
}

export function readFound([number, text]: Row, matches: ReturnType<typeof compileSelector>): Found {
  const document = readDocument(text);
  return { number: Number(number), text: String(text), document, match: matches(document) };
}

export const where = ({ sql }: Narrowing): string => (sql ? ` WHERE ${sql}` : "");

/** The order in SQL, if the database can tell it. Equals follow in the order of their insertion. */
export function orderSql(
  layout: TableLayout,
  sort: Exclude<Query["sort"], (...compared: never) => unknown>,
): string | undefined {
  let sql = "";
  for (const [path, direction] of sort ? sortPairs(sort) : []) {
    const column = layout.column(path);
    if (!column || column.isOdd) return undefined;
    sql += `${column.sql}${direction === 1 ? layout.dialect.up : layout.dialect.down}, `;
  }
  return `${sql}number`;
}
