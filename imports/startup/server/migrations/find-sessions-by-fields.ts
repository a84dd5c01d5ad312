import { getCollection } from "korvessa-platform/collection/registry";
import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MEETINGS } = COLLECTIONS_NAMES;

/** Sessions were found by their names and speakers only, not by what else their community has made searchable. */
export const findSessionsByFields: Migration = {
  number: 4,
  name: "find sessions by their searchable fields",
  run: (store) =>
    eachInBatches(store, MEETINGS, { removedAt: null }, ({ _id }) => {
      getCollection(MEETINGS).findOne(_id)?.updateSearchCache({ clearAll: true, searchCacheEntryId: _id });
    }),
};
