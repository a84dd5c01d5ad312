/*
 * Examples for the queries of locations: six documents, and for each filter type the terms with
 * the names they must find, in order. The documents differ in the fields that the queries look at,
 * and several lack a field on purpose, because a missing field often counts as no restriction.
 * With capacity 5, small drops out with its 4 places, while booth, lounge and street stay without
 * any capacity.
 */
import { type QueryCases, day, idOf } from "korvessa-collections/query-builders/query-cases";
import * as locations from "korvessa-collections/query-builders/resources/locations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const [morning, evening, acme, other] = [idOf("morning"), idOf("evening"), idOf("acme"), idOf("other")];
/**
 * Booked from 9 to 11 on the first day. Both ends count as taken: small is missing for 8 to 9 and
 * for 11 to 12, and is back for 12 to 13.
 */
const bookedPeriods = [{ startsAt: day(1, 9), _endsAt: day(1, 11) }];
/**
 * Hours of the first day, the same day as the booking.
 */
const at = (from: number, to: number) => ({ startsAt: day(1, from), endsAt: day(1, to) });
const typed = (value: string) => [{ field: "name", value, comparator: "$regex", disjunctive: true }];

/**
 * lounge has the same booking as small but is double bookable, so it is found at any hour. street
 * is unmanaged, which the community query leaves out and the search does not; gone is removed,
 * which is the other way round.
 */
export const locationsCases: readonly QueryCases[] = [
  {
    collection: COLLECTIONS_NAMES.RESOURCES_LOCATIONS,
    queries: locations,
    documents: {
      small: {
        name: "Room small",
        isReservable: true,
        capacity: 4,
        timeSlotSetsIds: [morning],
        organizationsIds: [],
        bookedPeriods,
        updatedAt: day(1),
      },
      large: { name: "Room large", isReservable: true, isMapped: true, capacity: 50, bookedPeriods: [] },
      lounge: { name: "Lounge", isDoubleBookable: true, bookedPeriods, timeSlotSetsIds: [evening] },
      booth: { name: "Booth", isReservable: true, organizationsIds: [acme] },
      street: { name: "Street", isManaged: false },
      gone: { name: "Attic", removedAt: day(1) },
    },
    finds: [
      ["search", {}, ["booth", "lounge", "large", "small", "street"]],
      ["search", at(10, 12), ["booth", "lounge", "large", "street"]],
      ["search", at(11, 12), ["booth", "lounge", "large", "street"]],
      ["search", at(8, 9), ["booth", "lounge", "large", "street"]],
      ["search", at(12, 13), ["booth", "lounge", "large", "small", "street"]],
      // A booked room stays out, whatever is typed, and so does a free one of another name.
      ["search", { ...at(10, 12), searchBy: typed("room") }, ["large"]],
      ["search", { capacity: 5 }, ["booth", "lounge", "large", "street"]],
      ["search", { isMapped: true }, ["large"]],
      ["search", { timeSlotSetId: morning, isReservable: true }, ["booth", "large", "small"]],
      ["search", { organizationsIds: [acme], isReservable: true }, ["booth", "large", "small"]],
      ["search", { organizationsIds: [other], isReservable: true }, ["large", "small"]],
      ["search", { organizationsIds: [], organizationsIdsRequired: true, isReservable: true }, ["large"]],
      ["search", { isReservable: "maybe" }, false],
      ["community", { sortBy: [{ field: "name", order: -1 }], limit: 2 }, ["small", "large"]],
      ["community", {}, ["gone", "booth", "lounge", "large", "small"]],
      ["community", { timeSlotSetId: morning }, ["small"]],
      ["timeSlotSetId", { timeSlotSetId: morning }, ["gone", "booth", "large", "small"]],
      ["timeSlotSetId", { timeSlotSetId: morning, isReservable: true }, ["booth", "large", "small"]],
      ["id", { id: idOf("street") }, ["street"]],
      ["ids", { ids: [idOf("street")] }, ["street"]],
    ],
  },
];
