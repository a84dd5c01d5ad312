/*
 * Lists active, undeleted campaigns that start no earlier than `ago("month")`.
 */
import { ago, events } from "korvessa-importer/server/adapters/salesforce/tenant";

export const getCradlenEvents = events(
  () =>
    `SELECT Id, Name, StartDate FROM Campaign WHERE StartDate >= ${ago("month")} AND IsDeleted = false AND IsActive = true`,
);
