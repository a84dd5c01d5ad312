/*
 * Runs the Salesforce sync actions against an imitation of a customer's organisation and checks
 * what they write there. `start` seeds the organisation, connects a community and makes Ann known
 * as contact `003`. It hands back `written`, the list of changes that arrived, which grows through
 * a test, and `document`, which reads her profile. The tests then call an action directly, or
 * remove records and leave the rest to the worker. The test of answers does without `start` and
 * calls `executeSync` itself. `toMatchObject` on the list also checks its length, so a change too
 * many fails.
 */
import { Refusal } from "korvessa-importer/server/adapters/testing/outside-system";
import { connect, startSalesforce } from "korvessa-importer/server/adapters/salesforce/testing";
import { addMemberLabel } from "korvessa-importer/server/webhooks/salesforce/add-member-label/add-member-label";
import {
  syncDUNVORRAMembership,
  syncDUNVORRAMembershipStatus,
} from "korvessa-importer/server/webhooks/salesforce/dunvorra/sync-dunvorra-membership";
import { syncDUNVORRAMeeting } from "korvessa-importer/server/webhooks/salesforce/dunvorra/sync-dunvorra-meeting";
import { executeSync } from "korvessa-importer/server/webhooks/salesforce/salesforce-sync";
import { syncJolbrekPeopleAttended } from "korvessa-importer/server/webhooks/salesforce/jolbrek/sync-jolbrek-people-attended";
import { syncOrbelintUser } from "korvessa-importer/server/webhooks/salesforce/orbelint/sync-orbelint-user";
import { outsideWorker } from "korvessa-importer/server/webhooks/testing";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { randomId } from "korvessa-platform/random";
import { beforeEach, expect, test, vi } from "vitest";

beforeEach(() => {
  for (const name of ["log", "error"] as const) vi.spyOn(console, name).mockReturnValue(undefined);
});

/** A community that is connected to a customer's organisation, with Ann, who is known there by `membership`. */
async function start(connector: string, records: Readonly<Record<string, Fields[]>>, settings: object = {}) {
  const event = testEvent();
  const { communityId } = event;
  // The spread comes last, so a test that brings its own `Campaign` replaces this one instead of
  // adding to it.
  const organisation = { Campaign: [{ Id: "C", Name: "C", StartDate: null }], ...records };
  const { written } = await startSalesforce(organisation);
  await connect(communityId, connector);
  // Dotted keys set single settings and leave the others that `connect` may have stored: `{
  // status: "Attended" }` becomes `salesforceIntegration.status`. The event `C` stands unless a
  // test's settings name another.
  const $set = Object.fromEntries(
    Object.entries({ webhookSyncEvent: "C", ...settings }).map(([name, value]) => [
      `salesforceIntegration.${name}`,
      value,
    ]),
  );
  getCollection("communities").update(communityId, { $set });
  // The same membership goes to the person and to the profile below, because the actions read the
  // outside id from either: `syncOrbelintUser` wants it on both.
  const membership = { externalId: "003", firstRegisteredAt: new Date() };
  const userId = getCollection("users").create({ accountId: randomId(), email: "ann@acme.example" });
  getCollection("people").table.update({ _id: event.ann }, { $set: { membership, userId } });
  const profiles = getCollection("people-profiles").table;
  profiles.update({ personId: event.ann }, { $set: { membership } });
  // A function and not a value, so that a later call shows what an action has changed in the
  // profile. A missing profile fails the test at once.
  const document = () =>
    profiles.find({ selector: { personId: event.ann, communityId } })[0] ?? expect.fail();
  return { event, communityId, written, document };
}

test("a registered member gets the campaign's state there, in that campaign alone", async () => {
  // Both members have Ann's address and the one of campaign `X` comes first, so a search by
  // address alone could pick the wrong one.
  const members = ["X", "C"].map((CampaignId) => ({
    Id: `member of ${CampaignId}`,
    CampaignId,
    Contact: { Email: "ann@acme.example" },
  }));
  const { communityId, document, written } = await start(
    "salesforce-jolbrek",
    { CampaignMember: members },
    { status: "Attended" },
  );
  await syncJolbrekPeopleAttended({ communityId, document: document() });
  // The id holds spaces, which have to arrive percent-encoded in the path.
  const path = expect.stringMatching(/member%20of%20C$/);
  expect(written).toMatchObject([{ method: "PATCH", path, Status: "Attended" }]);
  // Without `firstRegisteredAt` the action throws before it asks Salesforce anything.
  const unregistered = { ...document(), membership: {} };
  await expect(syncJolbrekPeopleAttended({ communityId, document: unregistered })).rejects.toThrow(
    "doesn't register yet",
  );
});

