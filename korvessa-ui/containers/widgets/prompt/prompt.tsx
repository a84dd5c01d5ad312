/*
 * Gathers what the prompt view needs: the person and profile, whether there is a connection, which
 * parts were dismissed, and a way to open the phone app signed in. The composers add the person
 * and dispatch first, and withPrompt turns them into view props and callbacks. Making the app link
 * is a server call whose outcome is told by flash messages, not by a return value.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { generateLoginUrl } from "korvessa-api/api/users/methods/generate-login-url";
import { show } from "korvessa-ui/actions/flashes";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { PromptWidget } from "korvessa-ui/components/widgets/prompt";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { CurrentPerson, CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import { withNativeApp } from "korvessa-ui/containers/widgets/shared/with-native-app";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { useIsConnected } from "korvessa-ui/hooks/use-is-connected";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { AppDispatch, StoreState } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { _console } from "korvessa-utilities/common/console";
import { getNativeAppRedirectHost } from "korvessa-utilities/common/native";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FLASH_ALERT, FLASH_SUCCESS } from "korvessa-utilities/constants/flashes";
import { call } from "korvessa-utilities/lib/ddp/call";
import { useState } from "korvessa-vendor/react";

/**
 * The person and the profile may both be missing; dispatch has to be there, since the outcome of
 * the link is shown through it.
 */
type Needed = Readonly<{
  person?: CurrentPerson | undefined;
  profile?: CurrentProfile | undefined;
  dispatch: AppDispatch;
}>;

/** Makes the link by which the phone app opens signed in. Nobody gets one who is not signed in here. */
function useAppLink({ person, dispatch }: Needed) {
  // True from the moment the call is sent until a link has been shown or an error reported.
  const [isGeneratingAuthToken, setIsGenerating] = useState(false);
  const generateAuthToken = (): void => {
    // Checked at the press and not while rendering, so the callback exists for visitors too and
    // answers them with an alert instead of a call.
    const userId = textOf(person, "userId");
    if (!userId) {
      dispatch(show("No user logged in to be authenticated", FLASH_ALERT));
      return;
    }
    // Set only after the check for a user, so a refused press does not leave the view waiting.
    setIsGenerating(true);
    call(
      generateLoginUrl,
      { userId, callerName: "PromptData" },
      (login) => {
        if (!login) return;
        // The address to open is derived from the appUrl in the answer. The link is shown for the
        // member to press; nothing opens by itself.
        const link = (
          <AppLink to={getNativeAppRedirectHost(login.appUrl)}>
            Authentication ready. Click here to open the app.
          </AppLink>
        );
        dispatch(show(link, FLASH_SUCCESS, null, false, 0));
        setIsGenerating(false);
      },
      (error: unknown) => {
        // The log gets the user id and the error itself, while the member sees only a general
        // message. The flag is then cleared so that they can try again.
        _console.error(`Error in prompt generating auth token for ${userId}`, error);
        dispatch(show("Error preparing authentication", FLASH_ALERT));
        setIsGenerating(false);
      },
    );
  };
  return { isGeneratingAuthToken, generateAuthToken };
}

/** A visitor has a person too, but none who could sign in. */
const withPrompt = adds("withPrompt", (props: Needed) => {
  const { isConnected } = useIsConnected();
  // Both dismissals live in component state, so they are forgotten when the widget is mounted
  // anew.
  const [dismissed, setDismissed] = useState(false);
  const [gameActivitiesDismissed, setGameActivitiesDismissed] = useState(false);
  // Only the id is taken from the given profile. The record passed on is the one in the
  // collection, and it is undefined when there is no id or no such record.
  const profileId = textOf(props.profile, "_id");
  const profile = useTracker(
    () => (profileId ? getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne(profileId) : undefined),
    [profileId],
  );
  // The person is handed on only with a userId, so the view can take a missing person for somebody
  // not signed in. useAppLink gets the unfiltered props and makes the same check itself.
  return {
    ...useAppLink(props),
    person: textOf(props.person, "userId") ? props.person : undefined,
    profile,
    isConnected,
    dismissed,
    setDismissed,
    gameActivitiesDismissed,
    setGameActivitiesDismissed,
  };
});

/** What somebody could do next: sign in, open the app, earn points. */
export default compose(
  widget("Prompt"),
  communityAware(),
  withNativeApp,
  currentPersonAware(),
  withReduxConnect(({ routing }: StoreState) => ({
    location: routing.locationBeforeTransitions ?? undefined,
  })),
  withPrompt,
)(PromptWidget);
