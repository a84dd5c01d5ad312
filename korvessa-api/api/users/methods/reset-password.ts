/*
 * Exchanges a mailed reset token for a new password. `run` passes the token and the community of
 * the call to `reset`, which checks the token, hashes the password and then does the rest in one
 * atomic step. That step either stores the password and ends the user's other reset tokens, or
 * finds that the address is an unconfirmed claim and leaves before anything is stored.
 */
import { endClaim } from "korvessa-collections/collections/users/claims";
import { updateLoginQrCodeUrl } from "korvessa-collections/collections/users/hooks";
import { beginAnew, forgetPhones } from "korvessa-collections/collections/users/owner";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { rememberBrowser } from "korvessa-platform/accounts/known-browsers";
import { forgetAttempts } from "korvessa-platform/accounts/login-attempts";
import { doubtOf, isMereClaim, meetOwner, noteChosenByMail } from "korvessa-platform/accounts/owner";
import { hashPassword } from "korvessa-platform/accounts/passwords";
import { storePassword } from "korvessa-platform/accounts/users";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { MethodError } from "korvessa-platform/errors";
import { ResetPassword } from "korvessa-schema/components/accounts/change-password";
import passwordResetTokenSchema from "korvessa-schema/models/users/password-reset-token";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";
import { getEmailAddress } from "korvessa-utilities/lib/accounts/users";

const argumentSchema = ResetPassword.extend(passwordResetTokenSchema.pick("token"))
  .extend(schema({ browser: { type: String, optional: true } }))
  .extend(scopedSchema);

type Presented = Readonly<{ token: string; communityId: string | undefined }>;

/**
 * Throws unless the token is valid for the community it is presented with. The answer holds for
 * the moment alone, so `reset` asks twice, before and after hashing.
 */
function requireValid(presented: Presented): Readonly<{ _id: string; userId: string }> {
  const found = getCollection(COLLECTIONS_NAMES.PASSWORD_RESET_TOKENS).findValid(presented);
  if (!found) throw new MethodError(NOT_ALLOWED_ERROR, "Invalid/Expired token");
  return found;
}

async function reset(presented: Presented, password: string, browser: string | undefined): Promise<void> {
  // Hashing takes a while: nobody gets it without a token.
  requireValid(presented);
  // Awaited out here because the callback of `atomic` is synchronous. Other calls can run
  // meanwhile, so nothing learned before this line is relied on after it.
  const hash = await hashPassword(password);
  const isOwn = atomic(() => {
    const { _id, userId } = requireValid(presented);
    const tokens = getCollection(COLLECTIONS_NAMES.PASSWORD_RESET_TOKENS);
    // The call goes on only if it marked exactly one token. The message is that of an invalid
    // token, so the loser of a race sees no difference.
    if (tokens.markUsed(_id) !== 1) throw new MethodError(NOT_ALLOWED_ERROR, "Invalid/Expired token");
    // Whoever used the address before its owner came with this link is signed out, and so are all links.
    const users = getCollection(COLLECTIONS_NAMES.USERS);
    const user = users.findOne(userId);
    const address = getEmailAddress(user);
    // A member has named it before a proven one of theirs, by which the account stays with them.
    if (user && address && isMereClaim(userId, address) && !meetOwner(userId, address, browser))
      return !endClaim(address, user.accountId);
    // An account without an address has no doubt to settle and goes straight on to the new
    // password.
    if (address && doubtOf(userId, address)) beginAnew(userId, address);
    storePassword(userId, hash);
    if (address) noteChosenByMail(userId, address);
    // Somebody who guesses behind the same network address must not keep them out now.
    forgetAttempts(userId);
    rememberBrowser(userId, browser);
    tokens.endAll(userId);
    forgetPhones(userId);
    const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(presented.communityId);
    // Read afresh, since `user` dates from before the steps above. A user without a code gets none
    // here, and without a community the code stays as it is.
    if (community && users.findOne(userId, { fields: { loginQrCode: 1 } })?.loginQrCode)
      updateLoginQrCodeUrl(community, userId);
    return true;
  });
  // Thrown once `atomic` has returned normally. An error from within the callback would make the
  // end of the claim part of a failed step.
  if (!isOwn)
    throw new MethodError(
      NOT_ALLOWED_ERROR,
      "Nobody had confirmed this e-mail address, and it has been taken off the account that it stood in. If that is yours, please go on with its other address. Otherwise you can sign up with this one now.",
    );
}

/** Sets a new password for who has come with the link from their mail, once. */
const resetPassword = new ValidatedMethod<DocumentOf<typeof argumentSchema>, Promise<void> | undefined>({
  name: "users.resetPassword",
  schema: argumentSchema,
  authorizable: { loggedInOnly: false },
  mixins: [scoped],
  run({ token, password, browser }) {
    const { communityId, isSimulation } = this;
    return isSimulation ? undefined : reset({ token, communityId }, password, browser);
  },
});

export default resetPassword;
