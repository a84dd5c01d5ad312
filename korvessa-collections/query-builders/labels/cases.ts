/*
 * Lists sample labels and label sets with the results expected from their queries. The labels
 * differ in `usedCount` and `updatedAt` so that the two default orders can be told apart. A
 * removed document in each collection shows which queries leave removed ones out.
 */
import * as labels from "korvessa-collections/query-builders/labels";
import * as labelSets from "korvessa-collections/query-builders/labels/label-sets";
import { type QueryCases, day, idOf } from "korvessa-collections/query-builders/query-cases";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * The same ids serve as `labelSetId` of the labels and, through the matching keys, as ids of the
 * label sets.
 */
const [tracks, ribbons] = [idOf("tracks"), idOf("ribbons")];

/**
 * By label set the most used come first: with both sets and a limit of 2, counts 9, 7 and 2 give
 * staff and code, and design is cut off. A single `labelSetId` wins over `labelSetsIds`. The
 * community query goes by `updatedAt`, newest first, and counts removed labels: skipping 1 drops
 * gone (day 4) and leaves staff and code. Text matching ignores case and accents, so "DÉ" finds
 * both Design and Code.
 */
export const labelsCases: readonly QueryCases[] = [
  {
    collection: COLLECTIONS_NAMES.LABELS,
    queries: labels,
    documents: {
      design: {
        name: "Design",
        labelSetId: tracks,
        collectionName: "meetings",
        usedCount: 2,
        updatedAt: day(1),
      },
      code: { name: "Code", labelSetId: tracks, collectionName: "meetings", usedCount: 7, updatedAt: day(2) },
      staff: {
        name: "Staff",
        labelSetId: ribbons,
        collectionName: "people-profiles",
        usedCount: 9,
        updatedAt: day(3),
      },
      gone: {
        name: "Gone",
        labelSetId: tracks,
        collectionName: "meetings",
        removedAt: day(4),
        updatedAt: day(4),
      },
    },
    finds: [
      ["labelSetId", { labelSetId: tracks, labelSetsIds: [ribbons] }, ["code", "design"]],
      ["labelSetId", { labelSetsIds: [tracks, ribbons], limit: 2 }, ["staff", "code"]],
      ["labelSetId", { labelSetId: tracks, excludeIds: [idOf("code")] }, ["design"]],
      ["labelSetId", { labelSetId: tracks, sortBy: [{ field: "name", order: -1 }] }, ["design", "code"]],
      ["labelSetId", { communityId: undefined, labelSetId: tracks }, false],
      ["labelSetId", { labelSetId: { $ne: tracks } }, false],
      ["collectionName", { collectionName: "meetings" }, ["code", "design"]],
      ["search", { searchBy: [{ field: "name", value: "DÉ", comparator: "$regex" }] }, ["code", "design"]],
      ["searchForApi", { collectionName: "meetings" }, ["gone", "code", "design"]],
      ["community", { skip: 1, limit: 2 }, ["staff", "code"]],
      ["id", { id: idOf("staff") }, ["staff"]],
      ["ids", { ids: [idOf("staff"), idOf("design")] }, ["design", "staff"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.LABEL_SETS,
    queries: labelSets,
    documents: {
      tracks: { collectionName: "meetings", updatedAt: day(1) },
      ribbons: { collectionName: "people-profiles", updatedAt: day(2) },
      gone: { collectionName: "meetings", removedAt: day(2) },
    },
    finds: [
      ["collectionName", {}, ["ribbons", "tracks"]],
      ["collectionName", { collectionName: "meetings" }, ["tracks"]],
      ["community", { limit: 1 }, ["ribbons"]],
      ["id", { id: tracks }, ["tracks"]],
      ["ids", { ids: [ribbons] }, ["ribbons"]],
    ],
  },
];
