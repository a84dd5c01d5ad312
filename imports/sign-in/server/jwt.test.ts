/*
 * Tests signing in by a signed link, from the token to the answer of the login method, against one
 * running test event. The tests share that event and depend on their order: the first needs both
 * secrets unset, the second sets them for all that follow, and the last removes the member's
 * profile.
 */
import "imports/sign-in/server/jwt";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { settings } from "korvessa-platform/settings";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { jwtHelper as jwt, type SignOptions } from "korvessa-vendor/jsonwebtoken";
import { afterAll, expect, test } from "vitest";

const event = await TestEvent.start();
afterAll(() => event.stop());
const { accountId, communityId, elsewhere, people } = event;
const { COMMUNITIES, PEOPLE_PROFILES, USERS } = COLLECTIONS_NAMES;

const addressOf = (name: string) => `${name}@fair.example`;
// Gives each person a verified address made from their key, so that sign("member", ...) names an
// existing user.
for (const [name, { userId }] of Object.entries(people))
  event.change(USERS, userId, { emails: [{ address: addressOf(name), verified: true }] });
// Their address is as good as the others', so the account is what sets them apart in the refusal
// below.
event.change(USERS, people.memberElsewhere.userId, { accountId: elsewhere.accountId });
/** The administrator administers another event of the same account too. */
const other = event.store(COMMUNITIES, { accountId });
// With this profile the administrator's rights reach beyond the event, so a link signed with the
// event's own secret is refused while one signed with FOR_ALL works.
event.store(PEOPLE_PROFILES, {
  communityId: other,
  personId: people.administrator.personId,
  membership: { isAdmin: true },
});

const EVENTS_OWN = "what the event shares with the organisers' site";
const FOR_ALL = "what the installation shares with it";
/**
 * The default lasts 60 seconds. Options replace it as a whole, so passing {} gives a token without
 * an expiry.
 */
const sign = (name: string, secret: string, options: SignOptions = { expiresIn: 60 }) =>
  jwt.sign({ email: addressOf(name) }, secret, options);
/**
 * The expiry of a token counts in seconds and Date.now() in milliseconds, so this one lies far
 * ahead and cannot be the reason for the refusal.
 */
const unsigned = [{ alg: "none" }, { email: addressOf("member"), exp: Date.now() }]
  .map((part) => Buffer.from(JSON.stringify(part)).toString("base64url"))
  .join(".");

async function answerTo(token: unknown): Promise<Fields> {
  const client = await event.connect();
  return client.call("login", { jwt: token, communityId });
}

/**
 * Reduces an error to one word for comparing; tests that care about the reason use answerTo.
 */
async function follow(token: unknown): Promise<unknown> {
  const { result, error } = await answerTo(token);
  return error ? "refused" : result;
}

test("without a shared secret no link signs anybody in", async () => {
  // The word "undefined" is what a missing secret would become if it were turned into text.
  expect(await follow(sign("member", "undefined"))).toBe("refused");
});

test("a link of the organisers' site signs in whom it names, for as long as it says", async () => {
  event.change(COMMUNITIES, communityId, { tokenEncryptionKey: EVENTS_OWN });
  Object.assign(settings, { jwtSecret: FOR_ALL });
  for (const secret of [EVENTS_OWN, FOR_ALL])
    expect(await follow(sign("member", secret))).toMatchObject({ id: people.member.userId });
  expect(await follow(sign("administrator", FOR_ALL))).toMatchObject({ id: people.administrator.userId });
});

// These rows need the secrets set by the test above. The one with another algorithm uses the right
// secret, so the algorithm alone must be enough to refuse it.
test.each([
  ["another secret", sign("member", "guessed")],
  ["another algorithm", sign("member", EVENTS_OWN, { expiresIn: 60, algorithm: "HS512" })],
  ["no signature", `${unsigned}.`],
  ["no expiry", sign("member", EVENTS_OWN, {})],
  ["an expiry that has passed", sign("member", EVENTS_OWN, { expiresIn: -1 })],
  ["a user of another account", sign("memberElsewhere", FOR_ALL)],
  ["an administrator of other events, by the event's own word", sign("administrator", EVENTS_OWN)],
])("a link with %s signs nobody in", async (_, token) => {
  expect(await follow(token)).toBe("refused");
});

test("whoever is no member is told so, with the address by which the site knows them; anybody may come to an open event", async () => {
  const { userId, personId } = people.member;
  const notRegistered = (name: string) => ({
    error: {
      reason: expect.stringContaining(`not registered for this event with the address ${addressOf(name)}`),
    },
  });
  expect(await answerTo(sign("nobody", FOR_ALL))).toMatchObject(notRegistered("nobody"));
  // Only the profile in this event goes, not the user. The member is then refused with the same
  // reason as an address nobody has.
  getCollection(PEOPLE_PROFILES).table.remove({ personId, communityId });
  expect(await answerTo(sign("member", FOR_ALL))).toMatchObject(notRegistered("member"));
  event.change(COMMUNITIES, communityId, { isSignUpEnabled: true });
  expect(await follow(sign("member", FOR_ALL))).toMatchObject({ id: userId });
  // The profile was removed above, so finding one shows that signing in to the open event has
  // created it.
  expect(getCollection(PEOPLE_PROFILES).findOne({ personId, communityId })).toBeDefined();
});
