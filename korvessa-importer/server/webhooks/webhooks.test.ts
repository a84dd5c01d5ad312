/*
 * Follows changes from the write, or from a job made by hand, through the queue to a pretended
 * outside system, and checks what arrives there. Most tests build an event with startEvent, start
 * the worker and then act as the member. They wait by polling the jobs or the recorded requests,
 * since the work happens in the background. Retries are not waited for: the tests move the time of
 * waiting jobs to now.
 */
import "imports/api/methods";
import { sleep } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { outsideWorker } from "korvessa-importer/server/webhooks/testing";
import "korvessa-api/api/check-in/methods/register-check-in";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { jobHandlers } from "korvessa-platform/jobs/handlers";
import { settings } from "korvessa-platform/settings";
import { expect, onTestFinished, test, vi } from "vitest";

/**
 * Takes the name of the integration as the job stores it, such as MARKETO_BOLVANE, and not the key
 * "marketo-bolvane" that the community lists.
 */
const jobsOf = (integration: string) =>
  getCollection("jobs").find({ "data.integration": integration }).fetch();

/** An event that tells these systems, with a member who is known there and a session that is, too. */
async function startEvent(connections: object, keys: readonly string[]) {
  const event = await TestEvent.start();
  onTestFinished(() => event.stop());
  event.openToAll();
  const { communityId, people } = event;
  // An integration is told only when its key is in dataFeedIntegrations and its connection has
  // isWebhookEnabled set to true, so a test has to give both.
  event.change("communities", communityId, {
    ...connections,
    dataFeedIntegrations: keys,
    timeZone: "America/New_York",
  });
  event.change("users", people.member.userId, { emails: [{ address: "ada@example.org" }] });
  // Profile and person get different outside ids, so that a request shows which of the two it was
  // built from: Marketo is sent A-1, YourMembership M-1.
  event.change("people-profiles", people.member.profileId, { membership: { externalId: "A-1" } });
  event.change("people", people.member.personId, { membership: { externalId: "M-1" } });
  // The values are chosen to be recognised later: the ampersand must arrive escaped in XML, 1.5 as
  // the credit earned and "S 1" as the event's id.
  const meetingId = event.store("meetings", {
    communityId,
    name: "Tides & more",
    externalId: "S 1",
    ceuCredit: 1.5,
    startsAt: new Date(),
  });
  const { personId } = people.member;
  event.store("meetings-memberships", { communityId, meetingId, personId });
  return { event, meetingId, member: await event.connect("member"), communityId };
}

const on = { isWebhookEnabled: true };
const aventriIntegration = {
  ...on,
  accountId: "a",
  accountKey: "k",
  eventId: "e",
  loginDateQuestionId: "date",
  loginTimeQuestionId: "time",
};

