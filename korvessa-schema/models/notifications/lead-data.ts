import { schema } from "korvessa-platform/schema/schema";

/** What a notification shows of the person who has left their card. */
export const leadData = schema({
  leadId: String,
  personId: String,
  photoUrl: { type: String, optional: true },
  fullName: String,
});
