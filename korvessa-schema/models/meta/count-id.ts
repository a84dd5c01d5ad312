import { stringify } from "korvessa-platform/ejson";
import { md5 } from "korvessa-vendor/js-md5";

/** These say where a list is asked for, in which order it comes and how its count is delivered. */
const IRRELEVANT: ReadonlySet<string> = new Set([
  "communityId",
  "accountId",
  "siteId",
  "sortBy",
  "reactiveCounts",
]);

/**
 * The id of a list's count. Browser and server both compute it, each from the terms as the browser has sent
 * them: their order counts, and cleaned terms may give another id.
 */
export function countIdOf({ collectionName, ...terms }: Readonly<Record<string, unknown>>): string {
  const relevant = Object.entries(terms).filter(([name]) => !IRRELEVANT.has(name));
  return md5(stringify({ ...Object.fromEntries(relevant), collectionName }));
}