// One check-in, four integrations, four outcomes: Marketo Bolvane is told, YourMembership fails
// until its tries are used up, Marketo Fennarok fails for good at once, and Eloqua, which is
// switched off, gets no job.
test("a check-in reaches who wants to hear of it; failures are tried three more times, fatal ones are not", async () => {
  const marketo = await startOutsideSystem(({ path }) =>
    path.endsWith("/token") ? { access_token: "t", expires_in: 3600 } : { success: true },
  );
  // The answer cannot be read as XML, so each call fails in a way that is worth another try.
  const members = await startOutsideSystem(() => "no XML", "yourmembership");
  const { meetingId, member, communityId } = await startEvent(
    {
      marketoBolvaneIntegration: {
        ...on,
        clientId: "c",
        clientSecret: "s",
        restEndpoint: `${marketo.root}/rest`,
        identityEndpoint: `${marketo.root}/identity`,
      },
      marketoFennarokIntegration: on,
      yourmembershipIntegration: { ...on, apiKey: "key", saPasscode: "pass" },
      eloquaIntegration: { isWebhookEnabled: false },
    },
    ["eloqua", "marketo-bolvane", "marketo-fennarok", "yourmembership"],
  );
  for (const name of ["log", "error"] as const) vi.spyOn(console, name).mockReturnValue(undefined);
  outsideWorker();
  expect(await member.call("checkIn/checkIn#register", { meetingId, communityId })).toMatchObject({
    result: { isFastScan: true },
  });
  // The first request fetches the access token, the second carries the check-in.
  await vi.waitFor(() => expect(marketo.requests).toHaveLength(2));
  expect(marketo.requests[1]).toMatchObject({
    method: "POST",
    path: "/rest/v1/customobjects/agenda_c.json",
    headers: { authorization: "Bearer t" },
  });
  expect(JSON.parse(marketo.requests[1]?.body ?? "")).toEqual({
    action: "createOrUpdate",
    dedupeBy: "dedupeFields",
    input: [{ eventID: "S 1", leadID: "A-1", showNoShow: true }],
  });

  // The update has to be inside the polled function: after each failure the job waits anew, for
  // 10, 20 and then 40 minutes, and each poll cuts short the wait it finds.
  await vi.waitFor(() => {
    getCollection("jobs").update({ status: "waiting" }, { $set: { after: new Date() } }, { multi: true });
    expect(jobsOf("YOURMEMBERSHIP")).toMatchObject([{ status: "failed", retried: 3 }]);
  });
  // The first try and three more.
  expect(members.requests).toHaveLength(4);
  expect(members.requests[0]?.body).toContain(
    '<Call Method="Sa.Members.Certifications.JournalEntry.Create"><ID>M-1</ID><CEUsEarned>1.5</CEUsEarned>',
  );
  expect(members.requests[0]?.body).toContain("<Description>Tides &amp; more</Description>");
  // This connection has nothing but its switch, no credentials or endpoints. That failure is
  // fatal, so the job is not retried.
  expect(jobsOf("MARKETO_FENNAROK")).toMatchObject([{ status: "failed", retried: 0 }]);
  expect(jobsOf("ELOQUA")).toEqual([]);
});

test("a check-in reaches a system that was away also when the member has left the event by then", async () => {
  // Used up by writes only, since token requests return before the shift: the first write is
  // refused, the second accepted.
  const answers = [503, 200];
  const { root, requests } = await startOutsideSystem(({ path }) => {
    if (path.endsWith("/token")) return { access_token: "t", expires_in: 3600 };
    if (answers.shift() === 503) throw new Refusal(503);
    return { success: true };
  });
  const marketoBolvaneIntegration = {
    ...{ ...on, clientId: "c", clientSecret: "s" },
    ...{ restEndpoint: root, identityEndpoint: `${root}/identity` },
  };
  const { meetingId, member, communityId, event } = await startEvent({ marketoBolvaneIntegration }, [
    "marketo-bolvane",
  ]);
  for (const name of ["log", "error"] as const) vi.spyOn(console, name).mockReturnValue(undefined);
  outsideWorker();
  await member.call("checkIn/checkIn#register", { meetingId, communityId });
  // The first try must have failed before the profile goes; otherwise the test would not show that
  // a retry can do without it.
  await vi.waitFor(() => expect(jobsOf("MARKETO_BOLVANE")).toMatchObject([{ status: "waiting" }]));
  // The retry still sends leadID A-1, because the outside ids were put into the job when it was
  // queued, while the profile was there.
  getCollection("people-profiles").remove({ _id: event.people.member.profileId, communityId });
  getCollection("jobs").update({ status: "waiting" }, { $set: { after: new Date() } }, { multi: true });
  await vi.waitFor(() => expect(jobsOf("MARKETO_BOLVANE")).toMatchObject([{ status: "completed" }]));
  // Both prepared answers are gone, so the write was refused once and then made again.
  expect(answers).toEqual([]);
  const { input } = JSON.parse(requests.at(-1)?.body ?? "{}");
  expect(input).toEqual([{ eventID: "S 1", leadID: "A-1", showNoShow: true }]);
});

