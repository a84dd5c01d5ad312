/*
 * Turns each presentation into one session of the agenda, without looking for parents or children.
 * The presentations are read page by page, from shortly before afterDate when one is given, and
 * toRecord renames their fields and joins emails and objectives.
 */
import {
  DATE_TIME_FORMAT,
  services,
} from "korvessa-importer/server/adapters/cadmium/api-wrappers/api-constants";
import {
  getSessionEndDateTime,
  getSessionStartDateTime,
} from "korvessa-importer/server/adapters/cadmium/common/cadmium-date-time-format";
import { paginatedRequest } from "korvessa-importer/server/adapters/cadmium/common/cadmium-paginated-requests";
import {
  apiKeyOf,
  emailsOf,
  keySettings,
  presentersOf,
} from "korvessa-importer/server/adapters/cadmium/common/presentation";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { rewriteDate } from "korvessa-importer/server/adapters/common/rewrite-date";
import type { Fields } from "korvessa-platform/ejson";
import { pick, range } from "korvessa-vendor/lodash";

const AS_SENT = ["PresentationID", "PresentationDate", "PresentationType", "Capacity", "SessionEndTime"];

function toRecord(presentation: Readonly<Fields>): Fields {
  const { PresentationDateTimeStart: start, PresentationDateTimeEnd: end } = presentation;
  // The end of the range is left out, so this reads objectives 1 to 10 in the order of their
  // numbers. Empty ones are filtered out below; if none is left, the list element remains but is
  // empty.
  const objectives = range(1, 11).map((index) => presentation[`LearningObjective${index}`]);
  // Start and end are settled separately. A start of "5/2/2030 2:00:00 PM" becomes "05/02/2030
  // 14:00:00", while a missing end on the same presentation is built from its day and end time.
  return {
    ...pick(presentation, AS_SENT),
    Name: presentation["PresentationTitle"],
    Description: presentation["AbstractText"],
    CEUCredit: presentation["Presentationcehours"],
    CreditType: presentation["CustomPresField1"],
    ACPEUAN: presentation["CustomPresField6"],
    Type: presentation["CustomPresField24"],
    "Speaker Emails": emailsOf(presentersOf(presentation)),
    SessionStartDateTime: start
      ? rewriteDate(start, DATE_TIME_FORMAT)
      : getSessionStartDateTime(presentation),
    SessionEndDateTime: end ? rewriteDate(end, DATE_TIME_FORMAT) : getSessionEndDateTime(presentation),
    LearningObjectives: `<ol>${objectives
      .filter(Boolean)
      .map((objective) => `<li>${String(objective)}</li>`)
      .join("")}</ol>`,
  };
}

export const getCadmiumQuendalAgenda = dataFetcher(keySettings, async ({ settings, afterDate, isTest }) => {
  const presentations = await paginatedRequest(apiKeyOf(settings), isTest, afterDate, services.PRESENTATIONS);
  return fetched(presentations.map(toRecord), presentations);
});
