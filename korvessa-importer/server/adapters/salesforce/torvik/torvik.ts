/*
 * Offers one fixed event, whose id comes from the tenant's settings, and reads its attendees. The
 * settings also say which ticket type gets a code of its own. They are read when events or rows
 * are made, so a missing one fails that call and not the loading of the module.
 */
import type { EventFetcher } from "korvessa-importer/server/adapters/common/data-fetcher";
import { data, of, rowsOf, tenantSetting } from "korvessa-importer/server/adapters/salesforce/tenant";
import { get } from "korvessa-vendor/lodash";

/** There is only one, and always the same. */
export const getTorvikEvents: EventFetcher = async () => [
  { eventId: tenantSetting("torvik", "eventId"), eventName: "TORVIK Conference - People" },
];

/**
 * The ticket type of whoever has another ticket than the one in the settings, or none. The setting
 * `ticketCode` is read only once a ticket matches.
 */
const EVERYBODY = "Attendee";

export const getTorvikPeople = data(
  {
    from: "EventApi__Attendee__c",
    select: [
      "Id",
      "EventApi__Preferred_Email__c",
      "EventApi__First_Name__c",
      "EventApi__Last_Name__c",
      ...of("EventApi__Ticket_Type__r", "Id", "Name"),
    ],
    where: "EventApi__Event__c = '{{ eventId }}'",
    orderBy: "Id",
  },
  rowsOf({
    "Event External Id": "Id",
    "First Name": "EventApi__First_Name__c",
    "Last Name": "EventApi__Last_Name__c",
    Email: "EventApi__Preferred_Email__c",
    "Ticket Type": (record) =>
      get(record, "EventApi__Ticket_Type__r.Name") === tenantSetting("torvik", "ticketType")
        ? tenantSetting("torvik", "ticketCode")
        : EVERYBODY,
  }),
);
