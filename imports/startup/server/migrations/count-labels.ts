/*
 * Marks all labels as needing a count, in batches, and leaves the counting itself to other code.
 * The selector passes over labels already marked, so a repeated run writes only what is left.
 */
import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { LABELS } = COLLECTIONS_NAMES;

/** Labels did not know how many records carry them. */
export const countLabels: Migration = {
  number: 3,
  name: "count who carries each label",
  run: (store) =>
    eachInBatches(store, LABELS, { needsToBeCounted: { $ne: true } }, ({ _id }) => {
      store.open(LABELS).update({ _id }, { $set: { needsToBeCounted: true } });
    }),
};