test("a first sign-in is written into the registration, by the event's clocks, unless it says so already", async () => {
  // The registration has an answer to another question and none to the two about the sign-in, so
  // there is something to write.
  const responses = { 1: { fieldname: "food", response: ["nuts", "figs"] } };
  const { requests } = await startOutsideSystem(({ path }) => {
    if (path.endsWith("authorize.json")) return { accesstoken: "t" };
    return path.endsWith("getAttendee.json") ? { responses } : {};
  }, "aventri");
  const { member, communityId, event } = await startEvent({ aventriIntegration }, ["aventri"]);
  vi.spyOn(console, "error").mockReturnValue(undefined);
  outsideWorker();
  // Called twice on purpose: the second call must not lead to a second job, which the last line of
  // the test checks.
  await member.call("person.firstSignedInAt", { communityId });
  await member.call("person.firstSignedInAt", { communityId });
  // One request to authorize, one to read the attendee, one to write the responses.
  await vi.waitFor(() => expect(requests).toHaveLength(3));
  const [profile] = getCollection("people-profiles").table.find({
    selector: { _id: event.people.member.profileId },
  });
  const first: Date = Object(profile?.["membership"]).firstSignedInAt;
  // The Swedish format puts an ISO-like date before the time, as in "2024-05-01 09:30:00", so
  // splitting at the space gives the two texts that are expected, in New York time.
  const there = first.toLocaleString("sv-SE", { timeZone: "America/New_York" }).split(" ");
  expect(requests[2]).toMatchObject({ method: "PUT", path: "/api/v2/ereg/updateAttendeeInfoResponses.json" });
  // Spreading the parameters gives decoded pairs in the order sent. The comparison is exact, so
  // sending the food answer along would fail it.
  expect([...new URLSearchParams(requests[2]?.body)]).toEqual([
    ["accesstoken", "t"],
    ["attendeeid", "A-1"],
    ["responses[0][questionid]", "date"],
    ["responses[0][response]", there[0]],
    ["responses[1][questionid]", "time"],
    ["responses[1][response]", there[1]],
  ]);
  expect(jobsOf("AVENTRI")).toHaveLength(1);
});

test("a change that could not be told at once, or is long on its way, does not take the place of a newer one", async () => {
  // Holds the first names that were accepted, in order of arrival; a refused request adds nothing.
  const names: string[] = [];
  const answers = [503, 200, 200];
  const { root } = await startOutsideSystem(({ body }) => {
    const status = answers.shift();
    if (status === 503) throw new Refusal(status);
    names.push(JSON.parse(body).api_params.users[0].first_name);
    return { ok: true };
  });
  Object.assign(settings.public, { addresses: { jifflenow: `${root}/ORGANIZATION` } });
  // In seconds, as text. With expiresIn at 3600 the token has an hour left.
  const createdAt = String(Math.floor(Date.now() / 1000));
  const credentials = { accessToken: "t", createdAt, expiresIn: "3600" };
  const { event, communityId } = await startEvent(
    { jifflenowIntegration: { ...on, ...credentials, companySystemName: "acme", eventSystemName: "e" } },
    ["jifflenow-users"],
  );
  vi.spyOn(console, "error").mockReturnValue(undefined);
  outsideWorker();
  const profiles = getCollection("people-profiles");
  const selector = { _id: event.people.member.profileId, communityId };
  const statuses = () => jobsOf("JIFFLENOW_USERS").map(({ status }) => status);
  profiles.update(selector, { $set: { firstName: "Old" } }, { communityId });
  // Waiting for this state makes sure that the refusal was spent on "Old" before the next write is
  // made.
  await vi.waitFor(() => expect(statuses()).toEqual(["waiting"]));
  profiles.update(selector, { $set: { firstName: "New" } }, { communityId });
  await vi.waitFor(() => expect(names).toEqual(["New"]));
  getCollection("jobs").update({ status: "waiting" }, { $set: { after: new Date() } }, { multi: true });
  // The retried job was queued for "Old" but sends "New": a job tells of the profile as it is when
  // it runs, so a late retry cannot bring back an older value.
  await vi.waitFor(() => expect(names).toEqual(["New", "New"]));

  // Taken before the spy is set, so that the delayed call reaches the real fetch and not the spy
  // again.
  const { fetch } = globalThis;
  // Delays one request by 100 ms; later ones go through the spy to the real fetch at once. Without
  // an order between jobs, the later change could overtake the first.
  const fetched = vi.spyOn(globalThis, "fetch").mockImplementationOnce(async (...request) => {
    await sleep(100);
    return fetch(...request);
  });
  onTestFinished(() => fetched.mockRestore());
  for (const firstName of ["Slow", "Newest"])
    profiles.update(selector, { $set: { firstName } }, { communityId });
  await vi.waitFor(() => expect(names).toHaveLength(4));
  // Only the last name is checked, since that is the one the outside system keeps.
  expect(names[3]).toBe("Newest");
});

