import { toJson } from "korvessa-platform/ejson";
import type { Document } from "korvessa-platform/documents/types";
import { type PageSink, toScriptValue } from "korvessa-platform/web/page";

/** Sends documents along with a page, by the names of their collections: what the first screen shows at once. */
export function preloadData(
  { appendToHead }: Pick<PageSink, "appendToHead">,
  byCollection: Readonly<Record<string, readonly Document[]>>,
): void {
  appendToHead(`<script>globalThis.korvessaPreloaded = ${toScriptValue(toJson(byCollection))}</script>`);
}
