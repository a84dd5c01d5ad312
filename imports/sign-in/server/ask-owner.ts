import { isKeptFrom } from "korvessa-api/utils/access/kept-for-owner";
import { resolveScope } from "korvessa-api/utils/publications/scope/scope";
import { askOwner, noteComing } from "korvessa-collections/collections/users/owner";
import { onLogin } from "korvessa-platform/accounts/login";
import { getCollection } from "korvessa-platform/collection/registry";
import { LEFT_TO_OWNER, MethodError } from "korvessa-platform/errors";
import { RateLimit } from "korvessa-platform/rate-limit";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** To one user. A stranger may be who tries. */
const questions = new RateLimit("question for an owner", 3);

const REFUSED =
  "Please show that your e-mail address is yours: we have sent you a mail with a button that opens this event. Press it in this browser, and your password works here too.";

const SIGNED_OUT =
  "Something here waits for the owner of your e-mail address. If that is you, press the button in our mail, in this browser: everything is as before then. If you have no such mail, sign in here, and we send you another.";

/**
 * Nobody signs in to an event that keeps something for the owner of their address: a mail leads the owner in. In the browser
 * in which they have tried, it also shows that the password is theirs.
 */
onLogin(({ type, userId, mailedTo, connection, options }) => {
  // The phone app shows several events over one connection.
  const { communityId } = resolveScope(options, connection);
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId ?? null);
  if (!community) return;
  noteComing(community, userId);
  if (!isKeptFrom(userId, community._id, () => ({ mailedTo }))) return;
  // Whoever was signed in has mostly just got a mail.
  const isBack = type === "resume";
  if (!isBack && questions.take(userId)) askOwner(userId, community._id);
  throw new MethodError(LEFT_TO_OWNER, isBack ? SIGNED_OUT : REFUSED);
});
