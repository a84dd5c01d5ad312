import { administersElsewhere } from "imports/sign-in/server/members";
import { join } from "korvessa-api/api/users/methods/check-or-create-profile";
import { resolveScope } from "korvessa-api/utils/publications/scope/scope";
import { admitOwner } from "korvessa-collections/collections/users/owner";
import { registerLoginHandler } from "korvessa-platform/accounts/login";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { LOGIN_FAILED, MethodError } from "korvessa-platform/errors";
import { textOf } from "korvessa-utilities/common/operation";
import { decrypt, secretSetting } from "korvessa-utilities/common/secrets";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { jwtHelper as jwt } from "korvessa-vendor/jsonwebtoken";

const refuse = (reason: string): never => {
  throw new MethodError(LOGIN_FAILED, reason);
};

/** The e-mail address that a token vouches for. One that never expires would open the account to whoever finds it. */
function readEmail(token: string, secret: string): string | undefined {
  try {
    const claims = jwt.verify(token, secret, { algorithms: ["HS256"] });
    return typeof claims === "object" && claims.exp !== undefined ? textOf(claims, "email") : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Signs in whoever has followed a link with a JSON web token: another site of the organisers has made it, and shares a
 * secret with the event, or with the whole installation.
 */
registerLoginHandler("jwt", ({ jwt: token, browser, ...place }, _address, connection) => {
  if (typeof token !== "string") return undefined;
  const scope = resolveScope(place, connection);
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(scope.communityId ?? null);
  if (!community) return refuse("There is no such event");
  const own = community.tokenEncryptionKey && decrypt(community.tokenEncryptionKey);
  const shared = secretSetting("jwtSecret");
  if (!own && !shared) return refuse("This event takes no such links");
  const ownEmail = own ? readEmail(token, own) : undefined;
  const email = ownEmail ?? (shared ? readEmail(token, shared) : undefined);
  if (!email) return refuse("This link is not valid any more. Please ask for another one.");
  const stranger = `You are not registered for this event with the address ${email}. Please ask the organisers.`;
  const { accountId, _id: communityId } = community;
  const user = getCollection(COLLECTIONS_NAMES.USERS).findOneByEmail(email, accountId);
  if (!user) return refuse(stranger);
  // The event's administrators know its secret, and could otherwise become those of others.
  if (ownEmail && administersElsewhere(user._id, community, ({ tokenEncryptionKey }) => tokenEncryptionKey))
    return refuse("You administer other events too. Please sign in with your e-mail address and password.");
  const isMember =
    admitOwner(community, user._id, email, browser) &&
    atomic(() => join(user._id, accountId, communityId)) !== false;
  return isMember ? { userId: user._id, ...(ownEmail && { realm: communityId }) } : refuse(stranger);
});
