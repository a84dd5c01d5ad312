/*
 * Holds the addresses of help pages by kind of check and by browser, and picks the one that fits a
 * member's browser. Each of the three tables covers one kind of device. `getHelpLink` chooses a
 * table by platform and system, then a row by check type and an entry by browser name. The app
 * links for video meetings stand apart, keyed by operating system alone.
 */
import { BROWSER_NAMES, OS_NAMES, PLATFORM_NAMES } from "korvessa-utilities/common/browser-info";
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { table, type ValueOf } from "korvessa-utilities/constants/table";

export const BROWSER_CHECK_TYPES = table({
  AUDIO: "audio",
  COOKIES: "cookies",
  BROWSER_VERSION: "browser-version",
  BROWSER_ZOOM_SUPPORT: "browser-zoom-support",
});
export type BrowserCheckType = ValueOf<typeof BROWSER_CHECK_TYPES>;

const { CHROME, SAFARI, EDGE, FIREFOX } = BROWSER_NAMES;

type LinksByBrowser = Readonly<Record<string, string>>;
/**
 * Both levels may have gaps: a table can lack a check type, and a row can lack a browser.
 */
type HelpLinks = Readonly<Partial<Record<BrowserCheckType, LinksByBrowser>>>;

const EDGE_HELP = "https://support.microsoft.com/microsoft-edge";
const IPHONE_HELP = "https://support.apple.com/guide/iphone/welcome/ios";
const PLAY_UPDATES = "https://support.google.com/googleplay/answer/113412";
const APP_UPDATES = "https://support.apple.com/118108";

/**
 * None of the tables has a row for `browser-zoom-support`, and `audio` has no entry for Chrome;
 * such lookups end in undefined.
 */
const DESKTOP: HelpLinks = {
  audio: {
    [SAFARI]: "https://support.apple.com/guide/safari/welcome/mac",
    [EDGE]: EDGE_HELP,
    [FIREFOX]: "https://support.mozilla.org/kb/block-autoplay",
  },
  cookies: {
    [CHROME]: "https://support.google.com/chrome/answer/95647",
    [SAFARI]: "https://support.apple.com/guide/safari/sfri11471/mac",
    [EDGE]: EDGE_HELP,
    [FIREFOX]: "https://support.mozilla.org/kb/websites-say-cookies-are-blocked-unblock-them",
  },
  "browser-version": {
    [CHROME]: "https://support.google.com/chrome/answer/95414",
    [SAFARI]: "https://support.apple.com/102665",
    [EDGE]: EDGE_HELP,
    [FIREFOX]: "https://support.mozilla.org/kb/update-firefox-latest-release",
  },
};

/**
 * There is no `audio` row here or for Android, so a sound warning on a phone has advice but no
 * link.
 */
const IOS: HelpLinks = {
  cookies: {
    [CHROME]: "https://support.google.com/chrome/answer/95647?co=GENIE.Platform%3DiOS",
    [SAFARI]: IPHONE_HELP,
    [EDGE]: EDGE_HELP,
    [FIREFOX]: "https://support.mozilla.org/products/ios",
  },
  "browser-version": {
    [CHROME]: APP_UPDATES,
    [SAFARI]: "https://support.apple.com/118575",
    [EDGE]: APP_UPDATES,
    [FIREFOX]: APP_UPDATES,
  },
};

const ANDROID: HelpLinks = {
  cookies: {
    [CHROME]: "https://support.google.com/chrome/answer/95647?co=GENIE.Platform%3DAndroid",
    [SAFARI]: "https://support.google.com/android",
    [EDGE]: EDGE_HELP,
    [FIREFOX]: "https://support.mozilla.org/products/mobile",
  },
  "browser-version": {
    [CHROME]: PLAY_UPDATES,
    [SAFARI]: PLAY_UPDATES,
    [EDGE]: PLAY_UPDATES,
    [FIREFOX]: PLAY_UPDATES,
  },
};

/** Where the browser's maker says what to do about a failed check; nothing where nobody does. */
export function getHelpLink(
  checkType: string,
  { os, name, platform }: Readonly<{ os?: string; name?: string; platform?: string }>,
): string | undefined {
  // Any system but iOS counts as Android, an undefined `os` too; this matters only off the
  // desktop.
  const mobile = os === OS_NAMES.IOS ? IOS : ANDROID;
  const links = platform === PLATFORM_NAMES.DESKTOP ? DESKTOP : mobile;
  // Comparing own entries lets `checkType` be any text: `constructor` finds nothing, whereas plain
  // indexing would reach an inherited member.
  const byBrowser = Object.entries(links).find(([type]) => type === checkType)?.[1];
  return Object.entries(byBrowser ?? {}).find(([browser]) => browser === name)?.[1];
}

/** The video service's own app, by operating system. */
export const DOWNLOAD_STORE_ZOOM_LINKS: Readonly<Record<string, string>> = table({
  [OS_NAMES.ANDROID]: serviceAddress(
    "videoMeetingsAndroid",
    "https://play.google.com/store/apps/details?id=us.zoom.videomeetings",
  ),
  [OS_NAMES.IOS]: serviceAddress("videoMeetingsIos", "https://apps.apple.com/app/id546505307"),
});
