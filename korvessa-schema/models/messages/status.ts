import { change, type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import timestamps from "korvessa-schema/types/timestamps";
import { hasOne } from "korvessa-schema/utils/associations";

/** What one person has done with one message. Others see who likes it, and who is typing a reply. */
const statusSchema = schema(
  {
    liked: { type: Boolean, optional: true },
    readCount: { type: Number, optional: true, defaultValue: 0, readers: "owner" },
    /**
     * Up to which line of the others they have read the conversation, where the page has said so: a mark may arrive long
     * after it was made.
     */
    readUntil: { type: Date, optional: true, readers: "owner" },
    /** When they last typed a reply. */
    lastTypedAt: { type: Date, optional: true },
  },
  "members",
)
  // They would tell when somebody has read the message.
  .extend(change(timestamps, { createdAt: { readers: "owner" }, updatedAt: { readers: "owner" } }))
  .extend(hasOne("message"))
  .extend(hasOne("person"))
  .extend(communityOwned());

export type MessageStatus = DocumentOf<typeof statusSchema>;

export default statusSchema;
