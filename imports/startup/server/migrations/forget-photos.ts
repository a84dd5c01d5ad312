/*
 * Goes through the uploads not yet marked as left and, where no user has the file's userId, hands
 * that id to leaveFilesFrom.
 */
import { leaveFilesFrom } from "korvessa-collections/collections/people/removed-person";
import { getCollection } from "korvessa-platform/collection/registry";
import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Whoever was deleted left their profile photos behind, for all who had their addresses. */
export const forgetPhotos: Migration = {
  number: 31,
  name: "remove the photos of those who were deleted",
  // Files under "operator" are left out, since without a user of that id they would pass for those
  // of somebody deleted.
  run: (store) =>
    eachInBatches(store, "uploads", { leftAt: null, userId: { $ne: "operator" } }, (file) => {
      const userId = textOf(file, "userId");
      if (
        userId &&
        getCollection(COLLECTIONS_NAMES.USERS).table.count({ selector: { _id: userId }, limit: 1 }) === 0
      )
        leaveFilesFrom(userId);
    }),
};
