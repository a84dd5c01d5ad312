/*
 * Registers a login function for each entry of LOGIN_NAMES and handles how an attempt ends. Such a
 * function loads the services on demand and asks the one of its name for a credential, which
 * completeLogin then turns into a login. Refusals, from there or from a login that came back with
 * the page, go through report to a flash message.
 */
import { LOGIN_NAMES } from "imports/sign-in/login-names";
import type { CredentialCallback, LoginOptions } from "imports/sign-in/services";
import { defineLogin, loginWithCredential } from "korvessa-platform/accounts/client";
import { claimCredential } from "korvessa-platform/accounts/outside-login";
import { returnedLogin } from "korvessa-platform/client/default";
import { isFields } from "korvessa-platform/ejson";
import { _console } from "korvessa-utilities/common/console";
import { textOf } from "korvessa-utilities/common/operation";
import { FLASH_ALERT } from "korvessa-utilities/constants/flashes";

/** Says why nobody is signed in after all. */
async function reportRefusal(error: unknown): Promise<void> {
  // Loaded only when there is a refusal to show, so that registering the logins does not import
  // the store and the flashes.
  const [{ default: store }, { show }] = await Promise.all([
    import("imports/ui/store"),
    import("korvessa-ui/actions/flashes"),
  ]);
  store.dispatch(
    show(textOf(error, "reason") ?? "You could not be signed in. Please try again.", FLASH_ALERT),
  );
}

/**
 * If even the message cannot be shown, for example because an import fails, both errors go to the
 * console and no rejection is left unhandled.
 */
const report = (error: unknown): void =>
  void reportRefusal(error).catch((failure: unknown) =>
    _console.error("Signing in has failed", error, failure),
  );

/** Ends an attempt that was made in a window above the page. */
const completeLogin: CredentialCallback = (credentialToken) => {
  // A token without a credential ends here quietly, with no login and nothing to report.
  const credential = claimCredential(credentialToken);
  if (credential) loginWithCredential(credential).catch(report);
};

/**
 * Callers pass loose records, so a field of the wrong type is dropped: { redirectUrl: 5 } becomes
 * {}.
 */
const toOptions = ({ config, redirectUrl }: Readonly<Record<string, unknown>>): LoginOptions => ({
  ...(isFields(config) && { config }),
  ...(typeof redirectUrl === "string" && { redirectUrl }),
});

/** Offers the sign-ins at outside services. Their code comes when somebody wants one. */
export function registerLoginFunctions(): void {
  for (const [name, loginWith] of Object.entries(LOGIN_NAMES))
    defineLogin(loginWith, async (options) => {
      const { LOGIN_SERVICES } = await import("imports/sign-in/services");
      const service = LOGIN_SERVICES.find((one) => one.name === name);
      await service?.requestCredential(toOptions(options), completeLogin);
    });
  returnedLogin()?.catch(report);
}
