import { services } from "korvessa-importer/server/adapters/ai-evolution/api-wrappers/api-constants";
import {
  aiEvolutionSettings,
  getData,
  getModifiedOnAfterDate,
} from "korvessa-importer/server/adapters/ai-evolution/api-wrappers/api-utilities";
import { rewriteDate } from "korvessa-importer/server/adapters/common/rewrite-date";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import type { Fields } from "korvessa-platform/ejson";
import { omit } from "korvessa-vendor/lodash";

const LEFT_OUT = [
  "assignedOn",
  "itineraryid",
  "company1",
  "company2",
  "title1",
  "title2",
  "role",
  "roleLabel",
  "role1",
  "role2",
  "email1",
  "email2",
  "sortOrder",
  "address1",
  "address2",
  "address3",
  "groupNumber",
  "registrationTypeID",
];

const IN_EVERY_RECORD = [
  "confirmedFlag",
  "city",
  "stateProvince",
  "country",
  "postalCode",
  "phone1",
  "phone2",
  "fax",
  "website",
  "licenseNumber",
  "registrationNumber",
  "registrationType",
  "specialty",
  "sourceKey",
  "demographics",
  "orders",
  "schedule",
];

const DATE_FORMAT = "MM/DD/YYYY HH:mm:ss";
const LETTERS = "abcdefghijklmnopqrstuvwxyz";

function toRecord(attendee: Fields): Fields {
  const has = (field: string): boolean =>
    !["", null, undefined].some((nothing) => attendee[field] === nothing);
  const first = (...fields: string[]): unknown => attendee[fields.find(has) ?? ""] ?? null;
  const roles = [
    ["role", "roleLabel"],
    ["role1", "role2"],
  ].find((pair) => pair.some(has));
  return {
    ...omit(attendee, LEFT_OUT),
    ...Object.fromEntries(IN_EVERY_RECORD.map((field) => [field, first(field)])),
    insertedon: rewriteDate(attendee["insertedon"], DATE_FORMAT),
    updatedon: rewriteDate(attendee["updatedon"], DATE_FORMAT),
    company: first("company", "company1", "company2"),
    title: first("title", "title1", "title2"),
    roles: roles?.map((field) => attendee[field]).join(",") ?? "",
    email: first("email", "email1", "email2"),
    address: first("address1"),
  };
}

/** The service gives attendees by the first letters of their last names. A trial takes those of the first that has any. */
export const getAiEvolutionPeople = dataFetcher(
  aiEvolutionSettings,
  async ({ settings, afterDate, isTest }) => {
    const modifiedOnAfter = getModifiedOnAfterDate(isTest, afterDate);
    const raw: Fields[] = [];
    const attendees: Fields[] = [];
    for (const letter of LETTERS) {
      if (isTest && attendees.length > 0) break;
      const { rawData, jsonArray } = await getData(settings, services.ATTENDEES, "rst.attendees.attendee", {
        modifiedOnAfter,
        lastNameInitialStart: letter,
        lastNameInitialEnd: letter,
      });
      raw.push(...rawData);
      attendees.push(...jsonArray);
    }
    return fetched(attendees.map(toRecord), raw);
  },
);
