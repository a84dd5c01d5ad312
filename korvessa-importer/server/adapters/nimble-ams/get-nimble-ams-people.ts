import { dataFetcher, fetched, GAPS } from "korvessa-importer/server/adapters/common/data-fetcher";
import {
  getAccessToken,
  getPeople,
  nimbleSettings,
} from "korvessa-importer/server/adapters/nimble-ams/helpers";
import { getDefaultFields } from "korvessa-importer/server/api/methods/data-feeds/helpers";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { omit } from "korvessa-vendor/lodash";

const COLUMNS = [
  "NU__FullName__c",
  "NU__RegistrantEmail__c",
  "NU__Account2__c",
  "NU__PrimaryAffiliation__c",
  "Id",
  "PersonTitle",
  "NU__PersonContact__c",
  "FirstName",
  "LastName",
];

/** What is said of a person's account wins over the registration, and what is said of the person over both. */
function toRecord({ NU__Account2__r: given, ...registration }: Fields): Fields {
  const account = isFields(given) ? given : {};
  const contact = account["NU__PersonContact__r"];
  return {
    ...getDefaultFields(COLUMNS),
    ...omit(registration, "attributes"),
    ...omit(account, "attributes", "Id", "NU__PersonContact__r"),
    ...(isFields(contact) && omit(contact, "attributes", "Id")),
  };
}

export const getNimbleAMSPeople = dataFetcher(nimbleSettings, async ({ settings, afterDate, isTest }) => {
  const token = await getAccessToken(settings);
  const people = await getPeople(settings, token, isTest, afterDate);
  return { ...fetched(people.map(toRecord)), ...GAPS };
});
