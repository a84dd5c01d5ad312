/*
 * Schedules a webhook after inserts, updates and removals, once the hooks beneath have finished.
 * It acts on the server only, and only when a community can be told from the write. Updates and
 * removals draw on what other mixins left in the hook context: the changed ids, the earlier values
 * and the removed documents.
 */
import { isServer } from "korvessa-platform/environment";
import { HOOK_ACTION_TYPES, scheduleHook } from "korvessa-collections/collections/helpers/webhooks";
import type {
  AfterInsert,
  AfterRemove,
  AfterUpdate,
  Hooked,
} from "korvessa-collections/collections/mixins/hooks";

/**
 * A selector may hold a condition instead of an id; only a plain string names one community.
 */
const communityIn = ({ communityId }: Readonly<Record<string, unknown>>): string | undefined =>
  typeof communityId === "string" ? communityId : undefined;

/** Tells the outside systems of a community what is written. The option `noWebhooks` keeps inserts and updates quiet. */
export const webhookable =
  () =>
  <Base extends Hooked>(base: Base) =>
    class Webhookable extends base {
      override afterInsert(...[id, document, options, context]: AfterInsert): void {
        super.afterInsert(id, document, options, context);
        const communityId = communityIn(document);
        if (!isServer || options["noWebhooks"] || communityId === undefined) return;
        // The id is added because the document handed to the hook need not contain it.
        scheduleHook({
          communityId,
          collectionName: this._name,
          hookActionType: HOOK_ACTION_TYPES.AFTER_INSERT,
          selector: id,
          document: { ...document, _id: id },
        });
      }

      /** An update of many documents is told once, for the first of them. */
      override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
        super.afterUpdate(selector, modifier, options, result, context);
        if (!isServer || options["noWebhooks"]) return;
        const [id] = context.changedIds ?? [];
        // Read after the write, so the hook tells the new state. If nothing changed, or the
        // document cannot be found, nothing is scheduled.
        const [document] = id === undefined ? [] : this.table.find({ selector: { _id: id } });
        // The selector's community goes first; the document's own is used for selectors that name
        // none, such as one by `_id` alone.
        const communityId = communityIn(selector) ?? (document && communityIn(document));
        if (!document || communityId === undefined) return;
        // Earlier values are there only if a mixin such as `trackable` collected them.
        const previousDocument = context.prevValues?.[document._id];
        // An upsert that found no earlier document has created one, so it is told as an insert.
        const isInsert = options.upsert && !previousDocument;
        scheduleHook({
          communityId,
          collectionName: this._name,
          hookActionType: isInsert ? HOOK_ACTION_TYPES.AFTER_INSERT : HOOK_ACTION_TYPES.AFTER_UPDATE,
          selector,
          document,
          previousDocument,
          modifier,
        });
      }

      /** Which documents went is known where `track-removes` lies beneath. */
      override afterRemove(...[selector, options, result, context]: AfterRemove): void {
        super.afterRemove(selector, options, result, context);
        // There is no document left to ask, so the selector must name the community; a removal by
        // `_id` alone is not told.
        const communityId = communityIn(selector);
        if (!isServer || communityId === undefined) return;
        scheduleHook({
          communityId,
          collectionName: this._name,
          hookActionType: HOOK_ACTION_TYPES.AFTER_REMOVE,
          removedItems: context.removedItems,
        });
      }
    };
