/*
 * Asks for confirmation and then takes one of two ways out. With a custom strategy and a sign-out
 * address the answer is a link to that service, otherwise it is a button that calls `logout`.
 * While an OAuth sign-out with such an address is running, a notice replaces the question.
 */
import { expectSignOut } from "korvessa-api/api/accounts/client/try-auto-login";
import { SSO_STRATEGIES } from "korvessa-schema/models/communities/oauth/services";
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { Community } from "korvessa-ui/contexts/community";
import { getAppLinkProps } from "korvessa-utilities/common/sso";
import { FormattedMessage } from "korvessa-vendor/react-intl";

export type SignOutProps = Readonly<{
  community: Community;
  /**
   * Called by the button only. The link to a custom service calls `expectSignOut` instead.
   */
  logout: () => void;
  /**
   * Disables the button and shows it as loading, so that a second press does not start another
   * sign-out.
   */
  loggingOut: boolean;
  /** Leaves things as they are. */
  onCancel: () => void;
}>;

/**
 * Shared by the button and the link, where the event's own `signOutLabel` goes before it.
 */
const yes = <FormattedMessage id="yes.log.me.out" defaultMessage="Yes, log me out" />;

/** Asks a member before they leave, here or at the service where they have signed in. */
export function SignOut({ community, logout, loggingOut, onCancel }: SignOutProps) {
  // Stays undefined while single sign-on is off, so a sign-out address alone does not lead a
  // member to the service.
  const strategy = community.isSingleSignOnEnabled()
    ? SSO_STRATEGIES[community.ssoStrategy ?? ""]
    : undefined;
  const { signOutUrl, signOutLabel } = community;
  const isLeavingForService = loggingOut && strategy?.isOAuth && signOutUrl;
  return (
    <>
      <div className="sign-in-title">&nbsp;</div>
      <div className="sign-in-form">
        {isLeavingForService ? (
          <p role="status">
            <FormattedMessage id="logging.out" defaultMessage="Logging out..." />
          </p>
        ) : (
          <>
            <p>
              <FormattedMessage id="are.you.sure" defaultMessage="Are you sure?" />
            </p>
            {strategy?.isCustom && signOutUrl ? (
              <AppLink
                className="sign-in-button m-small"
                onClick={expectSignOut}
                {...getAppLinkProps(community, signOutUrl, true)}
              >
                {signOutLabel || yes}
              </AppLink>
            ) : (
              <Button
                isAppButton
                type="button"
                className="sign-in-button m-small"
                label={yes}
                loading={loggingOut}
                disabled={loggingOut}
                onClick={logout}
                data-cy="confirm-logout"
              />
            )}
            <br />
            <AppLink className="d-inline-block l-mt-15" onClick={onCancel}>
              <FormattedMessage id="cancel" defaultMessage="Cancel" />
            </AppLink>
          </>
        )}
      </div>
    </>
  );
}
