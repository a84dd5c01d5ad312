import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { flag, text } from "korvessa-schema/types/optional";
import { secret } from "korvessa-schema/utils/secret";

/** How a community is registered with the outside service at which its members sign in. */
export const oAuthProviderSchema = schema({
  clientId: text,
  clientSecret: { ...text, ...secret() },
  /** Where members sign in: the whole address, or the service's root where the rest is always the same. */
  authorizationUrl: text,
  /** The page to which the service sends members back, and the site to which it belongs, if it asks for others. */
  redirectUrl: text,
  rootUrl: text,
  /** What the service is asked to tell of a member, as in "openid email". */
  scopes: text,
  /** Where the server exchanges the service's answer for a token, and the token for the member's data. */
  tokenUrl: { ...text, readers: "administrators" },
  userInfoUrl: { ...text, readers: "administrators" },
  /** By what name the service signs, where that is not simply the host at which members sign in. */
  issuer: { ...text, readers: "administrators" },
  /** The service has checked its members' e-mail addresses, though it does not say so of each. */
  vouchesForEmails: { ...flag, readers: "administrators" },
});

export type OAuthProvider = DocumentOf<typeof oAuthProviderSchema>;
