/*
 * Talks to Eloqua's REST service under Basic authentication. The encoded credentials come first,
 * since each request carries them; they yield the identity that holds the base address, and that
 * address then serves both the field definitions and the registrations. Nothing is kept between
 * calls, so the caller hands credentials and base address on.
 */
import { addressOf } from "korvessa-importer/server/adapters/common/address";
import {
  fetchJson,
  listedAt,
  recordsAt,
  sleep,
} from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import type { EloquaIntegrationSchema } from "korvessa-schema/models/communities/integrations/eloqua";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import moment from "korvessa-utilities/common/dates";

export type EloquaSettings = DocumentOf<typeof EloquaIntegrationSchema>;

/** The custom object that holds the registrations. */
const REGISTRATIONS = 62;

const PAGE_SIZE = 1000;
const TRIAL_SIZE = 20;
/** In milliseconds, between two pages. */
const PAUSE = 300;

const headersFor = (credentials: string): Record<string, string> => ({
  Authorization: `Basic ${credentials}`,
  Accept: "application/json",
});

/**
 * Encodes `Site\ada:secret` for site Site and user ada; the doubled backslash in the template is a
 * single one in the result.
 */
export const generateEloquaToken = ({
  siteName,
  username,
  password,
}: Pick<EloquaSettings, "siteName" | "username" | "password">): string =>
  Buffer.from(`${siteName}\\${username}:${password}`).toString("base64");

/** What Eloqua says of these credentials; under `urls.base` stands where their data are. */
export async function fetchBaseURL(credentials: string): Promise<unknown> {
  const url = `${addressOf("eloqua", "https://login.eloqua.com")}/id`;
  const identity = await fetchJson({ url, headers: headersFor(credentials) });
  // An empty answer stops the import here, before a base address is looked for in it.
  if (!identity) throw new ImporterError("Unable to parse the received body list.");
  return identity;
}

export async function fetchCustomFields(baseUrl: string, credentials: string): Promise<Fields[]> {
  const url = `${baseUrl}/api/REST/1.0/assets/customObject/${REGISTRATIONS}`;
  return recordsAt(await fetchJson({ url, headers: headersFor(credentials) }), "fields");
}

/** All registrations of the partner that have changed since the date. */
export async function paginatedRequest(
  { partnerReference }: Pick<EloquaSettings, "partnerReference">,
  isTest: boolean,
  afterDate: Date | string | undefined,
  baseUrl: string,
  credentials: string,
): Promise<Fields[]> {
  // This number is also the measure of a full page below, so the request and the end test must
  // share it.
  const count = isTest ? TRIAL_SIZE : PAGE_SIZE;
  const rows: Fields[] = [];
  for (let page = 1; ; page++) {
    // `lastUpdatedAt` goes out in whole seconds, or as -1 when no date is given.
    const answer = await fetchJson({
      url: `${baseUrl}/api/REST/1.0/data/customObject/${REGISTRATIONS}`,
      headers: headersFor(credentials),
      qs: {
        search: `Partner_Reference_1=${partnerReference}`,
        count,
        page,
        lastUpdatedAt: afterDate ? moment(afterDate).unix() : -1,
      },
    });
    const elements = listedAt(answer, "elements");
    rows.push(...elements);
    // A page that is not full is the last: 1999 rows end with 999 on page 2, while 2000 rows need
    // an empty page 3 to end. A trial stops after its first page, full or not.
    if (isTest || elements.length !== count) return rows;
    await sleep(PAUSE);
  }
}
