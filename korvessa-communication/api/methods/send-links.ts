/*
 * Three methods that mail a personal link to somebody who need not be signed in. In each, the
 * address is first resolved to a user and a community, then the user's share of links is checked,
 * and only then is a link made and handed to sendLink, which wraps it in a system campaign for
 * that one user. The share is common to the three methods, so sign-in links and password links use
 * up the same allowance. A simulated run returns before any of this.
 */
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import {
  buildDetailsForPasswordReset,
  findMember,
  PASSWORD_RESET_NOT_FOUND,
} from "korvessa-communication/api/methods/helpers";
import { askedSignInLink, withPersonalLink } from "korvessa-communication/server/sending/personal-links";
import createSystemCampaign from "korvessa-communication/utilities/create-system-campaign";
import { logRefusal, RateLimit } from "korvessa-platform/rate-limit";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { email as emailField } from "korvessa-schema/types/helpers";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { AUTH_LINK_TARGETS } from "korvessa-utilities/constants/communication/auth-link-targets";
import {
  SYSTEM_CAMPAIGNS,
  type SystemCampaignName,
} from "korvessa-utilities/constants/communication/system-campaigns";
import { createPasswordResetUrl } from "korvessa-utilities/lib/accounts/authenticated-url";

const addressSchema = emailField("email");
/**
 * The two methods for the app accept the fields of a scope beside the address; the one for
 * administrators takes the address alone.
 */
const scopedAddressSchema = addressSchema.extend(scopedSchema);
type Address = DocumentOf<typeof addressSchema>;

const forAnybody = { authorizable: { loggedInOnly: false }, mixins: [scoped] };

/** For one user, whoever asks for them. Beyond it the answer is the same: it tells nothing of whose address it is. */
const links = new RateLimit("link by mail", 5);

/**
 * Counts by user id and not by the address typed, so a user reached through different spellings
 * still has one share. The address serves the log entry only. Call it once for each link, just
 * before making it.
 */
function mayHaveLink(userId: string, email = ""): boolean {
  const isFree = links.take(userId);
  if (!isFree) logRefusal("Gets no further link by mail for a while", email);
  return isFree;
}

/**
 * The audience holds just the user for whom the link was made, and the same id goes into
 * withPersonalLink. Keep the two equal: a link opens one person's account and must reach nobody
 * else.
 */
function sendLink(
  communityId: string,
  systemCampaignName: SystemCampaignName,
  userId: string,
  link: string,
): void {
  const userData = withPersonalLink(userId, link);
  createSystemCampaign({ communityId, systemCampaignName, audienceList: [userId], userData });
}

/** Sends a link with which somebody opens their account in the app. */
export const sendAppSigninLink = new ValidatedMethod<DocumentOf<typeof scopedAddressSchema>, void>({
  name: "communication/sendAppSigninLink",
  schema: scopedAddressSchema,
  ...forAnybody,
  run({ email }) {
    if (this.isSimulation) return;
    const { community, userId } = buildDetailsForPasswordReset(email, this.accountId, this.communityId);
    // A refusal returns nothing, just as a sent link does, so the caller can't tell the two apart.
    if (!mayHaveLink(userId, email)) return;
    const link = askedSignInLink({ userId, community }, AUTH_LINK_TARGETS.APP_HOST);
    sendLink(community._id, SYSTEM_CAMPAIGNS.SEND_APP_SIGNIN_LINK, userId, link);
  },
});

/** Sends an administrator a link to the administration of the community whose host was called. */
export const sendAdminSigninLink = new ValidatedMethod<Address, void>({
  name: "communication/sendAdminSigninLink",
  schema: addressSchema,
  ...forAnybody,
  run({ email }) {
    if (this.isSimulation) return;
    const code = "communication.sendAdminSigninLink.notFound";
    const { accountId, communityId } = this;
    const { community, userId, profile } = findMember(email, { accountId, communityId }, code);
    // Checked before the share is touched, so a request for somebody who is no administrator uses
    // up none of that user's links. The error carries the same code that findMember was given, and
    // names the e-mail field.
    if (!profile.isAdmin()) {
      const reason = "This user does not have permission to access this community.";
      throw new MethodError(code, reason, [{ name: "email" }]);
    }
    if (!mayHaveLink(userId, email)) return;
    const link = askedSignInLink({ userId, community }, AUTH_LINK_TARGETS.ADMIN_HOST);
    sendLink(community._id, SYSTEM_CAMPAIGNS.SEND_ADMIN_SIGNIN_LINK, userId, link);
  },
});

/** Sends a link to choose another password. The answer is the same for an address that nobody has. */
export const sendAppResetPasswordLink = new ValidatedMethod<DocumentOf<typeof scopedAddressSchema>, void>({
  name: "communication/sendPasswordReset",
  schema: scopedAddressSchema,
  ...forAnybody,
  run({ email }) {
    if (this.isSimulation) return;
    try {
      const { community, userId } = buildDetailsForPasswordReset(email, this.accountId, this.communityId);
      // Stands before createNew, so that a refused request leaves no unused token behind.
      if (!mayHaveLink(userId, email)) return;
      const communityId = community._id;
      const tokens = getCollection(COLLECTIONS_NAMES.PASSWORD_RESET_TOKENS);
      // The token is stored for this user in this community, and the link repeats the same
      // communityId beside it.
      const { token } = tokens.createNew({ userId, communityId });
      const link = createPasswordResetUrl(community.appHost(), { token, communityId });
      sendLink(communityId, SYSTEM_CAMPAIGNS.SEND_APP_PASSWORD_RESET_LINK, userId, link);
    } catch (error) {
      // Just the error for an unknown address is swallowed, and the method then ends as it does
      // after sending. A failing database or another MethodError is still thrown to the caller.
      if (!(error instanceof MethodError) || error.error !== PASSWORD_RESET_NOT_FOUND) throw error;
    }
  },
});
