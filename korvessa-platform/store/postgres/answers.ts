import { BeginAnewError } from "korvessa-platform/collection/table";
import type { OwnChange } from "korvessa-platform/store/changes";
import type { Row } from "korvessa-platform/store/engine";
import { LAST_SQL, newsSql } from "korvessa-platform/store/postgres/change-feed";
import { Demand } from "korvessa-platform/store/postgres/demand";
import { Drafts } from "korvessa-platform/store/postgres/drafts";
import type { PostgresEngine, Question } from "korvessa-platform/store/postgres/engine";
import { arrayText } from "korvessa-platform/store/postgres/keys";
import { type Answered, QueryCache, type Source, nameOf } from "korvessa-platform/store/postgres/query-cache";
import { readTold } from "korvessa-platform/store/postgres/told";
import { type Dependence, type Trait, concerns } from "korvessa-platform/store/postgres/traits";
import { groupBy } from "korvessa-vendor/lodash";

const NEWS_SQL = newsSql("?", "?");

/** In milliseconds. Who follows nobody and has heard nothing for so long forgets what it knows instead of catching up. */
const SILENT = 10_000;

/** A transaction that reads and writes here beside those of others, until all is compared and sent at its end. */
export class Attempt {
  readonly drafts = new Drafts();
  /** On what its answers depend, by the text in which the database reads it. */
  readonly reads = new Map<string, readonly Trait[]>();
  /** No change up to this number concerns any of them. */
  since: number | undefined;
  /** It has tried what only a transaction can that has others wait. */
  isToBeAlone = false;
  /** It has gone on as if a document were not there that is. */
  isMistaken = false;

  constructor(
    /** On which everything is read. */
    readonly connection: string,
  ) {}

  noteRead(dependence: Dependence): void {
    for (const traits of dependence) this.reads.set(`{${traits.join()}}`, traits);
  }

  isConcernedBy(traits: ReadonlySet<Trait>): boolean {
    return concerns(traits, [...this.reads.values()]);
  }
}

/** A list of numbers as the database writes it. Without one a change may concern everything. */
const readTraits = (text: unknown): ReadonlySet<Trait> | undefined =>
  typeof text === "string" ? new Set(text.slice(1, -1).split(",").filter(Boolean).map(Number)) : undefined;

/** What this process remembers of the database's answers, and for how long it may rely on them. */
export class Answers {
  /** The transaction that is running beside those of others. */
  attempt: Attempt | undefined;
  readonly #cache = new QueryCache();
  readonly #demand = new Demand();
  /** What was changed since each reading began that goes on beside the running work. */
  readonly #readings = new Set<Set<Trait>>();
  /** The last own change of each document, until this process has heard of what others had done before. */
  readonly #own = new Map<string, number>();
  #lastOwn = 0;
  /** All that is remembered holds for this change, the last one of which this process has heard. */
  #heard: number | undefined;
  #heardAt = 0;

  constructor(
    readonly engine: PostgresEngine,
    readonly writer: string,
    /** While each change is heard of soon, also who is in no transaction can rely on the cache: the last one's number. */
    readonly told: () => number | undefined,
    /** Gets all changes that follow one, as they come with a transaction. */
    readonly tell: (since: number, news: readonly Row[]) => void,
  ) {}

