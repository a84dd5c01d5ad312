import { Id, schema } from "korvessa-platform/schema/schema";

export const reminderData = schema({ meetingId: Id });
