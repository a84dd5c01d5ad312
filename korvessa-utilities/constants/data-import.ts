import { table } from "./table";

/** What an import makes of its rows. Parent sessions come before the sessions that name them. */
export const DATA_MODEL_NAMES = table({
  PEOPLE: "People",
  AGENDA_PARENTS: "Agenda Parents",
  AGENDA: "Agenda",
  PRIVATE_MEETINGS: "Private Meetings",
  ORGANIZATIONS: "Organizations",
  WANT_TO_MEET: "Want To Meet",
  TERMS: "Terms",
});

export const IMPORT_JOB_DATA_SOURCES = table({ FILE_UPLOAD: "FileUpload", DATA_FEED: "DataFeed" });

export const IMPORT_JOB_STATUS = table({
  /** Nobody has said yet which column fills which field. */
  AWAITING_MAPPING: "awaiting-mapping",
  QUEUED: "queued",
  IMPORTING: "importing",
  COMPLETED: "completed",
  ERRORED: "errored",
});
