import { DuplicateKeyError, type Indexes, type Query } from "korvessa-platform/collection/table";
import { compileSelector } from "korvessa-platform/documents/selector";
import { compileSort } from "korvessa-platform/documents/sort";
import { givenIds } from "korvessa-platform/documents/is-document";
import type { Document, Selector } from "korvessa-platform/documents/types";
import type { Change } from "korvessa-platform/live/change";
import type { Row, SqlConnection, SqlValue } from "korvessa-platform/store/engine";
import { narrow } from "korvessa-platform/store/narrow";
import type { Answers } from "korvessa-platform/store/postgres/answers";
import type { Draft } from "korvessa-platform/store/postgres/drafts";
import { type Source, nameOf, questionFor } from "korvessa-platform/store/postgres/query-cache";
import type { PostgresEngine } from "korvessa-platform/store/postgres/engine";
import { arrayText } from "korvessa-platform/store/postgres/keys";
import { ask } from "korvessa-platform/store/postgres/session";
import { type Dependence, type Trait, dependenceOf, traitsOf } from "korvessa-platform/store/postgres/traits";
import type { Client } from "korvessa-vendor/pg";
import type { TableLayout } from "korvessa-platform/store/plan";
import type { SqlStore } from "korvessa-platform/store/sql-store";
import {
  type Found,
  type Matcher,
  StoredTable,
  orderSql,
  readFound,
  where,
} from "korvessa-platform/store/stored-table";

/** So many documents more than wanted are read when the matcher may refuse some. */
const SPARE = 20;

/** So many ids are looked up one by one. */
const MANY = 500;

/** The documents that a selector names by their ids. */
function idsIn({ _id }: Selector): readonly string[] | undefined {
  if (typeof _id === "string") return [_id];
  const $in = typeof _id === "object" && _id !== null && "$in" in _id ? _id.$in : undefined;
  if (!Array.isArray($in) || $in.length > MANY) return undefined;
  const given = givenIds($in);
  const ids = given.filter((id) => typeof id === "string");
  return ids.length === given.length ? [...new Set(ids)] : undefined;
}

const selectById = ({ table }: TableLayout): string =>
  `SELECT number, document, id FROM ${table} WHERE id = `;

function comparisonFor(sort: Query["sort"]): (one: Found, other: Found) => number {
  const compare = typeof sort === "function" ? sort : compileSort(sort ?? {});
  return (one, other) => compare(one.document, other.document) || one.number - other.number;
}

/**
 * The documents of a collection in PostgreSQL. What was read lately is remembered; what a transaction writes beside those
 * of others is kept here until its end, and found by it as if it were stored.
 */
export class PostgresTable extends StoredTable {
  constructor(
    name: string,
    store: SqlStore,
    readonly database: PostgresEngine,
    indexes: Indexes | undefined,
    readonly answers: Answers,
  ) {
    super(name, store, database, indexes);
  }

  protected override search(query: Query): Document[] {
    const start = performance.now();
    const found = this.#find(query).map(({ document }) => document);
    this.tellSlow(start, query.selector);
    return found;
  }

  override read(id: string): Document | undefined {
    return this.#find({ selector: { _id: id } })[0]?.document;
  }

  override order(id: string): number | undefined {
    return this.#find({ selector: { _id: id } })[0]?.number;
  }

