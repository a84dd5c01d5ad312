/*
 * Turns each write into a statement at the end of an array that the caller passed in and still
 * holds, so the order of calls is the order there.
 */
import type { SqlConnection, SqlValue } from "korvessa-platform/store/engine";
import type { PostgresEngine } from "korvessa-platform/store/postgres/engine";
import type { Statement } from "korvessa-platform/store/postgres/messages";

const refuse = (): never => {
  throw new Error("What is only taken down answers nothing");
};

/** Takes writes down instead of carrying them out, so that they can go out together. */
export class Recorder implements SqlConnection {
  readonly inTransaction = true;
  readonly first = refuse;
  readonly all = refuse;
  readonly execute = refuse;

  constructor(
    readonly engine: PostgresEngine,
    readonly statements: Statement[],
  ) {}

  /**
   * Nothing has run yet, so one change and number 0 are fixed answers, not results.
   */
  run(sql: string, values?: readonly SqlValue[]): { changes: number; number: number } {
    this.post(sql, values);
    return { changes: 1, number: 0 };
  }

  post(sql: string, values?: readonly SqlValue[]): void {
    this.statements.push(this.engine.statement(sql, values));
  }

  /**
   * If the work throws, statements it has already added stay in the list.
   */
  savepoint<Result>(work: () => Result): Result {
    return work();
  }
}
