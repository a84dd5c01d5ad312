/*
 * Plays whole sign-ins against a real HTTP server, a pretend provider and the store of one event.
 * An attempt is a random verifier and its hash, the credential token. The provider answers with a
 * query, the /_oauth/ route turns that into a redirect with the credential in its fragment, and
 * the login method takes the credential together with the verifier. Tests first set the provider's
 * member and the community's fields, then judge by the user's id or the code of the refusal. Event
 * and provider are shared, so users made by one test are still there in the next.
 */
import { createHash } from "node:crypto";
import "imports/sign-in/server/receive";
import "imports/sign-in/server/ask-owner";
import { appoint } from "imports/manage/administrators";
import { TestProvider } from "imports/sign-in/testing/provider";
import "korvessa-api/api/users/methods/sign-up";
import { TestEvent } from "korvessa-api/utils/testing/event";
import "korvessa-communication/server/sending/owner-notice";
import { loginState } from "korvessa-platform/accounts/outside-attempts";
import { getCollection } from "korvessa-platform/collection/registry";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { LOGIN_FAILED } from "korvessa-platform/errors";
import { randomSecret } from "korvessa-platform/random";
import { findRoute } from "korvessa-platform/web/routes";
import { memberOf } from "korvessa-utilities/common/operation";
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from "vitest";

let event: TestEvent;
/**
 * The helpers read this variable at each call, so a test can put another provider in its place for
 * a while.
 */
let provider: TestProvider;
let address: string;

beforeAll(async () => {
  [event, provider] = await Promise.all([TestEvent.start(), TestProvider.start()]);
  const { http } = event.server;
  http.on("request", (request, response) => {
    // request.url holds only the path and query, and URL refuses that without a base; the host
    // given here is not used.
    const { pathname: path, searchParams: query } = new URL(request.url ?? "", "http://localhost");
    const { method = "GET", headers } = request;
    const found = findRoute(method, path);
    if (!found) return void response.writeHead(404).end();
    void found.handler({ method, path, query, headers, params: found.params, incoming: request }, response);
  });
  // The address is a string for a pipe and null before the server listens. As typeof null is
  // "object" too, the port still needs the optional access.
  const bound = http.address();
  address = `http://127.0.0.1:${typeof bound === "object" ? bound?.port : ""}`;
});

// Undoes the lies and settings of the test before. The provider's member stays as it was left, and
// tests that set none sign that member in.
beforeEach(() => {
  provider.falsified = {};
  provider.hasForeignKey = false;
  configure("OIDC", { isSignUpEnabled: true });
});

afterAll(async () => {
  provider.stop();
  await event.stop();
});

/**
 * The last part of each service's return address, by the strategy that the community stores.
 */
const pathOf = { OIDC: "oidc", AZURE_AD: "azureAd", VOSTREL: "vostrel", IMIS: "imis", QUORVEL: "quorvel" };
type Strategy = keyof typeof pathOf;

/**
 * Points the event at whatever provider is current, so it must be called again after the provider
 * is exchanged. What is in "further" goes into oAuthProvider and wins over the defaults there;
 * "fields" is spread last and wins over everything at the community's own level.
 */
function configure(ssoStrategy: Strategy, fields: Fields = {}, further: Fields = {}): void {
  const { clientId, clientSecret, address: at } = provider;
  event.change("communities", event.communityId, {
    isSsoEnabled: true,
    ssoStrategy,
    oAuthProvider: {
      clientId,
      clientSecret,
      authorizationUrl: `${at}/authorize`,
      rootUrl: address,
      ...further,
    },
    ...fields,
  });
}

type Attempt = Readonly<{ credentialToken: string; verifier: string }>;

/**
 * The token is the SHA-256 of the verifier in base64url, which is just what the S256 method of
 * PKCE expects as its challenge. The same value can therefore be sent as token, nonce and
 * challenge, while the verifier stays with whoever began.
 */
function beginAttempt(): Attempt {
  const verifier = randomSecret();
  return { verifier, credentialToken: createHash("sha256").update(verifier).digest("base64url") };
}

/** The service signs its member in, as it would in the browser that comes with this request. */
function visitProvider(strategy: Strategy, { credentialToken }: Attempt, redirectUrl = `${address}/agenda`) {
  // Only the two OpenID strategies send a nonce and a challenge. With the others nothing but the
  // state ties the answer to the attempt.
  return provider.signIn(
    new URLSearchParams({
      redirect_uri: `${address}/_oauth/${pathOf[strategy]}`,
      state: loginState(credentialToken, redirectUrl, { communityId: event.communityId }),
      ...(strategy === "OIDC" || strategy === "AZURE_AD"
        ? { nonce: credentialToken, code_challenge: credentialToken }
        : {}),
    }),
  );
}

