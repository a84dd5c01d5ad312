import { Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";

/** An image that a run has met in its data, and the file that was made of it. */
const importRunImageDownloadSchema = schema(
  {
    importRunId: Id,
    imageUrl: String,
    downloaded: Boolean,
    fileId: { type: String, optional: true },
  },
  "administrators",
).extend(communityOwned());

export default importRunImageDownloadSchema;