  /** A transaction that has others wait reads past the cache: nobody compares what it has read. */
  get #isInUse(): boolean {
    return this.attempt !== undefined || (!this.engine.inTransaction && this.told() !== undefined);
  }

  /** What the database has answered to this question, if it would do so again: all rows, or at least the first ones. */
  recall(question: string, first = Infinity): readonly Row[] | undefined {
    this.#demand.ask(question);
    const known = this.#isInUse ? this.#cache.find(question) : undefined;
    if (!known || first > (known.limit ?? Infinity)) return undefined;
    this.attempt?.noteRead(known.dependence);
    return known.rows;
  }

  /** Takes what the database has just answered. With a transaction's first question came what others had written before. */
  answered(answer: Answered): void {
    this.attempt?.noteRead(answer.dependence);
    this.keep(answer);
  }

  keep(answered: Answered): void {
    if (!this.#isInUse) return;
    this.#heard ??= this.told();
    if (this.#heard !== undefined) this.#cache.keep(answered);
    this.#demand.have(answered.question);
  }

  /** Looks for a document that the transaction takes for absent, with its next question. */
  supposeNone(question: string, { select, id }: Source, dependence: Dependence): void {
    const { attempt } = this;
    this.engine.alsoAsk({
      sql: `${select}?`,
      values: [id],
      take: (rows) => {
        this.answered({ question, rows, dependence, source: { select, id } });
        if (rows.length === 0 || !attempt || this.attempt !== attempt) return;
        attempt.isMistaken = true;
        throw new BeginAnewError("There is a document that was taken for absent");
      },
    });
  }

  isKnown(question: string): boolean {
    return this.#cache.find(question) !== undefined;
  }

  /** Begins a transaction beside those of others. With its first question it hears what these have written lately. */
  begin(): Attempt {
    if (this.told() === undefined && performance.now() - this.#heardAt > SILENT) this.clear();
    const attempt = (this.attempt = new Attempt(this.engine.connection));
    const since = (attempt.since = this.#heard);
    const take = (rows: readonly Row[]) => {
      const isLate = rows.filter((row) => this.hear(row, attempt)).length > 0;
      this.#heardAt = performance.now();
      if (!isLate) attempt.since = this.#heard;
      if (since !== undefined) this.tell(since, rows);
    };
    const news =
      this.#heard === undefined
        ? { sql: LAST_SQL, values: [] }
        : { sql: NEWS_SQL, values: [this.writer, this.writer, this.writer, this.#heard] };
    this.engine.askAhead([{ ...news, take }, ...this.#readAnew()]);
    return attempt;
  }

  /** Others were faster than a transaction. Its next try has what it is going to write again with its first message. */
  lose({ drafts }: Attempt): void {
    for (const [collection, { id, stored }] of drafts.inOrder()) {
      const question = nameOf(collection, id);
      const { source, dependence } = (stored && this.#cache.find(question)) ?? {};
      if (source && dependence) this.#demand.want({ question, source, dependence });
    }
  }

  /** What brings the documents that will soon be asked for, as others have changed them. */
  #readAnew(): readonly Question[] {
    return Object.entries(groupBy(this.#demand.take(), ({ source }) => source.select)).map(
      ([select, wanted]) => ({
        sql: `${select}ANY(?::text[])`,
        values: [arrayText(wanted.map(({ source }) => source.id))],
        isSpare: true,
        take: (rows) => {
          for (const { question, source, dependence } of wanted) {
            const found = rows.filter((row) => row[2] === source.id);
            this.keep({ question, rows: found, dependence, source });
          }
        },
      }),
    );
  }

  /** Somebody has changed documents. Answers whether the transaction has read any of it. */
  hear([place, , text, documents]: Row, attempt?: Attempt): boolean {
    const number = Number(place);
    if (this.#heard !== undefined && number <= this.#heard) return false;
    const isFirst = this.#heard === undefined;
    this.#heard = number;
    this.#heardAt = performance.now();
    if (number >= this.#lastOwn) this.#own.clear();
    if (isFirst) return false;
    const traits = readTraits(text);
    let told: ReturnType<typeof readTold> | undefined;
    const newRows = ({ question, source }: Answered): readonly Row[] | undefined => {
      if (!source || !this.#isInUse || number <= (this.#own.get(question) ?? 0)) return undefined;
      const present = (told ??= readTold(documents)).get(question);
      return present && [[...present, source.id]];
    };
    // What others have changed may soon be wanted again.
    for (const { question, source, dependence } of this.#forget(traits, newRows))
      if (source) this.#demand.miss({ question, source, dependence });
    return attempt !== undefined && attempt.reads.size > 0 && (!traits || attempt.isConcernedBy(traits));
  }

  /** This process has changed documents: what it remembered of them no longer holds. */
  written(changes: readonly OwnChange[], number: number, traits: ReadonlySet<Trait> | undefined): void {
    this.#forget(traits);
    this.#lastOwn = number;
    for (const { collection, id } of changes) this.#own.set(nameOf(collection, id), number);
  }

  /** Drops what a change concerns, and answers it. */
  #forget(
    traits: ReadonlySet<Trait> | undefined,
    newRows?: (old: Answered) => readonly Row[] | undefined,
  ): readonly Answered[] {
    if (!traits) {
      this.#forgetAll();
      return [];
    }
    for (const changed of this.#readings) for (const trait of traits) changed.add(trait);
    return this.#cache.forget(traits, newRows);
  }

  /** Keeps what is read without anybody waiting for it, unless it is changed meanwhile. */
  async keepFrom(read: () => Promise<readonly Answered[]>): Promise<void> {
    const changed = new Set<Trait>();
    this.#readings.add(changed);
    try {
      for (const answered of await read())
        if (this.#readings.has(changed) && !concerns(changed, answered.dependence)) this.keep(answered);
    } finally {
      this.#readings.delete(changed);
    }
  }

  #forgetAll(): void {
    this.#cache.clear();
    this.#demand.clear();
    this.#readings.clear();
  }

  clear(): void {
    this.#forgetAll();
    this.#own.clear();
    this.#heard = undefined;
  }
}
