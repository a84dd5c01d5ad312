import { Id, schema } from "korvessa-platform/schema/schema";
import timestamps from "korvessa-schema/types/timestamps";

/** The organisation's staff whom a lead has met in a private meeting. */
export const staffMetSchema = schema({
  meetingId: Id,
  staffPeopleIds: Array,
  "staffPeopleIds.$": String,
}).extend(timestamps);
