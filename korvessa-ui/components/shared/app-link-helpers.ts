import { setting, settings } from "korvessa-platform/settings";
import { isEntrance, throughEntrance } from "korvessa-ui/components/shared/entrance";
import { push } from "korvessa-ui/router/actions";
import type { AppDispatch } from "korvessa-ui/store-state";
import { _console } from "korvessa-utilities/common/console";
import { isAndroid } from "korvessa-utilities/common/native";
import { AUTH_TOKEN_QUERY_PARAM_NAME, JWT_QUERY_PARAM_NAME } from "korvessa-utilities/constants/auth";
import { APP_SUPPORT_NEW_REQUEST_URL } from "korvessa-utilities/constants/get-support";
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import type { ValueOf } from "korvessa-utilities/constants/table";
import type { Scope } from "korvessa-utilities/common/scoped";
import { CORDOVA_BROWSER_TARGETS, isCordova } from "korvessa-utilities/lib/cordova/cordova";

export type CordovaTarget = ValueOf<typeof CORDOVA_BROWSER_TARGETS>;

type BrowserEvent = Readonly<{ url?: string }>;

/** A window of the phone app's own browser. */
type InAppBrowser = Readonly<{
  addEventListener(name: string, listener: (event: BrowserEvent) => void): void;
  close(): void;
}>;

type Redirect = Readonly<{
  domains: readonly string[];
  targetUrl: string;
  dispatch?: AppDispatch | undefined;
  targetScope?: (Scope & Readonly<{ remote?: boolean }>) | undefined;
  /** Hears when the page is open, or why nobody could be signed in with the link. */
  onEnd?: ((error?: unknown) => void) | undefined;
}>;

type ScannerOptions = Readonly<{
  preferFrontCamera: boolean;
  showFlipCameraButton: boolean;
  showTorchButton: boolean;
  prompt: string;
  /** Milliseconds. */
  resultDisplayDuration: number;
  formats: string;
  disableAnimations: boolean;
  disableSuccessBeep: boolean;
}>;

declare global {
  /** What the phone shell puts on the page. */
  var cordova:
    | Readonly<{
        InAppBrowser?: Readonly<{
          open: (address: string, target: string, options?: string) => InAppBrowser | undefined;
        }>;
        plugins?: Readonly<{
          /** Reads a code with the phone's camera. */
          barcodeScanner?: Readonly<{
            scan(
              success: (code: Readonly<{ text?: string; cancelled?: boolean | number }>) => void,
              failure: (error: unknown) => void,
              options: ScannerOptions,
            ): void;
          }>;
        }>;
      }>
    | undefined;
  /** Opens a link to one of our sites within the phone app. */
  var cordovaRedirect: ((redirect: Redirect) => void) | undefined;
}

const BROWSER_OPTIONS =
  "usewkwebview=yes,hidenavigationbuttons=yes,location=no,hideurlbar=yes,closebuttoncaption=Done,zoom=no";

/** Shows documents that an Android phone cannot; without one it opens them as they are. */
const DOCUMENT_VIEWER = serviceAddress("documentViewer", "");
const NEEDS_VIEWER = /(\.pdf|\.docx|\.xlsx|embedReader=true)$/;

/** Addresses that only the system knows how to open. */
const FOR_SYSTEM = /^(mailto|tel|zoomus):/;

/** "tel:", "sms:" and their like name no page. A path may hold a colon, but not before its first "/". */
const OTHER_SCHEME = /^[a-z][a-z\d+.-]*:(?!\/\/)/i;

/** With these, a sign-in or sign-out page outside comes back to the app. */
const RETURNING = [AUTH_TOKEN_QUERY_PARAM_NAME, JWT_QUERY_PARAM_NAME, "logout"];

/** Whether an address leads to a page of this application. */
export function isInternal(link: unknown): link is string {
  if (typeof link !== "string" || link === "" || OTHER_SCHEME.test(link)) return false;
  if (!link.includes("://")) return true;
  const anchor = document.createElement("a");
  anchor.href = link;
  return anchor.hostname === window.location.hostname;
}

export const isSupportRequest = (link: unknown): boolean => link === APP_SUPPORT_NEW_REQUEST_URL;

type ClickEvent = Readonly<{ stopPropagation(): void; preventDefault(): void }>;

export type OpenOptions = Readonly<{
  to: string;
  stopPropagation?: boolean | undefined;
  preventDefault?: boolean | undefined;
  cordovaTarget?: CordovaTarget | undefined;
  dispatch?: AppDispatch | undefined;
  /** With it, somebody who signs in on an outside page comes back to the app. */
  community?: Readonly<{ domain?: string | null | undefined }> | null | undefined;
}>;

