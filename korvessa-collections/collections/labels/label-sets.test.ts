/*
 * Checks that asking twice for the same label set yields one document, and that a removal either
 * takes all labels along or changes nothing. The labels are made through the fill helper, one for
 * each set, so the expected counts follow from the number of sets.
 */
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { LabelSetsCollection } from "korvessa-collections/collections/labels/label-sets";
import { LabelsCollection } from "korvessa-collections/collections/labels/labels";
import RemovedItems from "korvessa-collections/collections/offline/removed-items";
import { beforeEach, expect, test } from "vitest";

// The void matters, since vitest treats a function returned from beforeEach as a clean-up step.
beforeEach(() => void testStore());

const communityId = "aaaaaaaaaaaaaaaaa";
const tracks = { name: "Tracks", collectionName: "meetings", communityId } as const;
const fill = (labelSetId: string) =>
  LabelsCollection.insert({ name: "Keynotes", collectionName: "meetings", labelSetId, communityId });

test("a set is there once, with its labels", () => {
  const id = LabelSetsCollection.findOrCreate(tracks);
  expect(LabelSetsCollection.findOrCreate(tracks)).toBe(id);
  const labelId = fill(id);
  const labelSet = LabelSetsCollection.findOneBy("collectionName", {
    communityId,
    collectionName: "meetings",
  });
  expect([labelSet?.labelsIds(), labelSet?.getLabels()[0]?.name]).toEqual([[labelId], "Keynotes"]);
});

test("removing sets takes their labels along; one that must stay keeps them all", () => {
  const ids = [
    LabelSetsCollection.findOrCreate(tracks),
    LabelSetsCollection.insert({ ...tracks, name: "Ribbons", isRemovable: false }),
  ];
  ids.forEach(fill);
  // Only the second set is protected, but the selector matches both, so neither they nor their
  // labels may go and nothing may be noted as removed.
  expect(() => LabelSetsCollection.remove({ communityId })).toThrow("This label set is not removable.");
  expect([LabelSetsCollection.find({}).count(), LabelsCollection.find({}).count()]).toEqual([2, 2]);
  expect(RemovedItems.find({}).count()).toBe(0);

  LabelSetsCollection.remove({ communityId }, { force: true });
  expect([LabelSetsCollection.find({}).count(), LabelsCollection.find({}).count()]).toEqual([0, 0]);
  const noted = RemovedItems.find({}).map(({ collectionName, itemIds }) => [collectionName, itemIds.length]);
  // Labels go set by set and before the sets themselves: two notes of one label each, then one
  // note of two sets.
  expect(noted).toEqual([
    ["labels", 1],
    ["labels", 1],
    ["labels-labelSets", 2],
  ]);
});
