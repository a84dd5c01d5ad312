import { fetchJson, recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import type { FetchResult } from "korvessa-importer/server/adapters/common/data-fetcher";
import { REST_PATH } from "korvessa-importer/server/adapters/salesforce/constants";
import {
  openInstance,
  type SalesforceCommunity,
} from "korvessa-importer/server/adapters/salesforce/salesforce-token";
import type { Fields } from "korvessa-platform/ejson";
import { _console } from "korvessa-utilities/common/console";
import moment from "korvessa-utilities/common/dates";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { toString } from "korvessa-vendor/lodash";

const TEST_LIMIT = 5;

/** A value as it stands between the quotes of a query's text. */
export const escapeSoql = (value: unknown): string => toString(value).replace(/[\\']/g, "\\$&");

/** All records that a query finds, whatever number of pages they come in. */
export async function executeQuery(query: string, community: SalesforceCommunity): Promise<Fields[]> {
  const { instanceUrl, headers } = await openInstance(community);
  const records: Fields[] = [];
  let path: string | undefined = `${REST_PATH}/query?q=${encodeURIComponent(query)}`;
  while (path !== undefined) {
    const answer = await fetchJson({
      url: instanceUrl + path,
      headers,
      communityId: community._id,
      readsErrors: true,
    });
    const isDone = memberOf(answer, "done") === true;
    const next = textOf(answer, "nextRecordsUrl");
    if (textOf(answer, "errorCode")) throw new Error(textOf(answer, "message"));
    if (!isDone && !next) {
      _console.log(answer);
      throw new Error("Unknown option, check logs.");
    }
    records.push(...recordsAt(answer, "records"));
    path = isDone ? undefined : next;
  }
  return records;
}

/** Only what has changed since then. The hour makes up for clocks that differ. */
function changedAfter(value: unknown): string {
  const date = moment(value instanceof Date || typeof value === "string" ? value : Number.NaN);
  if (!date.isValid()) return "";
  return `AND LastModifiedDate > ${date.utc().subtract(1, "hour").format("YYYY-MM-DD[T]HH:mm:ss[Z]")}`;
}

/** A template's text with the values of its fields. What stands for no field remains as it is. */
export const fillQuery = (template: string, fields: Readonly<Fields>): string =>
  template.replace(/\{\{ (\w+) \}\}/g, (placeholder, name: string) => {
    if (!Object.hasOwn(fields, name)) return placeholder;
    return name === "afterDate" ? changedAfter(fields[name]) : escapeSoql(fields[name]);
  });

type Request = Readonly<{
  /** SOQL with placeholders such as "{{ eventId }}". */
  query: string;
  fields: Readonly<Fields>;
  community: SalesforceCommunity;
  transformer?: ((records: readonly Fields[]) => readonly Fields[]) | undefined;
  isTest?: boolean | undefined;
}>;

/** Runs a query for an import, and makes rows of the records that it finds. */
export async function requestData({
  query,
  fields,
  community,
  transformer = (records) => records,
  isTest = false,
}: Request): Promise<FetchResult & Readonly<{ transformedData: string }>> {
  const filled = fillQuery(query, fields) + (isTest ? ` LIMIT ${TEST_LIMIT}` : "");
  const records = await executeQuery(filled, community);
  const jsonArray = transformer(records);
  return { rawData: JSON.stringify(records), transformedData: JSON.stringify(jsonArray), jsonArray };
}
