/*
 * Tells a reader why a page is closed and offers one way on. Members who are logged in get a link
 * home, since signing in again would not help them; visitors get the event's message and `SignIn`.
 * That tries the event's custom address first, then its OAuth service, and ends at the ordinary
 * log-in link.
 */
import { loginBy } from "korvessa-platform/accounts/client";
import { oAuthConfigAdapter, SSO_STRATEGIES } from "korvessa-schema/models/communities/oauth/services";
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { ErrorImage } from "korvessa-ui/components/shared/errors/error-image";
import { SignInLink } from "korvessa-ui/components/signin/sign-in-link";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { presentAddress } from "korvessa-ui/composers/return-to-aware/present-address";
import type { Community } from "korvessa-ui/contexts/community";
import { showFailed } from "korvessa-ui/notifications/notices";
import { compose } from "korvessa-ui/util/compose/composer";
import { getAppLinkProps } from "korvessa-utilities/common/sso";

type Props = Readonly<{ community: Community; isLoggedIn: boolean }>;

/** The one way in that the event has chosen. */
function SignIn({ community }: Pick<Props, "community">) {
  const { signInUrl, signInLabel } = community;
  // An empty label falls back too. The ordinary link at the end does not use it.
  const label = signInLabel || "Sign In";
  // With single sign-on switched off, a strategy that is still set is ignored, and the ordinary
  // link is drawn.
  const strategy = community.isSingleSignOnEnabled()
    ? SSO_STRATEGIES[community.ssoStrategy ?? ""]
    : undefined;
  // A custom strategy without an address does not end here, as the link would have no target.
  if (strategy?.isCustom && signInUrl)
    return (
      <AppLink {...getAppLinkProps(community, signInUrl)} className="button button--primary">
        {label}
      </AppLink>
    );
  const loginWith = strategy?.isOAuth ? strategy.loginWith : undefined;
  if (loginWith)
    return (
      <Button
        buttonStyle="success"
        label={label}
        onClick={() => {
          // The present address is read at the click, not when the button is drawn. A sign-in that
          // fails to open is shown as a notice, since the page itself does not change.
          loginBy(loginWith, { config: oAuthConfigAdapter(community), redirectUrl: presentAddress() }).catch(
            () => showFailed("The sign-in could not be opened. Please tell the organisers."),
          );
        }}
      />
    );
  return <SignInLink className="button button--primary">Log In</SignInLink>;
}

/** Stands for a page that its reader may not see, with the way to sign in. */
const PermissionDenied = ({ community, isLoggedIn }: Props) => (
  <section className="broken-link">
    <ErrorImage />
    {isLoggedIn ? (
      <>
        <h3>
          Sorry, you do not have permission <br /> to view this page.
        </h3>
        <AppLink to="/" className="button button--primary">
          Home
        </AppLink>
      </>
    ) : (
      <>
        <h3>{community.signInRequiredMessage || "Sorry, you must be signed in to view this page."}</h3>
        <SignIn community={community} />
      </>
    )}
  </section>
);

/**
 * Both props come from these wrappers, so the page is used without any.
 */
export default compose(communityAware(), currentPersonAware())(PermissionDenied);
