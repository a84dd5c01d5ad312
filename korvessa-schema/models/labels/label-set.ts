import { type DocumentOf, Integer, schema } from "korvessa-platform/schema/schema";
import { communityOwned, key } from "korvessa-schema/types/helpers";
import removable, { isRemovable } from "korvessa-schema/types/removable";
import timestamps from "korvessa-schema/types/timestamps";
import { COLLECTION_NAMES } from "korvessa-utilities/constants/attribute-types";

/** The labels of one kind, such as all tracks: often the choices of an attribute or of a poll's question. */
const labelSetSchema = schema(
  {
    name: String,
    collectionName: { type: String, allowedValues: COLLECTION_NAMES },
    labelsCount: { type: Integer, optional: true, defaultValue: 0, min: 0 },
  },
  "everyone",
)
  .extend(isRemovable)
  .extend(key({ setFrom: "name" }))
  .extend(timestamps)
  .extend(removable)
  .extend(communityOwned());

export type LabelSet = DocumentOf<typeof labelSetSchema>;

export default labelSetSchema;
