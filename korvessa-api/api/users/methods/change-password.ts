import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { hashPassword } from "korvessa-platform/accounts/passwords";
import { followSession } from "korvessa-platform/accounts/sessions";
import { checkPassword, hasPassword, storePassword } from "korvessa-platform/accounts/users";
import { atomic } from "korvessa-platform/collection/tables";
import { MethodError } from "korvessa-platform/errors";
import type { Caller } from "korvessa-platform/methods/invocation";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { password } from "korvessa-schema/components/accounts/password";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";

const argumentSchema = schema({
  // Some are older than the rule for new ones.
  oldPassword: { type: String, trim: false, optional: true },
  newPassword: password,
  userId: String,
}).extend(scopedSchema);

async function change(
  { userId, oldPassword = "", newPassword }: DocumentOf<typeof argumentSchema>,
  { userId: callerId, realm, connection }: Caller,
): Promise<void> {
  const requireSession = followSession(connection);
  // With a password of their choice an administrator could sign in as somebody else, in other events too.
  if (userId !== callerId)
    throw new MethodError(NOT_ALLOWED_ERROR, "Only the users themselves can change their password.");
  if (hasPassword(userId)) {
    const error = await checkPassword(userId, oldPassword);
    if (error) throw error;
  } else if (realm !== undefined)
    throw new MethodError(
      NOT_ALLOWED_ERROR,
      'Your password would hold in other events too. Please choose it by "Forgot Your Password".',
    );
  const password = await hashPassword(newPassword);
  atomic(
    () => {
      // The account may have been left to its owner meanwhile.
      requireSession();
      storePassword(userId, password, { endsSessions: false });
    },
    { mayRepeat: true },
  );
}

/** Sets another password for who knows the present one. A user without a password chooses their first. */
const changePassword = new ValidatedMethod<DocumentOf<typeof argumentSchema>, Promise<void> | undefined>({
  name: "users.changePassword",
  schema: argumentSchema,
  authorizable: { loggedInOnly: true },
  mixins: [scoped],
  run(given) {
    return this.isSimulation ? undefined : change(given, this);
  },
});

export default changePassword;
