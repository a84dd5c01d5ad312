import { readLoginCode } from "korvessa-api/api/scanner/methods/read-login-code";
import { scanMethod } from "korvessa-api/api/scanner/methods/scan";
import type { Scanned } from "korvessa-api/api/scanner/methods/scan";
import { userId } from "korvessa-platform/accounts/current-user";
import { defaultSession } from "korvessa-platform/client/default";
import { findCollection } from "korvessa-platform/collection/registry";
import { TRY_LATER } from "korvessa-platform/methods/caller-error";
import { randomId } from "korvessa-platform/random";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { close, show, STASHED } from "korvessa-ui/actions/flashes";
import type {} from "korvessa-ui/components/shared/app-link-helpers";
import { push } from "korvessa-ui/router/actions";
import type { AppDispatch } from "korvessa-ui/store-state";
import { whyFailed } from "korvessa-ui/util/why-failed";
import { _console } from "korvessa-utilities/common/console";
import { textOf } from "korvessa-utilities/common/operation";
import { CHECK_IN_SCAN_WAIT_TIME } from "korvessa-utilities/common/scanner";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FLASH_ALERT, FLASH_SUCCESS, FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { isCordova, isForceCordova } from "korvessa-utilities/lib/cordova/cordova";
import { call } from "korvessa-utilities/lib/ddp/call";
import { isOnline } from "korvessa-utilities/lib/offline/offline";

type ScanTerms = Omit<Parameters<typeof scanMethod.call>[0], "decoded">;
type Lead = Extract<Scanned, { isLead: true }>;
type CheckIn = Extract<Scanned, { isCheckIn: true }>;

export type Scan = ScanTerms &
  Readonly<{
    dispatch: AppDispatch;
    setCheckIn: (checkIn: CheckIn | null) => void;
    setLead?: ((lead: Lead | null) => void) | undefined;
  }>;

const CAMERA = {
  preferFrontCamera: false,
  showFlipCameraButton: true,
  showTorchButton: true,
  prompt: "Place a QR Code inside the scan area",
  resultDisplayDuration: 500,
  formats: "QR_CODE",
  disableAnimations: true,
  disableSuccessBeep: false,
};

/**
 * Reads with the phone's camera. A browser that plays the phone app in development asks for what a code says, where "e"
 * stands for one that is unreadable. Answers null when it is closed without a code.
 */
const readCode = (): Promise<string | null> =>
  new Promise((resolve, reject) => {
    if (!isCordova() || isForceCordova()) {
      const answer = window.prompt("QR Code Text");
      if (answer === "e") reject(new Error("The code is unreadable"));
      else resolve(answer);
      return;
    }
    const fail = (error: unknown): void => {
      _console.error("Scanning failed", error);
      reject(error);
    };
    const scanner = globalThis.cordova?.plugins?.barcodeScanner;
    if (scanner) scanner.scan(({ text = "", cancelled }) => resolve(cancelled ? null : text), fail, CAMERA);
    else fail(new Error("The phone shell has no scanner"));
  });

/** Whoever presses the button is faster than the camera: it opens no second time, else one more would follow each badge. */
let isReading = false;

const WAITS =
  "Very many badges were scanned in a short time. This one is kept on your device, and will be saved later by itself.";

/** The flashes that say who has come last. On a phone they lie over the buttons of the question about the next one. */
let arrivals: readonly string[] = [];

/** Says that somebody has come in, until somebody else has to be decided about. */
export const tellOfArrival =
  (message: string) =>
  (dispatch: AppDispatch): void => {
    const id = randomId();
    arrivals = [...arrivals.slice(-2), id];
    dispatch(show(message, FLASH_SUCCESS, id));
  };

/** How an encrypted text begins. All other codes stand for themselves, and are read without a connection too. */
const ENCRYPTED = "U2FsdGVkX1";

/** The link in a code by which somebody signs in on their phone. Only the server can read it. */
const readLink = (decoded: string): Promise<string | null | undefined> =>
  new Promise((resolve, reject) => {
    if (!decoded.startsWith(ENCRYPTED)) return resolve(null);
    if (!isOnline({ callerName: "onScan" })) return reject(new Error("Signing in needs a connection"));
    call(readLoginCode, { decoded }, (error, link) => {
      if (error === undefined) resolve(link);
      else reject(error);
    });
  });

const followLink = (targetUrl: string, dispatch: AppDispatch): Promise<void> =>
  new Promise((resolve, reject) => {
    const redirect = globalThis.cordovaRedirect;
    if (!redirect) throw new Error("Only the phone app signs in by codes");
    const onEnd = (error?: unknown): void => (error === undefined ? resolve() : reject(error));
    redirect({ domains: [new URL(targetUrl).origin], targetUrl, dispatch, onEnd });
  });

