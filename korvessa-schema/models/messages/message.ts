import { change, type DocumentOf, type FieldContext, schema } from "korvessa-platform/schema/schema";
import hasPicture from "korvessa-schema/types/has-picture";
import { communityOwned } from "korvessa-schema/types/helpers";
import { rteContent } from "korvessa-schema/types/helpers/rte-content";
import { date, flag, id } from "korvessa-schema/types/optional";
import removable from "korvessa-schema/types/removable";
import searchCache from "korvessa-schema/types/search-cache";
import timestamps from "korvessa-schema/types/timestamps";
import { hasMany, hasOne } from "korvessa-schema/utils/associations";
import { readOnly } from "korvessa-schema/utils/custom";

const count = { type: Number, optional: true, min: 0 } as const;
const name = { type: String, optional: true, max: 100 } as const;

/** The author as they were when the message, or their profile, was last written: whatever a profile has passes. */
const author = schema({
  firstName: { ...name, label: "First name" },
  lastName: { ...name, label: "Last name" },
  photoId: id,
  communityId: id,
  personId: id,
}).extend(hasPicture);

/** A private message goes to somebody else; a reply and the root of a thread go to whom the thread goes. */
function needsRecipients({ value, sibling }: FieldContext): string | undefined {
  if (sibling("isRoot").value === true || sibling("isPrivate").value !== true) return undefined;
  const recipients: readonly unknown[] = Array.isArray(value) ? value : [];
  if (recipients.length === 0) return sibling("parentId").value ? undefined : "required";
  const isToHimself = recipients.length === 1 && recipients[0] === sibling("authorId").value;
  return isToHimself ? "cannot be equal to authorId" : undefined;
}

/** A post, a reply to one, or a private message. */
const messageSchema = schema(
  {
    subject: { type: String, optional: true },
    likedCount: { ...count, defaultValue: 0 },
    messagesCount: { ...count, defaultValue: 0 },
    totalMessagesCount: count,
    isPrivate: { ...flag, ...readOnly() },
    /** Stays at the top of its forum. */
    isPinned: flag,
    isRoot: flag,
    /** Of the whole thread. */
    lastActivityAt: date,
    lastReplyId: id,
    _author: { type: author, optional: true },
    _meetingId: id,
  },
  "everyone",
)
  .extend(rteContent("body"))
  .extend(hasOne("parent", { optional: true }))
  .extend(hasOne("post", { optional: true }))
  .extend(hasOne("campaign", { optional: true }))
  .extend(hasOne("forum", { optional: true }))
  .extend(hasOne("author", { optional: true }))
  .extend(
    change(hasMany("recipients", { optional: true, label: "Recipients" }), {
      recipientsIds: { custom: needsRecipients },
    }),
  )
  .extend(hasMany("_participants", { optional: true }))
  .extend(timestamps)
  .extend(searchCache)
  .extend(communityOwned())
  .extend(removable);

export type Message = DocumentOf<typeof messageSchema>;

export default messageSchema;
