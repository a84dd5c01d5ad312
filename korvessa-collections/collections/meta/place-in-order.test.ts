/*
 * Checks countBefore on texts, whose order in a list differs from that of their characters, and on
 * sessions sorted by one time but narrowed by another. Labels and meetings are put straight into
 * the tables of a test store when the module loads, and the tests only read them.
 */
import "korvessa-collections/collections";
import { countBefore } from "korvessa-collections/collections/meta/place-in-order";
import { getCollection } from "korvessa-platform/collection/registry";
import type { SortDirection } from "korvessa-platform/documents/types";
import { testStore } from "korvessa-platform/store/testing";
import moment from "korvessa-utilities/common/dates";
import { get, times } from "korvessa-vendor/lodash";
import { expect, test } from "vitest";

testStore();

/** As a raw comparison of characters would not have them. */
const NAMES = ["Abbott", "de Boer", "Évrard", "Fischer", "Ångström", "Zhang", "van Dijk", "Mori"];
const LETTERS = "abcdefghijklmnopqrstuvwxyz".split("");
const PEOPLE = 50;
/**
 * This makes 26 × 50 = 1300 names, more than countBefore reads at once, so that the search in
 * halves is tried too. Each letter begins exactly 50 of them.
 */
const LONG = LETTERS.flatMap((letter) => times(PEOPLE, (number) => `${letter}${NAMES[number % 8]}${number}`));
for (const [communityId, names] of Object.entries({ short: NAMES, long: LONG }))
  for (const name of names)
    getCollection("labels").table.insert({ _id: `${communityId} ${name}`, communityId, name });

const before = (letter: string, order: SortDirection, communityId = "short") => {
  const labels = getCollection("labels");
  return countBefore(
    {
      sortBy: [{ field: "name", order }],
      findWithinRange: [{ field: "name", [order === 1 ? "gte" : "lte"]: letter }],
    },
    {
      // The direction has to come from the terms passed in, since the half of the list nearer its
      // end is read backwards with the order turned round.
      find({ sortBy, skip, limit }) {
        const name = get(sortBy, "0.order") === -1 ? -1 : 1;
        return labels
          .find({ communityId }, { sort: { name }, skip: Number(skip), limit: Number(limit) })
          .documents();
      },
      // Only the length of the whole list is asked for here, so the terms can be ignored.
      count: () => labels.find({ communityId }).count(),
    },
  );
};

// The names sort as Abbott, Ångström, de Boer, Évrard, Fischer, Mori, van Dijk, Zhang. Two come
// before D; backwards from M, Zhang and van Dijk come first, while Mori itself belongs to M.
test.each([
  ["A", 1, 0],
  ["D", 1, 2],
  ["E", 1, 3],
  ["V", 1, 6],
  ["M", -1, 2],
  ["A", -1, 6],
] as const)("before %s, in the order %i, come %i names", (letter, order, expected) => {
  expect(before(letter, order)).toBe(expected);
});

test("any letter is found in a long list, from both its ends", () => {
  const places = (order: SortDirection) => LETTERS.map((letter) => before(letter, order, "long"));
  const inFront = LETTERS.map((_, place) => place * PEOPLE);
  expect(places(1)).toEqual(inFront);
  // Backwards, a has the 25 other letters in front of it, 1250 names, and z has none.
  expect(places(-1)).toEqual(inFront.toReversed());
});

const at = (time: string) => moment.utc(`2027-05-04 ${time}`);
const SESSIONS = {
  poster: [],
  exhibition: ["08:00", "17:00"],
  ended: ["09:00", "10:00"],
  "under way": ["09:30", "11:00"],
  "ended beside it": ["09:30", "09:45"],
  next: ["11:00", "12:00"],
};
const communityId = "aaaaaaaaaaaaaaaaa";
// The poster has no start, so it is stored without any of the three time fields.
for (const [name, [start, end]] of Object.entries(SESSIONS))
  getCollection("meetings").table.insert({
    _id: name,
    communityId,
    name,
    ...(start && {
      startsAt: at(start).toDate(),
      _endsAt: at(end ?? start).toDate(),
      duration: at(end ?? start).diff(at(start), "minutes"),
    }),
  });

// At eleven only the last session is in range, and 6 - 1 = 5. At half past ten the exhibition is
// the first still on; five sessions begin at eight or later, which leaves the poster before them.
// After the last end nothing is found, and all 6 count as before.
test.each([
  ["that begins at eleven", { field: "startsAt", gte: at("11:00").toDate() }, 5],
  ["that is not over at half past ten", { field: "_endsAt", gt: at("10:30").toDate() }, 1],
  ["when all are over", { field: "_endsAt", gt: at("18:00").toDate() }, 6],
])("before the first session %s come those without a time too", (_, range, expected) => {
  const meetings = getCollection("meetings");
  const terms = {
    communityId,
    sortBy: [{ field: "startsAt", order: 1 }],
    findWithinRange: [range],
  };
  const read = (wanted: object) =>
    meetings.findBy("search", { communityId, ...wanted }, { disablePermissionCheck: true });
  expect(
    countBefore(terms, {
      find: (wanted) => read(wanted).documents(),
      count: (wanted) => read(wanted).count(),
    }),
  ).toBe(expected);
});
