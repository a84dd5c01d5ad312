/*
 * Runs openExampleEvent against a test server and follows one store through its life: empty
 * outside development, filled, closed, opened again, and closed once more beside an event of
 * somebody's own. The tests share that server, its store and the flag in "here", which stands in
 * for the environment, so their order matters: the first needs the store still empty, and later
 * ones go on from what earlier ones have left. Signing in goes through a real protocol client,
 * with the address and password read from the lines that the function answers. The last test
 * starts a server of its own to begin again with an empty store.
 */
import { beforeAll, expect, test, vi } from "vitest";
import { openExampleEvent } from "imports/startup/server/example-event/example-event";
import findScopeByHost from "korvessa-api/utils/publications/scope/helpers/connection/strategies/host";
import "korvessa-collections/collections";
import "korvessa-communication/server/setup/communication";
import "korvessa-platform/accounts/login";
import { hashPassword } from "korvessa-platform/accounts/passwords";
import { storePassword } from "korvessa-platform/accounts/users";
import { getCollection } from "korvessa-platform/collection/registry";
import { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { startTestServer, type TestServer } from "korvessa-platform/protocol/testing/test-server";
import type * as environments from "korvessa-utilities/constants/environments";
import { forcedScope } from "korvessa-utilities/lib/scope/client-scope";

/**
 * Vitest lifts this block above the static imports, so the global settings are in place before the
 * modules below are evaluated. Set in an ordinary statement, they would come too late for any
 * module that reads them while it loads.
 */
const here = await vi.hoisted(async () => {
  // A dynamic import is needed here, because the bindings of the static ones aren't ready yet when
  // a hoisted block runs.
  const { exampleHosts } = await import("imports/startup/server/example-event/example-hosts");
  const hosts = { appHost: "http://localhost:3000", adminHost: "http://localhost:3001" };
  globalThis.korvessaSettings = {
    public: { environment: "development", isApp: true, ...hosts, domainStrategy: exampleHosts(hosts) },
  };
  // This object stays the same for the whole run and the tests change its property, which is how
  // they move between development and elsewhere without loading a module again.
  return { isDevelopment: true };
});

// The real exports are spread first and one of them is then replaced, so the other environment
// helpers keep their behaviour.
vi.mock("korvessa-utilities/constants/environments", async (original) => ({
  ...(await original<typeof environments>()),
  // The flag is read at each call. A value taken once in the factory would leave later changes in
  // the tests without effect.
  isDevelopment: () => here.isDevelopment,
}));

let server: TestServer;

// One server serves the tests of the file. The function returned at the end is what Vitest runs as
// the clean-up once they are over.
beforeAll(async () => {
  // Silences warnings for the run, so they don't drown the test output.
  vi.spyOn(console, "warn").mockReturnValue(undefined);
  server = await startTestServer();
  return () => server.stop();
});

/** Signs in as a developer would who has read the lines. */
async function signIn(email: string, password: string): Promise<unknown> {
  // A new connection for each attempt, so that an earlier sign-in on the same client can't
  // influence the result.
  const client = await PlainClient.open(server.http);
  // A refused login comes back as a value and isn't thrown. The caller therefore sees undefined
  // for success and the error object for a refusal.
  const { error } = await client.call("login", { user: { email }, password });
  client.close();
  return error;
}

/**
 * Takes the first run of characters without spaces that has an @ inside, which drops the role and
 * the padding before it. A line without one gives an empty string, and the sign-in then fails
 * instead of this helper.
 */
const addressOf = (line: string): string => /\S+@\S+/.exec(line)?.[0] ?? "";
/**
 * Takes what stands between the first and the last double quote, as the pattern is greedy. That is
 * right for the opening line, which quotes the password alone; a second quoted word in it would be
 * swallowed too.
 */
const passwordIn = (line = ""): string => /"(.*)"/.exec(line)?.[1] ?? "";

// This has to run first, since the hint about create-event is answered only while accounts,
// communities and users are all empty.
test("elsewhere than in development nothing is written", async () => {
  here.isDevelopment = false;
  expect(await openExampleEvent()).toEqual([expect.stringContaining("create-event")]);
  // With no example event in the store, closing returns at once, and the branch that writes one
  // isn't reached outside development.
  expect(getCollection("communities").find({}).count()).toBe(0);
});

test("an empty store gets an event, once, that answers at every address and lets its people in", async () => {
  here.isDevelopment = true;
  const [intro, ...lines] = await openExampleEvent();
  // The second call finds the event open and finished, so it goes straight on to describing the
  // sign-ins and has to answer the same lines.
  expect(await openExampleEvent()).toEqual([intro, ...lines]);
  // Counted after both calls, so a second call that wrote its events again would show here as a
  // higher number.
  expect(getCollection("communities").find({}).count()).toBe(2);
  expect(getCollection("pages").findOne({ systemPageType: "ORGANIZATIONS" })).toBeDefined();
  // What an invitation asks for is seen by who is invited.
  const attributeId = getCollection("profiles-attributes").findOne({ name: "bringAlong" })?._id;
  const details = { communityId: forcedScope.communityId, widgetType: "MeetingDetails" };
  expect(attributeId).toBeDefined();
  // Looks for meeting details in the event that show anything other than the "bringAlong"
  // attribute. The check that the id is defined comes first, because comparing with undefined
  // would make the zero meaningless.
  expect(
    getCollection("widgetConfigs")
      .find({ ...details, attributeId: { $ne: attributeId } })
      .count(),
  ).toBe(0);
  // Nobody builds further pages and labels.
  expect(
    getCollection("jobs")
      .find({ type: /^CREATE_/ })
      .count(),
  ).toBe(0);

  // Covers a name with a port, a number in the network, a name below localhost and a bare machine
  // name. The host is put beside the result so that a failure tells which one it was.
  for (const host of ["localhost:4100", "192.168.1.7:3000", "harbour.localhost:3000", "my-machine"])
    expect([host, findScopeByHost({ httpHeaders: { host } })]).toEqual([host, forcedScope]);

  // Without this bound the loop below would also pass when no sign-in lines came back at all.
  expect(lines.length).toBeGreaterThanOrEqual(3);
  // The one password from the opening line must work for each address. Pairing the line with the
  // result names the account when a login is refused.
  for (const line of lines)
    expect([line, await signIn(addressOf(line), passwordIn(intro))]).toEqual([line, undefined]);

  const meetings = getCollection("meetings").find({ communityId: forcedScope.communityId }).fetch();
  // Keeps the meetings with a waiting list and turns each into seats left and people waiting. A
  // meeting for 10 with 13 memberships would give -3, so a negative number means more memberships
  // than seats. A missing capacity or count is taken as 0.
  const seats = meetings
    .filter(({ enabledForWaitList }) => enabledForWaitList)
    .map(({ capacity = 0, membershipsCount = 0, waitListCount }) => [
      capacity - membershipsCount,
      waitListCount,
    ]);
  // One such meeting has a single free seat and nobody waiting; the other is over its capacity by
  // three, with as many on the waiting list. Both sides of the limit can thus be seen in the
  // example.
  expect(seats).toEqual([
    [1, 0],
    [-3, 3],
  ]);
  // Matches documents that aren't marked as samples, so a count of zero means that everything in
  // the collections below carries the mark.
  const isSample = { isSample: { $ne: true } };
  for (const name of ["meetings", "people-profiles", "users", "organizations"] as const)
    expect([name, getCollection(name).find(isSample).count()]).toEqual([name, 0]);
});

test("a store that leaves development keeps nobody's known password, and gets it back on return", async () => {
  const [intro, line = ""] = await openExampleEvent();
  here.isDevelopment = false;
  // The event is in the store by now, so this call closes it: it gets a disabledAt date, and its
  // users lose their stored login services and their sessions.
  await openExampleEvent();
  expect(await signIn(addressOf(line), passwordIn(intro))).toMatchObject({ error: "login-failed" });
  // An empty scope means that the host leads to no event any more, although its documents are
  // still in the store.
  expect(findScopeByHost({ httpHeaders: { host: "harbour.localhost" } })).toEqual({});
  here.isDevelopment = true;
  // Finding the event closed, this call takes disabledAt away and stores the known password again
  // for the listed sign-ins; it doesn't write the event anew.
  await openExampleEvent();
  expect(await signIn(addressOf(line), passwordIn(intro))).toBeUndefined();
});

// Starts with the example open, as the test before has left it. Were it still closed, closing
// would return early and the selection of events and users would go untested.
test("an event that somebody has made beside the example stays open, and its members can sign in", async () => {
  const { accountId } = forcedScope;
  const own = { accountId, email: "ingrid@example.com" };
  const [communities, users] = [getCollection("communities"), getCollection("users")];
  // It lies in the example's own account, which is the hard case: closing by account alone would
  // shut this event too.
  const communityId = communities.insert({ accountId, name: "Ours", slug: "ours" }, { sampleData: false });
  // The profile ties the user to the new event. Closing finds members through profiles and people,
  // and spares those it finds there unless they are among the known sign-ins.
  const { userId } = users.findOrCreatePersonProfile({ ...own, communityId });
  storePassword(userId, await hashPassword("long and secret"));

  here.isDevelopment = false;
  await openExampleEvent();
  expect(findScopeByHost({ httpHeaders: { host: "ours.localhost" } })).toMatchObject({ communityId });
  expect(findScopeByHost({ httpHeaders: { host: "harbour.localhost" } })).toEqual({});
  expect(await signIn(own.email, "long and secret")).toBeUndefined();
  // The known sign-ins lose their password in any case, even when other events share the account.
  expect(await signIn("grace@example.com", "harbour lights")).toMatchObject({ error: "login-failed" });
});

test("who has data of their own keeps to them", async () => {
  // Needed because the test before has left the flag off, and outside development the function
  // would go the way of closing.
  here.isDevelopment = true;
  // A second server brings an empty store, apart from the one that the earlier tests have filled.
  const own = await startTestServer();
  // A single account is enough to make the store count as not empty. Nothing is written then, no
  // example event is found, and the answer is an empty list instead of sign-in lines.
  getCollection("accounts").insert({ companyName: "Mine" });
  expect(await openExampleEvent()).toEqual([]);
  await own.stop();
});
