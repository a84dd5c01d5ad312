import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import timestamps from "korvessa-schema/types/timestamps";

/** Lets somebody who has forgotten their password set a new one, once and within a day. */
const passwordResetTokenSchema = schema(
  {
    userId: Id,
    /** The hash of what the link in the message carries. */
    token: String,
    usedAt: { type: Date, optional: true },
  },
  "nobody",
)
  .extend(communityOwned())
  .extend(timestamps);

export type PasswordResetToken = DocumentOf<typeof passwordResetTokenSchema>;

export default passwordResetTokenSchema;
