/*
 * Runs the data fetchers of several tenants against simulated records and compares the rows they
 * give. Each case names a tenant, a data model, the records by object and the expected rows. The
 * shared test body connects a new community to that tenant and calls its fetcher directly, without
 * an import job in the database. The helpers above the cases build records with every field that
 * the queries ask for, since the simulated system refuses unknown ones.
 */
import { getIntegrationBySlug } from "korvessa-importer/constants/feed-data-source";
import { connect, startSalesforce } from "korvessa-importer/server/adapters/salesforce/testing";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { expect, test, vi } from "vitest";

/**
 * Gives the named fields as null: they count as known to the simulated system, yet hold no value.
 */
const nothing = (...names: readonly string[]) => Object.fromEntries(names.map((name) => [name, null]));

const EVENT = { Id: "E", Name: "E", IsDeleted: false, Event_Start_Date__c: null };

/**
 * The type doubles as the record's id, while the contact's id is `c` in each record. Two
 * registrations made here thus belong to one person.
 */
const rustavel = (type: string, name: string) => ({
  ...nothing("Headshot__c", "Bio_Company__c", "Status__c", "Account__r"),
  Id: type,
  Event__c: "E",
  Registration_Type__c: type,
  Contact__r: { Id: "c", Full_Name__c: name, Email: "a@b.example" },
});

/**
 * `more` comes last, so a case can blank out the time or a whole relation.
 */
const session = (Id: string, more: object) => ({
  ...nothing("Total_Capacity__c", "Room__c"),
  Id,
  Name: `Session ${Id}`,
  Event__r: { Id: "E" },
  Time__c: "9:00 AM - 10:30 AM",
  Session_Date_Time__c: "2024-05-02",
  FellowAttendees__r: { records: [{ Constituent_Attendee__r: { Id: "f", Contact__r: { Id: "fellow" } } }] },
  Partner_Attendee_Sessions__r: {
    records: [{ Partner_Attendee__r: { Id: "p", Contact__r: { Id: "partner" } } }],
  },
  ...more,
});

/**
 * A missing lead or contact stays null instead of becoming an object with nothing but
 * `attributes`.
 */
const member = (Id: string, lead: Fields | null, contact: Fields | null) => ({
  Id,
  CampaignId: "E",
  Lead: lead && { attributes: { type: "Lead" }, ...lead },
  Contact: contact && { attributes: { type: "Contact" }, ...contact },
});

// Rustavel's two registrations share a contact and give one row, with the first one's name.
// Dunvorra's second session has no time and no fellows, so its times are empty texts and the
// partner alone attends. Orbelint's first member has both a lead and a contact: the id is the
// lead's, the title the contact's, and the empty Twitter field adds no link.
test.each([
  [
    "rustavel",
    "People",
    {
      Event__c: [EVENT],
      Event_Registration__c: [
        rustavel("Complementary Delegate", "Ada King Lovelace"),
        rustavel("Complimentary Delegate", "Bo"),
      ],
    },
    [expect.objectContaining({ firstName: "Ada", lastName: "King Lovelace", ribbons: "Delegate" })],
  ],
  [
    "dunvorra",
    "Agenda",
    {
      Event__c: [EVENT],
      Session__c: [session("1", {}), session("2", { Time__c: null, FellowAttendees__r: null })],
    },
    [
      expect.objectContaining({
        startTime: "2024-05-02T09:00:00.000Z",
        endTime: "2024-05-02T10:30:00.000Z",
        attendees: ["fellow", "partner"],
        meetingRestricted: true,
      }),
      expect.objectContaining({ startTime: "", endTime: "", attendees: ["partner"] }),
    ],
  ],
  [
    "orbelint",
    "People",
    {
      Campaign: [{ ...EVENT, StartDate: null }],
      CampaignMember: [
        member(
          "1",
          { Id: "L", Title: "Lead's" },
          { Id: "C", Title: "Contact's", LinkedIn__c: "in", Twitter__c: "" },
        ),
        member("2", { Id: "L2" }, null),
      ],
    },
    [
      expect.objectContaining({
        membershipId: "L",
        type: "Lead",
        Title: "Contact's",
        socialLinks: ["in"],
      }),
      { eventExternalId: "2", membershipId: "L2", type: "Lead", socialLinks: null, CampaignId: "E" },
    ],
  ],
] as const)("%s: %s", async (tenant, dataModelName, records, rows) => {
  vi.spyOn(console, "error").mockReturnValue(undefined);
  const { communityId } = testEvent();
  await startSalesforce(records);
  await connect(communityId, `salesforce-${tenant}`);
  const fetch = getIntegrationBySlug(`salesforce-${tenant}`)?.dataFetchers[dataModelName];
  // `expect.fail` throws, so `community` is never undefined below.
  const community = getCollection("communities").findOne(communityId) ?? expect.fail();
  const job = { _id: "job", feedInfo: { dataFeedSettings: { eventId: "E" } } };
  // The number and order of rows must match exactly. A row without `objectContaining` may have no
  // further fields, though `toEqual` overlooks undefined ones.
  expect((await fetch?.(job, community, null, {}))?.jsonArray).toEqual(rows);
});
