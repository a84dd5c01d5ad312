import { emulatedWindow } from "korvessa-vendor/jsdom";

/** Reads HTML into a document of its own, in which nothing runs and nothing is fetched. */
export function parseHtml(html: string): Document {
  const Parser = KORVESSA_SIDE === "server" ? emulatedWindow().DOMParser : DOMParser;
  return new Parser().parseFromString(html, "text/html");
}
