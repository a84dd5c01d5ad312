import type { Document } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";

/** One change to the browser's copy of a collection. A field that is present but undefined is removed. */
export type ReplicaMessage = Readonly<
  | { msg: "added"; id: string; fields: Fields }
  | { msg: "changed"; id: string; fields: Fields }
  | { msg: "removed"; id: string }
  | { msg: "replace"; id: string; replace: Document | undefined }
>;

/** How the connection writes into the browser's copy of a collection. */
export interface Replica {
  /** Holds back the observers until `end`. A reset first removes what earlier connections have brought. */
  begin(size: number, reset: boolean): void;
  message(message: ReplicaMessage): void;
  end(): void;
  /** Notes from now on how each document was before it was first written. */
  saveOriginals(): void;
  /** Ends that, and answers the documents by id; nothing for one that was not there. */
  retrieveOriginals(): ReadonlyMap<string, Document | undefined>;
  getDocument(id: string): Document | undefined;
}

/** Where a connection keeps the documents that its subscriptions bring. */
export type Replicas = Readonly<{
  open(collection: string): Replica;
  /** The names of all collections that a simulated method can write to. */
  names(): Iterable<string>;
}>;
