import {
  ONLY_IDS,
  type Observer,
  type Query,
  type ReadPreference,
  type Table,
} from "korvessa-platform/collection/table";
import type { Document } from "korvessa-platform/documents/types";
import { currentComputation } from "korvessa-platform/reactivity/computation";

/**
 * A question that is asked when somebody reads its answer. Inside a reactive computation each reading
 * makes the computation depend on the answer.
 */
export class Cursor<Found = Document> {
  #query: Query;
  #wasRead = false;

  constructor(
    readonly table: Table,
    query: Query,
    readonly transform: (document: Document) => Found,
  ) {
    this.#query = query;
  }

  get query(): Query {
    return this.#query;
  }

  /** Whether somebody has asked for the answer. */
  get wasRead(): boolean {
    return this.#wasRead;
  }

  /** Says which members of a replicated store may answer. */
  readFrom(readPreference: ReadPreference): void {
    this.#query = { ...this.#query, readPreference };
  }

  fetch(): Found[] {
    return this.documents().map((document) => this.transform(document));
  }

  /** The stored documents themselves, not the records that `fetch` makes of them. */
  documents(): Document[] {
    this.#depend();
    return this.table.find(this.query);
  }

  map<Result>(convert: (found: Found, index: number) => Result): Result[] {
    return this.fetch().map(convert);
  }

  forEach(visit: (found: Found, index: number) => void): void {
    this.fetch().forEach(visit);
  }

  count(): number {
    this.#depend({ ...this.query, fields: ONLY_IDS });
    return this.table.count(this.query);
  }

  /** Follows the stored documents as they come into the answer, change in it and leave it. */
  observe(observer: Observer): () => void {
    this.#wasRead = true;
    return this.table.observe(this.query, observer);
  }

  #depend(read = this.query): void {
    this.#wasRead = true;
    const computation = currentComputation();
    if (computation) this.table.depend(read, computation);
  }
}
