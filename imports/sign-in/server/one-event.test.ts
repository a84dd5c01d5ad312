/*
 * Checks how far a sign-in reaches: one made by an event's own token must open that event alone,
 * while one of the member's own opens the account's other events too. One test event is started
 * for all tests, with a member who has a profile in two events of the same account and a private
 * wish stored in each. A way to sign in is a function on a client; `signIn` runs it, and `reach`
 * then reports what the session can read and do in an event. The tests share the store, so what
 * one of them changes has to be undone or harmless for the next.
 */
import "imports/api/methods";
import "imports/sign-in/server/jwt";
import "korvessa-api/publications";
import "korvessa-communication/server/sending/address-notice";
import { createLoginToken } from "korvessa-platform/accounts/login-tokens";
import type { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { askedSignInLink, personalLink } from "korvessa-communication/server/sending/personal-links";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { AUTH_LINK_TARGETS } from "korvessa-utilities/constants/communication/auth-link-targets";
import { jwtHelper as jwt } from "korvessa-vendor/jsonwebtoken";
import { afterAll, beforeEach, expect, test } from "vitest";

const { ACCOUNTS, COMMUNITIES, NOTIFICATIONS, PEOPLE_PROFILES, USERS, WANT_TO_MEET } = COLLECTIONS_NAMES;

/**
 * Started before any test is declared, because the records and constants below need its ids.
 */
const event = await TestEvent.start();
afterAll(() => event.stop());

const { accountId, communityId: here } = event;
const { userId, personId } = event.people.member;
/**
 * The second event is in the same account, so the member is one user in both. The empty membership
 * matters: with an admin flag in it, `administersElsewhere` could make the token handler refuse
 * the member.
 */
const sister = event.store(COMMUNITIES, { accountId, domain: "sister", isSignUpEnabled: true });
event.store(PEOPLE_PROFILES, { personId, communityId: sister, membership: {} });

const SECRET = "known to whoever looks after the event";
// The handler for tokens verifies with what `decrypt` makes of this field, so `byEvent` relies on
// getting the same SECRET back.
event.change(COMMUNITIES, here, { tokenEncryptionKey: SECRET, domain: "fair", isEmailChangeAllowed: true });
// The token names this address, and the handler finds the user by it. One test ends with a change
// to another address, after which `byEvent` would find nobody.
beforeEach(() => event.change(USERS, userId, { emails: [{ address: "ada@fair.example", verified: true }] }));

/** Whom the member would like to meet is for nobody else's eyes. */
const wishIn = (communityId: string) =>
  event.store(WANT_TO_MEET, { communityId, accountId, requesterId: personId, requesteeId: "somebody" });
const wishes = { here: wishIn(here), sister: wishIn(sister) };

type Way = (client: PlainClient) => Promise<unknown>;
/**
 * The expiry is needed: `readEmail` takes no token without one.
 */
const byEvent: Way = (client) =>
  client.call("login", {
    jwt: jwt.sign({ email: "ada@fair.example" }, SECRET, { expiresIn: 60 }),
    communityId: here,
  });
/**
 * Takes the token first and the client later, so that one token can be tried on several
 * connections.
 */
const byToken =
  (token: unknown): Way =>
  (client) =>
    client.call("login", { resume: token });

/**
 * Checking the id here makes a way that signs in somebody else fail at once, and not in a later
 * comparison.
 */
async function signIn(way: Way): Promise<PlainClient> {
  const client = await event.connect();
  expect(await way(client)).toMatchObject({ result: { id: userId } });
  return client;
}

/**
 * Gives undefined where the call has succeeded, which is what the tests compare with.
 */
const errorOf = async (client: PlainClient, method: string, argument: object): Promise<unknown> =>
  memberOf((await client.call(method, argument))["error"], "error");

/** What somebody gets of the member's own in an event, and whether they act for the member there. */
async function reach(client: PlainClient, communityId: string): Promise<unknown> {
  const { id } = await client.subscribe("meetings/wantToMeet#search", { communityId });
  const read = Object.keys(client.documents(WANT_TO_MEET));
  // Ended before the next reading, so that the documents of one event are not counted for another.
  await client.unsubscribe(id);
  return [read, await errorOf(client, "notifications/notifications#clear", { communityId })];
}

/**
 * Nothing to read, and a method that answers as if nobody had signed in.
 */
const SHUT = [[], "login-required"];

test("an event's own sign-in holds there alone, also where it is taken up again or passed on", async () => {
  const first = await signIn(byEvent);
  const { result: login } = await first.call("users.generateLoginUrl", { userId, communityId: here });
  // Signs in without `signIn`, because the session's token is in the answer, which `signIn` does
  // not hand out.
  const session = Object(await byEvent(await event.connect())).result;
  for (const client of [
    first,
    await signIn(byToken(textOf(session, "token"))),
    await signIn(byToken(textOf(login, "token"))),
  ]) {
    expect(await reach(client, here)).toEqual([[wishes.here], undefined]);
    expect(await reach(client, sister)).toEqual(SHUT);
  }
});

const tokenIn = (link: string): string | null => new URL(link).searchParams.get("authToken");

// Both links are for the same person and event; they differ in whether a notice carries them or
// the person has asked for one.
test("the link in a notice opens its event alone, one that was asked for the whole account", async () => {
  const community = getCollection(COMMUNITIES).findOne(here);
  if (!community) throw new Error("There is no event");
  const addressee = { userId, community };
  const holder = await signIn(byToken(tokenIn(personalLink(addressee, { kind: "signIn", path: "/inbox" }))));
  expect(await reach(holder, here)).toEqual([[wishes.here], undefined]);
  expect(await reach(holder, sister)).toEqual(SHUT);
  const owner = await signIn(byToken(tokenIn(askedSignInLink(addressee, AUTH_LINK_TARGETS.APP_HOST))));
  expect(await reach(owner, sister)).toEqual([[wishes.sister], undefined]);
});

test("a link signs in once where the account wants it so", async () => {
  const { token } = getCollection(USERS).createLoginToken(userId);
  await signIn(byToken(token));
  await signIn(byToken(token));
  // Set for this test and removed at its end, as the other tests use the same account.
  getCollection(ACCOUNTS).table.insert({ _id: accountId, disallowAuthTokenReuse: true });
  const { token: once } = getCollection(USERS).createLoginToken(userId);
  await signIn(byToken(once));
  expect(await byToken(once)(await event.connect())).toMatchObject({ error: { error: "login-expired" } });
  getCollection(ACCOUNTS).table.remove({ _id: accountId });
});

test("a sign-in of one's own leads on to the account's other events; an event's own asks for another there", async () => {
  const ask = { userId, communityId: sister };
  const own = await signIn(byToken(createLoginToken(userId).token));
  const { result } = await own.call("users.generateLoginUrl", ask);
  const there = await signIn(byToken(textOf(result, "token")));
  expect(await reach(there, sister)).toEqual([[wishes.sister], undefined]);
  const client = await signIn(byEvent);
  // The member does belong to the other event, so the refusal comes from how the session was
  // opened.
  for (const method of ["generateLoginUrl", "getAuthenticatedUrl", "checkOrCreateProfile"])
    expect(await errorOf(client, `users.${method}`, ask)).toBe("login-required");
});

test("what a connection watches follows how its user has signed in", async () => {
  const client = await signIn(byEvent);
  await client.subscribe("meetings/wantToMeet#search", { communityId: sister });
  const seen = () => Object.keys(client.documents(WANT_TO_MEET));
  expect(seen()).toEqual([]);
  // The same connection signs in anew while its subscription goes on: the wish has to appear, and
  // below to vanish, without another subscription.
  await byToken(createLoginToken(userId).token)(client);
  expect(seen()).toEqual([wishes.sister]);
  await byEvent(client);
  expect(seen()).toEqual([]);
});

test("nothing that holds in all events changes or is told", async () => {
  event.change(USERS, userId, { loginQrCode: "signs in everywhere", qrCodeUrl: "badge" });
  const client = await signIn(byEvent);
  const scope = { communityId: here };
  expect(await client.call("users.getQrCode", scope)).toMatchObject({ result: { qrCodeUrl: "badge" } });
  // Looks through all that the client has received, not just the answer above.
  expect(JSON.stringify(client.messages)).not.toContain("signs in everywhere");

  const choice = { ...scope, userId, newPassword: "of the organiser's choice" };
  expect(await errorOf(client, "users.changePassword", choice)).toBe("not-allowed");
  const emails = [{ address: "organiser@fair.example" }];
  const change = { ...scope, selector: { _id: personId }, changes: { user: { emails }, profile: {} } };
  expect(await errorOf(client, "person.update", change)).toBe("permission-denied");
  const { member } = event.people;
  const own = await event.connect(member);
  // The same change passes on the member's own connection, which shows that the sign-in was the
  // obstacle and not the change.
  expect(await errorOf(own, "person.update", change)).toBeUndefined();
});

test("what tells of another event stays, whoever it is for", async () => {
  const notification = event.store(NOTIFICATIONS, { communityId: sister, recipientPersonId: personId });
  const client = await signIn(byEvent);
  // Names the event of the session but a notification of the other one. The call reports no error,
  // yet the record must remain.
  const clear = { communityId: here, _id: notification };
  expect(await errorOf(client, "notifications/notifications#clear", clear)).toBeUndefined();
  expect(event.idsIn(NOTIFICATIONS)).toEqual([notification]);
});
