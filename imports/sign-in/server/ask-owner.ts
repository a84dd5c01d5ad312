import { isKeptFrom } from "korvessa-api/utils/access/kept-for-owner";
import { resolveScope } from "korvessa-api/utils/publications/scope/scope";
import { noteComing, OWNER_NOTICE } from "korvessa-collections/collections/users/owner";
import { onLogin } from "korvessa-platform/accounts/login";
import { getCollection } from "korvessa-platform/collection/registry";
import { LEFT_TO_OWNER, MethodError } from "korvessa-platform/errors";
import { outbox } from "korvessa-platform/jobs/outbox";
import { RateLimit } from "korvessa-platform/rate-limit";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** To one user. A stranger may be who tries. */
const questions = new RateLimit("question for an owner", 3);

/**
 * Nobody signs in to an event that keeps something for the owner of their address: a mail leads the owner in. In the browser
 * in which they have tried, it also shows that the password is theirs.
 */
onLogin(({ userId, mailedTo, connection, options }) => {
  // The phone app shows several events over one connection.
  const { communityId } = resolveScope(options, connection);
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId ?? null);
  if (!community) return;
  noteComing(community, userId);
  if (!isKeptFrom(userId, community._id, () => ({ mailedTo }))) return;
  if (questions.take(userId))
    outbox.add(OWNER_NOTICE, { userId, communityId: community._id, isQuestion: true }, { isAwaited: false });
  throw new MethodError(
    LEFT_TO_OWNER,
    "Please show that your e-mail address is yours: we have sent you a mail with a button that opens this event. Press it in this browser, and your password works here too.",
  );
});
