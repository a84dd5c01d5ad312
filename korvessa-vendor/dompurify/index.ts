import createDOMPurify from "dompurify";
import type { DOMPurify } from "dompurify";
import { emulatedWindow } from "korvessa-vendor/jsdom";

export type { Config, DOMPurify } from "dompurify";

let purifier: DOMPurify | undefined;

/** Removes from HTML what could run or deceive; on the server it works in an emulated page. */
export const getPurifier = (): DOMPurify =>
  (purifier ??= KORVESSA_SIDE === "server" ? createDOMPurify(emulatedWindow()) : createDOMPurify);
