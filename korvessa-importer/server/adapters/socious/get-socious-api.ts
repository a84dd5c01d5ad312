import {
  excerptOf,
  fetchData,
  type FetchOptions,
} from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { convertToJson } from "korvessa-importer/server/adapters/csv/csv-adapter";
import { createSignature } from "korvessa-importer/server/adapters/socious/get-socious-signature";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";

type Parameters = Readonly<Record<string, string | number | null | undefined>>;

export type SociousRequest = Readonly<{
  baseUrl: string;
  action: string;
  id: string;
  /** The parameter that holds the id; without it the id is only signed. */
  idName?: string;
  timestamp: number;
  apiKey?: string | undefined;
}>;

export function createUrl(
  {
    baseUrl,
    action,
    id,
    idName,
    timestamp,
    apiKey,
    signature,
  }: SociousRequest & Readonly<{ signature: string }>,
  further: Parameters = {},
): string {
  const pairs: [string, string | number | null | undefined][] = [
    ["action", action],
    [idName ?? "", idName && id],
    ["timestamp", timestamp],
    ["apikey", apiKey],
    ["signature", signature],
    ...Object.entries(further),
  ];
  const query = new URLSearchParams(
    pairs.flatMap(([name, value]) =>
      name && value !== null && value !== undefined ? [[name, String(value)]] : [],
    ),
  );
  return `${baseUrl}?${query}`;
}

/** All rows have the same columns. A last one that ends sooner, without the end of its line, was broken off. */
function requireWhole(text: string, records: readonly Fields[], request: FetchOptions): void {
  const [first = {}, last = {}] = [records[0], records.at(-1)];
  if (!/[\r\n]$/.test(text) && Object.keys(last).length < Object.keys(first).length)
    throw new ImporterError(
      "Unreadable Answer",
      `This table was broken off: … ${excerptOf(text.slice(-300), request)}`,
    );
}

/** The rows of the answer, which comes as CSV. A table without rows still names its columns. */
export async function fetchApi(
  { apiSecret, ...request }: SociousRequest & Readonly<{ apiSecret: string }>,
  further?: Parameters,
): Promise<Fields[]> {
  const { id, action, timestamp } = request;
  const signature = createSignature({ id, action, timestamp, apiSecret });
  const url = createUrl({ ...request, signature }, further);
  const asked = { url, headers: { "Cache-Control": "no-cache" } };
  const text = await fetchData(asked);
  if (/^\s*(?:[<{]|$)/.test(text))
    throw new ImporterError("Unreadable Answer", `This is no CSV: ${excerptOf(text, asked) || "nothing"}`);
  const records = await convertToJson(text);
  requireWhole(text, records, asked);
  return records;
}
