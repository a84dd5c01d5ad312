import type { Document, Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";

const isDocument = (row: Fields): row is Document => typeof row["_id"] === "string";

/** Groups and sums over the stored documents. Only the server has all of them. */
const aggregatable = <Base extends CollectionClass>(base: Base) =>
  class Aggregatable extends base {
    /**
     * Answers records where the pipeline yields documents. The caller says what it yields; options such as
     * `readPreference` concern databases with copies, and the store has none.
     */
    aggregate<Row = Fields>(pipeline: readonly Selector[], options?: Readonly<Fields>): Row[];
    aggregate(pipeline: readonly Selector[]): unknown[] {
      const rows = this.table.aggregate(pipeline);
      return rows.map((row) => (this._transform && isDocument(row) ? this._transform(row) : row));
    }
  };

export default aggregatable;
