import { change, type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { accountOwned, communityOwned, personOwned } from "korvessa-schema/types/helpers";

/** Records that phones have to drop from their copies. They belong to whom the records belonged. */
const removedItemsSchema = schema(
  { collectionName: String, itemIds: Array, "itemIds.$": Id, createdAt: Date },
  "everyone",
)
  // Whose they were would tell of them: that they were somebody's lead, say.
  .extend(change(personOwned(true), { personId: { readers: "owner" } }))
  .extend(accountOwned(true))
  .extend(communityOwned(true));

export type RemovedItems = DocumentOf<typeof removedItemsSchema>;

export default removedItemsSchema;
