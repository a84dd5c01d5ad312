/*
 * Looks at a reset token without using it up, so the visitor can still set a password with it
 * afterwards. A plain lookup tells whether the token exists, and `findValid` whether it is still
 * good.
 */
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import passwordResetTokenSchema from "korvessa-schema/models/users/password-reset-token";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { getEmailAddress } from "korvessa-utilities/lib/accounts/users";

const argumentSchema = passwordResetTokenSchema.pick("token").extend(scopedSchema);

type Validity = Readonly<{ exists: boolean; isValid: boolean; email?: string | undefined }>;

/** Tells who has come with the link from their mail whether it still sets a password, and for which address. */
export const validateResetToken = new ValidatedMethod<DocumentOf<typeof argumentSchema>, Validity | null>({
  name: "users/resetPassword#validateToken",
  schema: argumentSchema,
  isCleaned: true,
  isRead: true,
  authorizable: { loggedInOnly: false },
  mixins: [scoped],
  run({ token }) {
    if (this.isSimulation) return null;
    const tokens = getCollection(COLLECTIONS_NAMES.PASSWORD_RESET_TOKENS);
    // The community is part of both lookups, so a token presented in another event than its own is
    // reported as not existing.
    const presented = { token, communityId: this.communityId };
    const found = tokens.findOne(presented, { fields: { userId: 1 } });
    if (!found) return { exists: false, isValid: false };
    const user = getCollection(COLLECTIONS_NAMES.USERS).findOne(found.userId, { fields: { emails: 1 } });
    // Asked apart from the lookup above, so a token that exists but has ended gives `exists: true`
    // and `isValid: false`, still with the user's address.
    const isValid = tokens.findValid(presented) !== undefined;
    return { exists: true, isValid, email: getEmailAddress(user) };
  },
});
