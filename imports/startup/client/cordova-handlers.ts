import { defaultConnection } from "korvessa-platform/client/default";
import type { Computation } from "korvessa-platform/reactivity/computation";
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";
import { isAndroid } from "korvessa-utilities/common/native";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import "korvessa-utilities/lib/cordova/plugins";
import { initializeOfflineDetection } from "korvessa-utilities/lib/offline/offline-detection";

/** When the phone app went to the background. */
export const lastPause = new ReactiveVariable<Date | undefined>(undefined);

/** So much of the page stays visible above a field that the keyboard would have covered. */
const MARGIN = 100;

const isKeyboardEvent = (event: Event): event is Event & Readonly<{ keyboardHeight: number }> =>
  "keyboardHeight" in event && typeof event.keyboardHeight === "number";

/** Where an element begins in its page, whatever is scrolled around it. */
function topOf(element: Element | null): number {
  let top = 0;
  for (let at = element; at instanceof HTMLElement; at = at.offsetParent) top += at.offsetTop - at.scrollTop;
  return top;
}

/** Makes room for the keyboard, which lies over the page on Android. */
function followKeyboard(signal: AbortSignal): void {
  const { body } = document;
  let height = 0;
  globalThis.SoftInputMode?.set("adjustPan");
  const willShow = (event: Event): void => {
    if (!isKeyboardEvent(event)) return;
    height = event.keyboardHeight;
    body.style.height = `${body.clientHeight + height}px`;
  };
  const didShow = (): void => {
    const visible = document.getElementById("main-content-div")?.clientHeight;
    if (visible !== undefined && topOf(document.activeElement) + height > visible)
      window.scrollBy(0, height - MARGIN);
  };
  const willHide = (): void => void (body.style.height = "");
  window.addEventListener("keyboardWillShow", willShow, { signal });
  window.addEventListener("keyboardDidShow", didShow, { signal });
  window.addEventListener("keyboardWillHide", willHide, { signal });
}

let installed: AbortController | undefined;

/** Follows a phone's life: nothing is watched in the background, and the connection is there again after it. */
export function setCordovaHandlers(detection: Computation): void {
  if (!isCordova()) return;
  installed?.abort();
  installed = new AbortController();
  const { signal } = installed;
  const resume = (): void => {
    defaultConnection().reconnect();
    setCordovaHandlers(initializeOfflineDetection());
  };
  const pause = (): void => {
    detection.stop();
    lastPause.set(new Date());
  };
  document.addEventListener("resume", resume, { signal, once: true });
  document.addEventListener("pause", pause, { signal });
  if (isAndroid()) followKeyboard(signal);
}
