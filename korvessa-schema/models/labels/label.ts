import meetingLabelFields from "korvessa-schema/models/labels/meeting-label";
import { type DocumentOf, Integer, schema } from "korvessa-platform/schema/schema";
import countsInvalidatable from "korvessa-schema/types/counts-invalidatable";
import { communityOwned, key } from "korvessa-schema/types/helpers";
import orderable from "korvessa-schema/types/orderable";
import removable, { isRemovable } from "korvessa-schema/types/removable";
import sampleData from "korvessa-schema/types/sample-data";
import timestamps from "korvessa-schema/types/timestamps";
import { hasOne } from "korvessa-schema/utils/associations";
import { colorRegEx } from "korvessa-utilities/common/regex";
import { COLLECTION_NAMES } from "korvessa-utilities/constants/attribute-types";

/** What a community may set for a label again and again from outside: an import overwrites these. */
export const SYNCHRONIZABLE_FIELDS = {
  color: { type: String, optional: true, regEx: colorRegEx },
  maxQuantityOfPrivateMeetings: { type: Number, optional: true },
} as const;

/** Tags people, organisations, meetings or answers: a track, a keyword, a ribbon. */
const labelSchema = schema(
  {
    name: { type: String, max: 99 },
    collectionName: { type: String, allowedValues: COLLECTION_NAMES },
    /** How many records carry the label. */
    usedCount: { type: Integer, optional: true, defaultValue: 0, min: 0 },
    /** Built in, and found by its `key`. */
    isSystem: { type: Boolean, optional: true },
    ...SYNCHRONIZABLE_FIELDS,
    ...meetingLabelFields,
  },
  "everyone",
)
  .extend(orderable)
  .extend(hasOne("labelSet", { optional: true }))
  .extend(key({ setFrom: "name", onlyIf: "isSystem", permanent: true, optional: true }))
  .extend(timestamps)
  .extend(sampleData)
  .extend(isRemovable)
  .extend(removable)
  .extend(countsInvalidatable)
  .extend(communityOwned());

export type Label = DocumentOf<typeof labelSchema>;

export default labelSchema;