const addressOf = (link: string): URL | undefined =>
  URL.canParse(link, window.location.href) ? new URL(link, window.location.href) : undefined;

/** Browsers pass over such characters before they read the scheme. */
const UNREAD = /[\u0000-\u0020]+/g;

/**
 * Whether an address holds a script or a page of its own. Addresses come from what people have stored: in this page's
 * name nothing of theirs is run or shown, so such a link leads nowhere.
 */
export const isUnsafe = (link: string | null | undefined): boolean =>
  /^(javascript|data|vbscript):/i.test(link?.replace(UNREAD, "") ?? "");

function refuse(link: string): void {
  _console.warn("A link that holds a script or a page is not opened:", link.slice(0, 40));
}

/** "//other.example/x" looks like a path and leads to another host: the browser has to follow it. */
export const isForRouter = (link: string): boolean =>
  isInternal(link) && addressOf(link)?.hostname === window.location.hostname;

/** Whether a page of the community itself has been loaded, with what signs somebody in or out. */
function isReturning(url: string, domain: string | null | undefined): boolean {
  const address = addressOf(url);
  return (
    address !== undefined &&
    [address.host, address.hostname].includes(domain ?? "") &&
    RETURNING.some((name) => address.searchParams.get(name))
  );
}

/** Opens an address from the phone app, which has no windows or tabs. Answers a click's handler. */
export function cordovaOpenHandler(
  { to, stopPropagation, preventDefault, cordovaTarget, dispatch, community }: OpenOptions,
  beforeOpening?: (to: string) => () => void,
): (event?: ClickEvent) => void {
  return (event) => {
    if (isUnsafe(to)) {
      event?.preventDefault();
      return refuse(to);
    }
    const target = cordovaTarget ?? CORDOVA_BROWSER_TARGETS.INTERNAL;
    const isForSystem = FOR_SYSTEM.test(to);
    if (stopPropagation) event?.stopPropagation();
    if (preventDefault || isForSystem || target === CORDOVA_BROWSER_TARGETS.EXTERNAL) event?.preventDefault();
    beforeOpening?.(to)();
    const options = { target, dispatch, community };
    if (isEntrance(to)) void throughEntrance(to).then((address) => openInPhone(address, options));
    else openInPhone(to, options);
  };
}

function openInPhone(
  to: string,
  { target, dispatch, community }: Pick<OpenOptions, "dispatch" | "community"> & { target: CordovaTarget },
): void {
  const address =
    DOCUMENT_VIEWER && isAndroid() && NEEDS_VIEWER.test(to)
      ? `${DOCUMENT_VIEWER}?embedded=true&url=${encodeURIComponent(to)}`
      : to;
  const opened = globalThis.cordova?.InAppBrowser?.open(
    address,
    FOR_SYSTEM.test(to) ? CORDOVA_BROWSER_TARGETS.EXTERNAL : target,
    BROWSER_OPTIONS,
  );
  _console.debug("inAppBrowserRef", opened, target, BROWSER_OPTIONS);
  opened?.addEventListener("loadstart", ({ url }) => {
    const redirect = globalThis.cordovaRedirect;
    if (!community || !url || !redirect) return;
    _console.debug("we have url");
    if (!isReturning(url, community.domain)) return;
    _console.debug("we have authToken");
    opened.close();
    const scheme = setting("forceSSL", settings.public) ? "https" : "http";
    redirect({ domains: [`${scheme}://${community.domain}`], targetUrl: url, dispatch });
  });
  opened?.addEventListener("customscheme", ({ url }) => {
    if (url) globalThis.cordova?.InAppBrowser?.open(url, CORDOVA_BROWSER_TARGETS.EXTERNAL);
  });
}

/** Leaves the application for an address outside, in the present window or another one. */
export function openExternalLink(url: string, newWindow?: boolean): void {
  if (isUnsafe(url)) return refuse(url);
  if (isCordova()) cordovaOpenHandler({ to: url, cordovaTarget: CORDOVA_BROWSER_TARGETS.EXTERNAL })();
  else if (newWindow) window.open(url, "_blank", "noopener");
  else window.location.assign(url);
}

/** The router knows pages by their paths, also when the link says on which host they are. */
function pathOf(link: string): string {
  const address = link.includes("://") ? addressOf(link) : undefined;
  return address ? `${address.pathname}${address.search}${address.hash}` : link;
}

export function openLinkOnClick({ dispatch, to }: Readonly<{ dispatch: AppDispatch; to: string }>): void {
  if (isUnsafe(to)) refuse(to);
  else if (isForRouter(to)) dispatch(push(pathOf(to)));
  else window.location.assign(to);
}
