import { textsIn } from "korvessa-utilities/common/operation";
import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";

/** The texts in a list that a client has sent; in one order, so that equal questions are one. */
export function idsIn(terms: Terms, name: string): string[] {
  return [...new Set(textsIn(terms[name]))].toSorted();
}

/** How many documents a client wants, when they say it in a way that makes sense. */
export function limitIn({ limit }: Terms, otherwise: number): number {
  return typeof limit === "number" && Number.isSafeInteger(limit) && limit > 0 ? limit : otherwise;
}
