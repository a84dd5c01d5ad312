import { Cursor } from "korvessa-platform/collection/cursor";
import { Computation } from "korvessa-platform/reactivity/computation";
import type { PublishedCursor, PublishedPart } from "korvessa-platform/publications/publish";
import type { Subscription } from "korvessa-platform/publications/subscription";
import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";
import { SEARCH_RESULTS } from "korvessa-utilities/lib/search-result";

const toPublishedCursor = (part: PublishedPart): readonly PublishedCursor[] => {
  if (part instanceof Cursor) return [{ cursor: part }];
  return "cursor" in part ? [part] : [];
};

const nameOf = ({ cursor, collectionName = cursor.table.name }: PublishedCursor): string => collectionName;

/**
 * Tells a subscriber who has asked for it which documents his list consists of: those that come first. When these
 * change, nothing else of his subscription needs to be worked out again.
 */
export function addSearchResult(
  subscription: Subscription,
  { resultId }: Terms,
  published: readonly PublishedPart[],
): void {
  if (typeof resultId !== "string" || resultId === "") return;
  const parts = published.flatMap(toPublishedCursor);
  const listed = parts.filter((part) => parts[0] && nameOf(part) === nameOf(parts[0]));
  const tell = (): void => {
    const found = listed.flatMap(({ cursor: { table, query, transform } }) =>
      new Cursor(table, { ...query, fields: { _id: 1 } }, transform).documents(),
    );
    subscription.added(SEARCH_RESULTS, resultId, { ids: [...new Set(found.map(({ _id }) => _id))] });
  };
  // It ends with the publication's own computation.
  new Computation(tell);
}
