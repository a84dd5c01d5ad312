import store from "imports/ui/store";
import { offerLogins } from "korvessa-platform/accounts/client";
import { returnedLogin } from "korvessa-platform/client/default";
import { show } from "korvessa-ui/actions/flashes";
import { textOf } from "korvessa-utilities/common/operation";
import { FLASH_ALERT } from "korvessa-utilities/constants/flashes";

/** Says why nobody is signed in after all. */
function reportRefusal(error: unknown): void {
  store.dispatch(
    show(textOf(error, "reason") ?? "You could not be signed in. Please try again.", FLASH_ALERT),
  );
}

/** Offers the sign-ins at outside services. Their code comes when somebody wants one. */
export function registerLogins(): void {
  offerLogins(async (name, options) =>
    (await import("imports/sign-in/log-in")).logInBy(name, options, reportRefusal),
  );
  returnedLogin()?.catch(reportRefusal);
}
