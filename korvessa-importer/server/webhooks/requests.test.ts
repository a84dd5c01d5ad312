/*
 * Runs the webhook actions against a local outside system that records each request and answers as
 * the test tells it. Most tests put one connection into a community through start, call the action
 * with a membership or a profile, and compare the recorded requests or the console's lines.
 * Addresses are directed to that system through its name, the public settings or the connection
 * itself. The cases dwell on what differs between systems: how errors are told, how ids are
 * escaped, when a token is renewed and which failures are thrown.
 */
import {
  BreakOff,
  Refusal,
  startOutsideSystem,
} from "korvessa-importer/server/adapters/testing/outside-system";
import { syncEloquaMeetingAttendance } from "korvessa-importer/server/webhooks/eloqua/sync-eloqua-meeting-attendance";
import { syncJifflenowUser } from "korvessa-importer/server/webhooks/jifflenow/sync-jifflenow-user";
import { syncMarketoBolvaneMeetingAttendance } from "korvessa-importer/server/webhooks/marketo/sync-marketo-bolvane-meeting-attendance";
import { syncOn24People } from "korvessa-importer/server/webhooks/on24/sync-on24-people";
import { updateYourMembershipPersonProfile } from "korvessa-importer/server/webhooks/yourmembership/update-yourmembership-person-profile";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { randomId } from "korvessa-platform/random";
import { settings } from "korvessa-platform/settings";
import { expect, test, vi } from "vitest";

/** Ann, who is at a talk, in a community with these connections. */
function start(connections: Fields) {
  // Connections are set as top-level fields of the community, where connectionOf finds them by
  // name. The returned membership holds just the ids that the lookups in records.ts read; the
  // profile serves the actions that take a profile as their document.
  const { communityId, ann } = testEvent();
  getCollection("communities").update(communityId, { $set: connections });
  const userId = getCollection("users").create({ accountId: randomId(), email: "ann@example.org" });
  // The ampersand in the id is there for the XML test, where it has to be escaped.
  getCollection("people").table.update({ _id: ann }, { $set: { userId, membership: { externalId: "M&1" } } });
  const profiles = getCollection("people-profiles").table;
  profiles.update({ personId: ann }, { $set: { firstName: "Ann", title: "Pilot" } });
  // The slash in the external id would split a URL path if it were not encoded.
  const meetingId = getCollection("meetings").insert({ communityId, name: "Talk", externalId: "7/8" });
  const [profile] = profiles.find({ selector: { personId: ann, communityId } });
  // Keeps the output quiet and lets the Marketo test read what was logged.
  for (const name of ["log", "error"] as const) vi.spyOn(console, name).mockReturnValue(undefined);
  return {
    communityId,
    profile: profile ?? expect.fail(),
    membership: { communityId, meetingId, personId: ann },
  };
}

test("Eloqua hears who was where", async () => {
  // The answer to /id reads the base from the settings at request time, because root is known only
  // once the system has started.
  const { root, requests } = await startOutsideSystem(
    ({ path }) => (path === "/id" ? { urls: { base: settings.public["eloquaBase"] } } : { id: 1 }),
    "eloqua",
  );
  Object.assign(settings.public, { eloquaBase: root });
  const eloquaIntegration = { siteName: "s", username: "u", password: "p", partnerReference: "r" };
  const { communityId, membership } = start({ eloquaIntegration });
  await syncEloquaMeetingAttendance({ communityId, document: membership });
  // The first request is the lookup of the base address, so the post is the second.
  expect(requests[1]).toMatchObject({ method: "POST", path: "/api/REST/1.0/data/customObject/63" });
  expect(JSON.parse(requests[1]?.body ?? "")).toEqual({
    type: "CustomObjectData",
    fieldValues: [
      { id: "1041", value: "Talk" },
      { id: "1078", value: "ann@example.org" },
    ],
  });
});

test("Marketo tells its errors with the status of a success", async () => {
  // One answer for each of the three calls below: a success, a failure with a message, and a body
  // that says nothing. Requests for a token are answered separately and use none of them up.
  const answers = [{ success: true }, { success: false, errors: [{ message: "No such lead" }] }, {}];
  const { root } = await startOutsideSystem(({ path }) =>
    path.startsWith("/identity") ? { access_token: "t", expires_in: 3600 } : answers.shift(),
  );
  const connection = { clientId: "c", clientSecret: "s", restEndpoint: root };
  const { communityId, membership, profile } = start({
    marketoBolvaneIntegration: { ...connection, identityEndpoint: `${root}/identity` },
  });
  // outsideIdsOf looks for the lead's id in the profile, whereas start gives one to the person.
  getCollection("people-profiles").table.update(
    { _id: profile._id },
    { $set: { membership: { externalId: "A" } } },
  );
  const said = (how: "log" | "error") => vi.mocked(console[how]).mock.calls.map((words) => words.join(" "));
  // One after the other, so that each call takes its answer in order.
  for (let time = 0; time < 3; time++)
    await syncMarketoBolvaneMeetingAttendance({ communityId, document: membership });
  expect(said("log").filter((line) => line.includes("attendee successful"))).toHaveLength(1);
  // The refusal is logged with Marketo's own message. The empty body has no message to show, but
  // must still count as a failure and not as a success.
  expect(said("error")).toEqual([
    expect.stringContaining("No such lead"),
    expect.stringContaining("Error to create or update the attendee"),
  ]);
});