/**
 * When a method is given, the query stays out of the address because the caller sends it as the
 * body. Redirects are not followed, since the tests read the Location header itself.
 */
const returnToEvent = (
  strategy: Strategy,
  query: URLSearchParams,
  init: RequestInit = {},
): Promise<Response> =>
  fetch(`${address}/_oauth/${pathOf[strategy]}${init.method ? "" : `?${query.toString()}`}`, {
    redirect: "manual",
    ...init,
  });

/**
 * The credential is URL-encoded JSON behind the "#". An answer without a redirect or a fragment
 * gives an empty object, so a refusal shows in the login that follows and not as a parse error
 * here.
 */
const credentialIn = (response: Response): Fields => {
  const [, fragment = "{}"] = (response.headers.get("location") ?? "").split("#");
  const credential: unknown = JSON.parse(decodeURIComponent(fragment));
  return isFields(credential) ? credential : {};
};

/** Answers the user's id, or the code of the refusal. */
async function logIn(oauth: object): Promise<unknown> {
  // Each login has a connection of its own, so no earlier login on it can affect the outcome.
  const client = await event.connect();
  const { error, result } = await client.call("login", { oauth });
  return memberOf(error, "error") ?? memberOf(result, "id");
}

/**
 * The attempt is spread last: it adds the verifier, and its token replaces the one in the
 * credential.
 */
async function signIn(strategy: Strategy = "OIDC"): Promise<unknown> {
  const attempt = beginAttempt();
  const returned = await returnToEvent(strategy, visitProvider(strategy, attempt));
  return logIn({ ...credentialIn(returned), ...attempt });
}

/**
 * The address counts as verified on our side, so what the tests vary is only the word of the
 * provider.
 */
const addUser = (email: string, profile: Fields = {}): string => {
  const { userId } = event.addPerson(profile);
  event.change("users", userId, { emails: [{ address: email, verified: true }] });
  return userId;
};

test("who comes from the provider for the first time is a new member, and the same one later", async () => {
  provider.member = { sub: "ada", email: "ada@example.com", email_verified: true, given_name: "Ada" };
  const userId = await signIn();
  const person = getCollection("people").findOne({ userId });
  expect(person?.profileFor(event.communityId)).toMatchObject({ firstName: "Ada" });
  // The sub is the same and the address is new, so finding the same user shows that the identity
  // counts and not the address.
  provider.member = { sub: "ada", email: "married@example.com", email_verified: true };
  expect(await signIn()).toBe(userId);
  provider.member = { sub: "other", email: "other@example.com" };
  expect(await signIn()).not.toBe(userId);
});

test("a passing fault of the provider ends with it", async () => {
  const usual = provider;
  // The fault belongs to a provider at its own address, so the shared one is never busy. The
  // clean-up runs even when an expectation fails, and must stop this provider before the variable
  // points back to the usual one.
  provider = await TestProvider.start();
  onTestFinished(() => {
    provider.stop();
    provider = usual;
  });
  // The event was set up for the usual provider before the test began, and has to learn the new
  // address.
  configure("OIDC", { isSignUpEnabled: true });
  provider.member = { sub: "lee", email: "lee@example.com", email_verified: true };
  provider.isBusy = true;
  vi.spyOn(console, "error").mockReturnValue(undefined);
  expect(await signIn()).toBe(LOGIN_FAILED);
  provider.isBusy = false;
  // Had the second sign-in failed too, its error code would be looked up as an id and find no
  // user.
  expect(getCollection("users").findOne(String(await signIn()))).toBeDefined();
});

test("what an event's provider says holds in that event alone", async () => {
  const attempt = beginAttempt();
  provider.member = { sub: "eve", email: "eve@example.com", email_verified: true };
  const credential = credentialIn(await returnToEvent("OIDC", visitProvider("OIDC", attempt)));
  const client = await event.connect();
  const { result } = await client.call("login", { oauth: { ...credential, ...attempt } });
  // The realm confines the session to the event whose provider spoke, though the user may belong
  // to others of the account.
  expect(result).toMatchObject({ realm: event.communityId });
});

test("an address finds its user only when the provider vouches for it", async () => {
  const known = addUser("known@example.com");
  // Without email_verified the address is a mere claim. It already has a user, so the newcomer is
  // refused and not joined to that user.
  provider.member = { sub: "k", email: "known@example.com" };
  expect(await signIn()).toBe("not-allowed");
  // An explicit false from the provider outweighs the event's own setting that its addresses can
  // be relied on.
  provider.member = { ...provider.member, email_verified: false };
  configure("OIDC", {}, { vouchesForEmails: true });
  expect(await signIn()).toBe("not-allowed");
  provider.member = { ...provider.member, email_verified: true };
  expect(await signIn()).toBe(known);
});

