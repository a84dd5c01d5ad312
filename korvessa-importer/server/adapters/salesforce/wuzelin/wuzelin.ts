/*
 * Lists the campaigns that end later than a year ago.
 */
import { ago, events } from "korvessa-importer/server/adapters/salesforce/tenant";

export const getSalesforceWUZELINEvents = events(
  () => `SELECT Id, Name FROM Campaign WHERE EndDate > ${ago("year")}`,
);
