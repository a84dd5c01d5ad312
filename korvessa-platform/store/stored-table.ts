import {
  DuplicateKeyError,
  type Indexes,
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
import { isReactive } from "korvessa-platform/reactivity/computation";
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
import type { TableLayout } from "korvessa-platform/store/plan";
import { selectorShape } from "korvessa-platform/store/selector-shape";
import type { SqlStore } from "korvessa-platform/store/sql-store";

/** So many documents are read as one text, which is faster than one by one. */
const READ_AT_ONCE = 500;

/** So many documents more than wanted are read when the matcher may refuse some. */
const SPARE = 20;

/** So many documents of a long work are found at once. */
const AHEAD = 500;

/** A limit that leaves everything. */
const ALL = Number.MAX_SAFE_INTEGER;

/** A search through documents that took longer is worth an index. */
const SLOW_SCAN = 50;

type Found = Readonly<{ number: number; text: string; document: Document; match: Match }>;

/** What comes next in a long work: the places of documents behind the one that it has come to. */
type Ahead = { selector: Selector; after: number; places: number[] };

/** The documents of one collection in a database. */
export class StoredTable implements OrderedTable {
  #layout: TableLayout;
  #isForgotten = false;
  #ahead: Ahead | undefined;

  constructor(
    readonly name: string,
    readonly store: SqlStore,
    readonly engine: SqlConnection,
    readonly indexes: Indexes | undefined,
  ) {
    this.#layout = this.#open();
  }

  /** Says that the layout may have changed. */
  forgetLayout(): void {
    this.#isForgotten = true;
  }

  /** Runs with the present layout. Another process may have changed it: the first statement then finds no table. */
  #withLayout<Result>(work: (layout: TableLayout) => Result): Result {
    if (this.#isForgotten) {
      this.#isForgotten = false;
      this.#layout = this.store.readLayout(this.name) ?? this.#layout;
    }
    try {
      return work(this.#layout);
    } catch (error) {
      if (!isMissingTable(error)) throw error;
      const present = this.store.readLayout(this.name);
      if (present?.version === this.#layout.version) throw error;
      // A table that was created in a transaction has gone with it.
      this.#layout = present ?? this.#open();
      return work(this.#layout);
    }
  }

  #open(): TableLayout {
    return this.store.write(() => this.store.openLayout(this.name, this.indexes));
  }

  find(query: Query): Document[] {
    const standby = query.readPreference && this.store.standbyFor(this.name, query);
    if (standby) return standby.open(this.name).find({ ...query, readPreference: undefined });
    const { selector, fields } = query;
    // Whoever reads in a computation follows the query: with ten thousand readers its answer is still read once.
    const known = isReactive() ? this.store.known(this.name, query) : undefined;
    const documents =
      known?.map((document) => clone(document)) ??
      (typeof selector["_id"] === "string" ? this.#findOne(selector["_id"], query) : this.#search(query));
    return fields ? documents.map(compileFields(fields)) : documents;
  }

  #findOne(id: string, { selector, skip }: Query): Document[] {
    const matches = Object.keys(selector).length > 1 ? compileSelector(selector) : undefined;
    const document = this.read(id);
    if (!document || skip) return [];
    return !matches || matches(document).matches ? [document] : [];
  }

  /** The document with this id as it is now. */
  read(id: string): Document | undefined {
    if (this.store.notesReads) this.store.noteRead(this.name, undefined, [id]);
    const text = this.store.recall(this.name, id) ?? this.#readText(id);
    const document = text === undefined ? undefined : readDocument(text);
    return document?._id === id ? document : undefined;
  }

  #readText(id: string): unknown {
    const row = this.#withLayout(({ table, dialect }) =>
      this.engine.first(`SELECT document FROM ${table} WHERE id = ?`, [dialect.id(id)]),
    );
    if (row) this.store.remember(this.name, id, row[0]);
    return row?.[0];
  }

  /** The document's place in the order of insertion. */
  order(id: string): number | undefined {
    const row = this.#withLayout(({ table, dialect }) =>
      this.engine.first(`SELECT number FROM ${table} WHERE id = ?`, [dialect.id(id)]),
    );
    return row && Number(row[0]);
  }

  #search({ selector, sort, skip = 0, limit = 0 }: Query): Document[] {
    const start = performance.now();
    const found = this.#withLayout((layout) => {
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
    this.#noteFound(selector, found);
    this.#tellSlow(start, selector);
    return found;
  }

  #noteFound(selector: Selector, found: readonly Document[]): void {
    if (!this.store.notesReads) return;
    // Who has one document knows all that can become of its id.
    const isOne = typeof selector["_id"] === "string" && found.length === 1;
    this.store.noteRead(
      this.name,
      isOne ? undefined : selector,
      found.map(({ _id }) => _id),
    );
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
    const matches = compileSelector(selector);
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
    const all = this.#withLayout((layout) => {
      const part = narrow(layout, selector);
      if (!part.isExact || this.store.notesReads) {
        const found = this.#matching(layout, part, selector, "number", limit && skip + limit);
        this.#noteFound(selector, found);
        return found.length;
      }
      return Number(
        this.engine.first(`SELECT count(*) FROM ${layout.table}${where(part)}`, part.values)?.[0],
      );
    });
    this.#tellSlow(start, selector);
    const rest = Math.max(all - skip, 0);
    return limit ? Math.min(rest, limit) : rest;
  }

  #tellSlow(start: number, selector: Selector): void {
    const duration = performance.now() - start;
    if (duration > SLOW_SCAN) this.store.onSlow?.(this.name, selectorShape(selector), Math.round(duration));
  }

  insert(document: Document): void {
    if (typeof document._id !== "string" || document._id === "")
      throw new TypeError(`A document of ${this.name} needs a text as its id`);
    this.store.write(() => this.#insert(document));
  }

  #insert(document: Document): void {
    const json = toJson(document);
    const text = JSON.stringify(json);
    this.#refusing(() =>
      this.#withLayout((known) => {
        const keys = known.keys(json);
        this.#admitOdd(known, keys).insert(this.engine, document._id, text, json, keys);
      }),
    );
    this.store.note(this.name, document._id, undefined, text);
  }

  /** Before a column holds its first list or object, everybody must know that it no longer decides. */
  #admitOdd(layout: TableLayout, keys: readonly SqlValue[]): TableLayout {
    const paths = layout.newlyOdd(keys);
    if (paths.length > 0) this.#layout = layout.withOdd(this.engine, paths);
    return this.#layout;
  }

  #refusing<Result>(write: () => Result): Result {
    try {
      return write();
    } catch (error) {
      if (!isDuplicate(error)) throw error;
      throw new DuplicateKeyError(this.name, this.#layout.refusedFields(error));
    }
  }

  update(selector: Selector, modifier: Modifier, options: UpdateOptions = {}): UpdateResult {
    const { multi, upsert, arrayFilters } = options;
    return this.store.write(() => {
      const found = this.#forWriting(selector, !multi);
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
    });
  }

  #replace({ number, text: textBefore, document }: Found, next: Document): void {
    const after = toJson(next);
    const text = JSON.stringify(after);
    if (textBefore === text) return;
    const before = toJson(document);
    this.#refusing(() =>
      this.#withLayout((known) => {
        const keys = known.keys(after);
        this.#admitOdd(known, keys).replace(this.engine, { number, text, before, after, keys });
      }),
    );
    this.store.note(this.name, next._id, textBefore, text);
  }

  remove(selector: Selector): number {
    return this.store.write(() => {
      const found = this.#forWriting(selector, false);
      for (const { number, text, document } of found) {
        this.#layout.remove(this.engine, number, toJson(document));
        this.store.note(this.name, document._id, text, undefined);
      }
      return found.length;
    });
  }

  /** The documents that a write concerns, with their numbers. */
  #forWriting(selector: Selector, isOne: boolean): Found[] {
    const matches = compileSelector(selector);
    return this.#withLayout((layout) => {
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
      this.#noteFound(
        selector,
        found.map(({ document }) => document),
      );
      return found;
    });
  }

  next(selector: Selector, after: number): Numbered | undefined {
    const matches = compileSelector(selector);
    return this.#withLayout((layout) => {
      for (let last = after; ;) {
        const isAhead = this.#ahead?.selector === selector && this.#ahead.after === last;
        const ahead =
          isAhead && this.#ahead?.places.length ? this.#ahead : this.#lookAhead(layout, selector, last);
        const place = ahead.places.shift();
        if (place === undefined) return undefined;
        ahead.after = last = place;
        const row = this.engine.first(`SELECT number, document FROM ${layout.table} WHERE number = ?`, [
          place,
        ]);
        // It may have been removed since.
        if (!row) continue;
        const { number, document, match } = readFound(row, matches);
        return { number, document, isMatching: match.matches };
      }
    });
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

  /** Whether documents that are older than an index still wait for it. */
  get isFilling(): boolean {
    return this.#layout.plan.filling !== undefined;
  }

  /** Indexes some more of them. */
  fillIndexes(): void {
    this.store.atomic(() => {
      // Another process may have gone on with it meanwhile.
      this.#layout = (this.store.readLayout(this.name) ?? this.#layout).fill(this.engine);
    });
  }
}

function readFound([number, text]: Row, matches: ReturnType<typeof compileSelector>): Found {
  const document = readDocument(text);
  return { number: Number(number), text: String(text), document, match: matches(document) };
}

const where = ({ sql }: Narrowing): string => (sql ? ` WHERE ${sql}` : "");

/** The order in SQL, if the database can tell it. Equals follow in the order of their insertion. */
function orderSql(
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
