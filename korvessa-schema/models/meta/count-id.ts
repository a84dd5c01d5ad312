import { stringify } from "korvessa-platform/ejson";
import { md5 } from "korvessa-vendor/js-md5";

/** These say where a list is asked for and in which order it comes. */
const IRRELEVANT: ReadonlySet<string> = new Set(["communityId", "accountId", "siteId", "sortBy"]);

/**
 * The id of a list's count. Browser and server both compute it, each from the terms as the browser has sent
 * them: their order counts, and cleaned terms may give another id. A count that is followed and one that was
 * fetched are two: the first goes with its subscription.
 */
export function countIdOf({ collectionName, ...terms }: Readonly<Record<string, unknown>>): string {
  const relevant = Object.entries(terms).filter(([name]) => !IRRELEVANT.has(name));
  return md5(stringify({ ...Object.fromEntries(relevant), collectionName }));
}
