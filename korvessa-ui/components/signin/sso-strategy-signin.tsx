/*
 * Draws the entrance to a community's single sign-on, or nothing if it has none that can be used.
 * The strategy decides the form: a custom one with an address becomes a link, one with a loginWith
 * becomes a button that starts the login through loginBy. Only the button passes on an address for
 * the return, and only its failure is handled here, with a flash message.
 */
import { loginBy } from "korvessa-platform/accounts/client";
import { oAuthConfigAdapter, SSO_STRATEGIES } from "korvessa-schema/models/communities/oauth/services";
import { show } from "korvessa-ui/actions/flashes";
import Button from "korvessa-ui/components/forms/fields/button";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { addressToReturnTo } from "korvessa-ui/composers/return-to-aware/present-address";
import type { PartProps } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import type { Community } from "korvessa-ui/contexts/community";
import type { AppDispatch, StoreState } from "korvessa-ui/store-state";
import { _console } from "korvessa-utilities/common/console";
import { getAppLinkProps } from "korvessa-utilities/common/sso";
import { FLASH_ALERT } from "korvessa-utilities/constants/flashes";
import { useDispatch, useSelector } from "korvessa-vendor/react-redux";

type Props = Readonly<{
  community: Community;
  /** The small form that stands in a page's header. */
  isPrompt?: boolean;
  styles?: PartProps;
}>;

const selectReturnTo = (state: StoreState) => state.returnTo.get("returnTo");

type Way = Readonly<{ loginWith: string; community: Community; redirectUrl: string | undefined }>;

/**
 * Does not wait for the login to open. A rejection is caught here, logged with the name of the
 * service and shown to the user.
 */
const leave = ({ loginWith, community, redirectUrl }: Way, dispatch: AppDispatch): void => {
  loginBy(loginWith, { config: oAuthConfigAdapter(community), redirectUrl }).catch((error: unknown) => {
    _console.error(`${loginWith} has failed`, error);
    dispatch(show("The sign-in could not be opened. Please tell the organisers.", FLASH_ALERT));
  });
};

/** Leads to the sign-in elsewhere that the event has chosen, if it has. */
export function SingleSignOnStrategyDecider({ community, isPrompt = false, styles = {} }: Props) {
  const dispatch = useDispatch<AppDispatch>();
  // The page goes, and with it what it knows of the way back.
  const stored = useSelector(selectReturnTo);
  // Has to stand below the hooks, which React needs to run in the same order at every drawing.
  if (!community.isSingleSignOnEnabled()) return null;
  const { signInUrl, signInLabel, ssoStrategy } = community;
  // A strategy that the table does not know leaves both values undefined, so that nothing is drawn
  // in the end.
  const { isCustom, loginWith } = SSO_STRATEGIES[ssoStrategy ?? ""] ?? {};
  const look = { ...styles, ...(isPrompt && { "data-cy": "sign-in" }) };
  const content = (
    <>
      {isPrompt && <Icon name="far fa-sign-in" />}
      <span>{signInLabel || "Sign In"}</span>
    </>
  );
  // A custom strategy without an address is not given up yet: it can still get the button if it
  // has a loginWith.
  if (isCustom && signInUrl)
    return (
      <AppLink {...look} {...getAppLinkProps(community, signInUrl)}>
        {content}
      </AppLink>
    );
  if (!loginWith) return null;
  // The address for the return is worked out at the click and not at the drawing, with the stored
  // one handed to addressToReturnTo.
  return (
    <Button
      {...look}
      isAppButton
      type="button"
      onClick={() => leave({ loginWith, community, redirectUrl: addressToReturnTo(stored) }, dispatch)}
    >
      {content}
    </Button>
  );
}
