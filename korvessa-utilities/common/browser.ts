/*
 * Looks up global objects by name at the moment of each call and makes yes or no of what it finds.
 * The checks are not exclusive: isBlink builds on isChrome and isOpera, while isEdge first rules
 * out isIE.
 */
import { memberOf } from "korvessa-utilities/common/operation";

/*
 * Browsers told apart by what only they have, since any of them may call itself by another's name.
 */

const page = (name: string): unknown => memberOf(globalThis, name);

/**
 * The user agent is consulted only when neither global is there.
 */
export const isOpera = (): boolean =>
  Boolean(memberOf(page("opr"), "addons") || page("opera") || navigator.userAgent.includes(" OPR/"));

export const isFirefox = (): boolean => page("InstallTrigger") !== undefined;

/**
 * A missing global becomes the text "undefined", which fits neither comparison.
 */
export const isSafari = (): boolean =>
  /constructor/i.test(String(page("HTMLElement"))) ||
  String(memberOf(page("safari"), "pushNotification")) === "[object SafariRemoteNotification]";

export const isIE = (): boolean => Boolean(memberOf(page("document"), "documentMode"));

export const isEdge = (): boolean => !isIE() && Boolean(page("StyleMedia"));

export const isChrome = (): boolean =>
  Boolean(memberOf(page("chrome"), "webstore") || memberOf(page("chrome"), "runtime"));

export const isBlink = (): boolean => (isChrome() || isOpera()) && Boolean(page("CSS"));
