/*
 * Sends import lines to one channel; the subject writers go through `logImporter`, so
 * `logPeopleImporter("3 rows")` gives `[IMPORTER] [PEOPLE] 3 rows`.
 */
import { debugTo } from "./helpers";
import type { LogLine } from "./helpers";

export const logImporter = debugTo("importer", "[IMPORTER]");

const about =
  (subject: string): LogLine =>
  (message, ...values) =>
    logImporter(`${subject} ${String(message)}`, ...values);

export const logAgendaImporter = about("[AGENDA]");
export const logPeopleImporter = about("[PEOPLE]");
export const logOrganizationsImporter = about("[ORGANIZATIONS]");
