import "korvessa-collections/collections";
import { placeInOrder } from "korvessa-collections/collections/meta/place-in-order";
import { getCollection } from "korvessa-platform/collection/registry";
import type { SortDirection } from "korvessa-platform/documents/types";
import { testStore } from "korvessa-platform/store/testing";
import { get, times } from "korvessa-vendor/lodash";
import { expect, test } from "vitest";

testStore();

/** As a raw comparison of characters would not have them. */
const NAMES = ["Abbott", "de Boer", "Évrard", "Fischer", "Ångström", "Zhang", "van Dijk", "Mori"];
const LETTERS = "abcdefghijklmnopqrstuvwxyz".split("");
const PEOPLE = 50;
const LONG = LETTERS.flatMap((letter) => times(PEOPLE, (number) => `${letter}${NAMES[number % 8]}${number}`));
for (const [communityId, names] of Object.entries({ short: NAMES, long: LONG }))
  for (const name of names)
    getCollection("labels").table.insert({ _id: `${communityId} ${name}`, communityId, name });

const before = (letter: string, order: SortDirection, communityId = "short") => {
  const labels = getCollection("labels");
  return placeInOrder(
    {
      sortBy: [{ field: "name", order }],
      findWithinRange: [{ field: "name", [order === 1 ? "gte" : "lte"]: letter }],
    },
    {
      find({ sortBy, skip, limit }) {
        const name = get(sortBy, "0.order") === -1 ? -1 : 1;
        return labels
          .find({ communityId }, { sort: { name }, skip: Number(skip), limit: Number(limit) })
          .documents();
      },
      count: () => labels.find({ communityId }).count(),
    },
  );
};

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
  expect(places(-1)).toEqual(inFront.toReversed());
});