test("who has signed up with a member's address is out once the provider vouches for the member", async () => {
  const email = "early@example.com";
  const stranger = await event.connect();
  const password = "the stranger's";
  // The stranger takes the address with a password before its owner has ever come, and stays
  // connected while the owner signs in.
  await stranger.call("users.signUp", { email, password, communityId: event.communityId });
  const { result } = await stranger.call("login", { user: { email }, password });
  provider.member = { sub: "early", email, email_verified: true };
  // The owner gets the very user that the stranger made, not a second one with the same address.
  expect(await signIn()).toBe(memberOf(result, "id"));
  // Resolves only when the stranger's connection ends; were it left open, the test would run into
  // its time limit.
  await stranger.closed;
});

test("an address for which the provider does not vouch makes nobody an administrator", async () => {
  const email = "boss@example.com";
  provider.member = { sub: "false boss", email };
  const userId = await signIn();
  // The second sign-in shows that this identity works as long as the user is an ordinary member,
  // so the later refusal comes from the appointment.
  expect(await signIn()).toBe(userId);
  expect(appoint(getCollection("communities").findOne(event.communityId) ?? expect.fail(), email)).toBe(
    userId,
  );
  // The identity is already tied to the user, yet it no longer suffices once that user administers
  // the event.
  expect(await signIn()).toBe("left-to-owner");
});

test("an event's provider does not let anybody in as the administrator of another event", async () => {
  const userId = addUser("head@example.com");
  const personId = getCollection("people").findOne({ userId })?._id;
  // A second event of the same account, where the person is an administrator. That role is what
  // makes the first event's provider insufficient.
  const communityId = event.store("communities", { accountId: event.accountId });
  event.store("people-profiles", { personId, communityId, membership: { isAdmin: true } });
  provider.member = { sub: "head", email: "head@example.com", email_verified: true };
  expect(await signIn()).toBe("not-allowed");
  const here = getCollection("communities").findOne(event.communityId);
  // Now both events name the same provider with the same settings, so its word holds for the
  // administrator's event as well.
  event.change("communities", communityId, { ssoStrategy: "OIDC", oAuthProvider: here?.oAuthProvider });
  expect(await signIn()).toBe(userId);
});

test("nobody new comes into an event that takes nobody", async () => {
  configure("OIDC", { isSignUpEnabled: false });
  provider.member = { sub: "stranger", email: "stranger@example.com", email_verified: true };
  expect(await signIn()).toBe("not-allowed");
  // A refusal must leave nothing behind, or the next attempt would find a user by this address.
  expect(getCollection("users").findOneByEmail("stranger@example.com", event.accountId)).toBeUndefined();

  // Known from another event of the account.
  const userId = addUser("guest@example.com");
  const personId = getCollection("people").findOne({ userId })?._id;
  provider.member = { sub: "guest", email: "guest@example.com", email_verified: true };
  expect(await signIn()).toBe(userId);
  // The user and the identity remain and only the profile goes, so being known in the account is
  // not enough to enter.
  getCollection("people-profiles").table.remove({ personId });
  expect(await signIn()).toBe("not-allowed");
});

// Each row spoils a single property of the identity; the member is one who could otherwise sign
// in. The exp is in seconds since 1970 and lies in 2001.
test.each<[string, () => void]>([
  ["with another key", () => void (provider.hasForeignKey = true)],
  ["by another service", () => void (provider.falsified = { iss: "https://elsewhere.example" })],
  ["for another application", () => void (provider.falsified = { aud: "another" })],
  ["for another attempt", () => void (provider.falsified = { nonce: "another" })],
  ["too long ago", () => void (provider.falsified = { exp: 1_000_000_000 })],
])("an identity that was signed %s signs nobody in", async (_, falsify) => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  provider.member = { sub: "ada", email: "ada@example.com", email_verified: true };
  falsify();
  expect(await signIn()).toBe("login-failed");
  // The failure is logged for the operators, and the log must not carry the client's secret along.
  expect(JSON.stringify(log.mock.calls)).not.toContain(provider.clientSecret);
  log.mockRestore();
});

test("an answer is worth nothing to whoever has seen it on its way", async () => {
  const attempt = beginAttempt();
  const seen = visitProvider("OIDC", attempt);
  const credential = credentialIn(await returnToEvent("OIDC", seen));
  // The credential is genuine, but the verifier belongs to another attempt and does not hash to
  // its token.
  expect(await logIn({ ...credential, verifier: beginAttempt().verifier })).toBe("login-expired");
  const own = beginAttempt();
  // Puts the seen code under a state of one's own. Token and verifier now match each other, but
  // the code was given for the nonce and challenge of the first attempt, so the exchange fails.
  seen.set("state", loginState(own.credentialToken, undefined, { communityId: event.communityId }));
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  expect(await logIn({ ...credentialIn(await returnToEvent("OIDC", seen)), ...own })).toBe("login-failed");
  log.mockRestore();
});

