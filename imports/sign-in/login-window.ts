/*
 * Runs a provider's sign-in in windows of the phone app's browser and calls back once a credential
 * has been kept. The first window shows the provider; when that answers with a query, a second
 * window opens the same answer with the community added. Whichever window ends on the redirect
 * address with a readable fragment yields the credential, and then all windows are closed. The
 * sets and flags in showPopup are shared by the listeners of one attempt.
 */
import { keepCredentialSecret } from "korvessa-platform/accounts/outside-attempts";
import { readCredential } from "korvessa-platform/accounts/outside-login";
import { _console } from "korvessa-utilities/common/console";
import { CORDOVA_BROWSER_TARGETS } from "korvessa-utilities/lib/cordova/cordova";
import { getCookieScopeOrNull } from "korvessa-utilities/lib/scope/client-scope";

type LoadEvent = Readonly<{ url?: string }>;
type Listener = (event: LoadEvent, goOn?: (url: string | undefined) => void) => void;

/** A window of the phone app's own browser. */
interface LoginWindow {
  addEventListener(name: string, listener: Listener): void;
  removeEventListener(name: string, listener: Listener): void;
  show(): void;
  close(): void;
}

/**
 * Two of these bind the code below: hidden=yes keeps a window unseen until show() is called, and
 * beforeload=get holds GET loads until the beforeload listener passes the address to goOn.
 */
const OPTIONS = [
  "usewkwebview=yes",
  "hidenavigationbuttons=yes",
  "location=no",
  "hideurlbar=yes",
  "closebuttoncaption=Done",
  "zoom=no",
  "hidden=yes",
  "beforeload=get",
].join(",");

/**
 * Also turns away the undefined that the optional chain in openWindow gives where the browser
 * plugin is absent.
 */
const isLoginWindow = (opened: unknown): opened is LoginWindow =>
  typeof opened === "object" && opened !== null && "show" in opened && "removeEventListener" in opened;

function openWindow(address: string): LoginWindow {
  const opened: unknown = globalThis.cordova?.InAppBrowser?.open(
    address,
    CORDOVA_BROWSER_TARGETS.INTERNAL,
    OPTIONS,
  );
  if (!isLoginWindow(opened)) throw new Error("The phone app cannot open a window to sign in");
  return opened;
}

/** The provider's answer once more, with the community that the app shows: its host names none on phones. */
function withCommunity(redirectUri: string, { search }: URL): string {
  const parameters = new URLSearchParams(search);
  // Replaces a community_id that the answer already had, where append would leave two.
  parameters.set("community_id", getCookieScopeOrNull()?.communityId ?? "");
  return `${redirectUri}?${parameters.toString()}`;
}

/**
 * Shows a provider's sign-in in a window above the phone app. The callback hears when a credential has come and the
 * windows are closed; who closes them themselves has none.
 */
export function showPopup(loginUrl: string, callback: () => void): void {
  const redirectUri = new URL(loginUrl).searchParams.get("redirect_uri");
  const windows = new Set<LoginWindow>();
  let hasCredential = false;
  let hasEnded = false;

  function open(address: string, further: Readonly<Record<string, Listener>> = {}): void {
    const opened = openWindow(address);
    const listeners: Readonly<Record<string, Listener>> = {
      beforeload: ({ url }, goOn) => goOn?.(url),
      loadstop: ({ url = "" }) => {
        // The credential comes in the fragment of the redirect address, so the provider's own
        // pages and an address without "#" are passed over. From an address ending in "#abc" the
        // text "abc" is read.
        if (hasCredential || !redirectUri || !url.startsWith(redirectUri) || !url.includes("#")) return;
        const credential = readCredential(url.slice(url.indexOf("#") + 1));
        if (!credential) return;
        // Must come before the windows close: closing leads to exit, and exit runs the callback,
        // which should find the secret kept.
        keepCredentialSecret(credential);
        hasCredential = true;
        // The exit listener deletes from this set, possibly while the loop runs, which a Set
        // allows.
        for (const one of windows) one.close();
      },
      exit: () => {
        for (const [name, listener] of Object.entries(listeners)) opened.removeEventListener(name, listener);
        windows.delete(opened);
        // A window closed before a credential came only cleans up. With two windows open after one
        // came, the first exit calls back and the second finds hasEnded set.
        if (!hasCredential || hasEnded) return;
        hasEnded = true;
        callback();
      },
      ...further,
    };
    windows.add(opened);
    for (const [name, listener] of Object.entries(listeners)) opened.addEventListener(name, listener);
    opened.show();
  }

  open(loginUrl, {
    loadstart: ({ url }) => {
      // Only the first window gets this listener. The one opened here also loads redirectUri with
      // a query, and would open another in turn if it had it.
      const answer = redirectUri && url?.startsWith(redirectUri) ? new URL(url) : undefined;
      if (redirectUri && answer?.search) open(withCommunity(redirectUri, answer));
    },
    loaderror: (event) => _console.debug(`Error from OAuth popup: ${JSON.stringify(event)}`),
  });
}
