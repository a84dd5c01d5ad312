import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { openNamedPlace } from "korvessa-platform/store/open";
import "korvessa-collections/collections";
import { bookings } from "korvessa-collections/collections/meetings/memberships/testing/book-all";

/** A second server on the same documents, which books when it is told to: `rival PLACE seats|leaving|rooms PERSON …`. */
const [, , place, what, ...people] = process.argv;
const store = await openNamedPlace(place);
keepDocumentsIn(store);
process.once("message", (startsAt) => {
  const book = what === "leaving" || what === "rooms" ? bookings[what] : bookings.seats;
  const refusals = book(people, Number(startsAt));
  void store.durable().then(() => process.send?.({ refusals }));
});
process.send?.("ready");
