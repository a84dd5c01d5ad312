/*
 * Runs getBrowserInfo on user agent strings given as text, so the outcome does not depend on where
 * the tests run. A table covers the agents it knows, and a separate test one that fits nothing.
 */
import { getBrowserInfo } from "korvessa-utilities/common/browser-info";
import { expect, test } from "vitest";

const WEBKIT = "AppleWebKit/537.36 (KHTML, like Gecko)";

// Several agents name more than one browser: the second row has Chrome, Safari and Edg in it and
// must come out as Edge 121, not Chrome 120.
test.each([
  [
    `Mozilla/5.0 (Windows NT 10.0; Win64; x64) ${WEBKIT} Chrome/120.0.0.0 Safari/537.36`,
    "Chrome",
    120,
    "Windows",
  ],
  [
    `Mozilla/5.0 (Windows NT 10.0) ${WEBKIT} Chrome/120.0.0.0 Safari/537.36 Edg/121.0.1.2`,
    "Edge",
    121,
    "Windows",
  ],
  [`Mozilla/5.0 (X11; Linux x86_64) ${WEBKIT} Chrome/119.0 Safari/537.36 OPR/105.0.0`, "Opera", 105, "Linux"],
  [
    "Mozilla/5.0 (Macintosh; Intel Mac OS X 10.15; rv:122.0) Gecko/20100101 Firefox/122.0",
    "Firefox",
    122,
    "macOS",
  ],
  [
    "Mozilla/5.0 (iPhone; CPU iPhone OS 17_1) AppleWebKit/605.1 Version/17.1 Mobile/15E Safari/604.1",
    "Safari",
    17,
    "iOS",
  ],
  [
    "Mozilla/5.0 (Macintosh; Intel) AppleWebKit/605.1 (KHTML, like Gecko) FxiOS/121.0 Safari/605.1",
    "Firefox",
    121,
    "iOS",
  ],
  [`Mozilla/5.0 (Linux; Android 14) ${WEBKIT} Chrome/118.0 Mobile Safari/537.36`, "Chrome", 118, "Android"],
  ["Mozilla/5.0 (Windows NT 6.1; Trident/7.0; rv:11.0) like Gecko", "Internet Explorer", 11, "Windows"],
])("%s", (userAgent, name, majorVersion, os) => {
  // Only these three members are compared; version and platform may be anything.
  expect(getBrowserInfo(userAgent)).toMatchObject({ name, majorVersion, os });
});

test("says so when it knows neither browser nor system", () => {
  expect(getBrowserInfo("curl")).toEqual({ name: "unknown", version: 0, majorVersion: 0 });
});
