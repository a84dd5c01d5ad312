import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { fillSeats } from "korvessa-collections/collections/meetings/memberships/wait-list";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Seats that had got free stayed empty while others waited for them. */
export const seatWhoWaits: Migration = {
  number: 10,
  name: "give free seats to those who wait",
  run: (store) =>
    eachInBatches(store, COLLECTIONS_NAMES.MEETINGS, { waitListCount: { $gt: 0 } }, ({ _id }) =>
      fillSeats(_id),
    ),
};
