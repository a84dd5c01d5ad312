import { Id, schema } from "korvessa-platform/schema/schema";

export const reminderData = schema({
  meetingId: Id,
  /** When it was to begin as the reminder went out. */
  startsAt: { type: Date, optional: true },
});
