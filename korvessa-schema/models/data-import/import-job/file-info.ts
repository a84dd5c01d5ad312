import { schema } from "korvessa-platform/schema/schema";

/** An uploaded file. Its reader says which types it understands. */
const fileInfoSchema = schema({
  fileType: String,
  fileUrl: String,
  fileName: { type: String, optional: true },
  fileSize: { type: Number, optional: true },
  /** Whether its last row has a line end. */
  isEnded: { type: Boolean, optional: true },
  /** The first import of the same list. */
  source: { type: String, optional: true },
});

export default fileInfoSchema;
