/*
 * Runs the Microsoft feeds against a test system that plays both the login service and the
 * organization. It accepts only a renewed token and hands out entity sets one row at a time, so an
 * import succeeds only if it refreshes the token, stores the result and follows the links between
 * pages. The tests check the joined records, the single renewal, and the refusal of malformed ids
 * and foreign page addresses.
 */
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { listEvents } from "korvessa-importer/server/adapters/testing/list-events";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { getCollection } from "korvessa-platform/collection/registry";
import { settings as deployment } from "korvessa-platform/settings";
import { decryptAll } from "korvessa-utilities/common/secrets";
import { expect, test } from "vitest";

/**
 * Has the form of a GUID, because commonFetch rejects any other id.
 */
const selectedEvent = "0a1b2c3d-0000-4000-8000-00000000000e";
const settings = { selectedEvent };
/**
 * Builds the annotation that carries the display form of a value beside the value itself.
 */
const shown = (field: string, value: string) => ({
  [`${field}@OData.Community.Display.V1.FormattedValue`]: value,
});

/**
 * The empty company makes the import fall back to the shown parent customer, Engines, while the
 * next contact has a company of its own.
 */
const ada = { firstname: "Ada", company: "", ...shown("_parentcustomerid_value", "Engines") };
const lee = { firstname: "Lee", company: "Acme", ...shown("ams_contacttype", "Speaker") };

/**
 * The keys are the last part of the requested path. Contact c1 attends and speaks, c2 only speaks,
 * which tests the merging of people. Session s1 refers to p1 and p2, one with its points as text
 * and one as a number, while s2 refers to nothing and shows the empty cases.
 */
const ROWS: Readonly<Record<string, readonly object[]>> = {
  ams_events: [{ ams_eventid: selectedEvent, ams_name: "Gala" }],
  ams_pointtypes: [
    { ams_pointtypeid: "p1", ams_points: "1.5" },
    { ams_pointtypeid: "p2", ams_points: 2 },
  ],
  ams_eventsessiontopics: [{ ams_eventsessiontopicid: "t1", ams_name: "Law" }],
  ams_eventsessions: [
    {
      ams_eventsessionid: "s1",
      ams_name: "Opening",
      _ams_pointtypeid1_value: "p1",
      _ams_pointtypeid3_value: "p2",
      _ams_topic_value: "t1",
      ams_Presiderid: { fullname: "Ada" },
      ams_presidertext: ", chair",
      ams_Room: { ams_name: "Hall" },
      ...shown("ams_sessiontype", "Keynote"),
    },
    { ams_eventsessionid: "s2" },
  ],
  ams_eventspeakers: [
    { _ams_eventsessionid_value: "s1", _ams_contactid_value: "c1", ams_contactid: ada },
    { _ams_eventsessionid_value: "s1", _ams_contactid_value: "c2", ams_contactid: lee },
  ],
  ams_eventsessionattendees: [{ _ams_eventsession_value: "s1", _ams_sessionattendee_value: "c1" }],
  ams_eventexhibitors: [{ ams_accountid: { name: "Acme" }, ams_booths: "7" }],
  ams_eventsponsors: [{ ams_SponsorID: { name: "Engines" }, ams_PrimaryContactID: { fullname: "Ada" } }],
  ams_eventattendees: [
    {
      ams_eventattendeeid: "a1",
      _ams_attendeecontactid_value: "c1",
      ams_attendeecontactid: ada,
      ams_registrationstatus: 1,
    },
  ],
};

