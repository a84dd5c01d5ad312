import type { withLists } from "korvessa-importer/server/adapters/ai-evolution/api-wrappers/api-utilities";
import { AIEVOLUTION_DATE_TIME_FORMAT } from "korvessa-importer/constants/date-time-formats";
import type { Fields } from "korvessa-platform/ejson";
import moment, { type Moment } from "korvessa-utilities/common/dates";
import { mapValues, pick } from "korvessa-vendor/lodash";

export type Session = ReturnType<typeof withLists>;

const FORMATS = [moment.ISO_8601, "YYYY-MM-DD HH:mm:ss", "MM/DD/YYYY HH:mm:ss", "MM/DD/YYYY hh:mm A"];

/** A date in another form. What is no date stays as it came, so that the import can say so. */
export function rewriteDate(value: unknown, format: string, timeZone?: string): unknown {
  if (typeof value !== "string" || value === "") return value ?? null;
  const date: Moment = timeZone ? moment.tz(value, FORMATS, timeZone) : moment.parseZone(value, FORMATS);
  return date.isValid() ? date.format(format) : value;
}

const joined = (records: readonly Fields[], field: string): string | null =>
  records.length > 0 ? records.map((record) => record[field]).join(",") : null;

/** What sessions and their presentations have alike. */
export const sessionColumns = (session: Session, timeZone: string | undefined): Fields => {
  const { code, title, speakers } = session;
  return {
    ...mapValues(pick(session, "startson", "endson", "insertedon", "updatedon"), (date) =>
      rewriteDate(date, AIEVOLUTION_DATE_TIME_FORMAT, timeZone),
    ),
    speakerIds: joined(speakers, "id"),
    speakerEmails: joined(speakers, "email"),
    "title description": code ? [code, title].join(" - ") : title,
  };
};
