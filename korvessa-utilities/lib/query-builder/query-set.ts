import { ValidationError } from "korvessa-platform/errors";
import type { QueryBuilder, TermsOf } from "./query-builder";

/** The named queries of a collection: `{ byId, byCommunity, … }`, or the module that exports them. */
export type QuerySet = Readonly<Record<string, QueryBuilder>>;

/** How callers name a query of a set: "community" stands for `byCommunity`. */
export type FilterType<Set> = {
  [Name in keyof Set]: Name extends `by${infer Type}` ? Uncapitalize<Type> : never;
}[keyof Set];

type NameOf<Type extends string> = `by${Capitalize<Type>}`;

/** The terms of a set's query. Further keys may travel along: each query reads only its own. */
export type TermsFor<Set, Type extends string> =
  NameOf<Type> extends keyof Set ? TermsOf<Set[NameOf<Type>]> : never;

/** The query that a filter type names. An unknown name is a fault of the caller. */
export function queryFor(queries: QuerySet, filterType: string): QueryBuilder {
  const name = `by${filterType.charAt(0).toUpperCase()}${filterType.slice(1)}`;
  const query = Object.hasOwn(queries, name) ? queries[name] : undefined;
  if (!query)
    throw new ValidationError(
      [{ name: "filterType", type: "notAllowed", value: filterType }],
      `There is no query "${filterType}" here, only ${Object.keys(queries).join(", ")}`,
    );
  return query;
}
