/*
 * Lists recent and coming events, and reads the registrations and presentations of a chosen one.
 * Both readers pass a query and a set of columns to `data`. A column is either the path of a field
 * or a function that joins several fields into one value, and those fields have to be selected
 * separately.
 */
import {
  ago,
  data,
  events,
  firstWord,
  of,
  otherWords,
  rowsOf,
} from "korvessa-importer/server/adapters/salesforce/tenant";
import type { Fields } from "korvessa-platform/ejson";
import { encode } from "korvessa-vendor/html-entities";
import { get, toString } from "korvessa-vendor/lodash";

/** The system keeps the local time as if it were that of Greenwich. */
const LOCAL = "YYYY-MM-DD[T]HH:mm:ss[Z]";

/**
 * The T and Z of the format are literal, so nothing is converted to UTC: at 14:30 local time on 2
 * May the limit is 2 April, `T14:30:00Z`.
 */
export const getValtriskEvents = events(
  () =>
    `SELECT Id, Name FROM NU__Event__c WHERE IsDeleted = false AND NU__StartDate__c > ${ago("month", LOCAL)}`,
);

export const getValtriskPeople = data(
  {
    from: "NU__Registration2__c",
    select: [
      "Id",
      "NU__Status__c",
      ...of("NU__Account2__r", "Id", "Name", "PersonEmail", "PersonTitle", "Phone"),
      "NU__Account2__r.NU__PrimaryAffiliation__r.Name",
    ],
    where: "IsDeleted = false AND NU__Event2__c = '{{ eventId }}'",
    orderBy: "Id",
  },
  rowsOf({
    id: "Id",
    // The account has one field for the whole name: `Ada King Lovelace` gives `Ada` and `King
    // Lovelace`.
    firstName: (record) => firstWord(get(record, "NU__Account2__r.Name")),
    // Without a second word this is an empty text, which stays in the row, whereas a missing first
    // name is dropped from it.
    lastName: (record) => otherWords(get(record, "NU__Account2__r.Name")),
    email: "NU__Account2__r.PersonEmail",
    title: "NU__Account2__r.PersonTitle",
    phone: "NU__Account2__r.Phone",
    primaryAffiliation: "NU__Account2__r.NU__PrimaryAffiliation__r.Name",
    status: "NU__Status__c",
  }),
);

/**
 * Each of these lists is selected in full and then merged into one column, in the order given
 * here.
 */
const INTERESTS = ["CommercialInterest1__c", "CommercialInterest2__c", "CommercialInterest3__c"];
const TOPICS = ["PrimaryTopic__c", "SecondaryTopic__c"];
const PRESENTERS = ["OtherPresenter1Email__c", "OtherPresenter2Email__c"];
const OBJECTIVES = ["LearningObjectives1__c", "LearningObjectives2__c", "LearningObjectives3__c"];

/**
 * Null, missing and empty fields become an empty text and drop out, so `A`, null, `B` gives `A`,
 * `B`. A zero stays, as the text `0`.
 */
const given = (record: Readonly<Fields>, fields: readonly string[]): string[] =>
  fields.flatMap((field) => toString(record[field]) || []);

/** As the editor of rich text stores it. */
const toList = (items: readonly string[]): string =>
  `<ul class="unordered-list-node">${items
    .map(
      (item) =>
        `<li class="list-item-node normal-paragraph-node" style="text-align:left" data-paragraph-subtype="normal">${encode(item)}</li>`,
    )
    .join("")}</ul>`;

/**
 * The fields that are taken over unchanged. The values go into the query and the entries into the
 * row.
 */
const FIELDS = {
  id: "Id",
  presentationNumber: "PresentationNumber__c",
  eventCode: "EventCode__c",
  name: "Name",
  title: "Title__c",
  abstract: "Abstract__c",
  permissionToBeRecorded: "Permissiontoberecorded__c",
  startTime: "StartTime__c",
  endTime: "EndTime__c",
  format: "Format__c",
  duration: "Time__c",
  skillLevel: "SkillLevel__c",
  status: "Status__c",
  description: "Summary__c",
} as const;

export const getValtriskAgenda = data(
  {
    from: "Presentation__c",
    select: [
      ...Object.values(FIELDS),
      ...INTERESTS,
      ...TOPICS,
      "Submitter__r.Id",
      ...PRESENTERS,
      ...OBJECTIVES,
    ],
    where: "Event__r.Id = '{{ eventId }}'",
  },
  rowsOf({
    ...FIELDS,
    // Gives an empty text if no interest is filled in, so the column is in every row.
    commercialInterest: (record) => given(record, INTERESTS).join(","),
    // The column expects a list, and `undefined` leaves it out of the row if there is no
    // submitter.
    speakersIds: (record) => {
      const id: unknown = get(record, "Submitter__r.Id");
      return id ? [id] : undefined;
    },
    coPresentersEmails: (record) => given(record, PRESENTERS),
    // The items are encoded because they are put into HTML: `A & B` must not be read as markup.
    // Without objectives the result is a list element with no items, not an absent column.
    learningObjectives: (record) => toList(given(record, OBJECTIVES)),
    track: (record) => given(record, TOPICS).join(","),
  }),
);