  protected override countUpTo(selector: Selector, wanted: number): number {
    if (idsIn(selector) || this.answers.attempt?.drafts.of(this.name))
      return this.#find({ selector, limit: wanted }).length;
    return this.withLayout((layout) => {
      const part = narrow(layout, selector);
      if (!part.isExact) return this.#find({ selector, limit: wanted }).length;
      const sql = `SELECT count(*) FROM ${layout.table}${where(part)}`;
      return Number(this.#ask(sql, part.values, dependenceOf(layout, this.name, selector))[0]?.[0]);
    });
  }

  protected override forWriting(selector: Selector, isOne: boolean): Found[] {
    return this.#find({ selector, limit: isOne ? 1 : 0 });
  }

  /** The documents that match, in order, as the running transaction sees them. */
  #find(query: Query): Found[] {
    const { selector, sort, skip = 0, limit = 0 } = query;
    const matches = compileSelector(selector);
    const drafts = this.answers.attempt?.drafts.of(this.name);
    const wanted = limit && skip + limit + (drafts?.size ?? 0);
    // What the transaction has written itself it need not ask for.
    const ids = idsIn(selector)?.filter((id) => !drafts?.has(id));
    let found = ids
      ? this.#withIds(ids, matches).toSorted(comparisonFor(sort))
      : this.#matching(query, matches, wanted);
    if (drafts) {
      const own = [...drafts.values()].flatMap(({ number, text }) => {
        const one = text === undefined ? undefined : readFound([number, text], matches);
        return one?.match.matches ? [one] : [];
      });
      found = [...found.filter(({ document }) => !drafts.has(document._id)), ...own].sort(
        comparisonFor(sort),
      );
    }
    return found.slice(skip, limit ? skip + limit : undefined);
  }

