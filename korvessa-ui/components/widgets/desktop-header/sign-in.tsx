/*
 * Offers the sign-in button of this site, the one for single sign-on, or both components' worth of
 * choice. The plain link is dropped once the community has single sign-on enabled.
 * SingleSignOnStrategyDecider is rendered either way and works out from the community what to
 * show.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import { SignInLink } from "korvessa-ui/components/signin/sign-in-link";
import { SingleSignOnStrategyDecider } from "korvessa-ui/components/signin/sso-strategy-signin";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { Community } from "korvessa-ui/contexts/community";
import { FormattedMessage } from "korvessa-vendor/react-intl";

/**
 * community is needed here because this component, unlike its neighbours, has no communityAware
 * wrapper.
 */
type Props = Readonly<{ styleName: StyleName; community: Community }>;

/** The way in, here or where the event has its members sign in. */
const SignIn = ({ styleName, community }: Props) => (
  <>
    {!community.isSingleSignOnEnabled() && (
      <SignInLink {...styleName("signInButton", "m-xxsmall m-inline-icon")} data-cy="sign-in">
        <Icon name="far fa-sign-in" />
        <span>
          <FormattedMessage id="sign.in" defaultMessage="Sign in" />
        </span>
      </SignInLink>
    )}
    <SingleSignOnStrategyDecider
      community={community}
      isPrompt
      styles={styleName("signInButton", "m-xxsmall")}
    />
  </>
);

export default SignIn;
