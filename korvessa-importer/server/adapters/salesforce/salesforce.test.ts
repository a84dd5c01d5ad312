/*
 * Exercises the Salesforce adapter from sign-in to import and write-back, against the simulated
 * system that `startSalesforce` sets up. The first two tests connect a community, switch on its
 * webhook for one event, change documents and then look at `written`, which holds the changes that
 * reached the other side. The third takes a connection whose refresh token is no longer accepted,
 * and the last checks on its own how `fillQuery` fills a query's placeholders.
 */
import "korvessa-importer/server/webhooks/testing";
import { getIntegrationBySlug } from "korvessa-importer/constants/feed-data-source";
import { fillQuery } from "korvessa-importer/server/adapters/salesforce/salesforce-execute-query";
import { finishConnection } from "korvessa-importer/server/connect/connect";
import { connect, startSalesforce } from "korvessa-importer/server/adapters/salesforce/testing";
import { runImport } from "korvessa-importer/server/import/run-import";
import { outsideWorker } from "korvessa-importer/server/webhooks/testing";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { beforeEach, expect, test, vi } from "vitest";

// Vitest runs this before the imports are evaluated, so the global is there while the modules
// load. The first test expects the host again at the start of `redirect_uri`.
vi.hoisted(() => {
  globalThis.korvessaSettings = { public: { adminHost: "https://a.example" } };
});

const communities = getCollection("communities");

// Silences both console methods before each test, so that messages logged on the way do not fill
// the output.
beforeEach(() => {
  for (const name of ["log", "error"] as const) vi.spyOn(console, name).mockReturnValue(undefined);
});

/**
 * The fields that are null must still be present: the simulated system refuses a query for a field
 * that none of its records has. `more` is spread last and so can override any of them.
 */
const attendee = (Id: string, event: string, more: object = {}) => ({
  Id,
  conference360__Event__c: event,
  conference360__First_Name__c: `First ${Id}`,
  conference360__Last_Name__c: "Last",
  conference360__Title__c: null,
  conference360__Account_Name__c: "Acme",
  conference360__Email__c: `${Id.toLowerCase()}@example.org`,
  conference360__Registration_Status__c: "Paid",
  ZEPHORIN_VIP_Identifier__c: null,
  ZEPHORIN_Registration_Date_Time__c: null,
  ...more,
});

test("an administrator connects once, chooses an event, imports its people; a change here goes back, the import does not", async () => {
  const { communityId } = testEvent();
  // Four of the five people belong to C1 and E belongs to C2, so the event's condition has to
  // leave E out. As answers come two records at a time, the four also need a second page.
  const { written } = await startSalesforce({
    Campaign: [
      { Id: "C2", Name: "beta" },
      { Id: "C1", Name: "Alpha" },
      { Id: "C3", Name: "alpha" },
    ],
    conference360__Attendee__c: ["A", "B", "C", "D", "E"].map((id) => attendee(id, id === "E" ? "C2" : "C1")),
  });
  const { address, answer, finished } = await connect(communityId, "salesforce-zephorin");
  expect(Object.fromEntries(address.searchParams)).toMatchObject({
    client_id: "key",
    redirect_uri: "https://a.example/salesforce-token",
  });
  expect(finished).toMatchObject({ status: 200 });
  // The same answer is sent a second time. Its code would still be accepted by the simulated
  // system, so the 400 shows that an answer completes a connection only once.
  expect(await finishConnection("salesforce", answer)).toMatchObject({ status: 400 });
  const connection = communities.findOne(communityId)?.salesforceIntegration;
  // The events are kept sorted by name without regard to case: beta, Alpha, alpha comes back as
  // Alpha, alpha, beta.
  expect(connection?.eventsList?.map(({ eventName }) => eventName)).toEqual(["Alpha", "alpha", "beta"]);
  // The token is stored in sealed form, not as the plain text `refresh` that the system gave.
  expect(connection?.refreshToken).toMatch(/^sealed:/);

  const $set = {
    "salesforceIntegration.isWebhookEnabled": true,
    "salesforceIntegration.webhookSyncEvent": "C1",
    dataFeedIntegrations: ["salesforce-torvik", "salesforce-zephorin"],
  };
  communities.update(communityId, { $set });
  outsideWorker();
  const importJobId = getCollection("import-jobs").insert({
    communityId,
    dataSource: "DataFeed",
    dataModelName: "People",
    status: "queued",
    feedInfo: {
      name: "f",
      dataSource: "salesforce-zephorin",
      active: true,
      dataFeedSettings: { eventId: "C1" },
    },
    fieldMappings: {
      mappings: { "Event External Id": "membership.externalId", "First Name": "firstName", Email: "email" },
    },
  });
  await runImport(importJobId, { signal: new AbortController().signal });
  expect(getCollection("import-jobs").findOne(importJobId)).toMatchObject({
    status: "completed",
    lastRunSummary: { addedCount: 4, errorCount: 0 },
  });
  // Imported people must not be queued to go back where they came from, or each import would cause
  // a round of writes.
  expect(getCollection("jobs").find({ type: "SYNC_WEBHOOK" }).count()).toBe(0);

  const profiles = getCollection("people-profiles");
  const profile = profiles.findOneByExternalId("B", communityId);
  profiles.update({ _id: profile?._id, communityId }, { $set: { firstName: "Bea" } });
  // The update returns before the change has gone out, so the test has to wait for it.
  await vi.waitFor(() => expect(written).toHaveLength(1));
  // B is both the external id that the import stored and the last part of the path. The email goes
  // along although only the first name was changed.
  expect(written[0]).toMatchObject({
    method: "PATCH",
    path: "/services/data/v26.0/sobjects/conference360__Attendee__c/B",
    conference360__First_Name__c: "Bea",
    conference360__Email__c: "b@example.org",
    conference360__Registration_status__c: "",
  });
});

