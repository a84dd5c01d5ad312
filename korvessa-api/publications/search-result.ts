import { Cursor } from "korvessa-platform/collection/cursor";
import type { Derived, PublishedCursor, PublishedPart } from "korvessa-platform/publications/publish";
import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";
import { SEARCH_RESULTS } from "korvessa-utilities/lib/search-result";
import { omit } from "korvessa-vendor/lodash";

const toPublishedCursor = (part: PublishedPart): readonly PublishedCursor[] => {
  if (part instanceof Cursor) return [{ cursor: part }];
  return "cursor" in part ? [part] : [];
};

const nameOf = ({ cursor, collectionName = cursor.table.name }: PublishedCursor): string => collectionName;

/**
 * Tells a subscriber who has asked for it which documents their list consists of: those that come first. Its order is
 * worked out once for all who have the same list.
 */
export function searchResultOf({ resultId }: Terms, published: readonly PublishedPart[]): readonly Derived[] {
  if (typeof resultId !== "string" || resultId === "") return [];
  const parts = published.flatMap(toPublishedCursor);
  const listed = parts.filter((part) => parts[0] && nameOf(part) === nameOf(parts[0]));
  const queries = listed.map(({ cursor: { table, query } }) => [table.name, omit(query, "fields")]);
  const findIds = (): string[] =>
    listed.flatMap(({ cursor: { table, query, transform } }) =>
      new Cursor(table, { ...query, fields: { _id: 1 } }, transform).documents().map(({ _id }) => _id),
    );
  return [
    {
      question: [resultId, queries],
      collectionName: SEARCH_RESULTS,
      derive: () => [{ _id: resultId, ids: [...new Set(findIds())] }],
    },
  ];
}
