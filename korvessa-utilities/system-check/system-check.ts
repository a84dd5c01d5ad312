/*
 * Runs four checks on the member's browser and gives each a result, a message and a help text.
 * `checkSystemRequirements` reads the browser's details once and hands them to the functions in
 * `CHECKS`, which answer with an `Outcome`, at once or by promise. The outcome's advice and a
 * link, its own or the one from `getHelpLink`, are then joined into `helpText`. The list is ready
 * when the slowest check is.
 */
import {
  BROWSER_NAMES,
  type BrowserInfo,
  getBrowserInfo,
  PLATFORM_NAMES,
} from "korvessa-utilities/common/browser-info";
import { selfNamed, type ValueOf } from "korvessa-utilities/constants/table";
import { COOKIE_TEST_PAGE, thirdPartyCookiesCheck } from "./3rd-party-cookies-check";
import {
  BROWSER_CHECK_TYPES,
  type BrowserCheckType,
  DOWNLOAD_STORE_ZOOM_LINKS,
  getHelpLink,
} from "./browser-help-links";

export const RESULT_TYPES = selfNamed("SUCCESS", "WARNING", "ERROR");

const { SUCCESS, WARNING, ERROR } = RESULT_TYPES;

export type SystemCheck = Readonly<{
  type: BrowserCheckType;
  name: string;
  result: ValueOf<typeof RESULT_TYPES>;
  /** The outcome in words. */
  message: string;
  /** What the member can do about it. */
  helpText: string;
}>;

/**
 * A check sets `link` only to override the help page that is looked up by type and browser.
 */
type Outcome = Readonly<Pick<SystemCheck, "result" | "message"> & { advice?: string; link?: string }>;

/** The oldest versions that the application is built for. */
const OLDEST_VERSIONS: Readonly<Partial<Record<BrowserInfo["name"], number>>> = {
  [BROWSER_NAMES.CHROME]: 111,
  [BROWSER_NAMES.EDGE]: 111,
  [BROWSER_NAMES.FIREFOX]: 114,
  [BROWSER_NAMES.SAFARI]: 16,
  [BROWSER_NAMES.OPERA]: 97,
};

function checkVersion({ name, majorVersion }: BrowserInfo): Outcome {
  const oldest = OLDEST_VERSIONS[name];
  if (oldest === undefined) {
    return {
      result: WARNING,
      message: "We don't know your browser",
      advice: "Use a current version of Chrome, Edge, Firefox or Safari.",
    };
  }
  if (majorVersion >= oldest) return { result: SUCCESS, message: `${name} ${majorVersion}` };
  // Firefox 113 against a minimum of 114 ends here, and so does NaN, since no comparison with it
  // holds.
  return {
    result: ERROR,
    message: `${name} ${majorVersion || ""} is too old`,
    advice: `Update ${name} to version ${oldest} or later.`,
  };
}

async function checkCookies(): Promise<Outcome> {
  const advice = "Allow cookies in your browser's settings.";
  if (!navigator.cookieEnabled) return { result: ERROR, message: "Cookies are blocked", advice };
  // Without a test page the frame would show `about:blank` and no message would count, so the
  // check would only run into its time limit.
  if (!COOKIE_TEST_PAGE)
    return { result: SUCCESS, message: "Cookies are allowed. Those of other sites were not checked" };
  const { supported, timedOut } = await thirdPartyCookiesCheck();
  if (supported) return { result: SUCCESS, message: "Cookies are allowed" };
  // Both cases have `supported: false`; `timedOut` tells silence from a clear no.
  return timedOut
    ? { result: WARNING, message: "We could not check the cookies of other sites", advice }
    : { result: WARNING, message: "Cookies of other sites are blocked", advice };
}

declare global {
  interface Navigator {
    /** Only Firefox has it. */
    getAutoplayPolicy?(type: "audiocontext"): "allowed" | "allowed-muted" | "disallowed";
  }
}

/** A context may begin a moment after it was made, although sound is allowed. */
async function maySoundBegin(context: AudioContext): Promise<boolean> {
  const policy = navigator.getAutoplayPolicy?.("audiocontext");
  // A stated policy settles the matter without waiting; `allowed-muted` counts as a no.
  if (policy) return policy === "allowed";
  // `resume()` can stay pending until the member clicks, so it gets a second at most. The state
  // decides, not which promise won.
  await Promise.race([context.resume(), new Promise((resolve) => setTimeout(resolve, 1000))]);
  return context.state === "running";
}

async function checkAudio(): Promise<Outcome> {
  if (typeof AudioContext === "undefined") {
    return { result: ERROR, message: "Your browser plays no sound", advice: "Use another browser." };
  }
  const context = new AudioContext();
  // Has to come before `close()`, after which the state is `closed` and no longer `running`.
  const isAllowed = await maySoundBegin(context);
  await context.close();
  return isAllowed
    ? { result: SUCCESS, message: "Sound can play" }
    : {
        result: WARNING,
        message: "Sound waits for a click",
        advice: "Allow this site to play sound by itself, or click into the player when a session starts.",
      };
}

function checkVideoMeetings({ os, platform }: BrowserInfo): Outcome {
  const canMeet =
    typeof WebAssembly !== "undefined" &&
    typeof RTCPeerConnection !== "undefined" &&
    typeof navigator.mediaDevices?.getUserMedia === "function";
  if (canMeet) return { result: SUCCESS, message: "Your browser can join video meetings" };
  // Only mobile systems listed in the table get the app; otherwise the advice names browsers
  // instead.
  const app = platform === PLATFORM_NAMES.MOBILE && os ? DOWNLOAD_STORE_ZOOM_LINKS[os] : undefined;
  return {
    result: ERROR,
    message: "Your browser can't join video meetings",
    advice: app ? "Install the app for video meetings." : "Use a current version of Chrome or Edge.",
    ...(app && { link: app }),
  };
}

const CHECKS: readonly Readonly<{
  type: BrowserCheckType;
  name: string;
  run(browser: BrowserInfo): Outcome | Promise<Outcome>;
}>[] = [
  { type: BROWSER_CHECK_TYPES.BROWSER_VERSION, name: "Browser version", run: checkVersion },
  { type: BROWSER_CHECK_TYPES.BROWSER_ZOOM_SUPPORT, name: "Video meetings", run: checkVideoMeetings },
  { type: BROWSER_CHECK_TYPES.AUDIO, name: "Sound", run: checkAudio },
  { type: BROWSER_CHECK_TYPES.COOKIES, name: "Cookies", run: checkCookies },
];

/** Tells a member whether this browser is fit for a virtual event. The checks run side by side. */
export function checkSystemRequirements(): Promise<SystemCheck[]> {
  const browser = getBrowserInfo();
  // The results keep the order of `CHECKS`, whichever ends first. One rejected check rejects the
  // whole list, so a check reports trouble as an outcome.
  return Promise.all(
    CHECKS.map(async ({ type, name, run }) => {
      const { result, message, advice, link = getHelpLink(type, browser) } = await run(browser);
      // `getHelpLink` finds a page whatever the result, so success has to drop it here.
      const helpText = [advice, result === SUCCESS ? undefined : link].filter(Boolean).join(" ");
      return { type, name, result, message, helpText };
    }),
  );
}
