import createDOMPurify from "dompurify";
import { JSDOM } from "korvessa-vendor/jsdom";

export type { Config } from "dompurify";
/** Removes from HTML what could run or deceive; on the server it works in an emulated page. */
export default KORVESSA_SIDE === "server" ? createDOMPurify(new JSDOM("").window) : createDOMPurify;
