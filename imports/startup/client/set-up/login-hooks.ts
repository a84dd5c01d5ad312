import { registerPlayerOnLogin } from "imports/ui/actions/cordova/player-id";
import { onLogin, onLogout } from "korvessa-platform/accounts/client";
import { isFields } from "korvessa-platform/ejson";
import { isAndroid, isIOS } from "korvessa-utilities/common/native";
import { memberOf } from "korvessa-utilities/common/operation";
import { call } from "korvessa-utilities/lib/ddp/call";
import { subscriptionManager } from "korvessa-utilities/lib/ddp/subscription-manager";

/** What everybody may see stays when somebody signs out. */
const isKept = ([, , extras]: readonly unknown[]): boolean =>
  isFields(extras) && memberOf(extras["options"], "keep") === true;

/** Tells the server of each sign-in, and ends with each sign-out what was asked for on that user's behalf. */
export function registerLoginHooks(): void {
  onLogin(({ type }) => {
    call("person.trackNativeAppSignIn", { isIOS: isIOS(), isAndroid: isAndroid() }, () => {});
    if (type !== "resume") call("person.firstSignedInAt", {}, () => {});
  });
  registerPlayerOnLogin();
  onLogout(() => {
    for (const subscription of Object.values(subscriptionManager.cache))
      if (!isKept(subscription.args)) subscription.stopNow();
  });
}
