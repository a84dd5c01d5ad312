import { BeginAnewError, StoreAwayError } from "korvessa-platform/collection/table";
import { noteWait } from "korvessa-platform/standstill";
import type { Row, SqlConnection, SqlValue } from "korvessa-platform/store/engine";
import {
  ANOTHER_CONNECTION,
  type Outcome,
  type Refusal,
  type Reply,
  type Request,
  type Statement,
  UNREACHABLE,
} from "korvessa-platform/store/postgres/messages";
import { ConnectionThread } from "korvessa-platform/store/postgres/thread";

/** So many statements are prepared; they stay with the connection as long as it lasts. */
const MOST_PREPARED = 2000;

/** A statement is prepared when it comes for this time: most of what people search by comes once. */
const PREPARED_FROM = 3;

const MOST_TEXTS = 20_000;

/** An error of the database, with its code. */
class PostgresError extends Error {
  override readonly name: string = "PostgresError";
  readonly code: string;
  /** The unique index that has refused a document. */
  readonly constraint: string | undefined;

  constructor({ message, code, constraint }: Refusal) {
    super(message);
    this.code = code;
    this.constraint = constraint;
  }
}

/** The way to the database is lost. Whoever was in the middle of something does not know whether it was stored. */
export class UnreachableError extends StoreAwayError {
  override readonly name = "UnreachableError";
  readonly code = UNREACHABLE;

  constructor(reason: string) {
    super(`The database cannot be reached: ${reason}`);
    // Where it was noticed helps nobody, and would fill the log as long as the database is away.
    delete this.stack;
  }
}

/** Waited too long for a lock, a deadlock, a conflict, a table that has another name by now. */
const MISSING_TABLE = "42P01";
const INTERRUPTIONS: readonly string[] = ["55P03", "40P01", "40001", MISSING_TABLE];

/** The database has ended a transaction only because of what others were doing at the same time. */
class InterruptedError extends BeginAnewError {
  override readonly name = "InterruptedError";

  constructor(
    message: string,
    readonly code: string,
  ) {
    super(message);
  }
}

const isAway = ({ code }: Refusal): boolean => code === UNREACHABLE || code === ANOTHER_CONNECTION;

function toError(refusal: Refusal): Error {
  const { code, message } = refusal;
  if (isAway(refusal)) return new UnreachableError(message);
  return INTERRUPTIONS.includes(code) ? new InterruptedError(message, code) : new PostgresError(refusal);
}

type Known = { text: string; name: string | undefined; uses: number };

/** A statement that waits for the next one, and who takes what it brings. */
type Ahead = Readonly<{
  statement: Statement;
  take?: ((outcome: Outcome) => void) | undefined;
  isSpare?: boolean | undefined;
}>;

/** What is asked beside something else, and who takes the answer. */
export type Question = Readonly<{
  sql: string;
  values: readonly SqlValue[];
  take(rows: readonly Row[]): void;
  /** Nobody misses the answer if there is none. */
  isSpare?: boolean;
}>;

/** A part of a transaction that can fail alone. Its savepoint is made with its first write. */
type Part = { savepoint: string | undefined; isOwn: boolean };

/**
 * A connection to PostgreSQL for synchronous code: a thread talks to the database while this one waits. What can wait
 * for the next statement (the beginning of a transaction, savepoints, writes without an answer) goes out with it.
 */
export class PostgresEngine implements SqlConnection {
  readonly #thread: ConnectionThread;
  readonly #known = new Map<string, Known>();
  #prepared = 0;
  #ahead: Ahead[] = [];
  /** What begins the present transaction. */
  #beginning: readonly Ahead[] = [];
  #parts: Part[] = [];
  #savepoints = 0;
  #inTransaction = false;
  /** Whether the database has begun the transaction. */
  #isBegun = false;
  /** What has ended the present transaction for the database. */
  #failure: Error | undefined;
  #connection = "";
  /** How often tables or indexes were made or changed. */
  definitions = 0;
  /** Whether somebody may wait for this server while it waits for the database. */
  isServing = true;
  /**
   * Called when the connection was lost, and with each new one: a commit of which nobody has heard may be stored, and the
   * database may have lost what had not reached its disk.
   */
  onConnection: (() => void) | undefined;
  /** Called before each write but those of `transact`. */
  onWrite: (() => void) | undefined;

  constructor(url: string, program: string, writer = "") {
    this.#thread = new ConnectionThread(url, program, writer);
  }

  #ask(request: Request): Reply {
    const start = performance.now();
    const reply = this.#thread.ask({ ...request, isServing: this.isServing });
    const isLost = reply.connection !== this.#connection || ("refusal" in reply && isAway(reply.refusal));
    // A transaction waits for those of others as it begins and as it is stored. Other work is done for whoever asks.
    const waits = request.hasNews === true || (this.#inTransaction && !this.#isBegun);
    if (isLost || waits) noteWait(performance.now() - start);
    this.#connection = reply.connection;
    if (isLost) this.onConnection?.();
    return reply;
  }

