/*
 * Mixes synchronization into a collection, so that inserts and updates on the server spread to
 * matching records in the account's other communities. An insert is first filled with what the
 * newest counterpart holds, then copied outward once it is stored. An update leaves a snapshot of
 * the old documents in the hook context, and the after-hook compares the stored records with it
 * through `syncData`. The before-hook must therefore run ahead of the write with the same context
 * object.
 */
import type { NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import type { Document, Modifier } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import type {
  AfterInsert,
  AfterUpdate,
  BeforeInsert,
  BeforeUpdate,
  Hooked,
} from "korvessa-collections/collections/mixins/hooks";
import {
  getFieldsToSyncFromAttributes,
  syncData,
  type Synchronization,
} from "korvessa-collections/collections/mixins/synchronizable/sync-data";
import { counterpartsOf, getCommunityIds } from "korvessa-collections/collections/mixins/synchronizable/sync";
import { pickBy } from "korvessa-vendor/lodash";

/** The documents as they were before an update. */
const BEFORE = "beforeSynchronization";

/**
 * Synchronizing is the default: a missing option, or a function that returns anything but `false`,
 * counts as wanted.
 */
const isWanted = ({ shouldSynchronize }: WriteOptions): boolean =>
  isServer && (typeof shouldSynchronize !== "function" || shouldSynchronize() !== false);

/**
 * Keeps what an account's communities know of the same person or company equal, as far as their attributes are
 * marked for it. A write whose option `shouldSynchronize` answers false concerns one community alone.
 */
const synchronizable =
  (synchronization: Synchronization) =>
  <Base extends Hooked>(base: Base) =>
    class Synchronizable extends base {
      /** A new record begins with what the account's other communities know already. */
      override beforeInsert(...[given, options, context]: BeforeInsert): NewDocument {
        const document = super.beforeInsert(given, options, context);
        // The given document is spread last, so its values win. With `{ name: "A" }` given and `{
        // name: "B", phone: "1" }` known elsewhere, the record gets name "A" and phone "1".
        return isWanted(options) ? { ...this.#knownElsewhere(document), ...document } : document;
      }

      override afterInsert(...[id, document, options, context]: AfterInsert): void {
        super.afterInsert(id, document, options, context);
        if (isWanted(options)) this.#synchronize([id], options, {});
      }

      override beforeUpdate(...[selector, modifier, options, context]: BeforeUpdate): Modifier {
        if (isWanted(options)) {
          const documents = this.table.find({ selector, limit: options.multi ? 0 : 1 });
          // The old documents must be read before the write replaces them. Their presence in the
          // context also tells `afterUpdate` that the write was wanted, so it does not ask again.
          context[BEFORE] = new Map(documents.map((document) => [document._id, document]));
        }
        return super.beforeUpdate(selector, modifier, options, context);
      }

      override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
        super.afterUpdate(selector, modifier, options, result, context);
        const { [BEFORE]: before } = context;
        if (before instanceof Map)
          this.#synchronize(context.changedIds ?? [], options, Object.fromEntries(before));
      }

      #synchronize(
        ids: readonly string[],
        options: WriteOptions,
        before: Readonly<Record<string, Document>>,
      ): void {
        const collectionName = this._name ?? "";
        // Reads the records anew, so that what is copied is what was stored, not what the caller
        // passed. An id without a snapshot, as after an insert, gets no `prevDoc`.
        for (const sourceDoc of this.table.find({ selector: { _id: { $in: ids } } }))
          syncData({
            ...synchronization,
            sourceDoc,
            prevDoc: before[sourceDoc._id],
            options,
            collection: this,
            collectionName,
          });
      }

      #knownElsewhere(document: NewDocument): NewDocument {
        const communityIds = getCommunityIds(document);
        if (communityIds.length === 0) return {};
        const { accountIdFields, getFieldsToSync = getFieldsToSyncFromAttributes } = synchronization;
        const doc = { ...document, _id: document._id ?? "" };
        const source = { doc, options: {}, collection: this, accountIdFields, communityIds };
        // Newest first; a record without `updatedAt` counts as 0 and goes last. Times 100, none
        // and 300 give the record with 300.
        const [latest] = counterpartsOf(source).sort(
          (one, other) => Number(other["updatedAt"] ?? 0) - Number(one["updatedAt"] ?? 0),
        );
        if (!latest) return {};
        const { communityId } = document;
        const scope = { collectionName: this._name ?? "", communityId, otherCommunitiesIds: communityIds };
        const names = getFieldsToSync(scope).map(({ name }) => name);
        // Only synchronized fields are taken over, since the counterpart also carries values of
        // its own, such as its `_id` and `communityId`.
        return pickBy(latest, (_, name) => names.includes(name));
      }
    };

export default synchronizable;
