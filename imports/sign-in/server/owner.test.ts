import "imports/api/methods";
import "imports/sign-in/server/jwt";
import { appoint } from "imports/manage/administrators";
import { registerOwner } from "korvessa-collections/collections/users/owner";
import { askedSignInLink } from "korvessa-communication/server/sending/personal-links";
import "korvessa-communication/server/sending/address-notice";
import "korvessa-communication/server/sending/owner-notice";
import { PeopleFinder } from "korvessa-importer/server/import/people-finder";
import { createLoginToken } from "korvessa-platform/accounts/login-tokens";
import { isDoubted } from "korvessa-platform/accounts/owner";
import { getCollection } from "korvessa-platform/collection/registry";
import type { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { randomSecret } from "korvessa-platform/random";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { AUTH_LINK_TARGETS } from "korvessa-utilities/constants/communication/auth-link-targets";
import generateUserName from "korvessa-utilities/lib/accounts/generate-user-name";
import { jwtHelper as jwt } from "korvessa-vendor/jsonwebtoken";
import { afterAll, expect, test } from "vitest";

const { COMMUNITIES, PASSWORD_RESET_TOKENS, PEOPLE, PEOPLE_PROFILES, USERS } = COLLECTIONS_NAMES;

const event = await TestEvent.start();
afterAll(() => event.stop());

const SECRET = "known to the organisers' other site";
const PASSWORD = "the first one";
const { accountId, communityId } = event;
const settings = { domain: "fair", isSignUpEnabled: true, hasLaunched: true, isEmailChangeAllowed: true };
event.change(COMMUNITIES, communityId, { ...settings, tokenEncryptionKey: SECRET });
const community = getCollection(COMMUNITIES).findOne(communityId) ?? expect.fail();

let count = 0;

const logIn = async (options: object): Promise<PlainClient> => {
  const client = await event.connect();
  expect(await client.call("login", options)).toHaveProperty("result");
  return client;
};

/** Somebody who has chosen an address themselves, in a browser of theirs. */
async function signUp() {
  const email = `somebody${++count}@fair.example`;
  const browser = randomSecret();
  const visitor = await event.connect();
  await visitor.call("users.signUp", { email, password: PASSWORD, communityId });
  const userId = getCollection(USERS).findOneByEmail(email, accountId)?._id ?? expect.fail();
  const withPassword = {
    user: { username: generateUserName(email, accountId) },
    password: PASSWORD,
    browser,
  };
  const client = await logIn(withPassword);
  const link = memberOf(
    (await client.call("users.generateLoginUrl", { userId, communityId }))["result"],
    "token",
  );
  const canComeBack = async (): Promise<boolean[]> => {
    const answers = [withPassword, { resume: link }].map(async (way) => {
      const { result } = await (await event.connect()).call("login", way);
      return result !== undefined;
    });
    return Promise.all(answers);
  };
  const personId = getCollection(PEOPLE).findOne({ userId })?._id;
  return { email, browser, userId, personId, client, canComeBack };
}

type SignedUp = Awaited<ReturnType<typeof signUp>>;

const mailedLink = (userId: string): string | null =>
  new URL(askedSignInLink({ userId, community }, AUTH_LINK_TARGETS.APP_HOST)).searchParams.get("authToken");

/** By which the organisers, or a service that they trust, say whose the address is. */
const CLAIMS: Readonly<Record<string, (who: SignedUp) => unknown>> = {
  "is made an administrator": ({ email }) => appoint(community, email),
  "stands in a list of the organisers": ({ personId, email }) => registerOwner(community, personId, email),
  "is named as a speaker or for a booth": ({ email }) => new PeopleFinder(community).findOwner(email),
  "comes by the organisers' other site": ({ email }) =>
    logIn({ jwt: jwt.sign({ email }, SECRET, { expiresIn: 60 }), communityId }),
  "chooses a password by a mail": async ({ userId }) => {
    const { token } = getCollection(PASSWORD_RESET_TOKENS).createNew({ communityId, userId });
    const password = "the owner's own";
    const chosen = { token, password, confirmPassword: password, communityId };
    expect(await (await event.connect()).call("users.resetPassword", chosen)).not.toHaveProperty("error");
  },
};

test.each(Object.entries(CLAIMS))(
  "who has signed up with another's address is out once its owner %s",
  async (how, claim) => {
    const stranger = await signUp();
    const owner = await logIn({ resume: mailedLink(stranger.userId), browser: randomSecret() });
    const profile = () => getCollection(PEOPLE_PROFILES).findOne({ personId: stranger.personId });
    event.change(PEOPLE_PROFILES, profile()?._id ?? "", { playerIds: ["the stranger's phone"] });
    await claim(stranger);
    await stranger.client.closed;
    expect(await stranger.canComeBack()).toEqual([false, false]);
    expect(profile()?.playerIds).toBeUndefined();
    // A new password ends all sessions.
    if (how === "chooses a password by a mail") await owner.closed;
    else expect(await owner.call("users.getQrCode")).toHaveProperty("result");
  },
);

test("who has shown that the address is theirs keeps everything, and so does who came by an invitation", async () => {
  const member = await signUp();
  await logIn({ resume: mailedLink(member.userId), browser: member.browser });
  appoint(community, member.email);
  registerOwner(community, member.personId, member.email);
  expect(await member.canComeBack()).toEqual([true, true]);

  const email = "invited@fair.example";
  const { userId, personId } = getCollection(USERS).findOrCreatePersonProfile({
    accountId,
    communityId,
    email,
  });
  const invited = await logIn({ resume: mailedLink(userId) });
  const newPassword = "chosen later";
  await invited.call("users.changePassword", { userId, newPassword, communityId });
  registerOwner(community, personId, email);
  appoint(community, email);
  await logIn({ user: { email }, password: newPassword });
  expect(await invited.call("users.getQrCode")).toHaveProperty("result");
});

test("a list that names the same person each night ends their sessions once, and says so in a mail", async () => {
  const { userId, personId, email } = await signUp();
  const notices = () => getCollection("outbox").find({ type: "OWNER_NOTICE", "data.userId": userId }).count();
  registerOwner(community, personId, email);
  const later = await logIn({ resume: createLoginToken(userId).token });
  registerOwner(community, personId, email);
  expect(await later.call("users.getQrCode")).toHaveProperty("result");
  expect(notices()).toBe(1);
});

test.each([
  ["later", (_own: string, chief: string) => [chief]],
  ["beside their own", (own: string, chief: string) => [own, chief]],
])("who takes another's address %s gains nothing by it either", async (_, choose) => {
  const { userId, personId, email, client, browser } = await signUp();
  await logIn({ resume: mailedLink(userId), browser });
  const earlier = mailedLink(userId);
  const chief = `chief${++count}@fair.example`;
  const emails = choose(email, chief).map((address) => ({ address }));
  const changes = { user: { emails, password: PASSWORD }, profile: {} };
  const changed = await client.call("person.update", { selector: { _id: personId }, changes, communityId });
  expect(changed).not.toHaveProperty("error");
  // It went to the address that was theirs.
  expect(await (await event.connect()).call("login", { resume: earlier, browser })).toHaveProperty("error");
  // What comes now goes to the first address.
  const other = emails.length > 1 ? await logIn({ resume: mailedLink(userId), browser }) : client;
  const tokens = getCollection(PASSWORD_RESET_TOKENS);
  const { token } = tokens.createNew({ communityId, userId });
  expect(appoint(community, chief)).toBe(userId);
  await Promise.all([client.closed, other.closed]);
  expect(tokens.findValid({ token, communityId })).toBeUndefined();
  expect(getCollection(USERS).findOne(userId)?.emails).toEqual([{ address: chief, verified: false }]);
});

test("whose address is corrected before they come, or who reads the mails of the new one, is asked for nothing", async () => {
  const email = `wrong${++count}@fair.example`;
  const { userId, personId } = getCollection(USERS).findOrCreatePersonProfile({
    accountId,
    communityId,
    email,
  });
  const administrator = await event.connect("administrator");
  const correct = async (address: string) => {
    const changes = { user: { emails: [{ address }] }, profile: {} };
    const changed = { selector: { _id: personId }, changes, communityId };
    expect(await administrator.call("person.update", changed)).not.toHaveProperty("error");
  };
  await correct(`right${count}@fair.example`);
  expect(isDoubted(userId)).toBe(false);
  const { result } = await (await event.connect()).call("login", { resume: mailedLink(userId) });
  await correct(`newer${count}@fair.example`);
  expect(isDoubted(userId)).toBe(true);
  await logIn({ resume: mailedLink(userId), session: memberOf(result, "token") });
  expect(isDoubted(userId)).toBe(false);
});
