import { Id, schema } from "korvessa-schema/schema";

export const reminderData = schema({ meetingId: Id });
