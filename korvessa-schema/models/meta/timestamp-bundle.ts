import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { valuesOf } from "korvessa-utilities/constants/table";
import { TIMESTAMP_BUNDLES } from "korvessa-utilities/constants/timestamp-bundles";

/** Tells whether a copy of a group of a community's data is still good. */
export const TimestampBundleSchema = schema(
  {
    bundle: { type: String, allowedValues: valuesOf(TIMESTAMP_BUNDLES) },
    updatedAt: { type: Date, optional: true },
    /** Grows with each change of the group. */
    version: { type: Number, optional: true, defaultValue: 0 },
    /** The collection that changed. */
    lastCollection: { type: String, optional: true },
  },
  "everyone",
).extend(communityOwned());

export type TimestampBundle = DocumentOf<typeof TimestampBundleSchema>;