test("a profile field cannot choose another kind of record, and nobody without an id is made anew", async () => {
  // The map says that the kind of record is read from the profile's own field `kind`, which is why
  // the test can change it through the document.
  const { communityId, document, written, event } = await start(
    "salesforce-orbelint",
    {
      Campaign: [{ Id: "C", Name: "C", StartDate: null, IsDeleted: false }],
    },
    { orbelintSyncMap: { type: "kind" } },
  );
  // The mixed case matters: the link is found by comparing in lower case, but must be sent as it
  // was written.
  const profile = { ...document(), firstName: "Ann", links: ["https://www.LinkedIn.com/in/ann"] };
  await syncOrbelintUser({ communityId, document: { ...profile, kind: "Contact" } });
  expect(written).toMatchObject([
    {
      method: "PATCH",
      path: "/services/data/v26.0/sobjects/Contact/003",
      FirstName: "Ann",
      Email: "ann@acme.example",
      LinkedIn__c: "https://www.LinkedIn.com/in/ann",
    },
  ]);
  // The kind becomes a part of the request's path, so one that is neither a lead nor a contact
  // must be refused before anything is sent.
  await expect(
    syncOrbelintUser({ communityId, document: { ...profile, kind: "User/../x" } }),
  ).rejects.toThrow('"Lead"');
  // The profile read above still carries `003`, so this reaches the second check, the one on the
  // stored person.
  getCollection("people").table.update({ _id: event.ann }, { $set: { membership: {} } });
  await expect(syncOrbelintUser({ communityId, document: { ...profile, kind: "Lead" } })).rejects.toThrow(
    "external id",
  );
  // Still the one change from the beginning: neither refusal sent anything.
  expect(written).toHaveLength(1);
});

// Each row gives the status and body of the answer and a part of the expected error; `undefined`
// means that the change succeeds.
test.each([
  ["nothing, with success", 204, "", undefined],
  ["nothing, without success", 503, "", "Received status 503"],
  ["an error", 400, '[{"errorCode":"INVALID_FIELD","message":"no"}]', "INVALID_FIELD"],
  ["something else", 200, "{}", "Unknown option"],
  ["something else, without success", 500, "{}", "Unknown option"],
])("a change that is answered by %s", async (_what, status, body, error) => {
  const event = testEvent();
  // The callback throws instead of accepting the change, which makes the row's status and body the
  // answer to it.
  await startSalesforce({ Campaign: [{ Id: "C", Name: "C", StartDate: null }] }, () => {
    throw new Refusal(status, body);
  });
  await connect(event.communityId, "salesforce-jolbrek");
  const community = getCollection("communities").findOne(event.communityId) ?? expect.fail();
  // The `id` makes this a change to an existing record, so no new id is expected back and success
  // resolves to `undefined`.
  const sync = executeSync({ object: { Status: "x" }, community, apiName: "CampaignMember", id: "1" });
  if (error) await expect(sync).rejects.toThrow(error);
  else expect(await sync).toBeUndefined();
  const removal = executeSync({ community, apiName: "CampaignMember", id: "1", isRemoval: true });
  // A removal goes by the status here: the row with 200 and `{}` fails as an update but passes as
  // a removal, while 400, 500 and 503 fail as both.
  if (status > 299) await expect(removal).rejects.toThrow("removal sync failed");
  else expect(await removal).toBeUndefined();
});

test("members of a company that is an active member get a label", async () => {
  // The chain to follow is the domain `acme.example` of Ann's address, then company `A1`, then
  // that account's status `Active`.
  const { communityId, document } = await start("salesforce-jolbrek", {
    OrderApi__AccountDomain__c: [{ OrderApi__Value__c: "acme.example", OrderApi__Company__c: "A1" }],
    Account: [{ Id: "A1", Activity_Status__c: "Active" }],
  });
  await addMemberLabel({ communityId, document: document() });
  // Works for a single id as for a list. The label itself has to be checked, since
  // `addMemberLabel` may log a failure and still resolve.
  const [labelId] = [document()["labelsIds"]].flat();
  expect(getCollection("labels").findOne(String(labelId))?.name).toBe("Member");
});

