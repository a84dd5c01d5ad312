import "imports/api/methods";
import "imports/sign-in/server/jwt";
import { appoint } from "imports/manage/administrators";
import { registerListed, registerOwner } from "korvessa-collections/collections/users/owner";
import { askedSignInLink } from "korvessa-communication/server/sending/personal-links";
import "korvessa-communication/server/sending/address-notice";
import "korvessa-communication/server/sending/owner-notice";
import { PeopleFinder } from "korvessa-importer/server/import/people-finder";
import { doubtOf } from "korvessa-platform/accounts/owner";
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
const communityNow = () => getCollection(COMMUNITIES).findOne(communityId) ?? expect.fail();
const community = communityNow();

/** Others than the organisers let nobody in. */
const CLOSED = { isSignUpEnabled: false };
const OPEN = { isSignUpEnabled: true, hasLaunched: true };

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
  const client = await event.connect();
  const token = memberOf((await client.call("login", withPassword))["result"], "token");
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
  return { email, browser, userId, personId, client, token, canComeBack };
}

type SignedUp = Awaited<ReturnType<typeof signUp>>;

const mailedLink = (userId: string): string | null =>
  new URL(askedSignInLink({ userId, community }, AUTH_LINK_TARGETS.APP_HOST)).searchParams.get("authToken");

async function changeAddresses(
  client: PlainClient,
  personId: string | undefined,
  addresses: readonly string[],
  password = PASSWORD,
): Promise<void> {
  const changes = { user: { emails: addresses.map((address) => ({ address })), password }, profile: {} };
  const changed = { selector: { _id: personId }, changes, communityId };
  expect(await client.call("person.update", changed)).not.toHaveProperty("error");
}

/** By which somebody says whose the address is, and gives it what not anybody can take. */
const CLAIMS: Readonly<Record<string, (who: SignedUp) => unknown>> = {
  "is made an administrator": ({ email }) => appoint(community, email),
  "gets a role by a list of the organisers": ({ personId, email }) =>
    registerListed(community, personId, email),
  "is named as a speaker or for a booth": ({ email }) => new PeopleFinder(community).findOwner(email),
  "is made a colleague by a booth's staff": async ({ email }) => {
    const { organizationId } = event;
    const colleague = { organizationId, emails: [email] };
    expect(await event.call("staff", "organizations/profile#addMember", colleague)).toBeUndefined();
  },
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
  registerOwner(community, member.email);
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
  // Another address beside it takes nothing from the first.
  await changeAddresses(invited, personId, [email, "second@fair.example"], newPassword);
  registerOwner(community, email);
  appoint(community, email);
  await logIn({ user: { email }, password: newPassword });
  expect(await invited.call("users.getQrCode")).toHaveProperty("result");
});

const notices = (userId: string): number =>
  getCollection("outbox").find({ type: "OWNER_NOTICE", "data.userId": userId }).count();

test("membership asks for the owner only where not anybody can join, once, and with a mail and a word on the page", async () => {
  const { userId, email, token, canComeBack } = await signUp();
  registerOwner(community, email, "membership");
  expect(await canComeBack()).toEqual([true, true]);
  event.change(COMMUNITIES, communityId, CLOSED);
  registerOwner(communityNow(), email, "name");
  expect(await canComeBack()).toEqual([true, true]);
  registerOwner(communityNow(), email, "membership");
  const refused = await (await event.connect()).call("login", { resume: token });
  expect(refused["error"]).toMatchObject({ error: "left-to-owner" });
  const later = await logIn({ resume: getCollection(USERS).createLoginToken(userId).token });
  registerOwner(communityNow(), email, "membership");
  expect(await later.call("users.getQrCode")).toHaveProperty("result");
  expect(notices(userId)).toBe(1);
  event.change(COMMUNITIES, communityId, OPEN);
});

test.each([
  ["closed", CLOSED, [false, false]],
  ["open to all", {}, [true, true]],
])(
  "an event in preparation signs nobody out before its launch, then if it is %s",
  async (_, access, after) => {
    const [member, speaker] = [await signUp(), await signUp()];
    event.change(COMMUNITIES, communityId, { ...CLOSED, hasLaunched: false });
    registerOwner(communityNow(), member.email, "membership");
    registerOwner(communityNow(), speaker.email);
    expect(await member.canComeBack()).toEqual([true, true]);
    expect(await speaker.canComeBack()).toEqual([true, true]);
    event.change(COMMUNITIES, communityId, { ...OPEN, ...access });
    getCollection(COMMUNITIES).launch(communityId);
    expect(await member.canComeBack()).toEqual(after);
    expect(await speaker.canComeBack()).toEqual([false, false]);
    event.change(COMMUNITIES, communityId, OPEN);
  },
);

test.each([
  [["chief"]],
  [["own", "chief"]],
  [["own", "chief"], ["chief"]],
  [["own", "chief"], ["chief", "own"], ["chief"]],
  [["chief", "own"], ["own", "chief"], ["chief"]],
])("who takes another's address gains nothing by it: %j, %j, %j", async (...history) => {
  const { userId, personId, email, token, browser } = await signUp();
  const chief = `chief${++count}@fair.example`;
  const resets: string[] = [];
  const ways = [token];
  // All that the stranger gets by the mails that reach them.
  const readMails = async (): Promise<void> => {
    if (getCollection(USERS).findOne(userId)?.emails?.[0]?.address !== email) return;
    const link = mailedLink(userId) ?? "";
    const { result } = await (await event.connect()).call("login", { resume: link, browser });
    ways.push(link, String(memberOf(result, "token")));
    resets.push(getCollection(PASSWORD_RESET_TOKENS).createNew({ communityId, userId }).token);
  };
  await readMails();
  for (const names of history) {
    const client = await logIn({ resume: token });
    await changeAddresses(
      client,
      personId,
      names.map((name) => (name === "own" ? email : chief)),
    );
    for (const resume of ways) await (await event.connect()).call("login", { resume, browser });
    await readMails();
  }
  expect(appoint(community, chief)).toBe(userId);
  for (const resume of ways)
    expect(await (await event.connect()).call("login", { resume, browser })).toHaveProperty("error");
  for (const reset of resets)
    expect(getCollection(PASSWORD_RESET_TOKENS).findValid({ token: reset, communityId })).toBeUndefined();
  expect(getCollection(USERS).findOne(userId)?.emails).toEqual([{ address: chief, verified: false }]);
});

test("a link by which a stranger has led the owner into their session does not make them the same", async () => {
  const stranger = await signUp();
  const { userId, email } = stranger;
  const link = await stranger.client.call("users.generateLoginUrl", { userId, communityId });
  const browser = randomSecret();
  const { result } = await (
    await event.connect()
  ).call("login", { resume: memberOf(link["result"], "token"), browser });
  await logIn({ resume: mailedLink(userId), browser, session: memberOf(result, "token") });
  appoint(community, email);
  expect(await stranger.canComeBack()).toEqual([false, false]);
});

test("whose address is corrected before they come is asked for nothing", async () => {
  const email = `wrong${++count}@fair.example`;
  const { userId, personId } = getCollection(USERS).findOrCreatePersonProfile({
    accountId,
    communityId,
    email,
  });
  const administrator = await event.connect("administrator");
  const [right, newer] = [`right${count}@fair.example`, `newer${count}@fair.example`];
  await changeAddresses(administrator, personId, [right]);
  expect(doubtOf(userId, right)).toBeUndefined();
  await logIn({ resume: mailedLink(userId) });
  await changeAddresses(administrator, personId, [newer]);
  expect(doubtOf(userId, newer)).toBe("later");
});
