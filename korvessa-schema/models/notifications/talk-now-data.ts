import { Id, schema } from "korvessa-platform/schema/schema";

/** What a notification shows of a missed call. */
export const talkNowData = schema({
  callerId: Id,
  callerName: String,
  callerPhotoUrl: { type: String, optional: true },
  talkNowId: Id,
  calledAt: { type: Date, optional: true },
});
