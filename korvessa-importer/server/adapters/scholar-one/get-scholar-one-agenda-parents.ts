/*
 * Reads the ScholarOne sessions that changed in a span of time and makes an agenda row of each.
 * The span runs from the last date asked for, or from the beginning of 1970, up to the present.
 * `toRecord` gathers what is nested in a session, such as hosts, track owners and details, into
 * flat columns, and the untouched sessions are handed on beside the rows.
 */
import { ESHOW_DATE_TIME_FORMAT } from "korvessa-importer/constants/date-time-formats";
import { recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import {
  fetchSessionsOrAbstracts,
  formatDateObject,
  formatTimeObject,
  scholarOneSettings,
} from "korvessa-importer/server/adapters/scholar-one/get-scholar-one-common";
import type { Fields } from "korvessa-platform/ejson";
import { stripHtmlSimple } from "korvessa-utilities/common/html-text";
import moment from "korvessa-utilities/common/dates";
import { textOf } from "korvessa-utilities/common/operation";
import { get } from "korvessa-vendor/lodash";

const EPOCH = new Date(0);

/**
 * Both ends of the span are written in UTC, so the server's own time zone does not shift them.
 */
const toWindowText = (date: Date | string): string => moment(date).utc().format(ESHOW_DATE_TIME_FORMAT);

/** What all these people have in a field, as texts. */
const valuesOf = (people: readonly Readonly<Fields>[], field: string): string[] =>
  people.flatMap(({ [field]: value }) =>
    typeof value === "string" || typeof value === "number" ? String(value) : [],
  );

function toRecord(session: Readonly<Fields>, ignoreLeftZeros: boolean): Fields {
  const hosts = recordsAt(session, "sessionHosts.sessionHost");
  // Ids may come as numbers or texts and are texts from here on. If left zeros are ignored,
  // `00123` becomes `123`, and an id of zeros alone becomes an empty text.
  const memberIds = valuesOf(hosts, "memberId");
  const date = formatDateObject(session["sessionDate"]);
  // A time without a date, or a date without a time, gives `undefined` instead of half a moment.
  const at = (time: unknown): string | undefined =>
    date && time ? `${date} ${formatTimeObject(time)}` : undefined;
  // The format is one of a list of named details, and the first of that name counts. `Webinar`
  // sets both flags below, `Meeting` only the second, and a missing format neither.
  const format = recordsAt(session, "sessionDetails.sessionDetail").find(
    ({ name }) => name === "Session Format",
  )?.["data"];
  return {
    Id: session["sessId"],
    Hosts: valuesOf(hosts, "email"),
    TrackOwners: valuesOf(recordsAt(session, "sessionTrackOwners.sessionTrackOwner"), "email"),
    "Host Member Ids": ignoreLeftZeros ? memberIds.map((id) => id.replace(/^0+/, "")) : memberIds,
    "Start Time": at(session["sessionStartTime"]),
    "End Time": at(session["sessionEndTime"]),
    Room: get(session, "sessionLocation.room"),
    Body: get(session, "body.section.text"),
    Title: stripHtmlSimple(textOf(session, "title") || textOf(session, "sessionTitle")),
    "Expected Attendance": session["sessionExpectedAttendance"],
    "Session Format": format,
    IsWebinar: format === "Webinar",
    "Enable ZEMOL mode": format === "Webinar" || format === "Meeting",
    Status: session["sessionStatus"],
    Track: session["sessionTrack"],
  };
}

/**
 * The default for `afterDate` applies to `undefined` only, as is the rule for defaults in a
 * pattern.
 */
export const getScholarOneAgendaParents = dataFetcher(
  scholarOneSettings,
  async ({ settings, afterDate = EPOCH, isTest }) => {
    const { siteName, ignoreLeftZeros = false } = settings;
    const [from, to] = [toWindowText(afterDate), toWindowText(new Date())];
    const sessions = await fetchSessionsOrAbstracts(settings, "session", siteName, from, to, isTest);
    return fetched(
      sessions.map((session) => toRecord(session, ignoreLeftZeros)),
      sessions,
    );
  },
);