test("who leaves a session and joins it again is told of one after the other", async () => {
  vi.spyOn(console, "error").mockReturnValue(undefined);
  const connectorName = "salesforce-dunvorra";
  const salesforceIntegration = { connectorName, refreshToken: "r", webhookSyncEvent: "e" };
  // With no keys listed, the event's own writes queue nothing, and the two jobs made below are the
  // only ones.
  const { event, communityId } = await startEvent({ salesforceIntegration }, []);
  // The set holds the requests under way, and counts notes its size as each one starts.
  const [open, counts] = [new Set<object>(), new Array<number>()];
  const fetched = vi.spyOn(globalThis, "fetch").mockImplementation(async () => {
    const request = {};
    // The new request is included, so one at a time gives 1 and 1, while two that overlap would
    // give 1 and 2.
    counts.push(open.add(request).size);
    await sleep(100);
    open.delete(request);
    throw new Error("Away");
  });
  onTestFinished(() => fetched.mockRestore());
  outsideWorker();
  const meetingId = event.store("meetings", { communityId, name: "Again" });
  const { personId } = event.people.member;
  // Two memberships with different ids but the same person and session, as after leaving and
  // joining again. The jobs must keep their order although they are about different documents.
  const [left, joined] = ["left", "joined"].map((_id) => ({ _id, communityId, meetingId, personId }));
  const data = { communityId, integration: "SALESFORCE_DUNVORRA", collectionName: "meetings-memberships" };
  const jobs = getCollection("jobs");
  jobs.create("SYNC_WEBHOOK", { ...data, hookActionType: "AFTER_REMOVE", removedItems: [left] });
  jobs.create("SYNC_WEBHOOK", { ...data, hookActionType: "AFTER_INSERT", document: joined });
  await vi.waitFor(() => expect(counts).toEqual([1, 1]));
});

test("a system that leaves many changes unanswered is told of the others later", async () => {
  const { communityId } = await startEvent({ aventriIntegration }, ["aventri"]);
  // A promise that never settles stands for a system that takes requests and stays silent.
  const fetched = vi.spyOn(globalThis, "fetch").mockReturnValue(new Promise(() => {}));
  // Set before the first job, so that time limits started by the jobs run on the fake clock. Only
  // these two functions are replaced; Date stays real.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  const data = { communityId, integration: "AVENTRI", collectionName: "people-profiles" };
  // Calls the handler directly, without a worker, so that the test gets the promise of each job
  // and can see it fail.
  const tell = (_id: string) => {
    const job = getCollection("jobs").newJobInstance("SYNC_WEBHOOK", { ...data, document: { _id } });
    job.save();
    return jobHandlers.get("SYNC_WEBHOOK")?.(job);
  };
  // Sixty different documents, none awaited, because their requests get no answer.
  for (let time = 0; time < 60; time++) void tell(`${time}`);
  // All sixty requests are out at the same time: changes to different profiles do not wait for
  // each other.
  await vi.waitFor(() => expect(fetched).toHaveBeenCalledTimes(60));
  vi.advanceTimersByTime(10_000);
  // After ten seconds without an answer to the sixty, the next job is turned away with an error.
  await expect(tell("60")).rejects.toThrow("does not answer");
});
