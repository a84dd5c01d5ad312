import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";
import type { QuerySet } from "korvessa-utilities/lib/query-builder/query-set";

/** The id by which the examples call something: an own name, filled up. */
export const idOf = (name: string): string => name.replaceAll("l", "L").padEnd(17, "2");

/** The community that asks, and another one that has the same documents. */
export const HERE = idOf("here");
export const ELSEWHERE = idOf("eLsewhere");

/** A day of the event. */
export const day = (number: number, hour = 0): Date => new Date(Date.UTC(2031, 4, number, hour));

/** How a document of the other community is called. */
export const twin = (name: string): string => `${name}Z`;

/**
 * What the named queries of a collection find among a few documents. Each document belongs to `HERE` unless it says
 * otherwise, and has a twin in the other community, which only a query without a community may find.
 */
export type QueryCases = Readonly<{
  collection: string;
  queries: QuerySet;
  documents: Readonly<Record<string, Readonly<Record<string, unknown>>>>;
  /** The names of what is found, in order; `false` when the terms are refused. The community is added to the terms. */
  finds: readonly (readonly [filterType: string, terms: Terms, found: readonly string[] | false])[];
}>;

export function documentsOf({ documents }: QueryCases): { _id: string; [field: string]: unknown }[] {
  const entries = Object.entries(documents);
  return [
    ...entries.map(([name, document]) => ({ communityId: HERE, ...document, _id: idOf(name) })),
    ...entries.map(([name, document]) => ({
      ...document,
      communityId: ELSEWHERE,
      ...("accountId" in document && { accountId: ELSEWHERE }),
      _id: idOf(twin(name)),
    })),
  ];
}
