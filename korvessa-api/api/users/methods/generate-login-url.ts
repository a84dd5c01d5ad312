/*
 * Issues a login token to a caller who is already signed in and names an event they belong to.
 * Authorization compares the caller with the user in the arguments, `run` then checks the event
 * and the membership, and the token is created last.
 */
import { isMember } from "korvessa-api/utils/access/standing";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { PERMISSION_DENIED_ERROR } from "korvessa-utilities/constants/errors";
import { formatAuthorizedUrl } from "korvessa-utilities/lib/accounts/authenticated-url";

const argumentSchema = schema({
  userId: Id,
  /** The screen that asks, for the logs. */
  callerName: { type: String, optional: true },
}).extend(scopedSchema);

type Login = Readonly<{ token: string; appUrl: string }>;

/**
 * Lets the caller enter another event of theirs without signing in again. The token works everywhere, so nobody gets
 * one for somebody else, an administrator neither.
 */
export const generateLoginUrl = new ValidatedMethod<DocumentOf<typeof argumentSchema>, Login | null>({
  name: "users.generateLoginUrl",
  schema: argumentSchema,
  isCleaned: true,
  isRead: true,
  // Because of this comparison, the `userId` that `run` takes from the arguments is the caller's
  // own.
  authorizable: ({ userId: callerId }, { userId }) => callerId === userId,
  run({ userId }) {
    const { isSimulation, communityId, personId } = this;
    if (isSimulation) return null;
    const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
    // An unknown event and a missing membership end in the same error, so the answer does not tell
    // which of them it was.
    if (!community || !isMember(personId, communityId))
      throw new MethodError(PERMISSION_DENIED_ERROR, "You have no profile in this event.");
    // Comes after the checks, so a refused call leaves no token behind.
    const { token } = getCollection(COLLECTIONS_NAMES.USERS).createLoginToken(userId);
    return { token, appUrl: formatAuthorizedUrl(community.appHost(), { token }) };
  },
});
