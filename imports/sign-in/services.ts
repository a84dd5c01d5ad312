import type { LoginServiceName } from "imports/sign-in/login-names";
import { allowlistFields } from "imports/sign-in/azure-fields";
import { showPopup } from "imports/sign-in/login-window";
import { _redirectUri } from "imports/sign-in/redirect-uri";
import { noteInScopeCookie } from "imports/sign-in/scope-cookie";
import { drawAttempt, launchLogin, loginState } from "korvessa-platform/accounts/outside-attempts";
import { type Attempt, noteAttempt } from "korvessa-platform/accounts/outside-login";
import type { OAuthConfig } from "korvessa-schema/models/communities/oauth/services";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { getScopeFromReduxStoreOrNull } from "korvessa-utilities/lib/scope/client-scope";

export type LoginOptions = Readonly<{
  config?: OAuthConfig | undefined;
  /** The page to which the member wants to return. */
  redirectUrl?: string | undefined;
}>;

/** Hears that an attempt has ended in a window above the page: its token finds the credential. */
type CredentialCallback = (credentialToken: string) => void;

type Request = Readonly<{
  service: string;
  config: OAuthConfig;
  attempt: Attempt;
  state: string;
}>;

type Parameters = Readonly<Record<string, string | undefined>>;

/** An address with a query of what is known. */
function addressWith(base: string | undefined, parameters: Parameters): string | undefined {
  if (!base) return undefined;
  const query = Object.entries(parameters).flatMap(([name, value]) =>
    value === undefined ? [] : [`${encodeURIComponent(name)}=${encodeURIComponent(value)}`],
  );
  return `${base}${base.includes("?") ? "&" : "?"}${query.join("&")}`;
}

/** Where a provider shows its sign-in. On phones the server waits for the community that the login window adds. */
function stateOf({ credentialToken }: Attempt, { config = {}, redirectUrl = "/" }: LoginOptions): string {
  const communityId = config.communityId ?? getScopeFromReduxStoreOrNull()?.communityId;
  const home = new URL(redirectUrl, location.href).href;
  return loginState(credentialToken, home, { communityId, ...(isCordova() && { isCordova: true }) });
}

/** One outside service at which people sign in. */
class LoginService {
  constructor(
    readonly name: LoginServiceName,
    readonly findAddress: (request: Request) => string | undefined,
  ) {}

  /** Leaves for the service's sign-in, or shows it in a window above the phone app. */
  async requestCredential(
    given: LoginOptions | CredentialCallback = {},
    callback?: CredentialCallback,
  ): Promise<void> {
    const [options, onEnd] = typeof given === "function" ? [{}, given] : [given, callback];
    const { config = {} }: LoginOptions = options;
    const attempt = await drawAttempt();
    const state = stateOf(attempt, options);
    const loginUrl = this.findAddress({ service: this.name, config, attempt, state });
    if (!loginUrl) throw new Error(`The event does not say where its members sign in by "${this.name}"`);
    if (!isCordova()) return launchLogin(loginUrl, attempt, options.redirectUrl);
    noteAttempt(attempt);
    return showPopup(loginUrl, () => onEnd?.(attempt.credentialToken));
  }
}

/**
 * Ties the answer to the attempt: the provider signs the token of the attempt, and gives its answer only to who has the
 * verifier.
 */
const proofOf = ({ credentialToken }: Attempt): Parameters => ({
  nonce: credentialToken,
  code_challenge: credentialToken,
  code_challenge_method: "S256",
});

const openIdAddress = ({ service, config, attempt, state }: Request): string | undefined =>
  addressWith(config.authorizationUrl, {
    client_id: config.clientId,
    redirect_uri: _redirectUri(service, config),
    response_type: "code",
    scope: config.scopes,
    state,
    ...proofOf(attempt),
  });

export const Vostrel = new LoginService("vostrel", ({ service, config, state }) =>
  addressWith(config.vostrelSsoUrl && `${config.vostrelSsoUrl}/oauth/authorize`, {
    client_id: config.clientId,
    response_type: "code",
    redirect_uri: _redirectUri(service, config),
    state,
  }),
);

export const Imis = new LoginService("imis", ({ config, attempt: { credentialToken } }) => {
  noteInScopeCookie({ ...config, credentialToken });
  return config.signInUrl;
});

export const YourMembership = new LoginService(
  "yourMembership",
  ({ config, attempt: { credentialToken } }) => {
    noteInScopeCookie({ ...config, credentialToken });
    return addressWith(config.ymLoginUrl, {
      app_id: config.clientId,
      response_type: "code",
      redirect_uri: config.ymRedirectUrl,
      scope: "basic_profile",
    });
  },
);

export const Oidc = new LoginService("oidc", openIdAddress);

export const Quorvel = new LoginService("quorvel", ({ service, config, state }) =>
  addressWith(config.authorizationUrl, {
    client_id: config.clientId,
    redirect_uri: _redirectUri(service, config),
    state,
    response_mode: "form_post",
  }),
);

export const AzureAd = Object.assign(new LoginService("azureAd", openIdAddress), { allowlistFields });

export const LOGIN_SERVICES = [Vostrel, Imis, YourMembership, Oidc, Quorvel, AzureAd] as const;
