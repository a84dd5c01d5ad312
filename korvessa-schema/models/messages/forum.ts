import { type DocumentOf, type FieldContext, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import removable from "korvessa-schema/types/removable";
import timestamps from "korvessa-schema/types/timestamps";
import { hasOne } from "korvessa-schema/utils/associations";
import { readOnly } from "korvessa-schema/utils/custom";
import { FORUM_TYPES, type ForumType } from "korvessa-utilities/constants/messages";
import { valuesOf } from "korvessa-utilities/constants/table";

const count = { type: Number, optional: true, defaultValue: 0, min: 0 } as const;

/** A forum stays private or public as it was created, so an update that says otherwise does not change its type. */
function typeFromOwner({ write, sibling }: FieldContext): ForumType | undefined {
  if (sibling("meetingId").value) return FORUM_TYPES.MEETING;
  const { isSet, value: isPrivate } = sibling("isPrivate");
  if (!isSet || write === "update") return undefined;
  return isPrivate ? FORUM_TYPES.INBOX : FORUM_TYPES.GENERAL;
}

/** Holds messages: of the whole community, of a meeting, of an organisation, or a person's private ones. */
const forumSchema = schema(
  {
    name: { type: String, optional: true },
    description: { type: String, optional: true },
    messagesCount: count,
    totalMessagesCount: count,
    isPrivate: { type: Boolean, optional: true, ...readOnly() },
    hideFromIndex: { type: Boolean, optional: true },
    /** How deep replies may go. */
    maxLevel: { type: Number, optional: true, defaultValue: 2, min: 0, max: 2 },
  },
  "everyone",
)
  .extend(hasOne("meeting", { optional: true }))
  .extend(hasOne("organization", { optional: true }))
  .extend(
    schema({
      type: {
        type: String,
        optional: true,
        allowedValues: valuesOf(FORUM_TYPES),
        autoValue: typeFromOwner,
      },
    }),
  )
  .extend(timestamps)
  .extend(communityOwned())
  .extend(removable);

export type Forum = DocumentOf<typeof forumSchema>;

export default forumSchema;
