/*
 * Checks when the login callback of registerLoginHooks signs somebody out again, with the account
 * functions and the server call replaced by mocks.
 */
import { registerLoginHooks } from "imports/startup/client/set-up/login-hooks";
import { provideStoreScope, setCookieScope } from "korvessa-utilities/lib/scope/client-scope";
import { expect, test, vi } from "vitest";

/**
 * The mock factories below are hoisted above the imports, so what they use has to be created in
 * vi.hoisted.
 */
const { logout, onLogin } = vi.hoisted(() => ({ logout: vi.fn(() => Promise.resolve()), onLogin: vi.fn() }));
vi.mock("korvessa-platform/accounts/client", () => ({ logout, onLogin, onLogout: vi.fn() }));
vi.mock("korvessa-utilities/lib/ddp/call", () => ({ call: vi.fn() }));

test.each([
  ["another event", 1],
  ["this event", 0],
  [undefined, 0],
])("who has signed in for %s alone is signed out %i times", (realm, times) => {
  provideStoreScope(() => ({}));
  setCookieScope({ communityId: "this event" });
  registerLoginHooks();
  // The mock is shared by the cases, so earlier calls must not count.
  logout.mockClear();
  onLogin.mock.calls[0]?.[0]({ type: "resume", realm });
  expect(logout).toHaveBeenCalledTimes(times);
});
