import type { Query } from "korvessa-platform/collection/table";
import type { Document } from "korvessa-platform/documents/types";

/** One document that was written: as it is now, or without `after` when it was removed. */
export type Change = Readonly<{
  collection: string;
  id: string;
  /** As it was, where the writer has it at hand. Live queries know themselves what they hold. */
  before?: Document | undefined;
  after?: Document | undefined;
}>;

/** Where live queries get their first answer, and a new one when a limited window has run short. */
export interface Source {
  find(collection: string, query: Query): readonly Document[];
  /**
   * The document's place in the order of insertion: it decides without a sort and between equals.
   * Absent when the document is gone.
   */
  order(collection: string, id: string): number | undefined;
}
