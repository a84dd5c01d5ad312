import { schema } from "korvessa-platform/schema/schema";

/** An uploaded file. Its reader says which types it understands. */
const fileInfoSchema = schema({
  fileType: String,
  fileUrl: String,
  fileName: { type: String, optional: true },
  fileSize: { type: Number, optional: true },
  /** The list that it goes on with, by its name, or "new". Without one that of its own name. */
  list: { type: String, optional: true },
  /** The first import of the same list. */
  source: { type: String, optional: true },
});

export default fileInfoSchema;
