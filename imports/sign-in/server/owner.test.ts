/*
 * Checks that what organisers give to an e-mail address reaches the person who has shown that it
 * is theirs, and not whoever has signed up with it. `signUp` makes a user with a password, a
 * browser and a session, while `mailedLink` stands for reading the mail of the address. Tests give
 * something to the address, let one side or both sign in, and ask by `canComeBack` or `isIn` who
 * still gets where. One event serves the whole file, so names are numbered by a shared counter,
 * and a test that closes the event to newcomers opens it again at its end.
 */
import "imports/api/methods";
import "imports/sign-in/server/ask-owner";
import "imports/sign-in/server/jwt";
import { appoint } from "imports/manage/administrators";
import {
  type Gain,
  keepAsElsewhere,
  keepForOwner,
  registerListed,
} from "korvessa-collections/collections/users/owner";
import { askedSignInLink } from "korvessa-communication/server/sending/personal-links";
import "korvessa-communication/server/sending/address-notice";
import "korvessa-communication/server/sending/owner-notice";
import { startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { PeopleFinder } from "korvessa-importer/server/import/people-finder";
import { runImport } from "korvessa-importer/server/import/run-import";
import { doubtOf, doubtOwner, isAwaited } from "korvessa-platform/accounts/owner";
import { getCollection } from "korvessa-platform/collection/registry";
import type { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { randomSecret } from "korvessa-platform/random";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { AUTH_LINK_TARGETS } from "korvessa-utilities/constants/communication/auth-link-targets";
import { CRUD, GROUPS, SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import generateUserName from "korvessa-utilities/lib/accounts/generate-user-name";
import { jwtHelper as jwt } from "korvessa-vendor/jsonwebtoken";
import { afterAll, expect, test } from "vitest";

const { COMMUNITIES, IMPORT_JOBS, LABELS, LABEL_SETS, PASSWORD_RESET_TOKENS } = COLLECTIONS_NAMES;
const { MEETINGS_MEMBERSHIPS, MEETINGS_ROLES } = COLLECTIONS_NAMES;
const { PEOPLE, PEOPLE_PROFILES, PERMISSIONS, PROFILES_ATTRIBUTES, USERS } = COLLECTIONS_NAMES;

const event = await TestEvent.start();
afterAll(() => event.stop());

const SECRET = "known to the organisers' other site";
const PASSWORD = "the first one";
const OWN_PASSWORD = "the owner's own";
const { accountId, communityId } = event;
/**
 * The first settings let anybody join, which `signUp` depends on; the last one is for the tests in
 * which members change their addresses.
 */
const settings = { domain: "fair", isSignUpEnabled: true, hasLaunched: true, isEmailChangeAllowed: true };
event.change(COMMUNITIES, communityId, { ...settings, tokenEncryptionKey: SECRET });
/**
 * Reads the event anew. `community` below is read once at the start, so tests that have changed
 * the settings pass on the result of this instead.
 */
const communityNow = () => getCollection(COMMUNITIES).findOne(communityId) ?? expect.fail();
const community = communityNow();

/** Others than the organisers let nobody in. */
const CLOSED = { isSignUpEnabled: false };
/**
 * Names both flags, so that setting it at the end of a test also takes back a `hasLaunched:
 * false`.
 */
const OPEN = { isSignUpEnabled: true, hasLaunched: true };

/**
 * Raised wherever an unused name is needed. A name that uses it without raising it goes with the
 * last one: after `somebody7` comes `right7`.
 */
let count = 0;

/**
 * Expects success itself, so a refused login fails where it happens. Tests that want a refusal
 * call "login" directly.
 */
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
  // Signing up does not mention the browser. It is the login with the password below that connects
  // the two.
  await visitor.call("users.signUp", { email, password: PASSWORD, communityId });
  const userId = getCollection(USERS).findOneByEmail(email, accountId)?._id ?? expect.fail();
  const withPassword = {
    user: { username: generateUserName(email, accountId) },
    password: PASSWORD,
    browser,
  };
  const client = await event.connect();
  // The token of this session. Tests resume it to play the page that comes back by itself.
  const token = memberOf((await client.call("login", withPassword))["result"], "token");
  // A second way in, which the signed-in user has made for themselves without any mail.
  const link = memberOf(
    (await client.call("users.generateLoginUrl", { userId, communityId }))["result"],
    "token",
  );
  // Tries the password and then the link made above, each on a connection of its own, and answers
  // in that order: `[false, false]` means that both are shut. The session of `client` is not part
  // of it.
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

/**
 * Takes the token out of a link as it would be mailed. Whoever logs in with it counts as somebody
 * who reads the mail of the user's address.
 */
const mailedLink = (userId: string): string | null =>
  new URL(askedSignInLink({ userId, community }, AUTH_LINK_TARGETS.APP_HOST)).searchParams.get("authToken");

async function changeAddresses(
  client: PlainClient,
  personId: string | undefined,
  addresses: readonly string[],
  password = PASSWORD,
): Promise<void> {
  // The list replaces the one before: an address that is not in it is dropped, and the first place
  // matters to several tests. The password goes along as the proof that the change is the user's
  // own.
  const changes = { user: { emails: addresses.map((address) => ({ address })), password }, profile: {} };
  const changed = { selector: { _id: personId }, changes, communityId };
  expect(await client.call("person.update", changed)).not.toHaveProperty("error");
}

/** By which an address gets what not anybody can take. */
const GIFTS: Readonly<Record<string, (who: SignedUp) => unknown>> = {
  "is made an administrator": ({ email }) => appoint(community, email),
  "gets a role by a list of the organisers": ({ personId, email }) =>
    registerListed(community, personId, email),
  "is named as a speaker or for a booth": ({ email }) => new PeopleFinder(community).findOwner(email),
};

/** By which its owner comes themselves. */
const COMINGS: typeof GIFTS = {
  "comes by the organisers' other site": ({ email }) =>
    logIn({ jwt: jwt.sign({ email }, SECRET, { expiresIn: 60 }), communityId }),
  "chooses a password by a mail": async ({ userId }) => {
    // Made directly, in place of asking for a mail and reading it.
    const { token } = getCollection(PASSWORD_RESET_TOKENS).createNew({ communityId, userId });
    const chosen = { token, password: OWN_PASSWORD, confirmPassword: OWN_PASSWORD, communityId };
    expect(await (await event.connect()).call("users.resetPassword", chosen)).not.toHaveProperty("error");
  },
};

/**
 * Counts the mails to the owner that wait in the outbox for this user. Tests use it to show that
 * repeated gifts do not send repeated mails.
 */
const notices = (userId: string): number =>
  getCollection("outbox").find({ type: "OWNER_NOTICE", "data.userId": userId }).count();

// Runs for each gift and each coming, so a new entry in either table is tested here without
// further code.
test.each(Object.entries({ ...GIFTS, ...COMINGS }))(
  "who has signed up with another's address is out once its owner %s",
  async (how, claim) => {
    const stranger = await signUp();
    // The owner signs in before the claim, from a browser that the stranger has not used. Both
    // then have a session, and the claim has to tell them apart.
    const owner = await logIn({ resume: mailedLink(stranger.userId), browser: randomSecret() });
    await claim(stranger);
    // Waits for the server to end the session; if it does not, the test runs into its time limit.
    await stranger.client.closed;
    expect(await stranger.canComeBack()).toEqual([false, false]);
    // A new password ends all sessions.
    if (how === "chooses a password by a mail") await owner.closed;
    else expect(await owner.call("users.getQrCode")).toHaveProperty("result");
  },
);

test.each(Object.entries(GIFTS))(
  "who had signed up themselves, and %s, presses one button and has all of it with their password",
  async (_how, give) => {
    const member = await signUp();
    const { userId, email, browser, token, client } = member;
    // Another event of the same account, in which the address is given nothing. It shows that the
    // session is refused in one event and not ended altogether.
    const other = event.store(COMMUNITIES, { accountId, slug: `other${++count}`, ...OPEN });
    await give(member);
    // Given a second time on purpose: the count below must still be one.
    await give(member);
    await client.closed;
    expect(notices(userId)).toBe(1);
    // The page comes back by itself, and hears why it is signed out; in other events it goes on.
    const back = await (await event.connect()).call("login", { resume: token });
    // The reason has a name of its own, so that the page can explain it instead of showing an
    // ordinary failure.
    expect(back["error"]).toMatchObject({ error: "left-to-owner" });
    await logIn({ resume: token, communityId: other });

    // On another device the button says nothing for the password.
    const press = async (pressedIn: string) =>
      (await (await event.connect()).call("login", { resume: mailedLink(userId), browser: pressedIn }))[
        "result"
      ];
    // A browser that has not seen the password proves the address but not that the password
    // belongs to the same person. The login succeeds, names the doubted address, and leaves
    // password and link shut.
    expect(await press(randomSecret())).toMatchObject({ doubtedAt: email });
    expect(await member.canComeBack()).toEqual([false, false]);
    // This browser has been used with the password and now with the mailed link, so both are taken
    // for one person and the earlier ways open again.
    expect(await press(browser)).not.toHaveProperty("doubtedAt");
    expect(await member.canComeBack()).toEqual([true, true]);
  },
);

test("who is made a colleague by a booth's staff goes on undisturbed", async () => {
  const member = await signUp();
  // The gift comes from a booth's staff and not from the organisers. The empty `awaited` says that
  // nobody has to prove an address for it.
  const colleague = { organizationId: event.organizationId, emails: [member.email] };
  expect(await event.call("staff", "organizations/profile#addMember", colleague)).toMatchObject({
    awaited: [],
  });
  expect(await member.client.call("users.getQrCode")).toHaveProperty("result");
  expect(await member.canComeBack()).toEqual([true, true]);
});

test("an address that is given something while its user's password is looked at stays what it is", async () => {
  const { personId, userId, email } = await signUp();
  // This one goes on after the appointment, and hears the answer.
  const client = await logIn({ resume: mailedLink(userId), browser: randomSecret() });
  const user = { emails: [{ address: `thief${++count}@fair.example` }], password: PASSWORD };
  // Not awaited here: the request has to be under way while the address is appointed.
  const changing = client.call("person.update", {
    selector: { _id: personId },
    changes: { user },
    communityId,
  });
  // Lets the request get going first. Were the appointment made before it, this would test a plain
  // refusal and not the overlap.
  await client.settle();
  appoint(community, email);
  // The password is right, and the change is refused all the same, because the address has gained
  // something in the meantime.
  expect((await changing)["error"]).toMatchObject({ error: "validation-error" });
  expect(getCollection(USERS).findOne(userId)?.emails).toMatchObject([{ address: email }]);
});

test("who has shown that the address is theirs keeps everything, and so does who came by an invitation", async () => {
  const member = await signUp();
  // The link is opened in the browser that knows the password. This has to come before the gifts,
  // which would otherwise shut the password out.
  await logIn({ resume: mailedLink(member.userId), browser: member.browser });
  appoint(community, member.email);
  keepForOwner(community, member.email);
  expect(await member.canComeBack()).toEqual([true, true]);

  const email = "invited@fair.example";
  // Created by the organisers, so at first there is no password that a stranger could have chosen.
  const { userId, personId } = getCollection(USERS).findOrCreatePersonProfile({
    accountId,
    communityId,
    email,
  });
  const invited = await logIn({ resume: mailedLink(userId) });
  const newPassword = "chosen later";
  // Chosen in a session that began with the mailed link, so the password comes from somebody who
  // reads the mail.
  await invited.call("users.changePassword", { userId, newPassword, communityId });
  // Another address beside it takes nothing from the first.
  await changeAddresses(invited, personId, [email, "second@fair.example"], newPassword);
  keepForOwner(community, email);
  appoint(community, email);
  // Names no browser: the password alone has to be enough after both gifts.
  await logIn({ user: { email }, password: newPassword });
  expect(await invited.call("users.getQrCode")).toHaveProperty("result");
});

test("who has been a member since before this was asked shows it by choosing a password", async () => {
  const member = await signUp();
  const { userId, email } = member;
  // Sets the same mark that `addMember` leaves for an address that the sign-in service has not
  // vouched for.
  doubtOwner(userId, email, "slight");
  // The question mark satisfies the type of the table. A misspelt name would still be noticed,
  // since the last login needs the password that this sets.
  await COMINGS["chooses a password by a mail"]?.(member);
  appoint(community, email);
  await logIn({ user: { email }, password: OWN_PASSWORD });
});

test("membership asks for the owner only where not anybody can join, once, and with a mail and a word on the page", async () => {
  const { userId, email, token, canComeBack } = await signUp();
  // Anybody can join at this point, so membership is no gain and nothing is asked.
  keepForOwner(community, email, "membership");
  expect(await canComeBack()).toEqual([true, true]);
  event.change(COMMUNITIES, communityId, CLOSED);
  // Being named is not enough to ask for the owner, even in a closed event; membership in the next
  // step is.
  keepForOwner(communityNow(), email, "name");
  expect(await canComeBack()).toEqual([true, true]);
  keepForOwner(communityNow(), email, "membership");
  const refused = await (await event.connect()).call("login", { resume: token });
  expect(refused["error"]).toMatchObject({ error: "left-to-owner" });
  // The same gain again, which must not add to the one notice.
  keepForOwner(communityNow(), email, "membership");
  expect(notices(userId)).toBe(1);
  // Later tests sign up by the form and need the event open.
  event.change(COMMUNITIES, communityId, OPEN);
});

/** An event in preparation, whose organisers have imported somebody. */
function prepareEvent(named: SignedUp, gain?: Gain, access: object = CLOSED): string {
  // `access` is spread last and wins: passing OPEN as it stands would launch the event. Callers
  // who want it open but in preparation therefore set `hasLaunched` back to false.
  const next = event.store(COMMUNITIES, { accountId, slug: `next${++count}`, hasLaunched: false, ...access });
  // Same account and same address, so this adds a profile in the new event to the user who has
  // signed up.
  getCollection(USERS).findOrCreatePersonProfile({ accountId, communityId: next, email: named.email });
  const community = getCollection(COMMUNITIES).findOne(next) ?? expect.fail();
  registerListed(community, named.personId, named.email, gain);
  return next;
}

/**
 * Asks for something that needs access to the event, and takes the lack of an error for being in.
 */
const isIn = async (client: PlainClient, next: string): Promise<boolean> =>
  (await client.call("users.getAuthenticatedUrl", { communityId: next }))["error"] === undefined;

// The columns are the words for the title, the gain, the settings, and whether the stranger gets
// in. The last row alone lets them in, as anybody could take that membership.
test.each([
  ["a role", undefined, CLOSED, false],
  ["a role where anybody can join", undefined, OPEN, false],
  ["membership", "membership", CLOSED, false],
  ["membership that anybody can take", "membership", OPEN, true],
] as const)(
  "an event in preparation keeps %s for the address' owner, and signs nobody out",
  async (...given) => {
    const [, gain, access, isOpen] = given;
    const stranger = await signUp();
    const next = prepareEvent(stranger, gain, { ...access, hasLaunched: false });
    const owner = await logIn({ resume: mailedLink(stranger.userId), browser: randomSecret() });
    // The first step does nothing and the second launches the event, so the same expectations are
    // checked before and after the launch.
    for (const open of [() => {}, () => getCollection(COMMUNITIES).launch(next)]) {
      open();
      expect(await isIn(stranger.client, next)).toBe(isOpen);
      expect(await isIn(owner, next)).toBe(true);
      // What is kept back in the new event must not cost the stranger their access to the first
      // one.
      expect(await stranger.canComeBack()).toEqual([true, true]);
    }
    // The mail is now read in the stranger's own browser, which shows that they are the owner.
    // Their older session gets in without a new login.
    await logIn({ resume: mailedLink(stranger.userId), browser: stranger.browser });
    expect(await isIn(stranger.client, next)).toBe(true);
  },
);

test("who administers an event in preparation goes on with it when a list names their new address", async () => {
  const { client, personId, email } = await signUp();
  const next = event.store(COMMUNITIES, { accountId, slug: `next${++count}`, hasLaunched: false });
  // The administration is there before the list names the address, so it cannot be something that
  // came by the address.
  event.store(PEOPLE_PROFILES, { personId, communityId: next, membership: { isAdmin: true } });
  registerListed(getCollection(COMMUNITIES).findOne(next) ?? expect.fail(), personId, email);
  expect(await isIn(client, next)).toBe(true);
});

test("nobody takes along what waits for the owner of their address", async () => {
  const stranger = await signUp();
  const { client, personId, userId, email } = stranger;
  const next = prepareEvent(stranger);
  // The old address stays in the list, behind a new one. Even this is refused while something
  // waits for its owner.
  const emails = [{ address: `mine${count}@fair.example` }, { address: email }];
  const change = {
    selector: { _id: personId },
    changes: { user: { emails, password: PASSWORD } },
    communityId,
  };
  expect((await client.call("person.update", change))["error"]).toMatchObject({ error: "validation-error" });
  // Organisers who correct an address mean its owner.
  const { personId: chief } = event.people.administrator;
  // The correction is then made by somebody who administers both events in which the person has a
  // profile.
  event.store(PEOPLE_PROFILES, { personId: chief, communityId: next, membership: { isAdmin: true } });
  const right = `right${count}@fair.example`;
  await changeAddresses(await event.connect("administrator"), personId, [right]);
  // The correction does not let the old session in. The link made for the corrected address does,
  // as the next expectation shows.
  expect(await isIn(client, next)).toBe(false);
  expect(await isIn(await logIn({ resume: mailedLink(userId) }), next)).toBe(true);
});

test("who proves an address of their own does not get what waits for the owner of the one before it", async () => {
  const stranger = await signUp();
  const { client, personId, userId, email, browser } = stranger;
  const own = `own${++count}@fair.example`;
  // The second address is added while nothing waits for the first; after the appointment such a
  // change would be refused.
  await changeAddresses(client, personId, [email, own]);
  appoint(community, email);
  const token = jwt.sign({ email: own }, SECRET, { expiresIn: 60 });
  // The answer is not looked at. What counts is what is known of the two addresses afterwards.
  await (await event.connect()).call("login", { jwt: token, communityId, browser });
  expect(doubtOf(userId, own)).toBeUndefined();
  // The next list names the owner.
  const named = getCollection(USERS).findOrCreatePersonProfile({ accountId, communityId, email });
  expect(named.userId).toBe(userId);
  // Proving the one address must not settle the question for the other: the list finds the same
  // user, who is still waited for.
  expect(isAwaited(userId, email)).toBe(true);
});

test("an administration that waits for its owner opens no other event, and nobody's account", async () => {
  const stranger = await signUp();
  const { personId, email, token } = stranger;
  // Two events for two ways to an administration: one by appointment, the other as a stored
  // profile that `keepAsElsewhere` is then told about.
  const [next, copy] = [1, 2].map(() => {
    const _id = event.store(COMMUNITIES, { accountId, slug: `next${++count}`, ...OPEN });
    return getCollection(COMMUNITIES).findOne(_id) ?? expect.fail();
  });
  // Tells the compiler that both are there, as taking them out of an array does not.
  if (!next || !copy) expect.fail();
  appoint(next, email);
  event.store(PEOPLE_PROFILES, { personId, communityId: copy._id, membership: { isAdmin: true } });
  keepAsElsewhere(copy);
  // The session is resumed without naming either event, so the login itself succeeds and the
  // refusals come from the events.
  const client = await logIn({ resume: token });
  expect([await isIn(client, next._id), await isIn(client, copy._id)]).toEqual([false, false]);

  // Where they administer an event of their own, its members may take part in the other one.
  const profile = getCollection(PEOPLE_PROFILES).findOne({ personId, communityId })?._id ?? "";
  event.change(PEOPLE_PROFILES, profile, { membership: { isAdmin: true } });
  const { member } = event.people;
  // This profile makes the member a part of the other event too. Changing their address would
  // reach into that event, where the stranger's administration still waits.
  event.store(PEOPLE_PROFILES, { personId: member.personId, communityId: next._id });
  const user = { emails: [{ address: `thief${++count}@fair.example` }] };
  const change = { selector: { _id: member.personId }, changes: { user }, communityId };
  // Refused for lack of rights, unlike the changes to one's own addresses above, which fail as
  // invalid.
  expect((await client.call("person.update", change))["error"]).toMatchObject({ error: "permission-denied" });
});

/**
 * Runs a whole import of a CSV text: a small outside server hands out the text, the job points to
 * it, and the job is run right here. When this returns, the list has been worked through.
 */
async function importList(text: string, mappings: object, dataModelName = "People"): Promise<void> {
  const { root } = await startOutsideSystem(() => text);
  const list = getCollection(IMPORT_JOBS).insert({
    communityId,
    dataModelName,
    dataSource: "FileUpload",
    status: "queued",
    fileInfo: { fileType: "CSV", fileUrl: root },
    fieldMappings: { mappings },
  });
  // The signal is not triggered and progress is ignored; the import just needs both.
  await runImport(list, { signal: new AbortController().signal, onProgress: () => {} });
}

test("nor do they take along what later lists give to an address by which one has named them", async () => {
  const { client, personId, userId, email, browser } = await signUp();
  // The list gives no more than a first name. Having named the address is already enough to hold
  // it, since later lists may give more to it.
  await importList(`Mail,First\n${email},Ada`, { Mail: "email", First: "firstName" });
  const emails = [{ address: `other${count}@fair.example` }];
  const changes = { user: { emails, password: PASSWORD } };
  const change = { selector: { _id: personId }, changes, communityId };
  expect((await client.call("person.update", change))["error"]).toMatchObject({ error: "validation-error" });
  // Reading the mail in the same browser settles whose address it is, and the change refused
  // before now passes.
  await logIn({ resume: mailedLink(userId), browser });
  expect(await client.call("person.update", change)).not.toHaveProperty("error");
});

test("nor do they come on stage by an address with which they sat in the audience", async () => {
  // The order counts below: the first id is the attendee's, the second the speaker's.
  const roles = ["attendee", "speaker"].map((key) =>
    event.store(MEETINGS_ROLES, { communityId, key, name: key }),
  );
  const { client, personId, email } = await signUp();
  const mappings = { Id: "externalId", Title: "name", For: "people.attendee", By: "people.speaker" };
  // The last column is empty, so the address is named in the audience and not on stage.
  await importList(`Id,Title,For,By\n7,Tides,${email},`, mappings, "Agenda");
  const seat = () => getCollection(MEETINGS_MEMBERSHIPS).findOne({ personId })?.rolesIds;
  expect(seat()).toEqual([roles[0]]);
  await changeAddresses(client, personId, [`other${count}@fair.example`]);
  // The same session by its id 7, but now the former address stands in the speaker's column. The
  // person has given that address up, so the role must not come to them.
  await importList(`Id,Title,For,By\n7,Tides,,${email}`, mappings, "Agenda");
  expect(seat()).not.toContain(roles[1]);
});

// An id alone says nothing about who owns an address, so it has to lead back to the address that a
// list once gave for it.
test("an id by which a speaker or a helper is named means the owner of the address that a list has for it", async () => {
  const [stranger, member] = [await signUp(), await signUp()];
  // Later the list has no address any more.
  for (const address of [stranger.email, ""])
    await importList(`Id,Mail\nP-7,${address}\nP-8,${member.email}`, {
      Id: "membership.externalId",
      Mail: "email",
    });
  await logIn({ resume: mailedLink(member.userId), browser: member.browser });
  // No list knows this one, which she has not shown to be hers yet.
  await changeAddresses(member.client, member.personId, [`other${count}@fair.example`]);
  // Names the person by the id alone and gives a right with it. The member has shown that the
  // listed address is hers, so she keeps her session although she has since changed it.
  await importList("Id,Staff\nP-8,yes", { Id: "membership.externalId", Staff: "membership.isEventStaff" });
  const people = new PeopleFinder(community);
  // Both ids have to lead to somebody, also the one whose address the last lists left out.
  for (const id of ["P-7", "P-8"]) expect(people.findOwner(id)).toBeDefined();
  expect(await stranger.canComeBack()).toEqual([false, false]);
  expect(await member.client.call("users.getQrCode")).toHaveProperty("result");
});

test("a list asks for the owner where it gives a label that opens more than every member may see", async () => {
  const collectionName = PEOPLE_PROFILES;
  const labelSetId = getCollection(LABEL_SETS).insert({ communityId, name: "Ribbons", collectionName });
  // Only a set that is used for permissions can make a label open anything.
  const ribbons = { type: "Labels", labelSetId, isUsedForPermissions: true };
  event.store(PROFILES_ATTRIBUTES, { communityId, collectionName, name: "ribbons", ...ribbons });
  const rule = { communityId, group: GROUPS.PAGES, can: [CRUD.READ] };
  const permissions = getCollection(PERMISSIONS);
  // New labels join the rules for all.
  const forAll = { ...rule, source: SOURCE_ROLES.NO_ROLE, autoUpdateSource: true };
  // Two rules for everybody, one that allows and one that forbids. A label that has merely joined
  // them gives its holder nothing special.
  permissions.createWithRoles({ ...forAll, target: TARGET_ROLES.HOME });
  permissions.createWithRoles({ ...forAll, can: undefined, cannot: [CRUD.READ], target: TARGET_ROLES.MAP });
  // Created after the rules for all, so that it joins them like any new label; the rule that
  // follows is what sets it apart.
  const labelId = getCollection(LABELS).findOrCreate({
    communityId,
    name: "Press",
    collectionName,
    labelSetId,
  });
  permissions.createWithRoles({ ...rule, source: { labelId }, target: TARGET_ROLES.PAGE });

  // Two people in one list: one gets the label with a rule of its own, the other a label that the
  // import has yet to create.
  const [press, guest] = [await signUp(), await signUp()];
  const mappings = { Mail: "email", Ribbon: `labels.${labelSetId}` };
  await importList(`Mail,Ribbon\n${press.email},Press\n${guest.email},First Timer`, mappings);
  expect(await press.canComeBack()).toEqual([false, false]);
  expect(await guest.canComeBack()).toEqual([true, true]);
});

test("who signs in to an event that waits for the owner is sent a mail, and comes in by it with their password", async () => {
  const { userId, email, browser, token } = await signUp();
  // Closed and not yet launched, so membership is something that not anybody can take.
  event.change(COMMUNITIES, communityId, { ...CLOSED, hasLaunched: false });
  keepForOwner(communityNow(), email, "membership");
  // Names the user by the address and in the browser of the first login, which is what later lets
  // the mailed link vouch for this password.
  const password = { user: { email }, password: PASSWORD, browser };
  for (const way of [password, { resume: token }])
    expect((await (await event.connect()).call("login", way))["error"]).toMatchObject({
      error: "left-to-owner",
    });
  // Only who types their password asks for another mail.
  expect(notices(userId)).toBe(1);
  // The link comes first and the password after it: opened in the same browser, it makes the
  // password good again.
  await logIn({ resume: mailedLink(userId), browser });
  await logIn(password);
  event.change(COMMUNITIES, communityId, OPEN);
});

test("the phone app is told so too, whose connection may be another event's", async () => {
  const stranger = await signUp();
  const next = prepareEvent(stranger);
  const password = { user: { email: stranger.email }, password: PASSWORD };
  // Without an event the password is accepted, so the refusal below is due to the event that the
  // app names.
  await logIn(password);
  const refused = await (await event.connect()).call("login", { ...password, communityId: next });
  expect(refused["error"]).toMatchObject({ error: "left-to-owner" });
  // The refused login has sent the mail, although the connection was not opened for that event.
  expect(notices(stranger.userId)).toBe(1);
});

test("who has come while anybody could stays a member when sign-up ends", async () => {
  const { email, token } = await signUp();
  // Sign-up is enabled but the event not launched, so membership is still open to anybody when it
  // is given.
  event.change(COMMUNITIES, communityId, { ...OPEN, hasLaunched: false });
  keepForOwner(communityNow(), email, "membership");
  await logIn({ resume: token });
  // Closing sign-up afterwards must not turn the earlier membership into something that waits for
  // an owner.
  event.change(COMMUNITIES, communityId, CLOSED);
  await logIn({ resume: token });
  event.change(COMMUNITIES, communityId, OPEN);
});

// Each row is a history, and each step in it is the full list of addresses after that step.
// `[["own", "chief"], ["chief"]]` first adds the other address behind one's own and then drops
// one's own. All histories end with the other address alone.
test.each([
  [["chief"]],
  [["own", "chief"], ["chief"]],
  [["own", "chief"], ["chief", "own"], ["chief"]],
  [["chief", "own"], ["own", "chief"], ["chief"]],
])("who takes another's address gains nothing by it: %j, %j, %j", async (...history) => {
  const { userId, personId, email, token, browser } = await signUp();
  const chief = `chief${++count}@fair.example`;
  const resets: string[] = [];
  // Grows with each session and link the stranger obtains, so that the end of the test can try
  // every one of them.
  const ways = [token];
  // All that the stranger gets by the mails that reach them.
  const readMails = async (): Promise<void> => {
    // Mail goes to the first address. Once that is not the stranger's any more, as after
    // `["chief", "own"]`, they read nothing and collect nothing.
    if (getCollection(USERS).findOne(userId)?.emails?.[0]?.address !== email) return;
    const link = mailedLink(userId) ?? "";
    const { result } = await (await event.connect()).call("login", { resume: link, browser });
    // Keeps the link as well as the session it has opened, because either could outlive the change
    // of address.
    ways.push(link, String(memberOf(result, "token")));
    resets.push(getCollection(PASSWORD_RESET_TOKENS).createNew({ communityId, userId }).token);
  };
  await readMails();
  for (const names of history) {
    // Resumes the first session before each step, which thus has to last until the appointment.
    const client = await logIn({ resume: token });
    await changeAddresses(
      client,
      personId,
      names.map((name) => (name === "own" ? email : chief)),
    );
    // Uses everything collected so far in the stranger's browser, to see whether that wins them
    // anything. The answers do not matter yet.
    for (const resume of ways) await (await event.connect()).call("login", { resume, browser });
    await readMails();
  }
  // The appointment finds this very user, as they hold the address by now. What the stranger could
  // use to get in must therefore end here.
  expect(appoint(community, chief)).toBe(userId);
  for (const resume of ways)
    expect(await (await event.connect()).call("login", { resume, browser })).toHaveProperty("error");
  // A password reset that was mailed earlier would be a way back in, so these tokens have to be
  // void too.
  for (const reset of resets)
    expect(getCollection(PASSWORD_RESET_TOKENS).findValid({ token: reset, communityId })).toBeUndefined();
  // Taking the address has not proved it: it remains on the user, marked as not verified.
  expect(getCollection(USERS).findOne(userId)?.emails).toEqual([{ address: chief, verified: false }]);
});

test("an address that a member has only added to their own means its owner, who begins as somebody new", async () => {
  const member = await signUp();
  const { userId, personId, email, client, browser } = member;
  // Proves the first address, so whatever happens to the member below is due to the added one.
  await logIn({ resume: mailedLink(userId), browser });
  // Left out because that way begins with the user's id and not with an address, so it would say
  // nothing about the added one.
  const { "chooses a password by a mail": _, ...comings } = COMINGS;
  for (const [how, claim] of Object.entries({ ...GIFTS, ...comings })) {
    const added = `added${++count}@fair.example`;
    // The proven address stays in front and the unproven one is added behind it.
    await changeAddresses(client, personId, [email, added]);
    // Some say that they know nobody with it.
    await Promise.allSettled([Promise.resolve({ ...member, email: added }).then(claim)]);
    // Asks who has the address now. It must be somebody other than the member, even if the claim
    // itself has failed.
    const owner = getCollection(USERS).findOrCreatePersonProfile({ accountId, communityId, email: added });
    // The second argument names the case in the message, as all of them run within one test.
    expect(owner.userId, how).not.toBe(userId);
    // The added address is gone from the member, while the proven one and their ways to sign in
    // remain.
    expect(getCollection(USERS).findOne(userId)?.emails, how).toMatchObject([{ address: email }]);
    expect(await member.canComeBack(), how).toEqual([true, true]);
  }
});

test("who chooses a password by an address that a member has named before a proven one gets no account by it", async () => {
  const member = await signUp();
  const { userId, personId, email, client, browser } = member;
  await logIn({ resume: mailedLink(userId), browser });
  const named = `named${++count}@fair.example`;
  // Chooses a password by a mailed token. The argument is the browser in which it is done, the one
  // thing that differs between the two attempts.
  const choose = async (name: string) => {
    const { token } = getCollection(PASSWORD_RESET_TOKENS).createNew({ communityId, userId });
    const chosen = { token, password: OWN_PASSWORD, confirmPassword: OWN_PASSWORD, communityId };
    return (await event.connect()).call("users.resetPassword", { ...chosen, browser: name });
  };
  // The new address goes in front of the proven one, so mails for the user would now go to
  // somebody who has proved nothing.
  await changeAddresses(client, personId, [named, email]);
  expect((await choose(randomSecret()))["error"]).toMatchObject({ error: "not-allowed" });
  // The refused attempt also takes the named address away again, which is why it has to be added
  // once more below.
  expect(getCollection(USERS).findOne(userId)?.emails).toMatchObject([{ address: email }]);
  expect(await client.call("users.getQrCode")).toHaveProperty("result");
  // In the member's own browser it is them.
  await changeAddresses(client, personId, [named, email]);
  // The browser is the one in which the member has proved the other address, so the new password
  // is accepted and both addresses stay.
  expect(await choose(browser)).not.toHaveProperty("error");
  expect(getCollection(USERS).findOne(userId)?.emails).toMatchObject([
    { address: named },
    { address: email },
  ]);
});

test("a link by which a stranger has led the owner into their session does not make them the same", async () => {
  const stranger = await signUp();
  const { userId, email } = stranger;
  // Made by the stranger's own session and not by a mail, so it proves nothing about the address.
  const link = await stranger.client.call("users.generateLoginUrl", { userId, communityId });
  const browser = randomSecret();
  const { result } = await (
    await event.connect()
  ).call("login", { resume: memberOf(link["result"], "token"), browser });
  // The owner's browser has by now held the stranger's session, and even hands over its token with
  // the mailed link. Neither may count as a sign that the two are one person.
  await logIn({ resume: mailedLink(userId), browser, session: memberOf(result, "token") });
  appoint(community, email);
  // Had they been taken for the same, the stranger's password would have survived the appointment.
  expect(await stranger.canComeBack()).toEqual([false, false]);
});

test("whose address is corrected before they come is asked for nothing", async () => {
  const email = `wrong${++count}@fair.example`;
  // Entered by the organisers with a wrong address; nobody has signed in to this user yet.
  const { userId, personId } = getCollection(USERS).findOrCreatePersonProfile({
    accountId,
    communityId,
    email,
  });
  const administrator = await event.connect("administrator");
  const [right, newer] = [`right${count}@fair.example`, `newer${count}@fair.example`];
  await changeAddresses(administrator, personId, [right]);
  // Nobody has come by the wrong address, so there is nobody from whom the right one would have to
  // be protected.
  expect(doubtOf(userId, right)).toBeUndefined();
  await logIn({ resume: mailedLink(userId) });
  await changeAddresses(administrator, personId, [newer]);
  // The same correction after the first login is marked, since whoever came by the former address
  // may not be the owner of the newer one.
  expect(doubtOf(userId, newer)).toBe("later");
});
