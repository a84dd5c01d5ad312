/*
 * Plays the return from a provider within one page: launching notes an attempt in sessionStorage
 * and moves to a mere fragment, from which the credential is read at once. Storage and address
 * carry over between steps, so their order matters.
 */
import { expect, test } from "vitest";
import { drawAttempt, launchLogin } from "korvessa-platform/accounts/outside-attempts";
import { takeReturnedCredential } from "korvessa-platform/accounts/outside-login";

test("a returned credential is taken once, and only in the tab that began this attempt", async () => {
  const attempt = await drawAttempt();
  const credential = { credentialToken: attempt.credentialToken, credentialSecret: "secret" };
  // As the provider's and the server's redirects bring the browser back, without leaving the emulated page.
  const addressOfReturn = `#${encodeURIComponent(JSON.stringify(credential))}`;
  location.assign(addressOfReturn);
  expect(takeReturnedCredential()).toBeUndefined();
  // Another attempt's token does not match, so nothing is answered, though the fragment is cleared
  // all the same.
  launchLogin(addressOfReturn, await drawAttempt());
  expect(takeReturnedCredential()).toBeUndefined();
  launchLogin(addressOfReturn, attempt);
  expect(takeReturnedCredential()).toEqual({ ...credential, ...attempt });
  expect(location.hash).toBe("");
  // The first success removed the noted attempt, so the same address finds no verifier now.
  location.assign(addressOfReturn);
  expect(takeReturnedCredential()).toBeUndefined();
});

test.each([
  ["the wanted page, with what stood behind #", "/people#/?skip=20", "/people#/?skip=20"],
  ["where the provider led, when no page was wanted", undefined, "/"],
  ["no other site", "//other.example/people", "/"],
])("whoever comes back from a provider sees %s", async (_what, wanted, expected) => {
  // Without a wanted page of this origin, path and query stay as they are, here "/";
  // "//other.example/people" resolves to another origin.
  history.replaceState(null, "", "/");
  const attempt = await drawAttempt();
  const credential = { credentialToken: attempt.credentialToken, credentialSecret: "secret" };
  launchLogin(`#${encodeURIComponent(JSON.stringify(credential))}`, attempt, wanted);
  expect(takeReturnedCredential()).toEqual({ ...credential, ...attempt });
  expect(location.href).toBe(new URL(expected, location.origin).href);
});
