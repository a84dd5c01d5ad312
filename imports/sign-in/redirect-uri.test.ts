/*
 * Checks which root _redirectUri prefers: a named one over the phone's, and the phone's over the
 * one in the config.
 */
import { _redirectUri } from "imports/sign-in/redirect-uri";
import { afterEach, expect, test, vi } from "vitest";

const config = { rootUrl: "https://event.example/" };

afterEach(() => vi.unstubAllEnvs());

// The addresses are functions because this table is built before the test body stubs
// MOBILE_ROOT_URL; called here, the phone rows would miss the stub.
test.each([
  [
    "the event's own site",
    () => _redirectUri("oidc", config, { page: "a b" }),
    "https://event.example/_oauth/oidc?page=a+b",
  ],
  ["a phone", () => _redirectUri("oidc", config, { cordova: true }), "http://localhost:3000/_oauth/oidc"],
  [
    "an emulator",
    () => _redirectUri("oidc", config, { cordova: true, android: true }),
    "http://10.0.2.2:3000/_oauth/oidc",
  ],
  [
    "whoever names a root",
    () => _redirectUri("oidc", config, { cordova: true }, { rootUrl: "https://named.example" }),
    "https://named.example/_oauth/oidc",
  ],
])("providers answer to %s", (_, address, expected) => {
  vi.stubEnv("MOBILE_ROOT_URL", "http://localhost:3000");
  expect(address()).toBe(expected);
});
