import { schema } from "korvessa-platform/schema/schema";
import { id } from "korvessa-schema/types/optional";
import route from "korvessa-schema/types/route";
import { TYPES } from "korvessa-utilities/constants/notifications";
import { valuesOf } from "korvessa-utilities/constants/table";

/** What the notifications of a campaign are about, and where they lead. */
const notificationData = schema({
  type: { type: String, allowedValues: valuesOf(TYPES) },
  messageId: id,
  talkNowId: id,
  meetingId: id,
  leadId: id,
  route: { type: route, optional: true },
  /** Of the recipient in the meeting. */
  membershipId: id,
  name: { type: String, optional: true },
  /** Of a meeting, which may be gone when its members read that it is canceled. */
  startsAt: { type: Date, optional: true },
  /** False where only the day of its start is known. */
  hasStartTime: { type: Boolean, optional: true },
  isPrivate: { type: Boolean, optional: true },
});

export default notificationData;
