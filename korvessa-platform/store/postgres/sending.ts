import { BeginAnewError } from "korvessa-platform/collection/table";
import { type OwnChange, writeNoted } from "korvessa-platform/store/changes";
import { type SqlValue, codeOf, isDuplicate } from "korvessa-platform/store/engine";
import type { Answers, Attempt } from "korvessa-platform/store/postgres/answers";
import { arrayText } from "korvessa-platform/store/postgres/keys";
import type { PostgresTable } from "korvessa-platform/store/postgres/postgres-table";
import { Recorder } from "korvessa-platform/store/postgres/recorder";
import { writeMark } from "korvessa-platform/store/sql-store";
import { writeTold } from "korvessa-platform/store/postgres/told";
import type { Trait } from "korvessa-platform/store/postgres/traits";

/** The locks of this program among all that the database may know. */
const LOCKS = 1_265_988_179;
export const lock = (kind: "setup" | "order" | "steps" | "writing"): string =>
  `${LOCKS}, ${["setup", "order", "steps", "writing"].indexOf(kind)}`;

/**
 * Transactions that are sent as one message share the lock of writing, and one that must be alone has it for itself: so it
 * never waits for a document that somebody holds who waits for it. Whoever shares it gets a place in the order of changes
 * at the end, and holds that lock no longer than it takes to compare and commit.
 */
export const WRITE_ALONE_SQL = `SELECT pg_advisory_xact_lock(${lock("writing")})`;
const WRITE_BESIDE_SQL = `SELECT pg_advisory_xact_lock_shared(${lock("writing")})`;
const TAKE_PLACE_SQL = `SELECT pg_advisory_xact_lock(${lock("order")})`;

const NOTE_SQL =
  "INSERT INTO changes (writer, written, traits, documents) VALUES (?, ?, ?::bigint[], ?) RETURNING number";

/**
 * Whether others have changed since what a transaction has read. Most changes share not even one special trait with it,
 * which is quickly seen: everybody waits for this.
 */
const CHANGED_SQL = `EXISTS (
  SELECT FROM changes WHERE number > ?::bigint AND writer <> ? AND (traits IS NULL OR traits && ?::bigint[] AND EXISTS (
    SELECT FROM unnest(?::text[]) AS read WHERE traits @> read::bigint[])))`;

/** When it is so there is nothing to note, and that the table refuses. */
const NOTE_UNCHANGED_SQL = `
  INSERT INTO changes (writer, written, traits, documents)
  SELECT ?, CASE WHEN ${CHANGED_SQL} THEN NULL ELSE ? END, ?::bigint[], ? RETURNING number`;
const NOTHING_TO_NOTE = "23502";

/** A change with more traits counts as one that may concern everything. */
const MOST_TRAITS = 10_000;

const listOf = (traits: ReadonlySet<Trait> | undefined): string | null =>
  traits ? `{${[...traits].join()}}` : null;

/** What transactions say to the database at their end. */
export class Sending {
  constructor(
    readonly answers: Answers,
    readonly table: (collection: string) => PostgresTable,
  ) {}

  /** Commits a transaction that has others wait, with a note of what it has written. */
  commit(written: readonly OwnChange[]): void {
    const { engine, writer } = this.answers;
    const traits = this.#traitsOf(written);
    const note = engine.statement(NOTE_SQL, [writer, ...this.#noteOf(written, traits)]);
    const number = Number(engine.commit(note)?.rows[0]?.[0]);
    this.answers.written(written, number, traits);
  }

  #comparison({ since, reads }: Attempt): readonly SqlValue[] {
    // What a selector asks for last is the most special.
    const special = new Set([...reads.values()].map((traits) => traits.at(-1)));
    return [since ?? null, this.answers.writer, `{${[...special].join()}}`, arrayText([...reads.keys()])];
  }

  /** Whether an error may come from what others have changed meanwhile. */
  isLate(attempt: Attempt): boolean {
    if (attempt.reads.size === 0) return false;
    const { engine } = this.answers;
    const isChanged = engine.first(`SELECT ${CHANGED_SQL}`, this.#comparison(attempt))?.[0] === "t";
    return isChanged || engine.connection !== attempt.connection;
  }

  /** Sends all that a transaction has written as one message. */
  send(attempt: Attempt, written: readonly OwnChange[]): void {
    const { engine } = this.answers;
    const traits = this.#traitsOf(written);
    const note = [this.answers.writer, ...this.#comparison(attempt), ...this.#noteOf(written, traits)];
    const statements = [engine.statement(WRITE_BESIDE_SQL)];
    const recorder = new Recorder(engine, statements);
    const stored = attempt.drafts.inOrder().map(([collection, draft]) => {
      attempt.isToBeAlone ||= !this.table(collection).send(recorder, draft);
      return { collection, draft, at: statements.length - 1 };
    });
    if (attempt.isToBeAlone) throw new BeginAnewError();
    for (const [name, position] of attempt.drafts.marks) writeMark(recorder, name, position);
    const end = [engine.statement(TAKE_PLACE_SQL), engine.statement(NOTE_UNCHANGED_SQL, note)];
    try {
      const outcomes = engine.transact([...statements, ...end], attempt.connection);
      const number = Number(outcomes.at(-1)?.rows[0]?.[0]);
      this.answers.written(written, number, traits);
      for (const { collection, draft, at } of stored)
        this.table(collection).keep(draft, outcomes[at]?.rows[0]?.[0]);
    } catch (error) {
      // Where somebody is to hear that a value is taken, it must be known at once.
      attempt.isToBeAlone = isDuplicate(error);
      if (codeOf(error) === NOTHING_TO_NOTE) throw new BeginAnewError();
      throw error;
    }
  }

  #noteOf(written: readonly OwnChange[], traits: ReadonlySet<Trait> | undefined): readonly SqlValue[] {
    return [writeNoted(written), listOf(traits), writeTold(written)];
  }

  #traitsOf(written: readonly OwnChange[]): ReadonlySet<Trait> | undefined {
    const traits = new Set(written.flatMap((change) => [...this.table(change.collection).traitsOf(change)]));
    return traits.size > MOST_TRAITS ? undefined : traits;
  }
}