test("ON24 gets a registrant, whatever ids stand in the path", async () => {
  const { requests } = await startOutsideSystem(() => ({}), "on24");
  const on24Integration = { clientId: "c?", accessTokenKey: "k", accessTokenSecret: "s" };
  const { communityId, membership } = start({ on24Integration });
  await syncOn24People({ communityId, document: membership });
  // Node gives header names in lower case, hence accesstokenkey. The profile has no company, which
  // is sent as an empty field and not left out.
  expect(requests).toMatchObject([
    {
      path: "/v2/client/c%3F/event/7%2F8/registrant",
      headers: { accesstokenkey: "k", accesstokensecret: "s" },
      body: "email=ann%40example.org&firstname=Ann&lastname=Test&jobtitle=Pilot&company=",
    },
  ]);
});

// The last column tells whether the action must throw, which is what makes the job fail. Only the
// 400 is swallowed, since asking again would not change it.
test.each([
  ["is busy", new Refusal(503), true],
  ["takes no more requests", new Refusal(429), true],
  ["is out of order", new Refusal(500), true],
  ["is not reached by its gateway", new Refusal(502), true],
  ["breaks off", new BreakOff(), true],
  ["refuses them", new Refusal(400), false],
])(
  "whoever joins a webinar while its system %s is told of again, if that helps",
  async (_, failure, isRepeated) => {
    await startOutsideSystem(() => {
      throw failure;
    }, "on24");
    const { communityId, membership } = start({ on24Integration: { clientId: "c" } });
    const told = syncOn24People({ communityId, document: membership });
    // In the other case the promise itself is awaited, so the test fails if the action throws
    // after all.
    await (isRepeated ? expect(told).rejects.toThrow() : told);
  },
);

test("Jifflenow's credentials are renewed once they have ended, and kept; a company is a host's name or nothing", async () => {
  const { root, requests } = await startOutsideSystem(({ path }) =>
    path === "/token" ? { access_token: "new", expires_in: 3600 } : { ok: true },
  );
  // ORGANIZATION is where the company's system name goes, so "acme" shows up as the first part of
  // the path.
  const addresses = { jifflenowToken: `${root}/token`, jifflenow: `${root}/ORGANIZATION` };
  Object.assign(settings.public, { addresses });
  // Created at 1 and lasting 9 seconds, this token ended at second 10 of the epoch, so the first
  // call has to renew it.
  const jifflenowIntegration = {
    companySystemName: "acme",
    eventSystemName: "e 1",
    accessToken: "old",
    createdAt: "1",
    expiresIn: "9",
  };
  const { communityId, profile } = start({ jifflenowIntegration });
  for (let time = 0; time < 2; time++) await syncJifflenowUser({ communityId, document: profile });
  // Two calls make three requests: one for the token and two for users. A second request for a
  // token would mean that the first was not kept.
  expect(requests.map(({ path }) => path)).toEqual([
    "/token",
    ...Array(2).fill("/acme/api/adapter/e%201/users"),
  ]);
  // Request 2 belongs to the second call, which reads the settings afresh, so its token must have
  // come from the community.
  expect(requests[2]?.headers["authorization"]).toBe("Bearer new");
  expect(JSON.parse(requests[2]?.body ?? "").api_params.users).toMatchObject([
    { email: "ann@example.org", id: profile._id },
  ]);
  // A dot and a slash cannot be part of a single host label, so this name must be rejected and not
  // built into an address.
  getCollection("communities").update(communityId, {
    $set: { "jifflenowIntegration.companySystemName": "a.b/c" },
  });
  await expect(syncJifflenowUser({ communityId, document: profile })).rejects.toThrow("Invalid Address");
});

test("YourMembership's profile follows the sync map, for the member whom the person is", async () => {
  // An error code of 0 with an empty result is what this test gives as success.
  const answer =
    "<YourMembership_Response><ErrCode>0</ErrCode><Sa.People.Profile.Update></Sa.People.Profile.Update></YourMembership_Response>";
  const { requests } = await startOutsideSystem(() => answer, "yourmembership");
  // Maps the outside field names to those of the profile; the e-mail address was put on the user
  // by start, not on the profile.
  const yourMembershipSyncMap = { FirstName: "firstName", EmailAddr: "email" };
  const { communityId, profile } = start({
    yourmembershipIntegration: { apiKey: "k", saPasscode: "s", yourMembershipSyncMap },
  });
  await updateYourMembershipPersonProfile({ communityId, document: profile });
  // The id is the person's external id, with its ampersand escaped for XML.
  expect(requests[0]?.body).toMatch(
    /^<YourMembership>.*<Call Method="Sa.People.Profile.Update"><ID>M&amp;1<\/ID>/,
  );
  expect(requests[0]?.body).toContain("<FirstName>Ann</FirstName>");
  expect(requests[0]?.body).toContain("<EmailAddr>ann@example.org</EmailAddr>");
});
