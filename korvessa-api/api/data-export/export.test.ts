/*
 * Follows exports from end to end: a connected client calls dataExport/create, the jobs started
 * here make the file, its address appears in the job's result, and the file is fetched from a test
 * web server. `download` goes that whole way and returns lines to compare, while `makeFile` keeps
 * the address so that a test can ask for it again after a change. One event serves the whole run,
 * so what a test changes there, such as time zone or export permission, stays for those after it.
 */
import { afterAll, expect, test, vi } from "vitest";
import "korvessa-api/api/data-export/create";
import "korvessa-api/api/statistics/compute";
import { type Role, TestEvent } from "korvessa-api/utils/testing/event";
import { startJobs } from "korvessa-collections/testing/jobs";
import { createLoginToken } from "korvessa-platform/accounts/login-tokens";
import { doubtOwner, keepForOwner } from "korvessa-platform/accounts/owner";
import { getCollection } from "korvessa-platform/collection/registry";
import type { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { startTestWebServer } from "korvessa-platform/web/testing-server";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const event = await TestEvent.start();
const address = await startTestWebServer();
afterAll(() => event.stop());
// Without running jobs no result would appear, and the waits in `download` and `makeFile` would
// run out.
startJobs();

const {
  COMMUNITIES,
  JOBS_RESULTS,
  LEADS,
  MEETINGS,
  NOTES,
  ORGANIZATIONS_TALK_NOW,
  PEOPLE_PROFILES,
  PROFILES_ATTRIBUTES,
  SYSTEM_EVENTS,
  USERS,
} = COLLECTIONS_NAMES;
const { communityId, organizationId, people } = event;
event.change(COMMUNITIES, communityId, { domain: "fair.example" });

/** The lines of the file that somebody gets. */
async function download(role: Role, wanted: object, language = "en-GB"): Promise<readonly string[]> {
  const client = await event.connect(role);
  const argument = { communityId, notificationId: "notification23456", ...wanted };
  const { result: jobId, error } = await client.call("dataExport/create", argument);
  // A refusal comes back as a single line holding the error's code, so tests compare it like a
  // file.
  if (error) return [Object(error).error];
  const results = () => getCollection(JOBS_RESULTS).find({ jobId }).fetch();
  // The expectation throws until the one result is there, which makes waitFor try again; the comma
  // then hands over the rows.
  const [outcome] = await vi.waitFor(() => (expect(results()).toHaveLength(1), results()));
  expect(outcome?.data).toMatchObject({
    notificationId: "notification23456",
    exportName: expect.any(String),
  });
  // Keeps the path alone, because the file is fetched from the test's own web server whatever host
  // the address names.
  const { pathname } = new URL(textOf(outcome?.data, "url") ?? "");
  const file = await (await fetch(address + pathname, { headers: { "Accept-Language": language } })).text();
  // The last line end is cut off so that it does not count as a line. An empty file still gives
  // one empty string.
  return file.trimEnd().split("\r\n");
}

test("a booth's staff exports its leads, all or some; others get none of them", async () => {
  const { personId, profileId, userId } = people.otherMember;
  // These values are awkward for a table on purpose: a leading equals sign, quotes and a comma.
  event.change(PEOPLE_PROFILES, profileId, {
    firstName: "=Ada()",
    lastName: 'the "first"',
    companyName: "Ships, Inc.",
  });
  event.change(USERS, userId, { emails: [{ address: "ada@example.org" }] });
  const lead = { communityId, organizationId, type: "ACTIVE", scannedCount: 2, notes: [{ message: "Buys" }] };
  const selected = [event.store(LEADS, { ...lead, personId })];
  for (let number = 0; number < 30; number++)
    event.store(LEADS, { ...lead, personId: people.member.personId, scannedCount: 0 });
  event.change(PEOPLE_PROFILES, people.member.profileId, {
    firstName: "Hidden",
    membership: { isVisible: false },
  });
  const wanted = { exportType: "LEADS", terms: { organizationId, noStaff: true } };
  const all = await download("staff", wanted);
  // The 32 lines are the titles, the lead of Ada and the 30 of the other person. Those 30 are
  // listed although the person is hidden, but without the first name.
  expect([all.length, all.join().includes("Hidden")]).toEqual([32, false]);
  const [titles, only, ...others] = await download("staff", { ...wanted, selected });
  expect([titles, others]).toEqual([expect.stringContaining("Name,Title,Company,E-mail"), []]);
  // An apostrophe before the equals sign makes a table program take the name as text and not as a
  // formula. Inner quotes are doubled, and the empty place after the name is the missing title.
  expect(only).toContain(`"'=Ada() the ""first""",,"Ships, Inc.",ada@example.org,Lead,,2,`);
  // The language of the download, not of the order, chooses the separator: German gets semicolons,
  // since its numbers use the comma.
  const [, german] = await download("staff", { ...wanted, selected }, "de-DE,de;q=0.9,en;q=0.8");
  expect(german).toContain(`"'=Ada() the ""first""";;"Ships, Inc.";ada@example.org;Lead;;2;`);
  // A member who is not of the booth is not refused, but gets the titles and no leads.
  expect(await download("member", wanted)).toHaveLength(1);
  expect(await download("memberElsewhere", wanted)).toEqual(["permission-denied"]);
  expect(await download("staff", { exportType: "USERS" })).toEqual(["validation-error"]);
});

/** Has a file made, and answers how its address is answered later. */
async function makeFile(client: PlainClient) {
  const { result: jobId } = await client.call("dataExport/create", { communityId, exportType: "NOTES" });
  const results = () => getCollection(JOBS_RESULTS).find({ jobId }).fetch();
  const [outcome] = await vi.waitFor(() => (expect(results()).toHaveLength(1), results()));
  const { pathname } = new URL(textOf(outcome?.data, "url") ?? "");
  // Fetches anew at each call, so one address can be asked before and after a change.
  return { jobId: String(jobId), statusNow: async () => (await fetch(address + pathname)).status };
}

test("the address of a file holds for an hour", async () => {
  const { jobId, statusNow } = await makeFile(await event.connect("member"));
  expect(await statusNow()).toBe(200);
  // 3,700,000 ms are 61 minutes and 40 seconds, just past the hour. The age is counted from the
  // job's createdAt, so moving that back spares the wait.
  event.change("jobs", jobId, { createdAt: new Date(Date.now() - 3_700_000) });
  expect(await statusNow()).toBe(404);
});

test("who has signed up with another's e-mail address gets no file of what waits there for its owner", async () => {
  const { userId } = event.addPerson({});
  const email = "chief@fair.example";
  // With mailedTo the login token counts as one sent to that e-mail address; without it the
  // session says nothing about who owns the address.
  const signIn = async (mailedTo?: string) => {
    const client = await event.connect();
    await client.call("login", { resume: createLoginToken(userId, { mailedTo }).token });
    return client;
  };
  const strangers = await makeFile(await signIn());
  // A doubt alone does not close the file. That happens once something is kept for the owner, and
  // the address given out before then answers 404.
  doubtOwner(userId, email);
  expect(await strangers.statusNow()).toBe(200);
  keepForOwner(userId, email, communityId);
  expect(await strangers.statusNow()).toBe(404);
  // Same user, but signed in by a token mailed to the address in question, so the file is served
  // although the data is still kept.
  const owners = await makeFile(await signIn(email));
  expect(await owners.statusNow()).toBe(200);
});

test("the calls to one booth are exported, also to administrators, who read those of all", async () => {
  const called = { communityId, personId: people.otherMember.personId, responderId: people.staff.personId };
  event.change(PEOPLE_PROFILES, people.staff.profileId, { firstName: "Ann" });
  event.change(COMMUNITIES, communityId, { timeZone: "Asia/Tokyo" });
  const respondedAt = new Date("2030-05-03T18:04:31.079Z");
  // Two calls go to this booth, one answered and one not, and a third to another booth, which the
  // search must leave out.
  event.store(ORGANIZATIONS_TALK_NOW, { ...called, organizationId, respondedAt });
  event.store(ORGANIZATIONS_TALK_NOW, { ...called, organizationId });
  event.store(ORGANIZATIONS_TALK_NOW, { ...called, organizationId: "anotherAnother234" });
  const ofBooth = {
    field: "organizationId",
    fieldKey: "organizationId",
    comparator: "$eq",
    value: organizationId,
  };
  const wanted = { exportType: "TALK_NOW", terms: { searchBy: [ofBooth] } };
  for (const role of ["staff", "administrator"] as const) {
    const lines = await download(role, wanted);
    // Both calls name Ann as responder, yet only the answered one shows her. Tokyo is nine hours
    // ahead of UTC, so 18:04:31 on 3 May becomes 03:04:31 on 4 May.
    const byAnn = lines.filter((line) => line.includes("Ann"));
    // A table program knows the time, which is that of the event.
    expect([lines.length, byAnn]).toEqual([3, [expect.stringContaining(",2030-05-04 03:04:31,")]]);
  }
});

test("members take the list of people along where their community allows it, as they see it", async () => {
  event.openToAll();
  event.change(PEOPLE_PROFILES, people.otherMember.profileId, {
    firstName: "Zoe",
    lastName: "Open",
    membership: { isVisible: true },
  });
  event.change(PEOPLE_PROFILES, people.staff.profileId, {
    firstName: "Shy",
    membership: { isVisible: false },
  });
  const wanted = { exportType: "PEOPLE", terms: { sortBy: [{ field: "lastName", order: 1 }] } };
  // The same request is refused before the community allows it and granted after; administrators
  // do not need the permission.
  expect(await download("member", wanted)).toEqual(["permission-denied"]);
  expect((await download("administrator", wanted)).length).toBeGreaterThan(2);
  event.change(COMMUNITIES, communityId, { isAppExportAllowed: true });
  const list = (await download("member", wanted)).join("\n");
  expect([list.includes("Zoe Open"), list.includes("Shy")]).toEqual([true, false]);
  const attribute = { communityId, collectionName: PEOPLE_PROFILES, type: "Text" };
  event.store(PROFILES_ATTRIBUTES, { ...attribute, name: "pet", label: "Pet", isVisibleAppExport: true });
  // Has no isVisibleAppExport, so neither the title Shoe nor the value 39 may turn up in the file
  // below.
  event.store(PROFILES_ATTRIBUTES, { ...attribute, name: "shoe", label: "Shoe" });
  const text = { ...attribute, name: "about", label: "About", type: "RichText", isVisibleAppExport: true };
  event.store(PROFILES_ATTRIBUTES, text);
  const about = '<p class="paragraph-node">I <b>sail</b></p>';
  event.change(PEOPLE_PROFILES, people.otherMember.profileId, { pet: ["cat", "dog"], shoe: 39, about });
  const byName = { field: "lastName", fieldKey: "lastName", comparator: "$eq", value: "Open" };
  expect(await download("member", { ...wanted, searchBy: [byName] })).toEqual([
    "Name,Title,Company,Pet,About",
    expect.stringMatching(/^Zoe Open,.*,"cat, dog",I sail$/),
  ]);
  // The list leaves out who is blank where it is sorted.
  expect(await download("member", { ...wanted, terms: { excludeBlank: ["pet"] } })).toHaveLength(2);
});

test("notes are the caller's own, of all meetings, or of the private or the public ones", async () => {
  // Makes four notes, two people at two meetings, so that a note of the wrong person would show up
  // as an extra line.
  for (const meeting of [{ name: "Talk" }, { name: "Lunch", isPrivate: true }]) {
    const meetingId = event.store(MEETINGS, { communityId, ...meeting });
    for (const { personId } of [people.member, people.otherMember])
      event.store(NOTES, { communityId, meetingId, personId, notes: `by ${personId}` });
  }
  const [talk, lunch] = ["Talk", "Lunch"].map((name) =>
    expect.stringContaining(`${name},by ${people.member.personId}`),
  );
  // Talk is stored without isPrivate and still has to count as public. The titles are cut off
  // before comparing.
  for (const [terms, notes] of [
    [{}, [talk, lunch]],
    [{ isPrivate: true }, [lunch]],
    [{ isPrivate: false }, [talk]],
  ])
    expect((await download("member", { exportType: "NOTES", terms })).slice(1)).toEqual(notes);
});

test("figures of an event are for its administrators, those of a booth also for its staff", async () => {
  // Noon in UTC is 21:00 in Tokyo, the zone an earlier test has set, so the day is 3 May in both.
  const eventDate = new Date("2030-05-03T12:00:00Z");
  const { personId: personEventId } = people.member;
  for (const days of [0, 0, 2]) {
    const date = new Date(eventDate.getTime() + days * 86_400_000);
    event.store(SYSTEM_EVENTS, {
      communityId,
      organizationId,
      type: "PAGE_VIEW",
      eventDate: date,
      personEventId,
    });
  }
  const period = { startDate: eventDate, endDate: new Date("2030-05-20") };
  const wanted = { exportType: "STATISTICS", terms: { ...period, type: "BOOTH_VISITS" } };
  // Two views by one person on the first day give 1 visitor and 2 visits. The day between is
  // filled with zeros, and the rows end with the last visit although the period runs to 20 May.
  const visits = ["Day,Booth Visitors,Booth Visits", "2030-05-03,1,2", "2030-05-04,0,0", "2030-05-05,1,1"];
  expect(await download("administrator", wanted)).toEqual(visits);
  expect(await download("staff", { ...wanted, terms: { ...wanted.terms, organizationId } })).toEqual(visits);
  // Staff who name no booth ask for the whole event and, like members, get an empty file without
  // titles, not an error.
  for (const role of ["staff", "member"] as const) expect(await download(role, wanted)).toEqual([""]);
});
