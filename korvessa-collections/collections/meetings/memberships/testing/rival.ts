import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { openStore } from "korvessa-platform/store/store";
import "korvessa-collections/collections";
import { bookAll } from "korvessa-collections/collections/meetings/memberships/testing/book-all";

/** A second server on the same folder, which books when it is told to: `rival FOLDER PERSON`. */
const [, , folder = "", personId = ""] = process.argv;
const store = openStore({ folder });
keepDocumentsIn(store);
process.once("message", (startsAt) => {
  const refusals = bookAll(personId, Number(startsAt));
  void store.durable().then(() => process.send?.({ refusals }));
});
process.send?.("ready");
