import type { OAuthProvider } from "korvessa-schema/models/communities/oauth/provider";

export type SsoStrategy = Readonly<{
  /** Members sign in on the community's own page, to which we only link. */
  isCustom: boolean;
  /** Members sign in through a login function. */
  isOAuth: boolean;
  /** The name of that function. */
  loginWith?: string;
}>;

export type OAuthConfig = Readonly<{
  communityId?: string | undefined;
  signInUrl?: string | undefined;
  clientId?: string | undefined;
  scopes?: string | undefined;
  authorizationUrl?: string | undefined;
  rootUrl?: string | undefined;
  vostrelSsoUrl?: string | undefined;
  ymLoginUrl?: string | undefined;
  ymRedirectUrl?: string | undefined;
}>;

export type OAuthCommunity = Readonly<{
  _id?: string | undefined;
  ssoStrategy?: string | undefined;
  signInUrl?: string | undefined;
  oAuthProvider?: OAuthProvider | undefined;
}>;

type Service = Readonly<{
  loginWith: string;
  /** What the login function has to know. Some put all of it into a cookie, so it gets nothing else. */
  configure(provider: OAuthProvider, community: OAuthCommunity): OAuthConfig;
}>;

const configureOpenId: Service["configure"] = ({
  clientId,
  authorizationUrl,
  rootUrl,
  scopes = "openid email profile",
}) => ({ clientId, authorizationUrl, rootUrl, scopes });

const SERVICES: Readonly<Record<string, Service>> = {
  AZURE_AD: { loginWith: "loginWithAzureAd", configure: configureOpenId },
  IMIS: {
    loginWith: "loginWithImis",
    configure: (_, { signInUrl }) => ({ signInUrl }),
  },
  OIDC: { loginWith: "loginWithOidc", configure: configureOpenId },
  QUORVEL: {
    loginWith: "loginWithQuorvel",
    configure: ({ clientId, authorizationUrl, rootUrl }, { _id }) => ({
      clientId,
      authorizationUrl,
      rootUrl,
      communityId: _id,
    }),
  },
  VOSTREL: {
    loginWith: "loginWithVostrel",
    configure: ({ clientId, authorizationUrl, rootUrl }) => ({
      clientId,
      vostrelSsoUrl: authorizationUrl,
      rootUrl,
    }),
  },
  YOUR_MEMBERSHIP: {
    loginWith: "loginWithYourMembership",
    configure: ({ clientId, authorizationUrl, redirectUrl }) => ({
      clientId,
      ymLoginUrl: authorizationUrl,
      ymRedirectUrl: redirectUrl,
    }),
  },
};

/** The ways to sign in elsewhere, by a community's `ssoStrategy`. No other text finds anything, inherited or not. */
export const SSO_STRATEGIES: Readonly<Record<string, SsoStrategy>> = Object.freeze(
  Object.assign(
    Object.create(null),
    { CUSTOM: Object.freeze({ isCustom: true, isOAuth: false }) },
    Object.fromEntries(
      Object.entries(SERVICES).map(([key, { loginWith }]) => [
        key,
        Object.freeze({ isCustom: false, isOAuth: true, loginWith }),
      ]),
    ),
  ),
);

/**
 * What the login function of a community's strategy has to know of its service. Made in the browser, of what
 * everybody may read of the community.
 */
export function oAuthConfigAdapter(community: OAuthCommunity): OAuthConfig {
  const { ssoStrategy = "", oAuthProvider = {} } = community;
  const service = Object.hasOwn(SERVICES, ssoStrategy) ? SERVICES[ssoStrategy] : undefined;
  const config = service?.configure(oAuthProvider, community) ?? {};
  return Object.fromEntries(Object.entries(config).filter(([, value]) => value !== undefined));
}
