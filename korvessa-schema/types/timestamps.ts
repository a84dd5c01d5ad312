import { schema } from "korvessa-platform/schema/schema";

/** When a document was inserted and last written. Its collection keeps both. */
const timestamps = schema({
  createdAt: { type: Date, optional: true },
  updatedAt: { type: Date, optional: true },
});

export default timestamps;
