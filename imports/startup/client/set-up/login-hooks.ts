import { offerNewPasswords } from "imports/sign-in/offer-password";
import { registerPlayerOnLogin } from "imports/ui/actions/cordova/player-id";
import store from "imports/ui/store";
import { logout, onLogin, onLogout } from "korvessa-platform/accounts/client";
import { isFields } from "korvessa-platform/ejson";
import { close, show } from "korvessa-ui/actions/flashes";
import { tableForgetSearches } from "korvessa-ui/composers/redux-table/actions";
import { _console } from "korvessa-utilities/common/console";
import { isAndroid, isIOS } from "korvessa-utilities/common/native";
import { memberOf } from "korvessa-utilities/common/operation";
import { FLASH_INFO, FLASH_OFFLINE_ID } from "korvessa-utilities/constants/flashes";
import { call } from "korvessa-utilities/lib/ddp/call";
import subscriptionManager from "korvessa-utilities/lib/ddp/subscription-manager";
import { getScopeFromReduxStoreOrNull } from "korvessa-utilities/lib/scope/client-scope";

/** What everybody may see stays when somebody signs out. */
const isKept = ([, , extras]: readonly unknown[]): boolean =>
  isFields(extras) && memberOf(extras["options"], "keep") === true;

/** A phone app shows several events. Who has signed in for one of them alone is asked anew in the others. */
const isForAnotherEvent = (realm: string | undefined): boolean => {
  const communityId = getScopeFromReduxStoreOrNull()?.communityId;
  return Boolean(realm && communityId && realm !== communityId);
};

/** What somebody was told here, and has searched for, does not concern the next to sign in. */
function clearTraces(): void {
  store.dispatch(tableForgetSearches());
  for (const { id } of store.getState().flashes.get("flashes"))
    if (id !== FLASH_OFFLINE_ID) store.dispatch(close(id));
}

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
  offerNewPasswords();
  onLogout((reason) => {
    clearTraces();
    // It stays until it is closed.
    if (reason) store.dispatch(show(reason, FLASH_INFO, null, false, 0));
    for (const subscription of Object.values(subscriptionManager.cache))
      if (!isKept(subscription.args)) subscription.stopNow();
  });
}
