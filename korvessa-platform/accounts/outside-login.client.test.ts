import { expect, test } from "vitest";
import { launchLogin, takeReturnedCredential } from "korvessa-platform/accounts/outside-login";

const credential = { credentialToken: "attempt", credentialSecret: "secret" };

/** As the provider's and the server's redirects bring the browser back, without leaving the emulated page. */
const addressOfReturn = `#${encodeURIComponent(JSON.stringify(credential))}`;

test("a returned credential is taken once, and only in the tab that began this attempt", () => {
  location.assign(addressOfReturn);
  expect(takeReturnedCredential()).toBeUndefined();
  launchLogin(addressOfReturn, "another attempt");
  expect(takeReturnedCredential()).toBeUndefined();
  launchLogin(addressOfReturn, "attempt");
  expect(takeReturnedCredential()).toEqual(credential);
  expect(location.hash).toBe("");
  location.assign(addressOfReturn);
  expect(takeReturnedCredential()).toBeUndefined();
});
