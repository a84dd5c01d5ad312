/*
 * Wraps inserts, updates and removals so that each also renews the timestamp bundles of the
 * communities concerned. The three overrides give `#renewing` two functions: one tells which
 * documents are concerned, the other does the write. The communities are gathered before the
 * write, and the renewals follow it within the same `atomic` call.
 */
import type { NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { UpdateResult } from "korvessa-platform/collection/table";
import { atomic } from "korvessa-platform/collection/tables";
import type { Modifier, Selector } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import type { Fields } from "korvessa-platform/ejson";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";
import type { BundleName } from "korvessa-collections/collections/meta/timestamp-bundles";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Renews the timestamps of the bundles to which a collection's documents belong, for their communities. */
export const bundleTimestampable =
  (bundles: readonly BundleName[]) =>
  <Base extends CollectionClass>(base: Base) =>
    class BundleTimestampable extends base {
      protected override add(document: NewDocument, options: WriteOptions): string {
        return this.#renewing(
          () => [document],
          () => super.add(document, options),
        );
      }

      protected override write(selector: Selector, modifier: Modifier, options: WriteOptions): UpdateResult {
        // The second part covers what the table cannot tell yet: an upsert's new document, or a
        // move. Setting `communityId` to B on a document of A renews both A and B.
        return this.#renewing(
          () => [...this.#concerned(selector), { ...selector, ...modifier.$setOnInsert, ...modifier.$set }],
          () => super.write(selector, modifier, options),
        );
      }

      protected override erase(selector: Selector, options: WriteOptions): number {
        return this.#renewing(
          () => this.#concerned(selector),
          () => super.erase(selector, options),
        );
      }

      /**
       * Reads `communityId` alone, which is all that `#renewing` needs.
       */
      #concerned(selector: Selector): Fields[] {
        return this.table.find({ selector, fields: { communityId: 1 } });
      }

      #renewing<Result>(concerned: () => readonly Fields[], write: () => Result): Result {
        // Elsewhere than on the server the write runs alone, and `concerned` is not even called.
        if (!isServer) return write();
        return atomic(() => {
          // Must come before the write: erased documents could no longer be found, and moved ones
          // would show only their new community. The set makes three documents of one community
          // lead to one renewal per bundle.
          const communities = new Set(concerned().map(({ communityId }) => communityId));
          const result = write();
          for (const communityId of communities) {
            // Skips documents without a community, and selectors that give a condition such as
            // `$in` instead of an id.
            if (typeof communityId !== "string") continue;
            for (const bundle of bundles)
              getCollection(COLLECTIONS_NAMES.TIMESTAMP_BUNDLES).renew(
                { bundle, communityId },
                this._name ?? "",
              );
          }
          return result;
        });
      }
    };
