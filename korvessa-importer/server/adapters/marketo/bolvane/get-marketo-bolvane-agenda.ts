/*
 * Turns Marketo programs into agenda sessions. The folders named in the settings lead to their
 * programs, and the tokens of each program become the columns of a session. The date, time and
 * type columns are then replaced by startsAt, zemloMode and capacity.
 */
import { MARKETO_DATE_TIME_FORMAT } from "korvessa-importer/constants/date-time-formats";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import {
  getFolders,
  getPrograms,
  getSessions,
} from "korvessa-importer/server/adapters/marketo/bolvane/helpers";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { MarketoIntegrationSchema } from "korvessa-schema/models/communities/integrations/marketo";
import moment from "korvessa-utilities/common/dates";

const MINUTES = 60;
const WEBINAR = "Webinar";
const WEBINAR_CAPACITY = 500;

/** How people write a day. */
const DAYS = [
  moment.ISO_8601,
  "M/D/YYYY",
  "MM/DD/YYYY",
  "M/D/YY",
  "MMMM D, YYYY",
  "MMM D, YYYY",
  "D MMMM YYYY",
  "MMMM D",
  "MMM D",
];

/** Sessions are always of this year, whatever year their date names. */
function startOf(date: unknown, time: unknown): string | null {
  // A time without a digit, such as "TBA", is turned away here, since the lenient parse below
  // could take it for midnight.
  if (typeof date !== "string" || typeof time !== "string" || !/\d/.test(time)) return null;
  // The parse is strict: a text has to fit one of the formats exactly, so "soon" gives null.
  const day = moment.utc(date.trim(), DAYS, true);
  if (!day.isValid()) return null;
  // Months count from 0, so "March 7, 2019" at "9:30 AM" becomes "3/7/" with the current year and
  // then the time. February 29 is no valid day in a common year and ends as null.
  const text = `${day.month() + 1}/${day.date()}/${moment().year()} ${time}`;
  const start = moment.utc(text, MARKETO_DATE_TIME_FORMAT);
  return start.isValid() ? start.format(MARKETO_DATE_TIME_FORMAT) : null;
}

/**
 * The three event columns are taken out of the rest, so they don't appear in the record. If the
 * settings' fields leave out the date or the time, startsAt is null.
 */
const toRecord = ({
  "Event-Date": date,
  "Event-Time": time,
  "Event-Type": type,
  ...session
}: Fields): Fields => ({
  ...session,
  startsAt: startOf(date, time),
  duration: MINUTES,
  zemloMode: type || null,
  "enabled for zemlo": true,
  capacity: type === WEBINAR ? WEBINAR_CAPACITY : null,
});

const idOf = ({ folderId }: Fields): unknown => {
  if (!isFields(folderId)) throw new ImporterError("Unreadable Answer", "A folder has no folderId");
  return folderId["id"];
};

/** The sessions that are kept as programs in the folders of the agenda. */
export const getMarketoBolvaneAgenda = dataFetcher(MarketoIntegrationSchema, async ({ settings, isTest }) => {
  // A folder without a folderId object stops the import, while one whose id is empty is passed
  // over.
  const folderIds = (await getFolders(settings)).map(idOf).filter(Boolean);
  const programs = await getPrograms(settings, folderIds);
  const sessions = await getSessions(
    settings,
    programs.map(({ id }) => id),
    isTest,
  );
  // The rows go along as raw data as they were before toRecord.
  return fetched(sessions.map(toRecord), sessions);
});
