/*
 * Adds `isSample: false` to an update that sets fields of a sample, unless it runs without hooks
 * or sets `isSample` itself.
 */
import type { WriteOptions } from "korvessa-platform/collection/collection";
import type { UpdateResult } from "korvessa-platform/collection/table";
import type { Modifier, Selector } from "korvessa-platform/documents/types";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";

/** A generated sample that somebody edits is theirs: it stops being one, and stays when the samples go. */
const sampleable = <Base extends CollectionClass>(base: Base) =>
  class Sampleable extends base {
    protected override write(selector: Selector, modifier: Modifier, options: WriteOptions): UpdateResult {
      const { $set } = modifier;
      const isEdit = !options["noHooks"] && $set !== undefined && !("isSample" in $set);
      // Read before the write, and only for an edit. `{ $set: { name: "Ada" } }` on a sample
      // becomes `{ $set: { name: "Ada", isSample: false } }`; with no match the modifier stays as
      // it is.
      const isOfSample = isEdit && this.table.find({ selector, limit: 1 })[0]?.["isSample"] === true;
      return super.write(
        selector,
        isOfSample ? { ...modifier, $set: { ...$set, isSample: false } } : modifier,
        options,
      );
    }
  };

export default sampleable;
