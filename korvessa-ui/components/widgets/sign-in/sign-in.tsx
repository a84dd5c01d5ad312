/*
 * Chooses between the sign-in form, the way to a single sign-on service and the question before
 * signing out. `isLoggedIn` decides first, and then the event's strategy. The widget's props go on
 * whole to the form and to `SignOut`, which is why its type joins theirs.
 */
import { SSO_STRATEGIES } from "korvessa-schema/models/communities/oauth/services";
import LoginForm from "korvessa-ui/components/sessions";
import type { LoginFormProps } from "korvessa-ui/components/sessions/new";
import { EventName } from "korvessa-ui/components/signin/event-name";
import { SingleSignOnStrategyDecider } from "korvessa-ui/components/signin/sso-strategy-signin";
import { ScanCode } from "korvessa-ui/components/widgets/sign-in/scan-code";
import { SignOut } from "korvessa-ui/components/widgets/sign-in/sign-out";
import type { SignOutProps } from "korvessa-ui/components/widgets/sign-in/sign-out";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { FormattedMessage } from "korvessa-vendor/react-intl";

type Props = WidgetViewProps<"SignIn"> & LoginFormProps & SignOutProps & Readonly<{ isLoggedIn: boolean }>;

/** The way to the service or page where an event's members sign in. */
const SignInElsewhere = ({ community, styleName }: Pick<Props, "community" | "styleName">) => (
  <>
    <h1 className="sign-in-title">
      <FormattedMessage id="sign.in" defaultMessage="Sign in" />
    </h1>
    <div className="sign-in-form">
      {SSO_STRATEGIES[community.ssoStrategy ?? ""]?.isCustom && !community.signInUrl ? (
        <p>The organisers have not said yet where you sign in. Please ask them.</p>
      ) : (
        <SingleSignOnStrategyDecider
          community={community}
          styles={styleName("signInButton", "sign-in-button")}
        />
      )}
    </div>
  </>
);

/** Lets visitors in, here or at the service that the event has chosen, and members out. */
export const SignInWidget = styleNames()((props: Props) => {
  const { community, isLoggedIn, styleName, tagName } = props;
  // Single sign-on must be enabled and its strategy must be found in the table. If either is
  // lacking, the value is falsy and the member gets the ordinary form.
  const isElsewhere = community.isSingleSignOnEnabled() && SSO_STRATEGIES[community.ssoStrategy ?? ""];
  // This only describes the element. It is mounted below when nobody is signed in, so a signed-in
  // member never sets the form going.
  const signIn = isElsewhere ? (
    <SignInElsewhere community={community} styleName={styleName} />
  ) : (
    <LoginForm {...props} />
  );
  // The scan link is for visitors who sign in, so it is left out on sign-up and once they are in.
  return (
    <WidgetFrame styleName={styleName} tagName={tagName}>
      <EventName />
      {isLoggedIn ? <SignOut {...props} /> : signIn}
      {!isLoggedIn && !props.isSignUp && <ScanCode />}
    </WidgetFrame>
  );
});
