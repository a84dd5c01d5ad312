import { schema } from "korvessa-platform/schema/schema";

/** An uploaded file. Its reader says which types it understands. */
const fileInfoSchema = schema({
  fileType: String,
  fileUrl: String,
  fileName: { type: String, optional: true },
  fileSize: { type: Number, optional: true },
});

export default fileInfoSchema;
