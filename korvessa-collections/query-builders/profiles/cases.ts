/*
 * Lists the results to expect from queries on profile attributes, with documents that differ in
 * type, position and flags so that each condition picks out its own few.
 */
import * as attributes from "korvessa-collections/query-builders/profiles/attributes";
import { ELSEWHERE, type QueryCases, day, idOf } from "korvessa-collections/query-builders/query-cases";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Shared by documents and finds, so both sides keep naming the same collection.
 */
const collectionName = COLLECTIONS_NAMES.PEOPLE_PROFILES;
/**
 * Position comes first and name breaks ties: badge has position 1, then diet comes before shoe,
 * both at 2. The newest-first order would put shoe ahead of diet, so the find shows that sortBy
 * takes effect.
 */
const sortBy = [
  { field: "position", order: 1 },
  { field: "name", order: 1 },
];

/**
 * track is the one attribute of another collection and shows whether collectionName was applied:
 * type Labels alone expects track and badge, while collectionName with the types Labels and Number
 * expects shoe and badge.
 */
export const attributesCases: readonly QueryCases[] = [
  {
    collection: COLLECTIONS_NAMES.PROFILES_ATTRIBUTES,
    queries: attributes,
    documents: {
      shoe: {
        collectionName,
        name: "shoe",
        type: "Number",
        position: 2,
        isEditable: false,
        updatedAt: day(3),
      },
      diet: {
        collectionName,
        name: "diet",
        type: "String",
        position: 2,
        isEditable: true,
        updatedAt: day(2),
      },
      badge: {
        collectionName,
        name: "badge",
        type: "Labels",
        position: 1,
        isUsedForPrivateItems: true,
        updatedAt: day(1),
      },
      track: { collectionName: COLLECTIONS_NAMES.MEETINGS, name: "track", type: "Labels", updatedAt: day(4) },
    },
    finds: [
      ["collectionName", { collectionName, sortBy }, ["badge", "diet", "shoe"]],
      ["collectionName", { type: "Labels" }, ["track", "badge"]],
      ["collectionName", { collectionName, types: ["Labels", "Number"] }, ["shoe", "badge"]],
      ["collectionName", { isEditable: false }, ["shoe"]],
      ["collectionName", { isUsedForPrivateItems: true }, ["badge"]],
      ["collectionName", { collectionName, filters: { position: { $gt: 1 } } }, ["shoe", "diet"]],
      ["collectionName", { filters: { communityId: ELSEWHERE } }, []],
      ["collectionName", { filters: { $where: "true" } }, false],
      ["community", { limit: 1 }, ["track"]],
      [
        "searchForApi",
        { collectionName, searchBy: [{ field: "name", value: "s", comparator: "$regex" }] },
        ["shoe"],
      ],
      ["id", { id: idOf("diet") }, ["diet"]],
      ["ids", { ids: [idOf("diet")] }, ["diet"]],
    ],
  },
];
