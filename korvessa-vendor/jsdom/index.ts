import type * as Jsdom from "jsdom";

/** The library takes long to load, and most processes never read HTML, so it comes with the first call. */
function newWindow(): Jsdom.DOMWindow {
  const { JSDOM }: typeof Jsdom = process.getBuiltinModule("module").createRequire(import.meta.url)("jsdom");
  return new JSDOM("").window;
}

let window: Jsdom.DOMWindow | undefined;

/** The window of an empty page on the server. */
export const emulatedWindow = (): Jsdom.DOMWindow => (window ??= newWindow());

const DOCUMENTS_PER_WINDOW = 100;
let parser: DOMParser | undefined;
let documents = 0;

/** Each document leaves listeners in the window that has made it, so another window takes over after a while. */
export function emulatedParser(): DOMParser {
  if (!parser || documents >= DOCUMENTS_PER_WINDOW) {
    parser = new (newWindow().DOMParser)();
    documents = 0;
  }
  documents++;
  return parser;
}
