import type * as Jsdom from "jsdom";

let window: Jsdom.DOMWindow | undefined;

/**
 * The window of an empty page on the server. The library takes long to load, and most processes never read
 * HTML, so it comes with the first call.
 */
export function emulatedWindow(): Jsdom.DOMWindow {
  if (!window) {
    const { JSDOM }: typeof Jsdom = process.getBuiltinModule("module").createRequire(import.meta.url)(
      "jsdom",
    );
    window = new JSDOM("").window;
  }
  return window;
}
