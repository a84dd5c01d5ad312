/*
 * Renders a link to another event that tries to take the reader's sign-in along. A click asks the
 * server for a login token and goes to the event with it; without a userId it goes there at once
 * and without a token. When the server refuses, the error's code decides between the other event's
 * login page, a warning and a line in the console.
 */
import { generateLoginUrl } from "korvessa-api/api/users/methods/generate-login-url";
import { LOGIN_REQUIRED_ERROR } from "korvessa-api/utils/methods/login-required";
import { show } from "korvessa-ui/actions/flashes";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { AppDispatch } from "korvessa-ui/store-state";
import { _console } from "korvessa-utilities/common/console";
import { goToCommunity, openInCommunity } from "korvessa-utilities/common/native";
import { textOf } from "korvessa-utilities/common/operation";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { PERMISSION_DENIED_ERROR } from "korvessa-utilities/constants/errors";
import { FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { call } from "korvessa-utilities/lib/ddp/call";
import type { ComponentProps, MouseEvent } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

/**
 * href and onClick are not open to callers, as the component sets both itself.
 */
type Props = Omit<ComponentProps<"a">, "href" | "onClick"> &
  Readonly<{ communityToGo: RecordIn<"communities">; userId?: string | null | undefined }>;

/** Leads into another event. Whoever is signed in here and takes part there arrives signed in, or is asked to sign in. */
export function LinkToEvent({ communityToGo, userId, ...anchor }: Props) {
  const dispatch = useDispatch<AppDispatch>();
  const enter = (event: MouseEvent): void => {
    // Comes first in all cases: the browser would otherwise follow href at once, before the token
    // is there.
    event.preventDefault();
    // In the admin app a click leads nowhere.
    if (isAdmin) return;
    if (!userId) {
      goToCommunity(communityToGo);
      return;
    }
    call(
      generateLoginUrl,
      { userId, communityId: communityToGo._id, callerName: "LinkToEvent" },
      (login) => login && goToCommunity(communityToGo, { token: login.token }),
      (error: unknown) => {
        // LOGIN_REQUIRED_ERROR opens the login page there, PERMISSION_DENIED_ERROR keeps the
        // reader here with a warning, and what else goes wrong is only logged.
        const code = textOf(error, "error");
        // They have signed in for this event alone.
        if (code === LOGIN_REQUIRED_ERROR) openInCommunity(communityToGo, `/${APP_PATHS.LOGIN}`);
        else if (code === PERMISSION_DENIED_ERROR)
          dispatch(show(`No registration found for your user on ${communityToGo.name}`, FLASH_WARNING));
        else _console.error("Error generating auth token for event picker", error);
      },
    );
  };
  // The address stays real for what does not pass through a click, such as copying the link.
  return <a {...anchor} href={communityToGo.appHost()} onClick={enter} />;
}
