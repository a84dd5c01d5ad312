/*
 * Describes an entry of the search queue: which ids of which collection have changed, for which
 * index and in what way. The schema is the source of the type, so a field added there appears in
 * both.
 */
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import timestamps from "korvessa-schema/types/timestamps";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { selfNamed, valuesOf } from "korvessa-utilities/constants/table";

/**
 * The type helps to group entries; sending looks at what is stored now, not at this.
 */
export const SyncElasticSearchType = selfNamed("INSERT", "UPDATE", "DELETE");

/** Documents that have changed and of which the search index does not know yet. */
export const SyncElasticSearchDataSchema = schema(
  {
    collectionName: { type: String, allowedValues: valuesOf(COLLECTIONS_NAMES) },
    indexName: String,
    ids: Array,
    "ids.$": String,
    type: { type: String, allowedValues: valuesOf(SyncElasticSearchType) },
  },
  "nobody",
)
  .extend(timestamps)
  .extend(communityOwned());

export type SyncElasticSearchData = DocumentOf<typeof SyncElasticSearchDataSchema>;
