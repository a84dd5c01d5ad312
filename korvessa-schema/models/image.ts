/*
 * Builds the schema of image records by adding file, sample-data, community and time fields to its
 * own; everyone may read them, but `userId` is for administrators.
 */
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { fileSchema } from "korvessa-schema/types/file";
import { communityOwned } from "korvessa-schema/types/helpers";
import sampleData from "korvessa-schema/types/sample-data";
import timestamps from "korvessa-schema/types/timestamps";

/**
 * A caption may be missing, but one that is given needs 3 to 100 characters.
 */
const imageSchema = schema(
  {
    caption: { type: String, optional: true, min: 3, max: 100 },
    /** Who added the image. */
    userId: { ...Id, optional: true, readers: "administrators" },
    isFromWidget: { type: Boolean, optional: true },
    widgetConfigId: { ...Id, optional: true },
    altText: { type: String, optional: true },
  },
  "everyone",
)
  .extend(fileSchema)
  .extend(sampleData)
  .extend(communityOwned())
  .extend(timestamps);

export type Image = DocumentOf<typeof imageSchema>;

export default imageSchema;
