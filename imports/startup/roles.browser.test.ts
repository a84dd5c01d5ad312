/*
 * Starts a server for each role on one data folder and checks whom each of them answers, first
 * over the protocol and then over plain HTTP. The servers start once and are shared, and `ask`
 * opens a fresh connection for each pair of role and caller, so no login carries over.
 */
import "korvessa-collections/collections";
import { createLoginToken } from "korvessa-platform/accounts/login-tokens";
import { getCollection } from "korvessa-platform/collection/registry";
import { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { testFolder, testStore } from "korvessa-platform/store/testing";
import { freePort, type Site, startSite } from "korvessa-platform/web/testing";
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";

const ROLES = ["app", "admin", "api", "supervisor"] as const;
const SECRET = "known to two servers";

/**
 * Fixed, so that `findUserId` can name the supervisor, who is inserted without a profile.
 */
const SUPERVISOR = "supervisor2345678";

const sites = new Map<string, Site>();
const dataFolder = testFolder();

beforeAll(async () => {
  const settings = join(dataFolder, "settings.json");
  writeFileSync(settings, JSON.stringify({ apiSecretKey: SECRET }));
  const port = await freePort(ROLES.length);
  // All get the same port number along with their role, so tests must take the address from the
  // site itself.
  const start = async (role: (typeof ROLES)[number]) =>
    sites.set(role, await startSite({ role, port, dataFolder, settings }));
  await Promise.all(ROLES.map(start));
  testStore({ folder: dataFolder });
  getCollection("users").table.insert({ _id: SUPERVISOR, username: "ada", isSupervisor: true });
});
afterAll(() => Promise.all([...sites.values()].map((site) => site.stop())));

const addressOf = (role: string): string => sites.get(role)?.address ?? "";

function findUserId(caller: string): string {
  if (caller === "supervisor") return SUPERVISOR;
  const profile = getCollection("people-profiles").findOne({ firstName: caller });
  return getCollection("people").findOne(profile?.personId)?.userId ?? "";
}

/** What a caller is given, of a method for everybody, one for the signed-in, and a list. */
async function ask(role: string, caller: string): Promise<string> {
  const client = await PlainClient.open(addressOf(role));
  // The answer is not checked, since a role may ignore the secret; what it was worth shows in the
  // three answers.
  if (caller === "server") await client.call("api.trust", { secretKey: SECRET });
  else if (caller !== "visitor") {
    const { token } = createLoginToken(findUserId(caller));
    // Signing in must work at every role, so a later "no" means that the role refuses the caller,
    // not that the login failed.
    expect(await client.call("login", { resume: token })).toHaveProperty("result");
  }
  const answers = [
    await client.call("getScopeByDomain", { domain: "harbour.localhost" }),
    await client.call("notifications/notifications#fetch", {}),
    await client.subscribe("people/profiles#bySearch", { limit: 1 }),
  ];
  client.close();
  // With an error in the second answer alone this gives "yes no yes", in the order of the calls
  // above.
  return answers.map(({ error }) => (error === undefined ? "yes" : "no")).join(" ");
}

// A caller with the same words as the visitor gains nothing there by who they are: Maya at
// `admin`, or the server at `app`.
test.each([
  ["app", { visitor: "yes no yes", Maya: "yes yes yes", server: "yes no yes" }],
  ["admin", { visitor: "yes no no", Maya: "yes no no", Grace: "yes yes yes", supervisor: "yes no no" }],
  ["api", { visitor: "no no no", Grace: "no no no", supervisor: "no no no", server: "yes yes yes" }],
  ["supervisor", { visitor: "no no no", Grace: "no no no", server: "no no no", supervisor: "yes yes yes" }],
])("%s answers its own callers alone", async (role, expected) => {
  const given: Record<string, string> = {};
  for (const caller of Object.keys(expected)) given[caller] = await ask(role, caller);
  expect(given).toEqual(expected);
});

test.each([
  ["app", 200],
  ["admin", 200],
  ["api", 404],
  ["supervisor", 404],
])("%s answers a visitor's browser with %i", async (role, status) => {
  const paths = ["/", "/meetings", "/files.json"];
  const answers = await Promise.all(paths.map((path) => fetch(addressOf(role) + path)));
  expect(answers.map((answer) => answer.status)).toEqual(paths.map(() => status));
  // Shows that a role which answers 404 to pages is running all the same.
  expect((await fetch(`${addressOf(role)}/health`)).status).toBe(200);
});
