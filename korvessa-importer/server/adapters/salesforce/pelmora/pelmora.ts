/*
 * Lists events that end later than `ago("month", ISO)`.
 */
import { ago, events } from "korvessa-importer/server/adapters/salesforce/tenant";

const ISO = "";

export const getPelmoraEvents = events(
  () => `SELECT Id, Name FROM NU__Event__c WHERE NU__EndDate__c > ${ago("month", ISO)}`,
);
