import { getCollection } from "korvessa-platform/collection/registry";
import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MESSAGES } = COLLECTIONS_NAMES;

/** Conversations were found by the name of whoever had written, not by that of whom they were begun with. */
export const findConversationsByRecipients: Migration = {
  number: 5,
  name: "find conversations by their recipients",
  run: (store) =>
    eachInBatches(store, MESSAGES, { recipientsIds: { $ne: null } }, ({ _id }) => {
      getCollection(MESSAGES).findOne(_id)?.updateSearchCache();
    }),
};
