import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { openStore } from "korvessa-platform/store/store";
import "korvessa-collections/collections";
import { bookings } from "korvessa-collections/collections/meetings/memberships/testing/book-all";

/** A second server on the same folder, which books when it is told to: `rival FOLDER PERSON seats|rooms`. */
const [, , folder = "", personId = "", what] = process.argv;
const store = openStore({ folder });
keepDocumentsIn(store);
process.once("message", (startsAt) => {
  const refusals = bookings[what === "rooms" ? "rooms" : "seats"](personId, Number(startsAt));
  void store.durable().then(() => process.send?.({ refusals }));
});
process.send?.("ready");
