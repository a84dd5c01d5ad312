import { Id, schema } from "korvessa-platform/schema/schema";
import timestamps from "korvessa-schema/types/timestamps";

/** What the organisation's staff has written about a lead. */
export const notesSchema = schema({
  message: String,
  personId: { ...Id, optional: true },
  /** Shown as the author where no person is known. */
  fallBackAuthorName: { type: String, optional: true },
}).extend(timestamps);

/** What the lead has written to the organisation. */
export const messagesSchema = schema({ message: String }).extend(timestamps);
