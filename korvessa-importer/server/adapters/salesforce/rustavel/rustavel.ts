/*
 * Lists undeleted events, and fetches the registrations of one event as people. `RIBBONS` decides
 * both who is kept and which ribbon a row gets, so a new type of registration must be added there
 * before its people come in. First and last names are both taken from the contact's full name.
 */
import {
  data,
  events,
  firstWord,
  of,
  otherWords,
  rowsOf,
} from "korvessa-importer/server/adapters/salesforce/tenant";
import { get } from "korvessa-vendor/lodash";

export const getRustavelEvents = events(() => "SELECT Id, Name FROM Event__c WHERE IsDeleted = false");

/** Who comes, by the type of registration. All others stay away. */
const RIBBONS = new Map<unknown, string>([
  ["Complementary Delegate", "Delegate"],
  ["Paid Delegate", "Delegate"],
  ["Analyst", "Thought Leader"],
  ["Keynote", "Speaker"],
  ["Thought Leader", "Thought Leader"],
  ["Sponsor Attendee", "Sponsor"],
]);

const toRows = rowsOf({
  eventExternalId: "Id",
  membershipId: "Contact__r.Id",
  firstName: (record) => firstWord(get(record, "Contact__r.Full_Name__c")),
  lastName: (record) => otherWords(get(record, "Contact__r.Full_Name__c")),
  email: "Contact__r.Email",
  title: "Contact__r.Title",
  company: "Account__r.Name",
  photo: "Headshot__c",
  bioCompany: "Bio_Company__c",
  status: "Status__c",
  ribbons: ({ Registration_Type__c: type }) => RIBBONS.get(type),
});

/**
 * Records are filtered after they are fetched, so each one that reaches `toRows` has a ribbon.
 * Types must match exactly: "paid delegate" in small letters would be dropped.
 */
export const getRustavelPeople = data(
  {
    from: "Event_Registration__c",
    select: [
      "Id",
      "Headshot__c",
      "Bio_Company__c",
      "Status__c",
      "Registration_Type__c",
      ...of("Contact__r", "Id", "Full_Name__c", "Title", "Email"),
      "Account__r.Name",
    ],
    where: "Event__c = '{{ eventId }}'",
  },
  (records) => toRows(records.filter(({ Registration_Type__c: type }) => RIBBONS.has(type))),
);
