import { once } from "node:events";
import { existsSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { MessageChannel, Worker } from "node:worker_threads";
import type { Query } from "korvessa-platform/collection/table";
import type { Document, Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { bundle } from "korvessa-platform/store/bundle";
import type { Reader } from "korvessa-platform/store/document-store";
import { IN_MEMORY } from "korvessa-platform/store/engine";
import {
  type Answer,
  type Question,
  type ReaderData,
  type ReadingOptions,
  type Reply,
  type Task,
  answer,
} from "korvessa-platform/store/reading";
import { ThreadGate } from "korvessa-platform/store/thread-gate";
import type { SqlStore } from "korvessa-platform/store/sql-store";

/** The thread's program, beside the server's when that is built. */
function builtProgram(): string | undefined {
  const here = dirname(fileURLToPath(import.meta.url));
  return [here, dirname(here)].map((folder) => join(folder, "reader.js")).find(existsSync);
}

/**
 * Reads in a thread of its own, with its own connection: what takes long keeps nobody waiting. The thread starts
 * with the first task. A store in memory has no second connection and reads here.
 */
export class ReaderThread implements Reader {
  readonly #program = builtProgram();
  #worker: Promise<Worker> | undefined;
  #gate = new ThreadGate();
  readonly #leave = () => this.#gate.shutNow();

  constructor(
    readonly store: SqlStore,
    readonly options: ReadingOptions,
  ) {}

  /** Whether the thread can start at once. Where nothing is built its program is built for the first task. */
  get isBuilt(): boolean {
    return this.#program !== undefined;
  }

  count(collection: string, query: Query): Promise<number> {
    return this.#ask({ task: "count", collection, query });
  }

  find(collection: string, query: Query): Promise<readonly Document[]> {
    return this.#ask({ task: "find", collection, query });
  }

  aggregate(collection: string, pipeline: readonly Selector[]): Promise<readonly Fields[]> {
    return this.#ask({ task: "aggregate", collection, pipeline });
  }

  /** Writes the documents that match into a new file, one a line. Answers how many. */
  export(collection: string, selector: Selector, file: string): Promise<number> {
    return this.#ask({ task: "export", collection, selector, file });
  }

  /** Writes all data, as it is at one moment, into a new database file. */
  async copyTo(file: string): Promise<void> {
    await this.#ask({ task: "copy", file });
  }

  /** Moves what the write-ahead log holds into the database file. */
  async shortenLog(): Promise<void> {
    await this.#ask({ task: "shortenLog" });
  }

  async #ask<Result extends Answer>(task: Task): Promise<Result> {
    // A collection that nobody has used yet comes into being here.
    if ("collection" in task) this.store.open(task.collection);
    const isHere = this.options.folder === IN_MEMORY;
    const thread = isHere ? undefined : (this.#worker ??= this.#open());
    const worker = await thread;
    const { port1, port2 } = new MessageChannel();
    const question: Question = { task, port: port2 };
    const reply = await new Promise<Reply<Result>>((resolve) => {
      // The other end closes when its thread ends.
      const tellEnd = () => {
        this.#forget(thread);
        resolve({ error: new Error("The reading thread ended before it answered") });
      };
      port1.once("close", tellEnd);
      port1.once("message", (reply: Reply<Result>) => {
        port1.off("close", tellEnd);
        resolve(reply);
      });
      if (worker) worker.postMessage(question, [port2]);
      else void answer(this.store, question);
    });
    port1.close();
    if ("error" in reply) throw reply.error;
    return reply.answer;
  }

  #open(): Promise<Worker> {
    const thread = this.#start();
    const forget = () => this.#forget(thread);
    void thread.then((worker) => worker.once("exit", forget), forget);
    return thread;
  }

  /** The next task starts another thread in the place of one that has ended. */
  #forget(thread: Promise<Worker> | undefined): void {
    if (this.#worker === thread) this.#worker = undefined;
  }

  async #start(): Promise<Worker> {
    const program = this.#program ?? (await bundle("korvessa-platform/store/reader.ts"));
    this.#gate = new ThreadGate();
    const workerData: ReaderData = { ...this.options, gate: this.#gate.memory };
    const worker = new Worker(program, { workerData });
    worker.unref();
    process.once("exit", this.#leave);
    worker.once("exit", () => process.off("exit", this.#leave));
    worker.once("error", (error) => console.error("The reading thread has failed:", error));
    return worker;
  }

  async close(): Promise<void> {
    const worker = await this.#worker;
    if (!worker) return;
    // A thread that has failed never comes out.
    await Promise.race([this.#gate.shut(), once(worker, "exit")]);
    await worker.terminate();
  }
}
