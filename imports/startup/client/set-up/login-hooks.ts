import { registerPlayerOnLogin } from "imports/ui/actions/cordova/player-id";
import { logout, onLogin, onLogout } from "korvessa-platform/accounts/client";
import { isFields } from "korvessa-platform/ejson";
import { _console } from "korvessa-utilities/common/console";
import { isAndroid, isIOS } from "korvessa-utilities/common/native";
import { memberOf } from "korvessa-utilities/common/operation";
import { call } from "korvessa-utilities/lib/ddp/call";
import { subscriptionManager } from "korvessa-utilities/lib/ddp/subscription-manager";
import { getScopeFromReduxStoreOrNull } from "korvessa-utilities/lib/scope/client-scope";

/** What everybody may see stays when somebody signs out. */
const isKept = ([, , extras]: readonly unknown[]): boolean =>
  isFields(extras) && memberOf(extras["options"], "keep") === true;

/** A phone app shows several events. Who has signed in for one of them alone is asked anew in the others. */
const isForAnotherEvent = (realm: string | undefined): boolean => {
  const communityId = getScopeFromReduxStoreOrNull()?.communityId;
  return Boolean(realm && communityId && realm !== communityId);
};

/** Tells the server of each sign-in, and ends with each sign-out what was asked for on that user's behalf. */
export function registerLoginHooks(): void {
  onLogin(({ type, realm }) => {
    if (isForAnotherEvent(realm)) {
      logout().catch((error: unknown) => _console.error("Signing out has failed:", error));
      return;
    }
    call("person.trackNativeAppSignIn", { isIOS: isIOS(), isAndroid: isAndroid() }, () => {});
    if (type !== "resume") call("person.firstSignedInAt", {}, () => {});
  });
  registerPlayerOnLogin();
  onLogout(() => {
    for (const subscription of Object.values(subscriptionManager.cache))
      if (!isKept(subscription.args)) subscription.stopNow();
  });
}
