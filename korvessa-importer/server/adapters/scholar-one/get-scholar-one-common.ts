/*
 * Holds what the ScholarOne fetchers share: the settings they need, the request for sessions or
 * abstracts, and the reading of dates and times. An answer may give a date or time as a text or as
 * an object of numbers, and both forms end as one text.
 */
import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { fetchJson, recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { rewriteDate } from "korvessa-importer/server/adapters/common/rewrite-date";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { ScholarOneIntegrationSchema } from "korvessa-schema/models/communities/integrations/scholar-one";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";

export const scholarOneSettings = ScholarOneIntegrationSchema.extend(
  schema({ username: String, password: String, siteName: String }),
);

/**
 * How many items a test run gets at most. They are cut off after the whole answer has been
 * fetched.
 */
const TRIAL_SIZE = 5;

/** The sessions or abstracts of a site that have changed in a span of time. */
export async function fetchSessionsOrAbstracts(
  { username, password }: DocumentOf<typeof scholarOneSettings>,
  kind: "session" | "abstract",
  siteName: string,
  from: string,
  to: string,
  isTest: boolean,
): Promise<Fields[]> {
  const answer = await fetchJson({
    url: `${addressOf("scholarOne")}/${kind}s`,
    qs: { site_name: siteName, from_time: from, to_time: to },
    headers: {
      Accept: "application/json",
      Authorization: `Basic ${Buffer.from(`${username}:${password}`).toString("base64")}`,
    },
  });
  // An answer without the expected key is an error, so that it does not pass for a span in which
  // nothing changed.
  if (!isFields(answer) || !Object.hasOwn(answer, kind))
    throw new ImporterError("Unreadable Answer", `ScholarOne has answered without a list of ${kind}s`);
  const items = recordsAt(answer, kind);
  return isTest ? items.slice(0, TRIAL_SIZE) : items;
}

/** Dates and times come as texts, or in numbered parts. */
function written(value: unknown, parts: readonly string[], separator: string): string {
  if (!isFields(value)) return typeof value === "string" ? value : "";
  // Each part has at least two digits, and a missing or unreadable one counts as zero: hour `9`
  // and minute 5 without a second give `09:05:00`.
  return parts.map((part) => String(Number(value[part]) || 0).padStart(2, "0")).join(separator);
}

/**
 * The parts are joined with the year first, so 2 May 2024 is `2024-05-02` before it is rewritten.
 */
export const formatDateObject = (date: unknown): string =>
  rewriteDate(written(date, ["year", "month", "day"], "-"), "MM/DD/YYYY");

/**
 * Adds seconds to a text that has none: `9:30` becomes `9:30:00`, as `$&` stands for the match.
 * Any other text stays as it is.
 */
export const formatTimeObject = (time: unknown): string =>
  written(time, ["hour", "minute", "second"], ":").replace(/^\d{1,2}:\d{2}$/, "$&:00");
