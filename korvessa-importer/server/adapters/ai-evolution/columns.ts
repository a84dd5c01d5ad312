import type { withLists } from "korvessa-importer/server/adapters/ai-evolution/api-wrappers/api-utilities";
import { AIEVOLUTION_DATE_TIME_FORMAT } from "korvessa-importer/constants/date-time-formats";
import { rewriteDate } from "korvessa-importer/server/adapters/common/rewrite-date";
import type { Fields } from "korvessa-platform/ejson";
import { mapValues, pick } from "korvessa-vendor/lodash";

export type Session = ReturnType<typeof withLists>;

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
