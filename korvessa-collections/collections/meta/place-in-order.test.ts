import "korvessa-collections/collections";
import { placeInOrder } from "korvessa-collections/collections/meta/place-in-order";
import { getCollection } from "korvessa-platform/collection/registry";
import type { SortDirection } from "korvessa-platform/documents/types";
import { testStore } from "korvessa-platform/store/testing";
import { expect, test } from "vitest";

testStore();

/** As a raw comparison of characters would not have them. */
const NAMES = ["Abbott", "de Boer", "Évrard", "Fischer", "Ångström", "Zhang", "van Dijk", "Mori"];
for (const name of NAMES) getCollection("labels").table.insert({ _id: `id-${name}`, name });

const before = (letter: string, order: SortDirection) =>
  placeInOrder(
    {
      sortBy: [{ field: "name", order }],
      findWithinRange: [{ field: "name", [order === 1 ? "gte" : "lte"]: letter }],
    },
    {
      findFirst: ({ skip }) =>
        getCollection("labels")
          .find({}, { sort: { name: order }, skip: Number(skip), limit: 1 })
          .documents()[0],
      count: () => NAMES.length,
    },
  );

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
