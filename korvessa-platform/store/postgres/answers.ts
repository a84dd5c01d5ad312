import type { Row } from "korvessa-platform/store/engine";
import { LAST_SQL } from "korvessa-platform/store/postgres/change-feed";
import { Drafts } from "korvessa-platform/store/postgres/drafts";
import type { PostgresEngine } from "korvessa-platform/store/postgres/engine";
import { Memory } from "korvessa-platform/store/postgres/memory";
import { type Dependence, type Trait, concerns } from "korvessa-platform/store/postgres/traits";

/** The traits of what others have changed since. */
const NEWS_SQL =
  "SELECT number, CASE WHEN writer = ? THEN '{}' ELSE traits::text END FROM changes WHERE number > ? ORDER BY number";

/** In milliseconds. Who has heard nothing for so long forgets what it knows instead of catching up. */
const SILENT = 10_000;

/** What the database has answered to a question, and on what that depends. */
export type Answered = Readonly<{ question: string; rows: readonly Row[]; dependence: Dependence }>;

/** A transaction that reads and writes here beside those of others, until all is compared and sent at its end. */
export class Attempt {
  readonly drafts = new Drafts();
  /** On what its answers depend, by the text in which the database reads it. */
  readonly reads = new Map<string, readonly Trait[]>();
  /** No change up to this number concerns any of them. */
  since: number | undefined;
  /** It has tried what only a transaction can that has others wait. */
  isToBeAlone = false;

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
  readonly #memory = new Memory();
  /** What was changed since each reading began that goes on beside the running work. */
  readonly #readings = new Set<Set<Trait>>();
  /** All that is remembered holds for this change, the last one of which this process has heard. */
  #heard: number | undefined;
  #heardAt = 0;

  constructor(
    readonly engine: PostgresEngine,
    readonly writer: string,
    /** While each change is heard of soon, also who is in no transaction can rely on the memory: the last one's number. */
    readonly told: () => number | undefined,
  ) {}

  /** A transaction that has others wait reads past the memory: nobody compares what it has read. */
  get #isInUse(): boolean {
    return this.attempt !== undefined || (!this.engine.inTransaction && this.told() !== undefined);
  }

  /** What the database has answered to this question, if it would do so again. */
  recall(question: string, dependence: Dependence): readonly Row[] | undefined {
    this.attempt?.noteRead(dependence);
    return this.#isInUse ? this.#memory.find(question) : undefined;
  }

  keep(question: string, rows: readonly Row[], dependence: Dependence): void {
    if (!this.#isInUse) return;
    this.#heard ??= this.told();
    if (this.#heard !== undefined) this.#memory.keep(question, rows, dependence);
  }

  /**
   * Begins a transaction beside those of others. With its first question it hears what these have written lately; one
   * that begins anew hears it before, since it may have no question any more.
   */
  begin(isAnew: boolean): Attempt {
    if (performance.now() - this.#heardAt > SILENT) this.clear();
    const attempt = (this.attempt = new Attempt());
    attempt.since = this.#heard;
    const take = (rows: readonly Row[]) => {
      const isLate = rows.filter(([number, traits]) => this.hear(Number(number), traits, attempt)).length > 0;
      this.#heardAt = performance.now();
      if (!isLate) attempt.since = this.#heard;
    };
    if (this.#heard === undefined) this.engine.askAhead(LAST_SQL, [], take);
    else this.engine.askAhead(NEWS_SQL, [this.writer, this.#heard], take);
    if (isAnew) this.engine.first("SELECT 1");
    return attempt;
  }

  /** Somebody has changed documents with these traits. Answers whether the transaction has read any of it. */
  hear(number: number, text: unknown, attempt?: Attempt): boolean {
    if (this.#heard !== undefined && number <= this.#heard) return false;
    const isFirst = this.#heard === undefined;
    this.#heard = number;
    this.#heardAt = performance.now();
    if (isFirst) return false;
    const traits = readTraits(text);
    this.forget(traits);
    return attempt !== undefined && attempt.reads.size > 0 && (!traits || attempt.isConcernedBy(traits));
  }

  forget(traits: ReadonlySet<Trait> | undefined): void {
    if (!traits) {
      this.#forgetAll();
      return;
    }
    this.#memory.forget(traits);
    for (const changed of this.#readings) for (const trait of traits) changed.add(trait);
  }

  /** Keeps what is read without anybody waiting for it, unless it is changed meanwhile. */
  async keepFrom(read: () => Promise<readonly Answered[]>): Promise<void> {
    const changed = new Set<Trait>();
    this.#readings.add(changed);
    try {
      for (const { question, rows, dependence } of await read())
        if (this.#readings.has(changed) && !concerns(changed, dependence))
          this.keep(question, rows, dependence);
    } finally {
      this.#readings.delete(changed);
    }
  }

  #forgetAll(): void {
    this.#memory.clear();
    this.#readings.clear();
  }

  clear(): void {
    this.#forgetAll();
    this.#heard = undefined;
  }
}
