/*
 * Tests several helpers of the interface together: icons and class names, what a view learns about
 * the device, and the message for an unknown site. The device tests replace the browser's user
 * agent and part of the store's state, then draw a view that merely records its properties.
 */
import store from "imports/ui/store";
import { onScopeNotFoundError } from "korvessa-ui/components/shared/errors/renderers";
import { withDeviceData } from "korvessa-ui/composers/with-device-data/with-device-data";
import type { DeviceData } from "korvessa-ui/hooks/use-device-data";
import { openPage } from "korvessa-ui/testing";
import { getClassNameForValue, getIconClassNameForFile } from "korvessa-ui/util/class-names";
import { expect, test, vi } from "vitest";

// The Excel row matches by its beginning only, and the last row shows that `type` wins over a MIME
// type with an icon of its own.
test.each([
  [{ mimetype: "text/csv" }, "fal fa-file-csv"],
  [{ mimetype: "text/html" }, "fal fa-file-alt"],
  [{ mimetype: "application/vnd.ms-excel.sheet.macroEnabled.12" }, "fal fa-file-excel"],
  [{ mimetype: "application/zip" }, "fal fa-file"],
  [{}, "fal fa-file"],
  [{ mimetype: "text/csv", type: "VIDEO_EXTERNAL" }, "fal fa-file-video"],
])("the icon of %o", (file, icon) => {
  expect(getIconClassNameForFile(file)).toBe(icon);
});

test("a class name is made of a date or a text", () => {
  // `Date` counts months from 0, so 2 is March and the name has "03". The number 3 is neither text
  // nor date, which leaves the prefix alone.
  expect([new Date(2026, 2, 7, 14, 5), "b", 3].map((value) => getClassNameForValue(value, "at"))).toEqual([
    "at-03-07-14-05",
    "at-b",
    "at",
  ]);
});

const desktop =
  "Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 Version/17.1 Safari/605.1.15";
const phone = "Mozilla/5.0 (iPhone; CPU iPhone OS 17_2 like Mac OS X) AppleWebKit/605.1.15 Mobile/15E148";
/**
 * Unlike the phone's, this text lacks the word "Mobile", which is what tells an Android tablet
 * from an Android phone.
 */
const tablet = "Mozilla/5.0 (Linux; Android 13; SM-X900) AppleWebKit/537.36 Chrome/116.0.0.0 Safari/537.36";

// Only the members listed in a row are compared. A narrow window makes a desktop `isMobile`, but
// `isDeviceMobile` stays false.
test.each([
  ["a desktop", desktop, {}, { isMobile: false, inLandscape: false, inPortrait: false }],
  ["a narrow desktop window", desktop, { isNarrow: true }, { isMobile: true, isDeviceMobile: false }],
  [
    "a phone in landscape",
    phone,
    { orientation: "landscape" },
    {
      isMobile: true,
      isDeviceMobile: true,
      inLandscape: true,
      inPortrait: false,
      osVersion: "mobile-os-ios-17-2",
    },
  ],
  [
    "a tablet",
    tablet,
    { isNarrow: true },
    { isTablet: true, isMobile: true, osVersion: "mobile-os-android-13" },
  ],
])("%s", (_, userAgent, { isNarrow = false, orientation = "portrait" }: Screen, expected) => {
  vi.spyOn(navigator, "userAgent", "get").mockReturnValue(userAgent);
  const { browser, ...rest } = store.getState();
  // Only the orientation and the width flag are replaced; the rest comes from the real store.
  const state = { ...rest, browser: { ...browser, orientation, lessThan: { medium: isNarrow } } };
  const seen: DeviceData[] = [];
  // `void` makes the view render nothing; it only collects what it is given.
  const View = withDeviceData()((data: DeviceData) => void seen.push(data));
  const { draw, close } = openPage({ ...store, getState: () => state });
  draw(<View />);
  expect(seen[0]).toMatchObject(expected);
  expect(seen[0]).not.toHaveProperty("isMobileAdmin");
  draw(<View useOnlyDevice />);
  // The keys are compared, not the value: `isMobileAdmin` is handed over only with
  // `useOnlyDevice`.
  expect(Object.keys(seen.at(-1) ?? {})).toContain("isMobileAdmin");
  close();
  vi.restoreAllMocks();
});

type Screen = Readonly<{ isNarrow?: boolean; orientation?: string }>;

test("an unknown site is said in the application's place; other errors leave it alone", async () => {
  const { options } = onScopeNotFoundError({ keep: true });
  document.body.innerHTML = '<div id="app">the application</div>';
  const shown = () => document.getElementById("app")?.textContent;
  options.onError?.("extraInitialData", { error: "permission-denied" });
  expect([options.keep, shown()]).toEqual([true, "the application"]);
  // Errors may come singly or as a list, and in a list it is enough that one of them is
  // "scope-not-found".
  options.onError?.("extraInitialData", [{ error: "other" }, { error: "scope-not-found" }]);
  await vi.waitFor(() => expect(shown()).toContain("Site not found"));
  document.body.innerHTML = "";
});
