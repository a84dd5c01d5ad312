/*
 * Draws up to two independent frames: one with buttons for signing in and opening the phone app,
 * and one with the game tip. The first picks its buttons by whether there is a person, which page
 * is open and whether the app can be offered on this device. Each frame returns null by itself
 * when it has nothing to show, so closing one leaves the other in place. The flags for both
 * dismissals come from outside together with their setters.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
import { Icon } from "korvessa-ui/components/shared/icon";
import { SignInLink } from "korvessa-ui/components/signin/sign-in-link";
import { SingleSignOnStrategyDecider } from "korvessa-ui/components/signin/sso-strategy-signin";
import { CloseControl, isDismissed, remember } from "korvessa-ui/components/widgets/prompt/dismissal";
import { GamificationPrompt } from "korvessa-ui/components/widgets/prompt/gamification";
import type { GamificationPromptProps } from "korvessa-ui/components/widgets/prompt/gamification";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { isDesktopHeaderEnabled } from "korvessa-utilities/common/enable-talk-now";
import {
  getNativeAppRedirectHost,
  getStoreAppUrlByCurrentDevice,
  isWebAndSupportedPlatform,
} from "korvessa-utilities/common/native";
import { CONFIGS } from "korvessa-utilities/constants/system-pages";
import { compact } from "korvessa-vendor/lodash";

/**
 * Differs from the cookie of the game tip, so that each part remembers its own dismissal.
 */
const COOKIE = "promptDismissed";

type Props = GamificationPromptProps &
  Readonly<{
    location?: Readonly<{ pathname?: string | undefined }> | undefined;
    isConnected: boolean;
    dismissed: boolean;
    setDismissed: (isDismissed: boolean) => void;
    isGeneratingAuthToken: boolean;
    /**
     * Called when somebody signed in presses Open App; without a person the same label is a plain
     * link instead.
     */
    generateAuthToken: () => void;
  }>;

const OPEN_APP = (
  <>
    <Icon name="far fa-rocket" /> Open App
  </>
);

/** Invites to sign in, and to open the event in the phone app. */
function SignInPrompt(props: Props) {
  const { styleName, tagName, community, person, location, isConnected, dismissed, setDismissed } = props;
  const offersApp = useTracker(
    () => getStoreAppUrlByCurrentDevice(community) !== undefined && isWebAndSupportedPlatform(community),
    [community],
  );
  // Stands after useTracker, because a hook may not be skipped in some renders.
  if (!isConnected || dismissed || isDismissed(COOKIE)) return null;
  const { LOGIN, LOGOUT } = CONFIGS;
  // A missing path becomes empty text, which contains neither route, so it does not hide the
  // sign-in button.
  const path = location?.pathname ?? "";
  const showSignIn =
    !path.includes(LOGIN.route) && !path.includes(LOGOUT.route) && !isDesktopHeaderEnabled(community._id);
  const button = styleName("button", "m-small");
  // Compact drops the false entries, so the length counts what is really shown and also picks the
  // class of the frame. Without a person there can be two groups, giving promptButtons-2; with a
  // person there is at most the one for the app.
  const groups = compact([
    !person && showSignIn && (
      <div key="sign-in">
        {!community.isSingleSignOnEnabled() && (
          <SignInLink {...button} data-cy="sign-in">
            <Icon name="far fa-sign-in" /> Sign In
          </SignInLink>
        )}
        <SingleSignOnStrategyDecider
          community={community}
          isPrompt
          styles={styleName("signInButton", "m-xxsmall m-inline-icon")}
        />
      </div>
    ),
    !person && offersApp && (
      <AppLink key="open" {...button} to={getNativeAppRedirectHost(community.appHost())}>
        {OPEN_APP}
      </AppLink>
    ),
    person && offersApp && (
      <div
        key="open-signed-in"
        {...button}
        {...BUTTON_ROLE}
        aria-busy={props.isGeneratingAuthToken}
        onClick={props.generateAuthToken}
      >
        {OPEN_APP}
      </div>
    ),
  ]);
  if (groups.length === 0) return null;
  return (
    <WidgetFrame styleName={styleName} tagName={tagName} className={`promptButtons-${groups.length}`}>
      <div {...styleName("buttons")}>{groups}</div>
      <CloseControl
        styleName={styleName}
        icon="far fa-times"
        onClose={() => {
          // The cookie is for later visits, while the setter changes the state outside that hides
          // the frame now.
          remember(COOKIE);
          setDismissed(true);
        }}
      />
    </WidgetFrame>
  );
}

/** A bar with what somebody could do next. Each of its parts is closed by itself. */
const PromptWidget = styleNames()((props: Props) => {
  // The game tip gets only the props it names; the sign-in part takes them all.
  const { styleName, community, page, person, profile, tagName, routeParams } = props;
  const { gameActivitiesDismissed, setGameActivitiesDismissed } = props;
  return (
    <>
      <SignInPrompt {...props} />
      <GamificationPrompt
        {...{ styleName, community, page, person, profile, tagName, routeParams }}
        {...{ gameActivitiesDismissed, setGameActivitiesDismissed }}
      />
    </>
  );
});

export default PromptWidget;
