import type { Query, Table, Tables } from "korvessa-platform/collection/table";
import type { Document, Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import type { Change } from "korvessa-platform/live/change";

export type ChangesListener = (changes: readonly Change[]) => void;

/** Answers what would keep everybody waiting if the serving thread did it. */
export interface Reader {
  count(collection: string, query: Query): Promise<number>;
  find(collection: string, query: Query): Promise<readonly Document[]>;
  aggregate(collection: string, pipeline: readonly Selector[]): Promise<readonly Fields[]>;
  /** Writes the documents that match into a new file, one a line. Answers how many. */
  export(collection: string, selector: Selector, file: string): Promise<number>;
}

/** A document, its place in the order of insertion, and whether it matches what was asked. */
export type Numbered = Readonly<{ number: number; document: Document; isMatching: boolean }>;

/** A collection's documents one after the other, for large work. */
export interface OrderedTable extends Table {
  /** The first document after a place in the order of insertion that may match. */
  next(selector: Selector, after: number): Numbered | undefined;
}

/**
 * A server's documents, whichever database keeps them. Whoever works with a store knows this much of it; what lies
 * beneath knows only the folder of this file.
 */
export interface DocumentStore extends Tables {
  /** The folder for the files of this installation: uploads, kept mails, error pages. */
  readonly folder: string;
  readonly reader: Reader;
  open(name: string, indexes?: Parameters<Tables["open"]>[1]): OrderedTable;
  /** Whether something can be written: a full or broken disk still lets everybody read. */
  readonly isWritable: boolean;
  /**
   * Does what will hardly change anything, without keeping others from writing. Answers nothing when it would have
   * written: then it has not, and is to be done within `atomic`.
   */
  ifUnwritten<Result>(work: () => Result): Readonly<{ result: Result }> | undefined;
  /** Resolves when the indexes of a collection hold all its documents. Until then searches look through these. */
  indexed(name: string): Promise<void>;
  readonly life: string;
  /** Resolves when everything that this process has written so far would survive a power cut. */
  durable(): Promise<void>;
  /** Calls back with every committed change from now on, whichever process made it. */
  follow(listener: ChangesListener): () => void;
  /**
   * Calls back at the end of each transaction of this process with what it has written. What is written then is stored
   * with the rest or not at all. Answers the function that ends it.
   */
  completeWith(listener: ChangesListener): () => void;
  /** How far a large work has come that bears this name. */
  mark(name: string): number | undefined;
  /** Notes it with what the running transaction writes; without a position the work is done. */
  setMark(name: string, position: number | undefined): void;
  /** Whether another process has waited for its turn to write since this was last asked. */
  readonly othersWait: boolean;
  close(): Promise<void>;
}