  /** Which connection this is, as far as this side knows. */
  get connection(): string {
    return this.#connection;
  }

  /** The statement with the database's own signs for its values. */
  statement(sql: string, values: readonly SqlValue[] = []): Statement {
    let known = this.#known.get(sql);
    if (!known) {
      if (this.#known.size >= MOST_TEXTS) this.#forgetTexts();
      let place = 0;
      known = { text: sql.replace(/\?/g, () => `$${++place}`), name: undefined, uses: 0 };
      this.#known.set(sql, known);
    }
    if (++known.uses === PREPARED_FROM && this.#prepared < MOST_PREPARED) known.name = `s${this.#prepared++}`;
    return { text: known.text, name: known.name, values };
  }

  #forgetTexts(): void {
    for (const [sql, { name }] of this.#known) if (name === undefined) this.#known.delete(sql);
  }

  /** Sends what was put off, and this one. Answers what it has brought. */
  #send(statement: Statement, isWriting: boolean, hasNews = false): Outcome | undefined {
    if (this.#failure) throw this.#failure;
    if (isWriting) this.#beforeWriting();
    const ahead = this.#ahead;
    this.#ahead = [];
    const isFirst = !this.#isBegun;
    const reply = this.#ask({
      statements: [...ahead.map((one) => one.statement), statement],
      // What commits may have done so, though nobody has heard of it.
      isRepeatable: isFirst && !hasNews && (this.#inTransaction || !isWriting),
      hasNews,
      // The rest of a transaction belongs to its beginning: on another connection it would be stored alone.
      connection: isFirst ? undefined : this.#connection,
    });
    if ("refusal" in reply) {
      if (!ahead[reply.at]?.isSpare) throw this.#refuse(reply.refusal, isFirst, ahead, reply.at);
      if (this.#inTransaction) this.#ask({ statements: [{ text: "ROLLBACK" }] });
      this.#ahead = ahead.filter(({ isSpare }) => !isSpare);
      return this.#send(statement, isWriting, hasNews);
    }
    if (this.#inTransaction) this.#isBegun = true;
    ahead.forEach(({ take }, index) => {
      const outcome = reply.outcomes[index];
      if (outcome) take?.(outcome);
    });
    return reply.outcomes[ahead.length];
  }

  /**
   * An error ends a transaction for the database, unless a part of it can fail alone. One in which nothing had been done
   * yet begins anew when a table has another name by now.
   */
  #refuse(refusal: Refusal, isFirst: boolean, ahead: readonly Ahead[], at: number): Error {
    const error = toError(refusal);
    if (!this.#inTransaction) {
      this.#ahead = [...ahead];
      return error;
    }
    if (isFirst && refusal.code === MISSING_TABLE && this.#beginning.length > 0) {
      this.#ask({ statements: [{ text: "ROLLBACK" }] });
      this.#ahead = [...this.#beginning];
      for (const part of this.#parts) part.savepoint = undefined;
      return error;
    }
    this.#isBegun ||= !isAway(refusal);
    // Whoever has put a statement off has gone on without it.
    const canGoBack = at >= ahead.length && this.#parts.at(-1)?.savepoint !== undefined;
    if (isAway(refusal) || !canGoBack || INTERRUPTIONS.includes(refusal.code)) this.#failure = error;
    return error;
  }

  first(sql: string, values: readonly SqlValue[] = []): Row | undefined {
    return this.all(sql, values)[0];
  }

  all(sql: string, values: readonly SqlValue[] = []): Row[] {
    return [...(this.#send(this.statement(sql, values), false)?.rows ?? [])];
  }

  /**
   * Has questions go out with the next statement, and before it. They take the place of any that still wait, but follow
   * the beginning of a transaction.
   */
  askAhead(questions: readonly Question[]): void {
    const asked = questions.map((question) => this.#toAhead(question));
    this.#ahead = this.#inTransaction ? [...this.#ahead, ...asked] : asked;
  }

  /** Has one more question go out with the next statement. */
  alsoAsk(question: Question): void {
    this.#ahead.push(this.#toAhead(question));
  }

  #toAhead({ sql, values, take, isSpare }: Question): Ahead {
    return { statement: this.statement(sql, values), take: ({ rows }) => take(rows), isSpare };
  }

  run(sql: string, values: readonly SqlValue[] = []): { changes: number; number: number } {
    const { count, rows } = this.#send(this.statement(sql, values), true) ?? { count: 0, rows: [] };
    return { changes: count, number: Number(rows[0]?.[0] ?? 0) };
  }

  post(sql: string, values: readonly SqlValue[] = []): void {
    if (!this.#inTransaction) {
      this.run(sql, values);
      return;
    }
    this.#beforeWriting();
    this.#ahead.push({ statement: this.statement(sql, values) });
  }

  execute(sql: string): void {
    this.definitions++;
    this.#send({ text: sql }, true);
  }

  get inTransaction(): boolean {
    return this.#inTransaction;
  }

  /** Begins a transaction with the next statement, and these before it. What the last of them brings is handed over. */
  begin(first: readonly string[], onBegin?: (row: Row) => void): void {
    this.#inTransaction = true;
    this.#isBegun = false;
    this.#failure = undefined;
    this.#beginning = ["BEGIN", ...first].map((text, index) => ({
      statement: { text },
      take: index === first.length ? ({ rows }) => onBegin?.(rows[0] ?? []) : undefined,
    }));
    this.#ahead = [...this.#beginning];
  }

  /** Commits, with a last statement that notes the changes, if there are any. Answers what that has brought. */
  commit(last?: Statement): Outcome | undefined {
    if (this.#failure) throw this.#failure;
    if (!this.#isBegun && !last) {
      this.#end();
      return undefined;
    }
    let outcome: Outcome | undefined;
    if (last) this.#ahead.push({ statement: last, take: (brought) => (outcome = brought) });
    checkCommit(this.#send({ text: "COMMIT" }, false, last !== undefined));
    this.#end();
    return outcome;
  }

  rollback(): void {
    const isThere = this.#isBegun && !(this.#failure instanceof UnreachableError);
    this.#end();
    if (isThere) this.#ask({ statements: [{ text: "ROLLBACK" }] });
  }

  /**
   * Carries out a whole transaction in one message, or the rest of the one that has begun, if the connection is still the
   * one on which everything was read.
   */
  transact(statements: readonly Statement[], connection: string): readonly Outcome[] {
    this.#ahead = [];
    const all = this.#inTransaction ? [...statements, { text: "COMMIT" }] : statements;
    const reply = this.#ask({ statements: all, connection, hasNews: true });
    if ("refusal" in reply) {
      const { refusal } = reply;
      // Nothing was carried out: it can begin anew.
      if (refusal.code === ANOTHER_CONNECTION) throw new InterruptedError(refusal.message, refusal.code);
      throw toError(refusal);
    }
    if (this.#inTransaction) checkCommit(reply.outcomes.at(-1));
    this.#end();
    return reply.outcomes.slice(0, statements.length);
  }

  #end(): void {
    this.#inTransaction = false;
    this.#isBegun = false;
    this.#failure = undefined;
    this.#ahead = [];
    this.#parts = [];
    this.#savepoints = 0;
  }

  /** All parts that have not written yet can go back to the same point. */
  #beforeWriting(): void {
    this.onWrite?.();
    const fresh = this.#parts.filter(({ savepoint }) => savepoint === undefined);
    const [outer] = fresh;
    if (!outer) return;
    const name = `p${this.#savepoints++}`;
    for (const part of fresh) part.savepoint = name;
    outer.isOwn = true;
    this.#ahead.push({ statement: { text: `SAVEPOINT ${name}` } });
  }

  savepoint<Result>(work: () => Result): Result {
    const part: Part = { savepoint: undefined, isOwn: false };
    this.#parts.push(part);
    try {
      const result = work();
      this.#parts.pop();
      if (part.isOwn) this.#release(part.savepoint);
      return result;
    } catch (error) {
      this.#parts.pop();
      if (part.savepoint !== undefined && !this.#failure) this.#goBackTo(part.savepoint);
      throw error;
    }
  }

  /** The place of a savepoint that was not sent yet. */
  #placeAhead(savepoint: string | undefined): number {
    return this.#ahead.findIndex(({ statement }) => statement.text === `SAVEPOINT ${savepoint}`);
  }

  #release(savepoint: string | undefined): void {
    const place = this.#placeAhead(savepoint);
    // Nobody needs to go back there any more.
    if (place >= 0) this.#ahead.splice(place, 1);
    else this.#ahead.push({ statement: { text: `RELEASE ${savepoint}` } });
  }

  #goBackTo(savepoint: string): void {
    // What was put off belongs to what is taken back, unless it is this point itself.
    const place = this.#placeAhead(savepoint);
    if (place >= 0) this.#ahead.splice(place + 1);
    else this.#ahead = [{ statement: { text: `ROLLBACK TO ${savepoint}` } }];
  }

  close(): Promise<void> {
    return this.#thread.close();
  }
}

/** The database ends a transaction that has failed with a word of its own, and without an error. */
function checkCommit(outcome: Outcome | undefined): void {
  if (outcome?.command !== "COMMIT") throw new Error("The database has taken the transaction back");
}
