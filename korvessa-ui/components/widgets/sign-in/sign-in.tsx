import { SSO_STRATEGIES } from "korvessa-schema/models/communities/oauth/services";
import LoginForm from "korvessa-ui/components/sessions";
import type { LoginFormProps } from "korvessa-ui/components/sessions/new";
import { EventName } from "korvessa-ui/components/signin/event-name";
import { SingleSignOnStrategyDecider } from "korvessa-ui/components/signin/sso-strategy-signin";
import { SignOut } from "korvessa-ui/components/widgets/sign-in/sign-out";
import type { SignOutProps } from "korvessa-ui/components/widgets/sign-in/sign-out";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";

type Props = WidgetViewProps & LoginFormProps & SignOutProps & Readonly<{ isLoggedIn: boolean }>;

/** Lets visitors in, here or at the service that the event has chosen, and members out. */
export const SignInWidget = styleNames()((props: Props) => {
  const { community, isLoggedIn, styleName, tagName } = props;
  const isElsewhere = community.isSingleSignOnEnabled() && SSO_STRATEGIES[community.ssoStrategy ?? ""];
  const signIn = isElsewhere ? (
    <SingleSignOnStrategyDecider community={community} styles={styleName("signInButton", "sign-in-button")} />
  ) : (
    <LoginForm {...props} />
  );
  return (
    <WidgetFrame styleName={styleName} tagName={tagName}>
      <EventName />
      {isLoggedIn ? <SignOut {...props} /> : signIn}
    </WidgetFrame>
  );
});
