import { emulatedParser } from "korvessa-vendor/jsdom";

/** Reads HTML into a document of its own, in which nothing runs and nothing is fetched. */
export function parseHtml(html: string): Document {
  const parser = KORVESSA_SIDE === "server" ? emulatedParser() : new DOMParser();
  return parser.parseFromString(html, "text/html");
}