test("who joins a session, comes and leaves is noted with the attendee there", async () => {
  // Kept in a variable because the test adds a record later. `other` ties another attendee to the
  // same session and must not be taken for Ann's place.
  const participations: Fields[] = [{ Id: "other", Partner_Attendee__c: "P0", Session__c: "S1" }];
  const { communityId, event, written } = await start("salesforce-dunvorra", {
    Event__c: [{ Id: "C", Name: "C", Event_Start_Date__c: null, IsDeleted: false }],
    Partner_Attendee__c: [{ Id: "P1", Event__c: "C", Contact__r: { Id: "003" } }],
    Constituent_Attendees__c: [],
    Partner_Attendee_Session__c: participations,
  });
  // The meeting has no `externalId` at first, as if its session had not been made at Salesforce
  // yet.
  const meetingId = getCollection("meetings").insert({ communityId, name: "Talk" });
  const membership = { _id: "m", communityId, meetingId, personId: event.ann };
  const join = () => syncDUNVORRAMembership({ communityId, document: membership });
  // Who has left meanwhile is not noted; a session that is not there yet has the job tried again.
  await join();
  // The first `join` ended quietly because no such membership was stored. Now that it is, the same
  // call gets as far as the missing session and throws.
  getCollection("meetings-memberships").table.insert(membership);
  await expect(join()).rejects.toThrow("does not know the session");
  await expect(syncDUNVORRAMembershipStatus({ communityId, document: membership })).rejects.toThrow(
    "does not know the session",
  );
  expect(written).toEqual([]);
  // With the session's id in place, the call that failed before goes through unchanged.
  getCollection("meetings").table.update({ _id: meetingId }, { $set: { externalId: "S1" } });
  await join();
  expect(written).toMatchObject([{ method: "POST", Partner_Attendee__c: "P1", Session__c: "S1" }]);
  // From here on the query for `P1` and `S1` has a record to find, and its id is the one that the
  // removal below must name.
  participations.push({ Id: "tie", Partner_Attendee__c: "P1", Session__c: "S1" });
  const checkedInAt = new Date("2030-05-02T12:30:00Z");
  await syncDUNVORRAMembershipStatus({ communityId, document: { ...membership, checkedInAt } });
  // Who has joined again before their leaving was told stays.
  await syncDUNVORRAMembership({ communityId, removedItems: [membership] });
  // The POST and the PATCH. The removal added nothing, since the membership is still stored.
  expect(written).toHaveLength(2);
  getCollection("meetings-memberships").table.remove(membership);
  await syncDUNVORRAMembership({ communityId, removedItems: [membership] });
  // None of the three calls that follow may write: the meeting is private, then not stored at all,
  // and then the private one is joined.
  const lunch = { communityId, name: "Lunch", isPrivate: true };
  const lunchId = getCollection("meetings").insert(lunch);
  await syncDUNVORRAMeeting({ communityId, document: { ...lunch, _id: lunchId } });
  await syncDUNVORRAMeeting({ communityId, document: { communityId, name: "Removed since", _id: "gone" } });
  await syncDUNVORRAMembership({ communityId, document: { ...membership, meetingId: lunchId } });
  // The first entry, the POST, was checked above. Exactly two more may follow, which also covers
  // the calls about the lunch and the missing meeting.
  expect(written.slice(1)).toMatchObject([
    { method: "PATCH", Status__c: "Attended", Check_in_Timestamp__c: "2030-05-02T12:30:00.000Z" },
    { method: "DELETE", path: "/services/data/v26.0/sobjects/Partner_Attendee_Session__c/tie" },
  ]);
});

test("whoever is taken out of the event loses their places there, also those in sessions that are gone since", async () => {
  const { communityId, event, written } = await start(
    "salesforce-dunvorra",
    {
      Event__c: [{ Id: "C", Name: "C", Event_Start_Date__c: null, IsDeleted: false }],
      Partner_Attendee__c: [{ Id: "P1", Event__c: "C", Contact__r: { Id: "003" } }],
      Partner_Attendee_Session__c: [{ Id: "tie", Partner_Attendee__c: "P1", Session__c: "S1" }],
    },
    { isWebhookEnabled: true },
  );
  const meetingId = getCollection("meetings").insert({ communityId, name: "Talk", externalId: "S1" });
  getCollection("meetings-memberships").table.insert({
    ...{ _id: randomId(), communityId, meetingId, personId: event.ann },
  });
  const dataFeedIntegrations = ["salesforce-dunvorra"];
  getCollection("communities").table.update({ _id: communityId }, { $set: { dataFeedIntegrations } });
  // These removals go through the collections and not their tables, and the test calls no action
  // itself: the deletion has to come from the work that they leave behind.
  getCollection("people-profiles").remove({ personId: event.ann, communityId });
  getCollection("meetings").remove({ _id: meetingId, communityId });
  // Started only now, so that profile and meeting are both gone when the work is done and their
  // outside ids can't be read from them any more.
  outsideWorker();
  const path = expect.stringMatching(/Partner_Attendee_Session__c\/tie$/);
  // The worker runs in the background, so the list is polled until the one deletion has arrived.
  await vi.waitFor(() => expect(written).toMatchObject([{ method: "DELETE", path }]));
});
