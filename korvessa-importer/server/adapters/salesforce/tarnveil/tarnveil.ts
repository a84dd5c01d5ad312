/*
 * Lists the events that are not deleted and reads the registrations of a chosen one, with `PEOPLE`
 * giving both the selected fields and the columns made of them.
 */
import { data, events, rowsOf } from "korvessa-importer/server/adapters/salesforce/tenant";

export const getTarnveilEvents = events(() => "SELECT Id, Name FROM Event__c WHERE IsDeleted = false");

const PEOPLE = {
  id: "Id",
  first_name: "First_Name__c",
  last_name: "Last_Name__c",
  email: "Email__c",
  state: "State__c",
  company: "Organization__c",
  title: "Title_Position__c",
} as const;

export const getTarnveilPeople = data(
  { from: "Event_Registration__c", select: Object.values(PEOPLE), where: "Event__c = '{{ eventId }}'" },
  rowsOf(PEOPLE),
);