// The addresses are functions because the table is built while the tests are collected, before
// beforeAll has set the server's address.
test.each([
  ["the page where it began", () => `${address}/agenda?day=2`, () => `${address}/agenda?day=2`],
  ["the first page instead of another site", () => "https://elsewhere.example/", () => "/"],
  ["the first page instead of a script", () => "javascript:alert(1)", () => "/"],
])("the browser returns to %s", async (_, redirectUrl, expected) => {
  const query = visitProvider("OIDC", beginAttempt(), redirectUrl());
  const returned = await returnToEvent("OIDC", query);
  // The part behind the "#" is the credential and differs each time, so only the page before it is
  // compared.
  expect(returned.headers.get("location")?.split("#")[0]).toBe(expected());
});

test("services with an answer of their own kind sign in too", async () => {
  // These services sign no identity: the server trades the code at one address and asks for the
  // member at the other.
  const [tokenUrl, userInfoUrl] = ["token", "member"].map((path) => `${provider.address}/${path}`);
  const own = { tokenUrl, userInfoUrl, vouchesForEmails: true };
  provider.member = { MemberId: 7, Email: "seven@example.com", FirstName: "Seven" };
  configure("VOSTREL", {}, own);
  const userId = await signIn("VOSTREL");
  expect(getCollection("users").findOne(String(userId))?.emails).toMatchObject([
    { address: "seven@example.com" },
  ]);

  // The member is unchanged, so another strategy has to arrive at the same user.
  configure("QUORVEL", {}, own);
  const attempt = beginAttempt();
  const form = visitProvider("QUORVEL", attempt);
  // This service answers by a form post, so code and state travel in the body and the address has
  // no query.
  const posted = await returnToEvent("QUORVEL", form, { method: "POST", body: form });
  expect(await logIn({ ...credentialIn(posted), ...attempt })).toBe(userId);

  configure("IMIS", {}, own);
  const noted = beginAttempt();
  // This service sends no state back. The token of the attempt comes from the scope cookie, and of
  // the provider's answer only the code is passed on.
  const scope = encodeURIComponent(JSON.stringify({ credentialToken: noted.credentialToken }));
  const { code = "" } = Object.fromEntries(visitProvider("IMIS", noted));
  const answered = await returnToEvent("IMIS", new URLSearchParams({ code }), {
    headers: { cookie: `scope=${scope}` },
  });
  expect(await logIn({ ...credentialIn(answered), ...noted })).toBe(userId);
});

test("of a directory's entry the member gets back what is meant for them, and nothing else of their sign-in", async () => {
  configure("AZURE_AD", { isSignUpEnabled: true }, { issuer: provider.address });
  // The entry holds more than the member may see: oid, name and email come back as id, displayName
  // and mail, while the groups must stay on the server.
  provider.member = { sub: "s", oid: "o", name: "Ada B.", email: "ada@directory.example", groups: ["staff"] };
  const attempt = beginAttempt();
  const credential = credentialIn(await returnToEvent("AZURE_AD", visitProvider("AZURE_AD", attempt)));
  const client = await event.connect();
  const { result } = await client.call("login", { oauth: { ...credential, ...attempt } });
  // Waits for the documents that follow the login, which are not part of its result.
  await client.settle();
  expect(client.documents("users")).toMatchObject({
    [String(memberOf(result, "id"))]: {
      services: { azureAd: { id: "o", displayName: "Ada B.", mail: "ada@directory.example" } },
    },
  });
  // Searches all messages and not just the user's document, so a leak through another collection
  // or the login's result would show too.
  expect(JSON.stringify(client.messages)).not.toMatch(/identities|staff/);
});

test("a phone app gets its credential in the address to which the provider has answered, with its community", async () => {
  const attempt = beginAttempt();
  const { credentialToken } = attempt;
  const query = provider.signIn(
    new URLSearchParams({
      redirect_uri: `${address}/_oauth/oidc`,
      state: loginState(credentialToken, undefined, { isCordova: true }),
      nonce: credentialToken,
      code_challenge: credentialToken,
    }),
  );
  // The first visit gives no redirect and must not spend the code, as the second brings the same
  // one with the community added.
  expect((await returnToEvent("OIDC", query)).headers.get("location")).toBeNull();
  query.set("community_id", event.communityId);
  const returned = await returnToEvent("OIDC", query);
  // The redirect leads to the return address itself, where the app's login window can read the
  // fragment.
  expect(returned.headers.get("location")).toMatch(/^\/_oauth\/oidc#/);
  expect(credentialIn(returned)).toMatchObject({ credentialToken });
});