  #withIds(ids: readonly string[], matches: Matcher): Found[] {
    const rows = this.withLayout((layout) => {
      const questions = ids.map((id) => ({
        id: layout.dialect.id(id),
        name: nameOf(this.name, id),
        source: () => this.#sourceOf(id),
        dependence: () => dependenceOf(layout, this.name, { _id: id }),
      }));
      const known = questions.map(({ name }) => this.answers.recall(name));
      const unknown = questions.filter((_, index) => !known[index]);
      if (unknown.length === 0) return known.flatMap((rows) => rows ?? []);
      const [first] = unknown;
      const read =
        unknown.length === 1 && first
          ? this.engine.all(`${selectById(layout)}?`, [first.id])
          : this.engine.all(`${selectById(layout)}ANY(?::text[])`, [arrayText(unknown.map(({ id }) => id))]);
      for (const { id, name, dependence, source } of unknown) {
        const rows = read.filter((row) => row[2] === id);
        this.answers.answered({ question: name, rows, dependence: dependence(), source: source() });
      }
      return [...known.flatMap((rows) => rows ?? []), ...read];
    });
    return rows.map((row) => readFound(row, matches)).filter(({ match }) => match.matches);
  }

  protected override at(layout: TableLayout, place: number, matches: Matcher): Found | undefined {
    const sql = `SELECT number, document, id FROM ${layout.table} WHERE number = ?`;
    const row = this.engine.first(sql, [place]);
    if (!row) return undefined;
    const found = readFound(row, matches);
    const { _id } = found.document;
    const dependence = dependenceOf(layout, this.name, { _id });
    // As if it had been asked for by its id, which whoever gets it may do next.
    this.answers.answered({
      question: nameOf(this.name, _id),
      rows: [row],
      dependence,
      source: this.#sourceOf(_id),
    });
    const draft = this.answers.attempt?.drafts.of(this.name)?.get(_id);
    if (!draft) return found;
    return draft.text === undefined ? undefined : readFound([place, draft.text], matches);
  }

  /** Reads documents that live queries are about to ask for, one after the other, unless their changes have brought them. */
  async foresee(client: Client, changed: readonly string[]): Promise<void> {
    const { layout } = this;
    const ids = changed.filter((id) => !this.answers.isKnown(nameOf(this.name, id)));
    if (ids.length === 0) return;
    await this.answers.keepFrom(async () => {
      const rows = await ask(client, {
        text: `${selectById(layout)}ANY($1::text[])`,
        values: [arrayText(ids.map((id) => layout.dialect.id(id)))],
      });
      return ids.map((id) => ({
        question: nameOf(this.name, id),
        rows: rows.filter((row) => row[2] === layout.dialect.id(id)),
        source: this.#sourceOf(id),
        dependence: dependenceOf(layout, this.name, { _id: id }),
      }));
    });
  }

  /** The first documents that match, or all of them. */
  #matching({ selector, sort }: Query, matches: Matcher, wanted: number): Found[] {
    return this.withLayout((layout) => {
      const part = narrow(layout, selector);
      const order = typeof sort === "function" ? undefined : orderSql(layout, sort);
      const dependence = dependenceOf(layout, this.name, selector);
      const sql = `SELECT number, document FROM ${layout.table}${where(part)} ORDER BY ${order ?? "number"}`;
      const accepted = (rows: readonly Row[]) =>
        rows.map((row) => readFound(row, matches)).filter(({ match }) => match.matches);
      // Most of what the condition leaves does match, so that a few more rows mostly suffice.
      const size = wanted && order !== undefined ? wanted + (part.isExact ? 0 : SPARE) : 0;
      if (size > 0) {
        const rows = this.#ask(sql, part.values, dependence, size);
        const found = accepted(rows);
        if (found.length >= wanted || rows.length < size) return found.slice(0, wanted);
      }
      const found = accepted(this.#ask(sql, part.values, dependence));
      return order === undefined ? found.sort(comparisonFor(sort)) : found;
    });
  }

  /** The rows of an answer, or the first ones: whoever has asked for more or for all knows these too. */
  #ask(sql: string, values: readonly SqlValue[], dependence: Dependence, first = Infinity): readonly Row[] {
    // Selectors that narrow to the same statement may still depend on different changes.
    const question = questionFor(`${sql} ${arrayText(values)} ${dependence.join(";")}`);
    const known = this.answers.recall(question, first);
    if (known) return known.slice(0, first);
    const isLimited = first !== Infinity;
    const rows = this.engine.all(isLimited ? `${sql} LIMIT ?` : sql, isLimited ? [...values, first] : values);
    this.answers.answered({ question, rows, dependence, limit: rows.length < first ? undefined : first });
    return rows;
  }

  /** Whether a transaction can go on as if this document were absent: it is looked for with the next question. */
  supposeNone(id: string): boolean {
    const question = nameOf(this.name, id);
    if (this.answers.isKnown(question)) return false;
    this.answers.supposeNone(question, this.#sourceOf(id), dependenceOf(this.layout, this.name, { _id: id }));
    return true;
  }

  protected override put(id: string, text: string, json: unknown): void {
    const drafts = this.answers.attempt?.drafts;
    if (!drafts) super.put(id, text, json);
    else if (drafts.of(this.name)?.get(id)?.text === undefined) drafts.write(this.name, id, text);
    else throw new DuplicateKeyError(this.name, ["_id"]);
  }

  protected override replace(found: Found, text: string, after: unknown): void {
    if (this.answers.attempt) this.answers.attempt.drafts.write(this.name, found.document._id, text, found);
    else super.replace(found, text, after);
  }

  protected override erase(found: Found): void {
    if (this.answers.attempt)
      this.answers.attempt.drafts.write(this.name, found.document._id, undefined, found);
    else super.erase(found);
  }

  /** Writes what a transaction has left of a document. Answers nothing when the table has to change for it. */
  send(connection: SqlConnection, { id, stored, number, text }: Draft): boolean {
    const isNew = number !== stored?.number;
    const before: unknown = stored && JSON.parse(stored.text);
    if (stored && (isNew || text === undefined)) this.layout.remove(connection, stored.number, before);
    if (text === undefined) return true;
    const after: unknown = JSON.parse(text);
    const keys = this.layout.keys(after);
    if (this.layout.newlyOdd(keys).length > 0) return false;
    if (isNew) this.layout.insert(connection, id, text, after, keys);
    else if (text !== stored.text) this.layout.replace(connection, { number, text, before, after, keys });
    return true;
  }

  /** Remembers what a transaction has stored. A new document's number is known by then. */
  keep({ id, number, text, stored }: Draft, given: unknown): void {
    const place = number === stored?.number ? number : given;
    if (text === undefined || place === undefined) return;
    this.answers.keep({
      question: nameOf(this.name, id),
      rows: [[place, text, this.layout.dialect.id(id)]],
      dependence: dependenceOf(this.layout, this.name, { _id: id }),
      source: this.#sourceOf(id),
    });
  }

  /** Where this document can be read anew. */
  #sourceOf(id: string): Source {
    return { select: selectById(this.layout), id: this.layout.dialect.id(id) };
  }

  /** By which other answers are found that a change concerns. */
  traitsOf(change: Change): ReadonlySet<Trait> {
    return traitsOf(this.layout, change);
  }
}
