/*
 * Lists the events that another adapter finds, and fetches the active badges of the chosen one.
 */
import type { EventFetcher } from "korvessa-importer/server/adapters/common/data-fetcher";
import { data, rowsOf } from "korvessa-importer/server/adapters/salesforce/tenant";
import { getValtriskEvents } from "korvessa-importer/server/adapters/salesforce/valtrisk/valtrisk";

/** Badges name their event by its name. */
export const getHesperilEvents: EventFetcher = async (connection) =>
  (await getValtriskEvents(connection)).map(({ eventName }) => ({ eventId: eventName, eventName }));

const PEOPLE = {
  id: "Id",
  attendeeCode: "Attendee_Code__c",
  firstName: "NU__FirstName__c",
  lastName: "HESPERIL_Badge_Last_Name__c",
  email: "HESPERIL_Badge_Email__c",
  company: "Self_Identified_Company__c",
  status: "NU__Status__c",
} as const;

/**
 * The `eventId` filled in here is the name of an event, since that is what the list above hands
 * out. Events with the same name cannot be told apart, and their badges come together.
 */
export const getHesperilPeople = data(
  {
    from: "NU__EventBadge__c",
    select: [...Object.values(PEOPLE), "NU__Event__c"],
    where: "NU__Event__c = '{{ eventId }}' AND NU__Status__c = 'Active'",
  },
  rowsOf(PEOPLE),
);
