/*
 * Records removals in a separate collection of notes. The documents must be fetched in
 * `beforeRemove`, since they are gone afterwards; the hook context carries them to `afterRemove`,
 * which writes the notes before the hooks beneath run. Both steps happen on the server only.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document, Selector } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import type { AfterRemove, BeforeRemove, Hooked } from "korvessa-collections/collections/mixins/hooks";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { groupBy } from "korvessa-vendor/lodash";

/**
 * Selector values may also be conditions such as `{ $in: [...] }`; these count as nothing, since a
 * note needs one plain id.
 */
const textOrNothing = (value: unknown): string | undefined => (typeof value === "string" ? value : undefined);

/** Notes which documents were removed, so that phones drop their copies when they are back. */
const trackRemoves =
  ({ owner = "personId", noOwner = false }: Readonly<{ owner?: string; noOwner?: boolean }> = {}) =>
  <Base extends Hooked>(base: Base) =>
    class TrackRemoves extends base {
      override beforeRemove(...[selector, options, context]: BeforeRemove): boolean | void {
        // Other mixins read `removedItems` from the context as well, so its name and content
        // matter beyond this class.
        if (isServer) context.removedItems = this.table.find({ selector });
        return super.beforeRemove(selector, options, context);
      }

      override afterRemove(...[selector, options, result, context]: AfterRemove): void {
        if (isServer) this._trackRemovedItem(selector, context.removedItems ?? []);
        super.afterRemove(selector, options, result, context);
      }

      /** One note for each owner. Without a common community or account, each document is noted with its own. */
      _trackRemovedItem(selector: Selector, removed: readonly Document[]): void {
        // A collection without a name cannot be referred to in a note, so its removals are only
        // warned about.
        if (this._name === null) {
          _console.warn(`[trackRemoves] ${this._name} was blank`);
          return;
        }
        const collectionName = this._name;
        const scope = {
          accountId: textOrNothing(selector["accountId"]),
          communityId: textOrNothing(selector["communityId"]),
        };
        // One of the two is enough. The other then stays undefined in the note, even if the
        // documents have a value for it.
        const isScoped = scope.accountId !== undefined || scope.communityId !== undefined;
        // With `noOwner` the answer is the same for all documents, so a scoped removal ends in a
        // single note.
        const ownerOf = (document: Document) => (noOwner ? undefined : textOrNothing(document[owner]));
        const removedItems = getCollection(COLLECTIONS_NAMES.OFFLINE_REMOVED_ITEMS);
        // The owner is read from the first document alone, so callers must pass documents of one
        // owner.
        const note = (documents: readonly Document[], { accountId, communityId }: Readonly<typeof scope>) =>
          removedItems.insert({
            collectionName,
            accountId,
            communityId,
            personId: documents[0] && ownerOf(documents[0]),
            itemIds: documents.map(({ _id }) => _id),
            createdAt: new Date(),
          });
        // If a, b and c belong to p1, p2 and p1, two notes arise: a and c for p1, b for p2.
        // Documents without an owner share a note that has no `personId`. An empty removal writes
        // none.
        if (isScoped)
          for (const documents of Object.values(groupBy(removed, ownerOf))) note(documents, scope);
        else
          for (const document of removed)
            note([document], {
              accountId: textOrNothing(document["accountId"]),
              communityId: textOrNothing(document["communityId"]),
            });
      }
    };

export default trackRemoves;
