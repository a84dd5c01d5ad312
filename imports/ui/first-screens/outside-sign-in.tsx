/*
 * Sends members to an outside service to sign in, in place of a password form. hasOutsideSignIn
 * tells a caller whether single sign-on is enabled with a strategy that SSO_STRATEGIES lists, and
 * narrows the type so that the community can be handed on. OutsideSignIn then shows a button that
 * starts loginBy, or a link for strategies that have no loginWith.
 */
import { Problem } from "imports/ui/first-screens/message";
import type Community from "korvessa-collections/models/communities/community";
import { loginBy } from "korvessa-platform/accounts/client";
import { oAuthConfigAdapter, SSO_STRATEGIES } from "korvessa-schema/models/communities/oauth/services";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { getAppLinkProps } from "korvessa-utilities/common/sso";
import { useState } from "korvessa-vendor/react";

/** Whether the event's members sign in elsewhere. */
export const hasOutsideSignIn = (community: Community | undefined): community is Community =>
  Boolean(community?.isSingleSignOnEnabled() && SSO_STRATEGIES[community.ssoStrategy ?? ""]);

/** Leads to the sign-in at the service that the event has chosen. */
export function OutsideSignIn({ community }: Readonly<{ community: Community }>) {
  const [isLeaving, setIsLeaving] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const { ssoStrategy = "", signInUrl, signInLabel } = community;
  const loginWith = SSO_STRATEGIES[ssoStrategy]?.loginWith;
  // An empty label falls back to "Sign In" as well as a missing one, so the button always has
  // words.
  const label = signInLabel || "Sign In";
  // Without a loginWith the event's own address is the only way in; if that is missing too,
  // nothing is shown.
  if (!loginWith)
    return signInUrl ? <AppLink {...getAppLinkProps(community, signInUrl)}>{label}</AppLink> : null;

  // The button is disabled until the promise settles, and an earlier failure message disappears
  // before the new attempt.
  const leave = (): void => {
    setIsLeaving(true);
    setHasFailed(false);
    loginBy(loginWith, { config: oAuthConfigAdapter(community) })
      .catch(() => setHasFailed(true))
      .finally(() => setIsLeaving(false));
  };
  return (
    <>
      {hasFailed && <Problem>The sign-in could not be opened. Please tell the organisers.</Problem>}
      <button type="button" className="main" disabled={isLeaving} onClick={leave}>
        {label}
      </button>
    </>
  );
}
