import { table } from "./table";

/** What can be exported as a table. */
export const EXPORT_TYPES = table({
  LEADS: { value: "LEADS" },
  NOTES: { value: "NOTES" },
  PEOPLE: { value: "PEOPLE" },
  STATISTICS: { value: "STATISTICS" },
  TALK_NOW: { value: "TALK_NOW" },
});
