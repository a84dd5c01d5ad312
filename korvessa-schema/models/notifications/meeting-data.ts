import { schema } from "korvessa-platform/schema/schema";

export const meetingData = schema({
  /** The recipient's role in the meeting. */
  meetingMembershipRoleKey: { type: String, optional: true },
  name: { type: String, optional: true },
  isPrivate: { type: Boolean, optional: true },
  /** When it was to begin, as the community's clocks have shown it. */
  start: { type: String, optional: true },
});
