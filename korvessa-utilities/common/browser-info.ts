/*
 * Reads the browser, its version, the system and the kind of platform out of a user agent string.
 * Two ordered tables of patterns do the work: readBrowser takes the first browser row that fits
 * and then looks for the version with that row's own patterns, while getBrowserInfo searches the
 * systems and joins both results. An agent that fits no browser row gets the name "unknown" and
 * zeros, and one that fits no system has no os or platform.
 */
import { table, type ValueOf } from "korvessa-utilities/constants/table";

export const BROWSER_NAMES = table({
  CHROME: "Chrome",
  FIREFOX: "Firefox",
  SAFARI: "Safari",
  IE: "Internet Explorer",
  OPERA: "Opera",
  EDGE: "Edge",
});

export const OS_NAMES = table({
  WINDOWS: "Windows",
  MAC_OS: "macOS",
  IOS: "iOS",
  ANDROID: "Android",
  LINUX: "Linux",
  WINDOWS_PHONE: "WindowsPhone",
});

export const PLATFORM_NAMES = table({ DESKTOP: "Desktop", MOBILE: "Mobile" });

export type BrowserInfo = Readonly<{
  name: ValueOf<typeof BROWSER_NAMES> | "unknown";
  /**
   * Text as it stands in the user agent, empty when the browser is known but none of its patterns
   * finds a version; the number 0 when the browser is unknown.
   */
  version: string | number;
  majorVersion: number;
  os?: ValueOf<typeof OS_NAMES>;
  platform?: ValueOf<typeof PLATFORM_NAMES>;
}>;

const NUMBER = String.raw`(\d(?:\.?_?\d)+)`;
/**
 * The words are pattern source, so backslashes in them must be doubled in plain strings. Their
 * group does not capture, which leaves the number as group 1, where readBrowser looks for it.
 */
const versionAfter = (words: string): RegExp => new RegExp(`(?:${words})${NUMBER}`, "i");
const VERSION = versionAfter("version/");

type BrowserRow = Readonly<{
  /**
   * Decides only whether the row applies; the version is sought separately.
   */
  test: RegExp;
  name: ValueOf<typeof BROWSER_NAMES>;
  /**
   * Tried in this order, and the first that finds something counts.
   */
  versions: readonly RegExp[];
}>;

/** Browsers name their ancestors too, so the first row that fits counts. */
const BROWSERS: readonly BrowserRow[] = [
  { test: /opera/i, name: BROWSER_NAMES.OPERA, versions: [VERSION, versionAfter("opera[\\s/]")] },
  { test: /opr\/|opios/i, name: BROWSER_NAMES.OPERA, versions: [/(?:opr|opios)[\s/](\S+)/i, VERSION] },
  { test: /msie|trident/i, name: BROWSER_NAMES.IE, versions: [versionAfter("msie |rv:")] },
  { test: /\sedg\//i, name: BROWSER_NAMES.EDGE, versions: [versionAfter("\\sedg/")] },
  { test: /edg(?:e|a|ios)/i, name: BROWSER_NAMES.EDGE, versions: [versionAfter("edg(?:e|a|ios)/")] },
  {
    test: /firefox|iceweasel|fxios/i,
    name: BROWSER_NAMES.FIREFOX,
    versions: [versionAfter("(?:firefox|iceweasel|fxios)[\\s/]")],
  },
  {
    test: /chrome|crios|crmo/i,
    name: BROWSER_NAMES.CHROME,
    versions: [versionAfter("(?:chrome|crios|crmo)/")],
  },
  { test: /safari|applewebkit/i, name: BROWSER_NAMES.SAFARI, versions: [VERSION] },
];

const { DESKTOP, MOBILE } = PLATFORM_NAMES;

/**
 * The order matters here too: "windows phone" also fits the Windows row, and Android agents name
 * Linux, so the narrower rows must stay in front.
 */
const SYSTEMS: readonly Readonly<{ test: RegExp } & Required<Pick<BrowserInfo, "os" | "platform">>>[] = [
  { test: /windows phone/i, os: OS_NAMES.WINDOWS_PHONE, platform: MOBILE },
  { test: /windows /i, os: OS_NAMES.WINDOWS, platform: DESKTOP },
  // A tablet that asks for the desktop's pages.
  { test: /Macintosh.* FxiOS.*\//, os: OS_NAMES.IOS, platform: MOBILE },
  { test: /macintosh/i, os: OS_NAMES.MAC_OS, platform: DESKTOP },
  { test: /ipod|iphone|ipad/i, os: OS_NAMES.IOS, platform: MOBILE },
  { test: /android/i, os: OS_NAMES.ANDROID, platform: MOBILE },
  { test: /linux/i, os: OS_NAMES.LINUX, platform: DESKTOP },
];

function readBrowser(userAgent: string): Pick<BrowserInfo, "name" | "version" | "majorVersion"> {
  const browser = BROWSERS.find(({ test }) => test.test(userAgent));
  if (!browser) return { name: "unknown", version: 0, majorVersion: 0 };
  // For "Opera/9.80 Version/12.16" the first pattern gives 12.16, and 9.80 would count only if
  // there were no "Version/".
  const found = browser.versions.map((pattern) => pattern.exec(userAgent)?.[1]).find(Boolean);
  const version = found ?? "";
  return { name: browser.name, version, majorVersion: Number.parseInt(version, 10) };
}

/** Which browser shows the page, on which system. */
export function getBrowserInfo(userAgent = navigator.userAgent): BrowserInfo {
  const { os, platform } = SYSTEMS.find(({ test }) => test.test(userAgent)) ?? {};
  // Spreading an empty object leaves the two keys out altogether instead of setting them to
  // undefined.
  return { ...readBrowser(userAgent), ...(os && platform ? { os, platform } : {}) };
}
