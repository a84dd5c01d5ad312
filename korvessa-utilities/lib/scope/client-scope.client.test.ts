/*
 * Checks which source gives a client call its scope, and what withScope adds to the terms. The
 * store must answer first, then a cookie that names a community takes precedence over it.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { setCookie } from "korvessa-utilities/cookie";
import {
  getScopeFromReduxStoreOrNull,
  provideStoreScope,
  removeCookieScope,
  setCookieScope,
  withScope,
} from "korvessa-utilities/lib/scope/client-scope";
import { SCOPE_COOKIE } from "korvessa-utilities/lib/scope/scope-constants";

// Without encryption the test's page would not keep a secure cookie.
vi.hoisted(() => (globalThis.korvessaSettings = { public: { environment: "development" } }));

const ofStore = { communityId: "c", accountId: "a", siteId: undefined };
const ofCookie = { communityId: "d", accountId: "b", siteId: "t" };

// The cookie and the provided reader both outlast a test, so each starts from no cookie and the
// same store.
beforeEach(() => {
  removeCookieScope();
  provideStoreScope(() => ofStore);
});

test("without a store there is no scope; a cookie with a community wins over the store", () => {
  expect(getScopeFromReduxStoreOrNull()).toEqual(ofStore);
  setCookieScope({ accountId: "b", siteId: "t" });
  expect(getScopeFromReduxStoreOrNull()).toEqual(ofStore);
  setCookieScope(ofCookie);
  expect(getScopeFromReduxStoreOrNull()).toEqual(ofCookie);
  // Text that is not JSON counts as no cookie, so the store answers.
  setCookie(SCOPE_COOKIE, "{no scope");
  expect(getScopeFromReduxStoreOrNull()).toEqual(ofStore);
  provideStoreScope(() => undefined);
  expect(getScopeFromReduxStoreOrNull()).toBeNull();
});

test("what the terms name stays, null too", () => {
  expect(withScope({ communityId: "mine", accountId: null, id: 1 })).toEqual({
    communityId: "mine",
    accountId: null,
    id: 1,
  });
  // The store has no site, so no siteId is filled in.
  expect(withScope({})).toEqual({ communityId: "c", accountId: "a" });
});

test("many who ask at once ask the browser once; what another tab has written is heard next", async () => {
  const cookies = vi.spyOn(Document.prototype, "cookie", "get");
  for (let count = 0; count < 9; count++) expect(withScope({})).toMatchObject({ communityId: "c" });
  expect(cookies).toHaveBeenCalledTimes(1);
  // Written past setCookie, as another tab would; awaiting a resolved promise ends the stretch in
  // which the earlier reading is reused.
  document.cookie = `${SCOPE_COOKIE}=${encodeURIComponent(JSON.stringify(ofCookie))}`;
  await Promise.resolve();
  expect(withScope({})).toEqual(ofCookie);
});
