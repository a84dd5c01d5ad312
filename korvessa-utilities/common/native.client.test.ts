/*
 * Checks the browser side of the phone app: the store address for a device, the change of the
 * cookie scope to another community, and the mark on a link that opens the app.
 */
import { addOpenNativeApp } from "korvessa-utilities/common/add-open-native-app";
import { getStoreAppUrlByCurrentDevice, tryToChangeToCommunity } from "korvessa-utilities/common/native";
import { expect, test, vi } from "vitest";

// Android finds no `googlePlayAppId` in the metadata and falls back to `appBundleId`, whose `&`
// must become `%26` to stay within the `id` parameter. Windows has no store.
test.each([
  ["Mozilla/5.0 (iPhone; CPU iPhone OS 17_1)", "https://apps.apple.com/app/id42"],
  ["Mozilla/5.0 (Linux; Android 14)", "https://play.google.com/store/apps/details?id=com.example%26x"],
  ["Mozilla/5.0 (Windows NT 10.0)", undefined],
])("finds the community's app for %s", (userAgent, address) => {
  vi.spyOn(navigator, "userAgent", "get").mockReturnValue(userAgent);
  const getBuildMetaData = () => ({ appleItunesAppId: "42", appBundleId: "com.example&x" });
  expect(getStoreAppUrlByCurrentDevice({ getBuildMetaData })).toBe(address);
  expect(getStoreAppUrlByCurrentDevice({})).toBeUndefined();
  vi.restoreAllMocks();
});

test("changes to another community once, and never to half a scope", () => {
  // The emulated page has no secure address, where secure cookies would be kept.
  const cookies: Record<string, string> = {};
  vi.spyOn(document, "cookie", "set").mockImplementation((cookie) => {
    // Keeps the name and the value, and drops the attributes that follow the first semicolon.
    const [name = "", value = ""] = cookie.split(/[=;]/);
    cookies[name] = value;
  });
  vi.spyOn(document, "cookie", "get").mockImplementation(() =>
    Object.entries(cookies)
      .map((cookie) => cookie.join("="))
      .join("; "),
  );
  const scope = { accountId: "a", communityId: "c", siteId: "s" };
  // The order matters, as the calls share the cookies: an incomplete scope is refused, the full
  // one is stored, its repetition changes nothing, and community `d` differs again.
  expect([
    tryToChangeToCommunity({ communityId: "c" }, "/"),
    tryToChangeToCommunity(scope, "/"),
    tryToChangeToCommunity(scope, "/"),
    tryToChangeToCommunity({ ...scope, communityId: "d" }, "/"),
  ]).toEqual([false, true, false, true]);
  vi.restoreAllMocks();
});

test("marks a link and keeps the rest of it", () => {
  // The parameter has to go before the `#`; the `?e=2` behind it belongs to the fragment.
  expect(addOpenNativeApp("https://a.b/c?d=1#/?e=2")).toBe("https://a.b/c?d=1&openNativeApp=true#/?e=2");
});
