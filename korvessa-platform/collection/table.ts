import type {
  Document,
  FieldChoice,
  Modifier,
  Selector,
  SortFields,
} from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import type { Computation } from "korvessa-platform/reactivity/computation";

/** A question to a table. Without `sort` the answer comes in the order in which documents were inserted. */
export type Query = Readonly<{
  selector: Selector;
  /** A function compares documents here and now; only fields can use an index or reach the server. */
  sort?: SortFields | ((one: Document, other: Document) => number) | undefined;
  skip?: number | undefined;
  /** Absent or 0 means all. */
  limit?: number | undefined;
  fields?: FieldChoice | undefined;
  /** For a store with replicas. One that keeps a single copy has nothing to choose from. */
  readPreference?: ReadPreference | undefined;
}>;

/** The choice of fields of who only counts: the number stays whatever changes in the documents, and none has to be read. */
export const ONLY_IDS = { _id: 1 } as const satisfies FieldChoice;

export const READ_PREFERENCES = [
  "primary",
  "primaryPreferred",
  "secondary",
  "secondaryPreferred",
  "nearest",
] as const;
export type ReadPreference = (typeof READ_PREFERENCES)[number];

export type UpdateOptions = Readonly<{
  multi?: boolean | undefined;
  upsert?: boolean | undefined;
  /** Conditions for the elements that `$[name]` in a path stands for. */
  arrayFilters?: readonly Selector[] | undefined;
}>;

export type UpdateResult = Readonly<{ numberAffected: number; insertedId?: string }>;

/**
 * What happens to the answer of a watched query, one document at a time.
 * `before` is the id of the document that follows in the answer's order, or null at the end.
 */
export type Observer = Readonly<{
  added?(document: Document, before: string | null): void;
  changed?(document: Document, previous: Document): void;
  moved?(document: Document, before: string | null): void;
  removed?(document: Document): void;
}>;

/** Which indexes a collection needs; they stand beside its class. */
export type Indexes = Readonly<{
  /** Field lists for equality, ranges and order. */
  value?: readonly (readonly string[])[];
  /** Fields that hold lists and are searched for one of their elements. */
  list?: readonly string[];
  /** Text fields in which a part of the text is searched for. */
  text?: readonly string[];
  /** Field lists of which no two documents may hold the same values. */
  unique?: readonly (readonly string[])[];
}>;

/**
 * The documents of one collection, wherever they are kept: in the server's store or in the browser's cache.
 * All operations are synchronous, answer with the reader's own copies, and mean the same on both sides.
 */
export interface Table {
  readonly name: string;
  find(query: Query): Document[];
  count(query: Query): number;
  /** Refuses an id or a unique value that is already there with a `DuplicateKeyError`. */
  insert(document: Document): void;
  update(selector: Selector, modifier: Modifier, options?: UpdateOptions): UpdateResult;
  remove(selector: Selector): number;
  /** The answer of an aggregation over this and other collections. Groups may have any value as their id. */
  aggregate(pipeline: readonly Selector[]): Fields[];
  /**
   * Calls back once for each document of the present answer before it returns, and then for every change.
   * Answers the function that ends it.
   */
  observe(query: Query, observer: Observer): () => void;
  /** Calls back, once, when the query's answer has changed. Cheaper than observing: equal queries are watched once. */
  watch(query: Query, changed: () => void): () => void;
  /** Runs a computation again when the query's answer has changed. */
  depend(query: Query, computation: Computation): void;
}

export type AtomicOptions = Readonly<{
  /**
   * The function has no effect but what it writes and answers. A store of several machines may then run it beside
   * others, and once more when these have changed what it had read.
   */
  mayRepeat?: boolean;
}>;

/** Gives the table of a collection, creating it when it is new. */
export interface Tables {
  open(name: string, indexes?: Indexes): Table;
  /** What the function reads and writes happens as a whole or not at all, also against other processes. */
  atomic<Result>(work: () => Result, options?: AtomicOptions): Result;
  /**
   * Whether computations have heard of all that the running transaction can read: then what they have made of it holds
   * there too. Not where nobody can tell.
   */
  readonly hasToldAll?: boolean;
  /** Whether the running transaction has begun anew, since others had changed what it had read. */
  readonly isAnew?: boolean;
  /**
   * Whether the running transaction can go on as if there were no document with this id, before the store has been asked.
   * If there is one, the transaction begins anew, and finds it.
   */
  supposeNone?(collection: string, id: string): boolean;
  /** By how many milliseconds this machine's clock is ahead of the one that all servers share, where that is too much. */
  readonly clockAhead?: number;
  /** Changes when the database has come back without what had not reached its disk. */
  readonly life?: string;
  /** Resolves when all that was written so far would survive a power cut. */
  durable?(): Promise<void>;
}

/** Others were faster: the store begins the transaction anew. Whoever catches errors within one passes this one on. */
export class BeginAnewError extends Error {
  override readonly name: string = "BeginAnewError";
}

/** The documents cannot be reached for the moment. What was being stored may have been. */
export class StoreAwayError extends Error {
  override readonly name: string = "StoreAwayError";
}

/** Whether an error says nothing of what was to be stored: the same may succeed a little later. */
export const isPassing = (error: unknown): error is StoreAwayError | BeginAnewError =>
  error instanceof StoreAwayError || error instanceof BeginAnewError;

export class DuplicateKeyError extends Error {
  override readonly name = "DuplicateKeyError";

  constructor(
    readonly collection: string,
    readonly fields: readonly string[],
  ) {
    super(`${collection} already has a document with this ${fields.join(" and ")}`);
  }
}
