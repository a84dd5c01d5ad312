import { JSDOM } from "korvessa-vendor/jsdom";

const Parser = KORVESSA_SIDE === "server" ? new JSDOM("").window.DOMParser : DOMParser;

/** Reads HTML into a document of its own, in which nothing runs and nothing is fetched. */
export const parseHtml = (html: string): Document => new Parser().parseFromString(html, "text/html");
