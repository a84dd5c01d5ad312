/*
 * Lists sample map features and what each query should find among them, including which queries
 * still return removed ones.
 */
import * as features from "korvessa-collections/query-builders/maps/features";
import { type QueryCases, day, idOf } from "korvessa-collections/query-builders/query-cases";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Ids of maps and a location that the features refer to; none of them is a document here.
 */
const [ground, roof, hall] = [idOf("ground"), idOf("roof"), idOf("haLL")];

/**
 * The query by map keeps the removed feature, while the search leaves it out. By default the
 * search puts deck (day 1) first, then bar before stage, which share day 2. The community query
 * goes by `updatedAt` instead, which only deck has, so a limit of 1 gives deck.
 */
export const mapsCases: readonly QueryCases[] = [
  {
    collection: COLLECTIONS_NAMES.MAPS_FEATURES,
    queries: features,
    documents: {
      stage: { mapId: ground, locationId: hall, name: "Stage", startsAt: day(2) },
      bar: { mapId: ground, name: "Bar", startsAt: day(2) },
      deck: { mapId: roof, locationId: hall, name: "Deck", startsAt: day(1), updatedAt: day(1) },
      gone: { mapId: ground, removedAt: day(1) },
    },
    finds: [
      ["map", { mapId: ground }, ["stage", "bar", "gone"]],
      ["mapAndLocation", { mapId: ground, locationId: hall }, ["stage"]],
      ["search", {}, ["deck", "bar", "stage"]],
      ["search", { sortBy: [{ field: "name", order: -1 }], mapId: ground }, ["stage", "bar"]],
      ["search", { excludeBlank: ["locationId"] }, ["deck", "stage"]],
      // Asking for the field does not bring back what is removed.
      ["search", { excludeBlank: ["removedAt"] }, []],
      ["community", { limit: 1 }, ["deck"]],
      ["id", { id: idOf("bar") }, ["bar"]],
      ["ids", { ids: [idOf("bar")] }, ["bar"]],
    ],
  },
];
