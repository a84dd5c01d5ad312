import {
  type DataFetcher,
  dataFetcher,
  type EventFetcher,
  type Feed,
} from "korvessa-importer/server/adapters/common/data-fetcher";
import { requestSalesforceEvents } from "korvessa-importer/server/adapters/salesforce/salesforce-events";
import { requestData } from "korvessa-importer/server/adapters/salesforce/salesforce-execute-query";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import { setting } from "korvessa-platform/settings";
import { schema } from "korvessa-platform/schema/schema";
import moment from "korvessa-utilities/common/dates";
import { get, pickBy } from "korvessa-vendor/lodash";

/**
 * Every customer has objects and fields of its own. A tenant's module says what is asked of them, and which columns the
 * answer gives; how that is done is said here.
 */

const chosenEvent = schema({ eventId: String });
export type TenantFeed = Feed<Readonly<{ eventId: string }>>;

/** Lists what a query for `Id` and `Name` finds. It is made at each call: many ask for what is yet to come. */
export const events =
  (query: () => string) =>
  ({ community }: Parameters<EventFetcher>[0]) =>
    requestSalesforceEvents({ community, query: query() });

/** The time a month or a year ago, in a query's words. */
export const ago = (unit: "month" | "year", format = "YYYY-MM-DD"): string =>
  moment().subtract(1, unit).format(format);

type Column = string | ((record: Readonly<Fields>) => unknown);

/** Makes a row of each record: a column is the path of a field, or made of the whole record. */
export const rowsOf =
  (columns: Readonly<Record<string, Column>>) =>
  (records: readonly Fields[]): Fields[] =>
    records.map((record) => {
      const row = Object.entries(columns).map(([name, column]) => [
        name,
        typeof column === "string" ? get(record, column) : column(record),
      ]);
      return pickBy(Object.fromEntries(row), (value) => value !== undefined);
    });

type Query = Readonly<{
  from: string;
  select: readonly string[];
  where: string;
  orderBy?: string;
  /** Whether only what has changed is asked for, where the import wants no more. */
  isFiltered?: boolean;
}>;

const soql = ({ from, select, where, orderBy, isFiltered = true }: Query): string =>
  [
    `SELECT ${select.join(", ")} FROM ${from} WHERE ${where}`,
    ...(isFiltered ? ["{{ afterDate }}"] : []),
    ...(orderBy ? [`ORDER BY ${orderBy}`] : []),
  ].join(" ");

type Transformer = (records: readonly Fields[]) => Fields[];

/** Runs one of a feed's queries. */
export const ask = (
  { settings, afterDate, community, isTest }: TenantFeed,
  query: Query,
  transformer?: Transformer,
): ReturnType<typeof requestData> =>
  requestData({ query: soql(query), fields: { ...settings, afterDate }, community, transformer, isTest });

/** A data fetcher of one query. */
export const data = (query: Query, transformer?: Transformer): DataFetcher =>
  dataFetcher(chosenEvent, (feed) => ask(feed, query, transformer));

/** One that needs more than a query. */
export const dataBy = (read: Parameters<typeof dataFetcher<Readonly<{ eventId: string }>>>[1]): DataFetcher =>
  dataFetcher(chosenEvent, read);

/** Fields of a related record. */
export const of = (relation: string, ...fields: readonly string[]): string[] =>
  fields.map((field) => `${relation}.${field}`);

/** Records of a relation, as one of the selected things. */
export const inner = (relation: string, ...fields: readonly string[]): string =>
  `(SELECT ${fields.join(", ")} FROM ${relation})`;

export const wordsOf = (name: unknown): string[] =>
  typeof name === "string" ? name.split(/\s+/).filter(Boolean) : [];
export const firstWord = (name: unknown): string | undefined => wordsOf(name)[0];
export const otherWords = (name: unknown): string => wordsOf(name).slice(1).join(" ");

/** What only the customer knows: the names of objects and records of its own. */
export function tenantSetting(tenant: string, name: string): string {
  const path = `salesforce.${tenant}.${name}`;
  const value = setting(path);
  if (typeof value === "string" && value !== "") return value;
  throw new ImporterError("No Setting", `The setting ${path} is missing`);
}

/** Such a name as a query can hold it. */
export function tenantName(tenant: string, name: string): string {
  const value = tenantSetting(tenant, name);
  if (/^\w+$/.test(value)) return value;
  throw new ImporterError(
    "Invalid Setting",
    `The setting salesforce.${tenant}.${name} is no object's or field's name`,
  );
}
