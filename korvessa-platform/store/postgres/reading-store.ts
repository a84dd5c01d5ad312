/*
 * Reads an existing Postgres database through the shared SqlStore logic. Layouts come from what
 * the database already holds, so opening a collection that is absent there fails instead of
 * creating it. The members that stand for writing or upkeep share one function that throws, while
 * transactions and durability shrink to pass-throughs.
 */
import type { Indexes } from "korvessa-platform/collection/table";
import type { Reader } from "korvessa-platform/store/document-store";
import { IN_MEMORY } from "korvessa-platform/store/engine";
import type { TableLayout } from "korvessa-platform/store/plan";
import { PostgresEngine } from "korvessa-platform/store/postgres/engine";
import { PostgresLayout } from "korvessa-platform/store/postgres/layout";
import { connectionProgram } from "korvessa-platform/store/postgres/programs";
import { ReaderThread } from "korvessa-platform/store/reader-thread";
import { SqlStore } from "korvessa-platform/store/sql-store";

const refuse = (): never => {
  throw new Error("This connection only reads");
};

/** The documents of a database as somebody sees them who only reads: a thread for long answers, or a standby machine. */
export class ReadingStore extends SqlStore {
  readonly engine: PostgresEngine;
  /**
   * Initialised right after super(), before the constructor assigns engine, so the store handed
   * over here is not complete yet.
   */
  readonly reader: Reader = new ReaderThread(this, { folder: IN_MEMORY });
  readonly onSlow = undefined;
  readonly isWritable = false;
  readonly othersWait = false;
  readonly follow = refuse;
  readonly alone = refuse;
  readonly backUpFirst = refuse;
  readonly maintain = refuse;
  protected readonly openLocal = refuse;

  constructor(
    databaseUrl: string,
    readonly folder: string,
  ) {
    super();
    this.engine = new PostgresEngine(databaseUrl, connectionProgram());
  }

  readLayout(name: string): TableLayout | undefined {
    return PostgresLayout.read(this.engine, name);
  }

  /**
   * The wanted indexes are ignored: the stored layout is taken as it is.
   */
  openLayout(name: string, _indexes: Indexes | undefined): TableLayout {
    const layout = this.readLayout(name);
    if (!layout) throw new Error(`The database that is read here has no collection "${name}" yet`);
    return layout;
  }

  /**
   * No BEGIN or COMMIT surrounds the work, and what it throws goes straight to the caller.
   */
  protected transact<Result>(work: () => Result): Result {
    return work();
  }

  durable(): Promise<void> {
    return Promise.resolve();
  }

  /**
   * The base class closes first, so that anything it still asks finds the engine open.
   */
  override async close(): Promise<void> {
    await super.close();
    await this.engine.close();
  }
}
