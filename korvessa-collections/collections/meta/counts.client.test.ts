/*
 * Checks the counts that are worked out from the documents in the browser's cache, and that a
 * stored count is found again by the terms it was made for.
 */
import { Cache } from "korvessa-platform/cache/cache";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { LabelsCollection } from "korvessa-collections/collections/labels/labels";
import Counts from "korvessa-collections/collections/meta/counts";
import { beforeEach, expect, test } from "vitest";

// A new cache for each test keeps labels and counts of one from showing up in another.
beforeEach(() => keepDocumentsIn(new Cache()));

test("a list counts what it has, whatever page is shown, under the id that the server uses too", () => {
  const communityId = "aaaaaaaaaaaaaaaaa";
  for (const usedCount of [1, 2, 3, 4])
    LabelsCollection.table.insert({
      _id: `a${usedCount}`,
      communityId,
      usedCount,
      name: `Label ${usedCount}`,
    });
  const terms = {
    communityId,
    limit: 1,
    searchBy: [{ field: "name", value: "Label 4" }],
    findWithinRange: [{ field: "usedCount", gt: 2, gte: 1 }],
  };
  const count = Counts.buildFromTerms(LabelsCollection, "search", terms);
  expect(count).toMatchObject({ beforeCount: 0, filterCount: 1, totalCount: 2 });

  // Without the search, label 1 lies before the range and labels 3 and 4 within it, which makes 1
  // + 2 = 3. Label 2 is in neither, as both bounds are strict.
  const { searchBy: _, ...all } = terms;
  expect(Counts.buildFromTerms(LabelsCollection, "search", all)).toMatchObject({
    beforeCount: 1,
    filterCount: 3,
  });

  const stored = { _id: count._id, communityId, beforeCount: 0, filterCount: 1, totalCount: 2, other: 1 };
  Counts.table.insert(stored);
  const { other: _other, ...known } = stored;
  // The extra field is gone because documents are cleaned by the schema when they are read.
  expect(Counts.findOneByTerms({ ...terms, collectionName: "labels" })).toEqual(known);
});
