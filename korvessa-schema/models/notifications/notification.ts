/*
 * Describes one record for every kind of notification: common fields such as recipient and type,
 * beside optional blocks of data for the different kinds. Nothing here ties the type to a block,
 * so an entry of type "lead" is valid without `leadData`, and code that shows it has to allow for
 * that. A block that is present must be whole: `campaignData` without a title and content is
 * refused. An insert that does not mention `read` gets false.
 */
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import removable from "korvessa-schema/types/removable";
import timestamps from "korvessa-schema/types/timestamps";
import { TYPES } from "korvessa-utilities/constants/notifications";
import { valuesOf } from "korvessa-utilities/constants/table";
import campaignData from "./campaign-data";
import { leadData } from "./lead-data";
import { meetingData } from "./meeting-data";
import { messageData } from "./message-data";
import { reminderData } from "./reminder-data";
import { talkNowData } from "./talk-now-data";

/** An entry of a person's notification centre, with all that is needed to show it. */
const notificationSchema = schema(
  {
    read: { type: Boolean, defaultValue: false },
    type: { type: String, allowedValues: valuesOf(TYPES) },
    recipientPersonId: Id,
    meetingId: { ...Id, optional: true },
    /** The recipient's membership in the meeting. */
    membershipId: { ...Id, optional: true },
    campaignData: { type: campaignData, optional: true },
    /** Where the entry leads. */
    navigationUrl: { type: String, optional: true },
    /** It sleeps until then. */
    snoozedUntil: { type: Date, optional: true },
    messageData: { type: messageData, optional: true },
    talkNowData: { type: talkNowData, optional: true },
    meetingData: { type: meetingData, optional: true },
    leadData: { type: leadData, optional: true },
    reminderData: { type: reminderData, optional: true },
  },
  "owner",
)
  .extend(communityOwned())
  .extend(timestamps)
  .extend(removable);

/**
 * Takes its shape from the schema, nested blocks included.
 */
export type Notification = DocumentOf<typeof notificationSchema>;

export default notificationSchema;
