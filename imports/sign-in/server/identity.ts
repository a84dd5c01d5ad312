import type { Attempt } from "korvessa-platform/accounts/outside-login";
import type { LoginServiceName } from "imports/sign-in/login-names";
import type { OAuthProvider } from "korvessa-schema/models/communities/oauth/provider";

/** Whom an outside service has signed in. */
export type Identity = Readonly<{
  /** Who says so, and by what name they know the member. Both together belong to one person for good. */
  issuer: string;
  subject: string;
  email?: string | undefined;
  /** The service has made sure that the address is the member's. */
  isEmailVouched: boolean;
  firstName?: string | undefined;
  lastName?: string | undefined;
  /** What else is kept of the member's entry there. */
  entry?: Readonly<Record<string, string>>;
}>;

/** All that is known when the answer of a service is exchanged for an identity. */
export type Exchange = Readonly<{
  service: LoginServiceName;
  /** What the service has sent with the browser. */
  answer: Readonly<Record<string, string>>;
  attempt: Attempt;
  provider: OAuthProvider;
}>;
