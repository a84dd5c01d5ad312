import { fetchJson } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { PersonifyIntegrationSchema } from "korvessa-schema/models/communities/integrations/personify";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import moment from "korvessa-utilities/common/dates";

export const personifySettings = PersonifyIntegrationSchema.extend(
  schema({ baseUrl: String, meetingCode: String, username: String, password: String }),
);

const EVERYTHING = "1970-01-01 00:00:00";

/** The service compares with its own local time. */
const toChangeDate = (date: Date | string): string =>
  moment(date).tz("America/New_York").format("YYYY-MM-DD HH:mm:ss");

/** The rows of an export that have changed since a date; in a trial, and without a date, all. */
export async function getData(
  { baseUrl, meetingCode, username, password }: DocumentOf<typeof personifySettings>,
  exportName: string,
  isTest: boolean,
  afterDate?: Date | string,
): Promise<Fields[]> {
  const answer = await fetchJson({
    url: `${baseUrl}/api/Export/${exportName}`,
    qs: {
      meetingCode,
      json: "T",
      lastImportDateTime: isTest || !afterDate ? EVERYTHING : toChangeDate(afterDate),
    },
    headers: {
      "Content-Type": "application/json",
      Authorization: `Basic ${Buffer.from(`${username}:${password}`).toString("base64")}`,
    },
  });
  if (Array.isArray(answer)) return answer.filter(isFields);
  if (!answer) return [];
  throw new ImporterError("Unreadable Answer", `Personify has answered ${exportName} without a list`);
}
