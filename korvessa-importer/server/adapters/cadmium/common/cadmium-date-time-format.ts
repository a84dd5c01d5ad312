/*
 * Joins the day of a presentation with its start or end time and has rewriteDate convert the pair.
 * The two exported functions share momentOf and differ only in the time field they name.
 */
import { CADMIUM_DATE_TIME_FORMAT } from "korvessa-importer/constants/date-time-formats";
import { textIn } from "korvessa-importer/server/adapters/cadmium/common/presentation";
import { rewriteDate } from "korvessa-importer/server/adapters/common/rewrite-date";
import type { Fields } from "korvessa-platform/ejson";

function momentOf(presentation: Readonly<Fields>, timeField: string): unknown {
  const [date, time] = ["PresentationDate", timeField].map((field) => textIn(presentation, field));
  // Day "05/02/2030" and time "15:00:00" are read as "05/02/2030 15:00:00". A missing field comes
  // from textIn as an empty text, so either gap gives undefined.
  return date && time ? rewriteDate(`${date} ${time}`, CADMIUM_DATE_TIME_FORMAT) : undefined;
}

/** When a presentation begins, by its day and its time; nothing when one of them is missing. */
export const getSessionStartDateTime = (presentation: Readonly<Fields>): unknown =>
  momentOf(presentation, "PresentationTimeStart");

export const getSessionEndDateTime = (presentation: Readonly<Fields>): unknown =>
  momentOf(presentation, "PresentationTimeEnd");
