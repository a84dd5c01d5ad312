/*
 * Lists active campaigns, and fetches the members of one campaign as rows of people. A member
 * arrives with a lead, a contact or both nested in it, and `toRow` flattens them into one row.
 * Where they share a field name, the order of the spreads decides which value stays.
 */
import { data, events, of } from "korvessa-importer/server/adapters/salesforce/tenant";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { get, omit, range } from "korvessa-vendor/lodash";

export const getOrbelintEvents = events(
  () =>
    "SELECT Id, Name, StartDate FROM Campaign WHERE IsDeleted = false AND IsActive = true ORDER BY Name, StartDate DESC",
);

const SOCIAL = ["Facebook__c", "LinkedIn__c", "Twitter__c"];

/**
 * Whatever is not a nested record becomes undefined, so `toRow` can treat a missing relation
 * simply as absent.
 */
const relatedIn = (record: Readonly<Fields>, relation: string): Fields | undefined => {
  const related = record[relation];
  return isFields(related) ? related : undefined;
};

/** A member of a campaign is a lead, a contact, or both: then the contact's fields count, and the lead's id. */
function toRow(record: Readonly<Fields>): Fields {
  const [lead, contact] = [relatedIn(record, "Lead"), relatedIn(record, "Contact")];
  // Later spreads win: a lead titled "Buyer" with a contact titled "Chair" gives "Chair", and a
  // null in the contact replaces the lead's value too. Social links come from the contact alone:
  // null without a contact, an empty list for a contact without links.
  return {
    eventExternalId: record["Id"],
    membershipId: lead?.["Id"] ?? contact?.["Id"],
    socialLinks: contact ? SOCIAL.map((name) => contact[name]).filter(Boolean) : null,
    type: get(lead ?? contact, "attributes.type"),
    ...omit(record, ["Contact", "Lead", "attributes", "Id"]),
    ...omit(lead, ["Id", "attributes"]),
    ...omit(contact, ["Id", ...SOCIAL]),
  };
}

/**
 * The end of `range` is left out, so the numbered custom fields run from 1 to 5. Rows keep the
 * names used by Salesforce, so a lead's `City` and a contact's `MailingCity` stay separate
 * columns.
 */
export const getOrbelintPeople = data(
  {
    from: "CampaignMember",
    select: [
      "Id",
      ...of(
        "Contact",
        "Id",
        "FirstName",
        "LastName",
        "Biography__c",
        "Company_Organization__c",
        "Title",
        "Email",
        "MobilePhone",
        ...SOCIAL,
        "MailingStreet",
        "MailingCity",
        "MailingState",
        "MailingPostalCode",
        "MailingCountry",
        "Application_Hash_Key__c",
        "Hash_Subscriptions__c",
        ...range(1, 6).map((number) => `Korvessa_SF_Custom${number}__c`),
        "Relevant_ORBELINT_Chapter_s__c",
      ),
      ...of(
        "Lead",
        "Id",
        "FirstName",
        "LastName",
        "Company",
        "Title",
        "Email",
        "MobilePhone",
        "Street",
        "City",
        "State",
        "PostalCode",
        "Country",
      ),
    ],
    where: "CampaignId = '{{ eventId }}'",
    orderBy: "Id",
  },
  (records) => records.map(toRow),
);
