import { LOGIN_NAMES } from "imports/sign-in/login-names";
import { LOGIN_SERVICES, type LoginOptions } from "imports/sign-in/services";
import { loginWithCredential } from "korvessa-platform/accounts/client";
import { claimCredential } from "korvessa-platform/accounts/outside-attempts";
import { isFields } from "korvessa-platform/ejson";

const toOptions = ({ config, redirectUrl }: Readonly<Record<string, unknown>>): LoginOptions => ({
  ...(isFields(config) && { config }),
  ...(typeof redirectUrl === "string" && { redirectUrl }),
});

/**
 * Leads to the sign-in at an outside service, by the name that screens have for it. An attempt in a window above the page
 * ends here; who is refused then hears why.
 */
export async function logInBy(
  loginWith: string,
  options: Readonly<Record<string, unknown>>,
  onRefused: (error: unknown) => void,
): Promise<void> {
  const service = LOGIN_SERVICES.find(({ name }) => LOGIN_NAMES[name] === loginWith);
  if (!service) throw new Error(`There is no sign-in named "${loginWith}"`);
  await service.requestCredential(toOptions(options), (credentialToken) => {
    const credential = claimCredential(credentialToken);
    if (credential) loginWithCredential(credential).catch(onRefused);
  });
}
