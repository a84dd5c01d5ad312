/*
 * Lists campaigns and reads the people of a chosen one from its opportunities, by way of each
 * opportunity's primary contact. `FROM_CONTACT` serves twice: its values are selected in the query
 * and its entries become columns of the row, so a field added there needs no second change.
 */
import {
  ago,
  ask,
  dataBy,
  events,
  firstWord,
  of,
  rowsOf,
  wordsOf,
} from "korvessa-importer/server/adapters/salesforce/tenant";
import { get } from "korvessa-vendor/lodash";

export const getSkeltharnEvents = events(
  () => `SELECT Id, Name FROM Campaign WHERE EndDate > ${ago("year")}`,
);

const CONTACT = "npsp__Primary_Contact__r";

const FROM_CONTACT = {
  Title: `${CONTACT}.Title`,
  Email: `${CONTACT}.Email`,
  "Alternate Email": `${CONTACT}.npe01__AlternateEmail__c`,
  "Membership Type": `${CONTACT}.Membership_Type__c`,
  "Membership Involvement": `${CONTACT}.Membership_Involvement__c`,
  Birthdate: `${CONTACT}.Birthdate`,
  Description: `${CONTACT}.Description`,
  Phone: `${CONTACT}.Phone`,
  "Membership Status": `${CONTACT}.Membership_Status__c`,
} as const;

/**
 * Needs `dataBy` because the campaign's name comes from the community's stored events, not from
 * the query. If the event is not among them, the column is left out. The last name is the last
 * word after the first: `Ada King Lovelace` gives `Lovelace`, and `Ada` alone gives no such
 * column.
 */
export const getSkeltharnPeople = dataBy((feed) => {
  const { eventsList = [] } = feed.community.salesforceIntegration ?? {};
  const campaign = eventsList.find(({ eventId }) => eventId === feed.settings.eventId);
  return ask(
    feed,
    {
      from: "Opportunity",
      select: [...of(CONTACT, "Id", "Name"), ...Object.values(FROM_CONTACT)],
      where: "IsDeleted = false AND CampaignId = '{{ eventId }}'",
      orderBy: "Id",
    },
    rowsOf({
      "Event External Id": `${CONTACT}.Id`,
      "Campaign Name": () => campaign?.eventName,
      "First Name": (record) => firstWord(get(record, `${CONTACT}.Name`)),
      "Last Name": (record) =>
        wordsOf(get(record, `${CONTACT}.Name`))
          .slice(1)
          .at(-1),
      ...FROM_CONTACT,
    }),
  );
});