/**
 * By a session's own code its reader checks in, also an exhibitor. That is none of their booth's badges, and keeps its place
 * before they leave the session again.
 */
const isOfSession = (decoded: string): boolean =>
  findCollection(COLLECTIONS_NAMES.MEETINGS)?.findOne(decoded) !== undefined;

/**
 * Answers what reads one code, unless it is given, and does what it stands for. At a door the camera goes on with the next
 * one by itself.
 */
export const onScan =
  ({ setCheckIn, setLead = () => {}, dispatch, ...terms }: Scan) =>
  async (typed?: string): Promise<void> => {
    const { pathname } = window.location;
    const goOn = (): void => {
      if (typed !== undefined) return;
      setTimeout(() => {
        if (!isReading && window.location.pathname === pathname)
          void onScan({ setCheckIn, setLead, dispatch, ...terms })();
      }, CHECK_IN_SCAN_WAIT_TIME);
    };
    const take = (result: Scanned | null): void => {
      if (!result) return;
      if ("isLead" in result) setLead(result);
      else if ("isSurvey" in result) dispatch(push(result.pathToRedirect));
      else if (!("isFastScan" in result)) {
        for (const id of arrivals) dispatch(close(id));
        setCheckIn(result);
      } else {
        dispatch(tellOfArrival(result.fastScanMessage));
        if ("pathToRedirect" in result && result.pathToRedirect) dispatch(push(result.pathToRedirect));
        else goOn();
      }
    };

    try {
      isReading ||= typed === undefined;
      const decoded = typed ?? (await readCode().finally(() => (isReading = false)));
      if (decoded === null) return;
      if (!decoded) {
        dispatch(show("No content found on QR Code.", FLASH_WARNING));
        return;
      }
      const link = await readLink(decoded);
      if (link) {
        const { token } = defaultSession();
        const before = token();
        await followLink(link, dispatch);
        // Whoever was signed in may have chosen to stay.
        if (token() !== before) dispatch(show("You have been successfully logged in.", FLASH_SUCCESS));
        return;
      }
      if (nonreactive(userId) === null) {
        dispatch(show("You are not logged in.", FLASH_ALERT));
        return;
      }
      // On a slow connection a note on this badge would be saved with the last one.
      setLead(null);
      setCheckIn(null);
      const isAtDoor = Boolean(terms.meetingIdToCheckIn || terms.communityIdToCheckIn);
      // Without a connection the phone answers first. What the server says later to the same scan is no second one.
      let isTaken = false;
      const takeOnce = (result: Scanned | null): void => {
        if (!isTaken) take(result);
        else if (isAtDoor && result && "isCheckIn" in result && !("isFastScan" in result)) letIn();
        isTaken ||= result !== null;
      };
      const refuse = (error: unknown): void => {
        // By then the phone may show another badge, and the device lists whom the server refuses.
        if (isTaken && globalThis.methodsStore) return;
        if (!isTaken) {
          setLead(null);
          setCheckIn(null);
        }
        // A colleague's device may have used up what their booth can scan at once. Whoever has shown this badge is gone soon.
        if (!isAtDoor && globalThis.methodsStore && textOf(error, "error") === TRY_LATER) {
          isTaken = true;
          call(scanMethod, scan, undefined, refuse, { isAnotherLater: true, isPromised: true });
          dispatch(show(WAITS, FLASH_WARNING));
        } else dispatch(show(whyFailed(error), FLASH_WARNING));
      };
      // A phone knows nobody else by their badge: only the server can say whose it is. Nobody waits for that at a door.
      const onKept = (): void => {
        isTaken = true;
        dispatch(show(STASHED, FLASH_SUCCESS));
        if (isAtDoor) goOn();
      };
      const scan = { decoded, ...terms, ...(isOfSession(decoded) && { staffOrganizationId: undefined }) };
      const letInTerms = { ...scan, isForceCheckIn: true };
      const isAnotherLater = isAtDoor;
      /** Whoever had no answer in time has gone in. */
      const letIn = (): void =>
        call(scanMethod, letInTerms, undefined, refuse, { isAnotherLater, isPromised: true });
      const isLetIn = isAtDoor && !isOnline({ callerName: "onScan" });
      call(scanMethod, isLetIn ? letInTerms : scan, takeOnce, refuse, { isAnotherLater, onKept });
    } catch (error) {
      dispatch(show("Error reading QR Code.", FLASH_ALERT));
      _console.error("Error reading QR Code for lead retrieval", error);
      setLead(null);
    }
  };
