/*
 * Finds the collection that a record names in its own data. The name is looked up on each call and
 * may lead to none, so callers must allow for undefined.
 */
import type { Collection } from "korvessa-platform/collection/collection";
import { findCollection } from "korvessa-platform/collection/registry";
import type { ClassOf } from "korvessa-collections/helpers/mix";

/** Records about those of another collection, which their `collectionName` names. */
const hasAssociatedCollection =
  () =>
  <Base extends ClassOf<{ collectionName: string }>>(base: Base) =>
    class HasAssociatedCollection extends base {
      associatedCollection(): Collection | undefined {
        return findCollection(this.collectionName);
      }
    };

export default hasAssociatedCollection;