/** Every entity set comes one row at a time. Each refresh token works once. */
async function startDynamics(nextHost?: string) {
  // The client id and secret are read once, when the constants module loads, so they must be in
  // place before that.
  Object.assign(deployment, { apiKeys: { microsoft: { clientId: "app", clientSecret: "hidden" } } });
  // The one refresh token that is accepted at the moment; it changes from "first" to "second" with
  // the first renewal.
  let refreshToken = "first";
  const system = await startOutsideSystem(({ path, query, headers, body }) => {
    if (path === "/tenant/oauth2/token") {
      const form = new URLSearchParams(body);
      if (form.get("client_id") !== "app" || form.get("client_secret") !== "hidden") throw new Refusal(401);
      // A feed that kept using the refresh token it began with would fail here on a second
      // renewal.
      if (form.get("refresh_token") !== refreshToken) throw new Refusal(400, "Used");
      refreshToken = "second";
      return { access_token: "new", refresh_token: refreshToken, token_type: "Bearer", expires_in: "3600" };
    }
    // Also refuses a request that does not ask for formatted values, so a lost Prefer header shows
    // up as a failure.
    if (headers["authorization"] !== "Bearer new" || !headers["prefer"]?.includes("FormattedValue"))
      throw new Refusal(401);
    const rows = ROWS[path.replace("/api/data/v9.0/", "")] ?? [];
    // The index of the single row on this page; the first request carries none and gets row 0.
    const at = Number(query["at"] ?? 0);
    // With two rows, page 0 links to at=1, and page 1 is the last because 1 + 1 reaches the
    // length.
    const isLast = path.endsWith("ams_events") || at + 1 >= rows.length;
    // A given nextHost makes the links lead away from the system that serves the first page.
    const next = `${nextHost ?? `http://${headers["host"]}`}${path}?at=${at + 1}`;
    return { value: [rows[at]], ...(!isLast && { "@odata.nextLink": next }) };
  }, "microsoftLogin");
  const { communityId } = testEvent();
  const communities = getCollection("communities");
  // The resource is the system's own root, so its pages pass the check of the origin. No access
  // token is stored, which forces a renewal at the first read.
  const microsoftIntegration = { resource: system.root, tenantId: "tenant", refreshToken: "first" };
  communities.update(communityId, { $set: { microsoftIntegration } });
  const community = communities.findOne(communityId) ?? { _id: communityId };
  return { ...system, community };
}

test("sessions come from all pages, with the names of what they refer to; the token is renewed once", async () => {
  const { community, requests } = await startDynamics();
  const { jsonArray } = await fetchFrom("MICROSOFT", "Agenda", { settings, community });
  expect(jsonArray).toMatchObject([
    {
      id: "s1",
      "Session Name": "Opening",
      "CEU Credits": 3.5,
      Room: "Hall",
      Topic: "Law",
      Presider: "Ada, chair",
      "Session Type": "Keynote",
      attendees_ids: "c1",
      speakers_ids: "c1,c2",
    },
    { id: "s2", "CEU Credits": 0, Presider: "", attendees_ids: "", speakers_ids: "" },
  ]);
  // The agenda reads five entity sets over eight pages, yet renews once: the later reads found the
  // stored token.
  expect(requests.filter(({ method }) => method === "POST")).toHaveLength(1);
  // Finds the first page, which carries the filter; the link to the second page has only at.
  const sessions = requests.find(({ path }) => path.endsWith("ams_eventsessions"));
  expect(sessions?.query).toEqual({
    $filter: `_ams_eventid_value eq ${selectedEvent}`,
    $expand: "ams_Presiderid,ams_Venue,ams_Room",
  });
  // Decrypted first, because the connection is not compared in its stored form.
  const stored = getCollection("communities").findOne(community._id)?.microsoftIntegration;
  expect(decryptAll(stored)).toMatchObject({ accessToken: "new", refreshToken: "second" });
});

test("people come once, whether they attend or speak; exhibitors come before sponsors", async () => {
  const { community } = await startDynamics();
  const people = await fetchFrom("MICROSOFT", "People", { settings, community });
  // Ada is in both lists and comes once, with the fields of the attendee row. Fields that are
  // undefined, such as Email, need not be listed, since toEqual passes over them.
  expect(people.jsonArray).toEqual([
    {
      id: "a1",
      membershipId: "c1",
      "First Name": "Ada",
      "Company Name": "Engines",
      "Registration Status": 1,
    },
    { membershipId: "c2", "First Name": "Lee", "Company Name": "Acme", Title: "Speaker" },
  ]);
  // The community object still holds the used refresh token, so this second import works only
  // because the stored connection counts.
  const organizations = await fetchFrom("MICROSOFT", "Organizations", { settings, community });
  // Staff and Email must be spelled out here, because toEqual does tell null from a missing field.
  expect(organizations.jsonArray).toEqual([
    { "Company Name": "Acme", Staff: null, Email: null, Booth: "7", type: "Exhibitor" },
    { "Company Name": "Engines", Staff: "Ada", Email: null, type: "Sponsor" },
  ]);
  expect(await listEvents("MICROSOFT", {}, community)).toEqual([{ id: selectedEvent, name: "Gala" }]);
});

test("an id that would change the query, and a page at another host, fail the import", async () => {
  const { community } = await startDynamics("http://evil.example");
  const read = (given: Readonly<Record<string, string>>) =>
    fetchFrom("MICROSOFT", "Agenda", { settings: given, community });
  // No message is named, which leaves open whether the settings or the reader turns the id down.
  await expect(read({ selectedEvent: "1 or true" })).rejects.toThrow();
  // The first page comes from the right host. The two point types already need a second page,
  // whose link names the other host, and the request is refused before it is sent.
  await expect(read(settings)).rejects.toThrow("Invalid Address");
});
