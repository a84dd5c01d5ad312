/*
 * Checks the links and user names of accounts against three collections made here once, at module
 * level. The sign-in link gets its token from `Users`, and the reset link looks for its page in
 * `pages` and `pageRoutes`, which stay empty until the second test fills them.
 */
import { expect, test, vi } from "vitest";
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { Cache } from "korvessa-platform/cache/cache";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import {
  createAuthenticatedUrl,
  createPasswordResetUrl,
  formatAuthorizedUrl,
} from "korvessa-utilities/lib/accounts/authenticated-url";
import generateUserName from "korvessa-utilities/lib/accounts/generate-user-name";

// Hoisted code runs before the imports are evaluated, so the setting is there however early a
// module reads it.
vi.hoisted(() => (globalThis.korvessaSettings = { public: { forceSSL: true } }));
keepDocumentsIn(new Cache());

class Users extends DocumentCollection {
  createLoginToken = (userId: string) => ({ token: `token of ${userId}` });
}
// Nothing holds this instance: building it is enough for `getCollection` to find it by its name.
new Users("users");
const pages = new DocumentCollection("pages");
const routes = new DocumentCollection("pageRoutes");

const community = { appHost: () => "http://event.example", adminHost: () => "event.admin.example" };

test("links sign in whom they are for, and open the phone app unless they are an administrator's", () => {
  expect(createAuthenticatedUrl({ community, userId: "u", dest: "/inbox?tab=1" })).toBe(
    "https://event.example/inbox?tab=1&authToken=token+of+u&openNativeApp=true",
  );
  expect(createAuthenticatedUrl({ community, userId: "u", isAdminHost: true })).toBe(
    "https://event.admin.example/?authToken=token+of+u",
  );
  const _query = { a: "1" };
  // The scheme is removed in capitals too, and an empty path becomes "/". Without a token no
  // `authToken` is added.
  expect(formatAuthorizedUrl("HTTPS://event.example", {}, { _query }, { isAdminHost: true })).toBe(
    "https://event.example/?a=1",
  );
});

test("a reset link leads to the community's own page and signs nobody in", () => {
  const reset = () => createPasswordResetUrl("event.example", { token: "a/b", communityId: "c" });
  expect(reset()).toBe("https://event.example/recover-password?resetPasswordToken=a%2Fb&openNativeApp=true");
  // Until now there was no page, so the default path was used. The same call finds the new route
  // from here on.
  const pageId = pages.insert({ communityId: "c", systemPageType: "RECOVER_PASSWORD" });
  routes.insert({ communityId: "c", pageId, route: "/new-password" });
  expect(reset()).toMatch(/^https:\/\/event\.example\/new-password\?resetPasswordToken=/);
});

test("one user name for each address in an account", () => {
  const name = generateUserName("Ada@Example.org", "a");
  expect(name).toMatch(/^[0-9a-f]{32}$/);
  expect(generateUserName("ada@example.org", "a")).toBe(name);
  expect(generateUserName("ada@example.org", "b")).not.toBe(name);
});
