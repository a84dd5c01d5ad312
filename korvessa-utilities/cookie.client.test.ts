/*
 * Checks that cookies get their security from the environment or the options, come back as they
 * were written, and last as long as the page where the browser keeps none. Each test drops the
 * loaded modules before it imports the cookie module, so none inherits cookies held in module
 * variables. Spies are restored after each test, else the silenced setter would swallow later
 * writes.
 */
import { afterEach, expect, test, vi } from "vitest";

afterEach(() => void vi.restoreAllMocks());

test.each([
  ["production", undefined, true],
  ["production", { secure: false }, false],
  ["development", undefined, false],
  ["development", { secure: true }, true],
])("in %s with %j a cookie's security is %s", async (environment, options, isSecure) => {
  globalThis.korvessaSettings = { public: { environment } };
  vi.resetModules();
  const { setCookie } = await import("korvessa-utilities/cookie");
  const written = vi.spyOn(document, "cookie", "set");
  setCookie("scope", { siteId: "s" }, options);
  expect(written.mock.calls[0]?.[0].includes("; secure")).toBe(isSecure);
});

test("a cookie is read as it was written", async () => {
  globalThis.korvessaSettings = { public: { environment: "development" } };
  vi.resetModules();
  const { getCookie, setCookie } = await import("korvessa-utilities/cookie");
  setCookie("a", "1; x=2");
  setCookie("b", { c: "é" });
  expect([getCookie("a"), JSON.parse(getCookie("b") ?? ""), getCookie("none")]).toEqual([
    "1; x=2",
    { c: "é" },
    undefined,
  ]);
});

test("where a browser keeps no cookies, the page keeps them until it is left", async () => {
  vi.resetModules();
  const { getCookie, removeCookie, setCookie } = await import("korvessa-utilities/cookie");
  // The setter now does nothing, so `setCookie` reads nothing back and puts the text into its own
  // map.
  vi.spyOn(document, "cookie", "set").mockReturnValue();
  setCookie("refused", { communityId: "c" });
  expect(getCookie("refused")).toBe('{"communityId":"c"}');
  removeCookie("refused");
  expect(getCookie("refused")).toBeUndefined();
});
