/*
 * After an insert or update, asks the record built from the stored document to renew its search
 * texts. Both hooks meet in `#refresh`, which works on the server alone and passes over records
 * without `updateSearchCache`. Each hook then hands on to the layer beneath.
 */
import { isServer } from "korvessa-platform/environment";
import { isFields } from "korvessa-platform/ejson";
import type { AfterInsert, AfterUpdate, Hooked } from "korvessa-collections/collections/mixins/hooks";
import type { RefreshRequest } from "korvessa-collections/models/mixins/searchable/searchable";

type Searchable = { updateSearchCache(request: RefreshRequest): void };

const isSearchable = (record: unknown): record is Searchable =>
  typeof record === "object" && record !== null && "updateSearchCache" in record;

/** Keeps the texts up to date by which the records of a collection are found, where its record class makes such. */
const searchable =
  () =>
  <Base extends Hooked>(base: Base) =>
    class Searchable extends base {
      override afterInsert(...[id, document, options, context]: AfterInsert): void {
        this.#refresh(id, {});
        super.afterInsert(id, document, options, context);
      }

      override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
        const entryId = options["searchCacheEntryId"];
        // Goes by the ids noted in the context, since the selector may no longer match after the
        // update. Without such ids nothing is refreshed.
        for (const id of context.changedIds ?? [])
          this.#refresh(id, {
            clearAll: true,
            searchCacheEntryId: typeof entryId === "string" ? entryId : id,
          });
        super.afterUpdate(selector, modifier, options, result, context);
      }

      /** A request that waits in the document itself goes before, and is done with. */
      #refresh(id: string, request: RefreshRequest): void {
        if (!isServer) return;
        // Reads the document afresh, so that the texts are made from what was stored.
        const [document] = this.table.find({ selector: { _id: id }, limit: 1 });
        const record = document && this._transform?.(document);
        if (!isSearchable(record)) return;
        const pending = document?.["needsToUpdateSearchCacheData"];
        record.updateSearchCache(isFields(pending) ? pending : request);
        // Runs without hooks, because a clean-up that ran them would come back here through
        // `afterUpdate`.
        if (isFields(pending))
          this.update(id, { $unset: { needsToUpdateSearchCacheData: "" } }, { noHooks: true });
      }
    };

export default searchable;
