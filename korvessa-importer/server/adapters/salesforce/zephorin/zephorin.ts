/*
 * Lists all campaigns and reads the attendees of a chosen one, ordered by their id. `PEOPLE` gives
 * both the selected fields and the columns.
 */
import { data, events, rowsOf } from "korvessa-importer/server/adapters/salesforce/tenant";

export const getZephorinEvents = events(() => "SELECT Id, Name FROM Campaign");

const PEOPLE = {
  "Event External Id": "Id",
  "First Name": "conference360__First_Name__c",
  "Last Name": "conference360__Last_Name__c",
  Email: "conference360__Email__c",
  Company: "conference360__Account_Name__c",
  "Registration Status": "conference360__Registration_Status__c",
  "VIP Identifier": "ZEPHORIN_VIP_Identifier__c",
  "Registration Date": "ZEPHORIN_Registration_Date_Time__c",
  Title: "conference360__Title__c",
} as const;

/**
 * The event's field is selected besides those of `PEOPLE`, but has no column and so does not
 * appear in the rows.
 */
export const getSalesforceZephorinPeople = data(
  {
    from: "conference360__Attendee__c",
    select: ["conference360__Event__c", ...Object.values(PEOPLE)],
    where: "conference360__Event__c = '{{ eventId }}'",
    orderBy: "Id",
  },
  rowsOf(PEOPLE),
);
