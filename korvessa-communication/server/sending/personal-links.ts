import type { LoginTokenOptions } from "korvessa-platform/accounts/login-tokens";
import { getCollection } from "korvessa-platform/collection/registry";
import type Community from "korvessa-collections/models/communities/community";
import type { PersonalLink } from "korvessa-communication/server/rendering/render-mail";
import { encrypt } from "korvessa-utilities/common/secrets";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { getEmailAddress } from "korvessa-utilities/lib/accounts/users";
import { AUTH_LINK_TARGETS } from "korvessa-utilities/constants/communication/auth-link-targets";
import {
  createPasswordResetUrl,
  formatAuthorizedUrl,
} from "korvessa-utilities/lib/accounts/authenticated-url";

const DAY = 24 * 60 * 60 * 1000;

/** A link that somebody has asked for is used at once. */
const ASKED_FOR = DAY;
/** Other mails are read later, and some not before the event is over. */
export const IN_A_NOTICE = 14 * DAY;

/** Without an address the mail goes to the user's first one. */
type Addressee = Readonly<{ userId: string; community: Community; address?: string }>;

/** A link to the app, or to the administration, that signs the user in. It is part of a mail and kept nowhere else. */
function signInLink(
  { userId, community, address }: Addressee,
  { target, path = "" }: PersonalLink,
  options: Pick<LoginTokenOptions, "expiresIn" | "realm">,
): string {
  const isAdminHost = target === AUTH_LINK_TARGETS.ADMIN_HOST;
  const host = isAdminHost ? community.adminHost() : community.appHost();
  const users = getCollection(COLLECTIONS_NAMES.USERS);
  const [pathname, ...hash] = path.split("#");
  const link = formatAuthorizedUrl(
    host,
    users.createLoginToken(userId, {
      ...options,
      mailedTo: address ?? getEmailAddress(users.findOne(userId)),
    }),
    { pathname },
    { isAdminHost },
  );
  return [link, ...hash].join("#");
}

/** Where a personal link leads, for the records of what was sent: it signs nobody in. */
export function plainLink(community: Community, { target, path = "" }: PersonalLink): string {
  const host = target === AUTH_LINK_TARGETS.ADMIN_HOST ? community.adminHost() : community.appHost();
  return formatAuthorizedUrl(host, {}, { pathname: path.split("#")[0] }, { isAdminHost: true });
}

/**
 * The link of a notice. People pass such mails on: it signs in to the notice's event alone, where the one that somebody
 * has asked for opens the whole account.
 */
export function personalLink(addressee: Addressee, link: PersonalLink): string {
  const { userId, community } = addressee;
  const communityId = community._id;
  if (link.kind === "signIn")
    return signInLink(addressee, link, { expiresIn: IN_A_NOTICE, realm: communityId });
  const { token } = getCollection(COLLECTIONS_NAMES.PASSWORD_RESET_TOKENS).createNew({ userId, communityId });
  return createPasswordResetUrl(community.appHost(), { token, communityId });
}

export const askedSignInLink = (addressee: Addressee, target: string): string =>
  signInLink(addressee, { kind: "signIn", target }, { expiresIn: ASKED_FOR });

/** Hands a personal link to a campaign, which keeps it encrypted until it has sent it. */
export const withPersonalLink = (userId: string, link: string) => ({
  [userId]: { magicSigninLink: encrypt(link) },
});