test("changes of a new meeting make one session there, however many come before it has an id", async () => {
  const { communityId } = testEvent();
  const { written } = await startSalesforce({
    Event__c: [{ Id: "E", Name: "E", Event_Start_Date__c: null, IsDeleted: false }],
  });
  await connect(communityId, "salesforce-dunvorra");
  communities.update(communityId, {
    $set: {
      "salesforceIntegration.isWebhookEnabled": true,
      "salesforceIntegration.webhookSyncEvent": "E",
      dataFeedIntegrations: ["salesforce-dunvorra"],
      timeZone: "Europe/Berlin",
    },
  });
  const meetings = getCollection("meetings");
  const startsAt = new Date("2030-05-02T12:30:00Z");
  const _id = meetings.insert({ communityId, name: "Talk", startsAt, duration: 45 });
  meetings.update({ _id, communityId }, { $set: { name: "The talk" } });
  // The insert and the update are both made before this call, so two changes are waiting while the
  // meeting has no external id. They must end as one POST and one PATCH, not as two sessions.
  outsideWorker();
  await vi.waitFor(() => expect(written).toHaveLength(2));
  const creations = written.filter(({ method }) => method === "POST");
  // 12:30 UTC is 2:30 PM in Berlin in May, two hours ahead, and 45 minutes later it is 3:15 PM.
  // The text therefore depends on the community's `timeZone`.
  expect(creations).toMatchObject([{ Time__c: "2:30 PM - 3:15 PM", Event__c: "E" }]);
  // The simulated system numbers its answers by the writes so far. `new 1` thus shows that the
  // creation came first and that its id was stored on the meeting.
  expect(meetings.findOne(_id)?.externalId).toBe("new 1");
  // The id contains a space, which has to be encoded in the path.
  expect(written[1]).toMatchObject({ method: "PATCH", path: expect.stringMatching(/new%201$/) });
});

test("a connection that has expired there ends here", async () => {
  const { communityId } = testEvent();
  await startSalesforce({ Campaign: [] });
  await connect(communityId, "salesforce-jolbrek");
  // The simulated system accepts `refresh` alone as a refresh token, so this one is answered with
  // `invalid_grant`.
  communities.update(communityId, { $set: { "salesforceIntegration.refreshToken": "gone" } });
  const community = communities.findOne(communityId);
  if (!community) throw new Error("There is no community");
  const fetch = getIntegrationBySlug("salesforce-jolbrek")?.dataFetchers.People;
  // `toContain` looks at the rejected value itself, not at the message of an error.
  await expect(fetch?.({ _id: "j" }, community, null, {})).rejects.toContain("invalid_grant: expired");
  expect(communities.findOne(communityId)?.salesforceIntegration).toBeUndefined();
});

// In turn: a quote and a backslash are escaped while `$&` stays literal, though a replacement text
// would read it as the match; a date becomes a condition one hour earlier, 12:30 giving 11:30; an
// unreadable date adds no condition; and placeholders without a field stay as they are.
test.each([
  [{ eventId: "a'b\\$&" }, String.raw`Id = 'a\'b\\$&' `],
  [
    { eventId: "x", afterDate: "2024-03-10T12:30:00Z" },
    "Id = 'x' AND LastModifiedDate > 2024-03-10T11:30:00Z",
  ],
  [{ eventId: "x", afterDate: "soon" }, "Id = 'x' "],
  [{}, "Id = '{{ eventId }}' {{ afterDate }}"],
])("a query with %j", (fields, text) => {
  // A key that is present but undefined empties its placeholder, whereas an absent key leaves it
  // standing. Rows with an `eventId` therefore get an undefined `afterDate` first, which their own
  // value may replace.
  expect(
    fillQuery("Id = '{{ eventId }}' {{ afterDate }}", {
      ...("eventId" in fields && { afterDate: undefined }),
      ...fields,
    }),
  ).toBe(text);
});
