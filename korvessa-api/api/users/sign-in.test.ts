/*
 * Tries signing up, joining, resetting and changing passwords, guessing access codes and making
 * login links, by calling the methods through connected clients. One event is started for the
 * whole run and its data is shared, so the order of the tests matters: the first one signs Ada up,
 * and the one about reset tokens looks her up again. Sign-up is opened and the access code cleared
 * before each test, while other changes to the event stay. Tests about guessing move a faked date,
 * which is given back after each test.
 */
import { afterAll, afterEach, beforeEach, expect, test, vi } from "vitest";
import "imports/api/methods";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { createLoginToken } from "korvessa-platform/accounts/login-tokens";
import { getCollection } from "korvessa-platform/collection/registry";
import type { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { randomSecret } from "korvessa-platform/random";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import generateUserName from "korvessa-utilities/lib/accounts/generate-user-name";

const event = await TestEvent.start();
afterAll(() => event.stop());

const { COMMUNICATION_CAMPAIGNS, COMMUNITIES, PASSWORD_RESET_TOKENS, PEOPLE, PEOPLE_PROFILES, USERS } =
  COLLECTIONS_NAMES;
const { accountId, communityId, elsewhere } = event;

const users = () => getCollection(USERS);
/**
 * Writes straight to the table of the shared event and touches just the named fields. What
 * `beforeEach` does not set again, such as `signUpCampaignTemplateId`, stays for later tests.
 */
const set = ($set: object) =>
  getCollection(COMMUNITIES).table.update({ _id: communityId }, { $set: { ...$set } });
/**
 * Users first, then profiles, so that two calls can be compared as arrays.
 */
const counts = () => [USERS, PEOPLE_PROFILES].map((name) => getCollection(name).find({}).count());

const ada = { email: "ada@example.org", password: "first password", communityId, accountId };
const userNameOf = (email: string) => ({ username: generateUserName(email, accountId) });

// `void` drops the result of the update, since Vitest would take a returned function for a cleanup
// and call it.
beforeEach(() => void set({ isSignUpEnabled: true, signUpAccessCode: "" }));
// Runs after a failed test as well, so a faked date does not leak into the next one.
afterEach(() => void vi.useRealTimers());

test("somebody signs up once, is welcomed, signs in, and is a member until they sign out", async () => {
  const campaigns = getCollection(COMMUNICATION_CAMPAIGNS);
  const signUpCampaignTemplateId = event.store(COMMUNICATION_CAMPAIGNS, {
    communityId,
    name: "Welcome",
    status: "template",
    modalities: ["email"],
    contentLayoutId: communityId,
  });
  set({ signUpCampaignTemplateId });
  const client = await event.connect();
  const values = { ...ada, isSignUp: true, firstName: "Ada" };
  expect(await client.call("users.signUp", values)).toMatchObject({
    result: { isNewUser: true, isNewProfile: true },
  });
  // The same address with another password finds the user and the profile that are there. It is no
  // error, but neither flag is true.
  expect(await client.call("users.signUp", { ...values, password: "another one" })).toMatchObject({
    result: { isNewUser: false, isNewProfile: false },
  });
  const audienceList = [users().findOneByEmail(ada.email, accountId)?._id];
  // Arrays must agree in length here, so a second welcome for the repeated sign-up would fail the
  // test.
  expect(campaigns.find({ status: "queued" }).fetch()).toMatchObject([{ name: "Welcome", audienceList }]);

  // Signs in with other capitals than at sign-up, so both spellings have to lead to the same user
  // name.
  const signIn = (password: string) =>
    client.call("login", { user: userNameOf("ADA@example.org"), password });
  // The password of the repeated sign-up must not have replaced the first one.
  expect(await signIn("another one")).toMatchObject({ error: { error: "login-failed" } });
  expect(await signIn(ada.password)).toMatchObject({ result: { token: expect.any(String) } });

  const joined = await client.call("users.checkOrCreateProfile", { communityId });
  // The first name was given at sign-up and not to this call, so finding it shows that the
  // existing profile was answered.
  expect(getCollection(PEOPLE_PROFILES).findOne(String(joined["result"]))).toMatchObject({
    firstName: "Ada",
  });
  await client.call("logout");
  // The connection is still open after the logout, but the method asks for a logged-in user.
  expect(await client.call("users.checkOrCreateProfile", { communityId })).toMatchObject({
    error: { error: "permission-denied" },
  });
});

test.each([
  { what: "an event without sign-up", event: { isSignUpEnabled: false }, given: {}, error: "not-allowed" },
  { what: "a wrong access code", event: { signUpAccessCode: "spring" }, given: {}, error: "not-allowed" },
  { what: "no address", event: {}, given: { email: { $ne: "" } }, error: "validation-error" },
  {
    what: "an address that no mail reaches",
    event: {},
    given: { email: `${"a".repeat(250)}@example.com` },
    error: "validation-error",
  },
  { what: "a short password", event: {}, given: { password: "short" }, error: "validation-error" },
  {
    what: "an unknown event",
    event: {},
    given: { communityId: "nowhereNowhere234" },
    error: "scope-not-found",
  },
])("signing up with $what: $error, and nobody is there", async ({ event: fields, given, error }) => {
  set(fields);
  const client = await event.connect();
  // Counted after connecting, so that the comparison covers the refused call alone.
  const before = counts();
  const answer = await client.call("users.signUp", { ...ada, email: "eve@example.org", ...given });
  expect(answer).toMatchObject({ error: { error } });
  expect(counts()).toEqual(before);
});

test("an access code is asked of everybody who joins, also of users of the account", async () => {
  const client = await event.connect("memberElsewhere");
  const { userId, personId } = event.people.memberElsewhere;
  const join = async () =>
    (await client.call("users.checkOrCreateProfile", { communityId: elsewhere.communityId }))["result"];
  const $set = { isSignUpEnabled: true, signUpAccessCode: "spring" };
  getCollection(COMMUNITIES).table.update({ _id: elsewhere.communityId }, { $set });
  const profiles = getCollection(PEOPLE_PROFILES).table;
  // Removes the profiles but not the person, so `join` finds somebody known without a profile and
  // has to ask whether anybody may join.
  profiles.remove({ personId });
  // The elements are evaluated in order, so the profiles are counted after the refused attempt.
  expect([await join(), profiles.count({ selector: { personId } })]).toEqual([false, 0]);
  getCollection(COMMUNITIES).table.update({ _id: elsewhere.communityId }, { $set: { signUpAccessCode: "" } });
  const profileId = await join();
  expect(profiles.find({ selector: { personId } })).toMatchObject([{ _id: profileId }]);
  // Joining again answers the profile that is there and makes no second one.
  expect(await join()).toBe(profileId);
  expect(users().findOne(userId)).toBeDefined();
});

test("who was taken out of their last event joins another that is open to anybody, and nobody from another account", async () => {
  // Stores a user without a person, which is the state after being taken out of the last event.
  const userId = event.store(USERS, { accountId, emails: [{ address: "eve@example.org" }] });
  const join = async (who: string) =>
    (
      await (
        await event.connect({ ...event.people.member, userId: who })
      ).call("users.checkOrCreateProfile", { communityId })
    )["result"];
  set({ isSignUpEnabled: false });
  expect(await join(userId)).toBe(false);
  // A refused attempt must leave no person behind, which holds because `join` creates one only
  // after `mayAnybodyJoin` has agreed.
  expect(getCollection(PEOPLE).findOne({ userId })).toBeUndefined();
  set({ isSignUpEnabled: true });
  const profile = getCollection(PEOPLE_PROFILES).findOne(String(await join(userId)));
  expect(profile).toMatchObject({ communityId, personId: getCollection(PEOPLE).findOne({ userId })?._id });
  // `join` looks the user up by id and account together, so a user of another account is not found
  // even though the event is open.
  expect(await join(event.people.memberElsewhere.userId)).toBe(false);
});

test("a reset token sets a password once, however many come with it at the same time", async () => {
  // Relies on the first test having signed Ada up.
  const userId = users().findOneByEmail(ada.email, accountId)?._id ?? "";
  const { token } = getCollection(PASSWORD_RESET_TOKENS).createNew({ communityId, userId });
  const clients = await Promise.all([event.connect(), event.connect()]);
  const reset = (password: string, given = {}) => ({
    token,
    password,
    confirmPassword: password,
    communityId,
    ...given,
  });
  const [visitor] = clients;
  // These attempts fail on differing passwords, on a token that is no string, and on another event
  // than the token's. None of them may use the token up, since it has to work below.
  for (const [given, error] of [
    [{ confirmPassword: "something else" }, "validation-error"],
    [{ token: { $ne: "" } }, "validation-error"],
    [{ communityId: elsewhere.communityId }, "not-allowed"],
  ] as const)
    expect(await visitor?.call("users.resetPassword", reset("never stored", given))).toMatchObject({
      error: { error },
    });

  const passwords = ["second password", "third password"];
  // Both calls are sent before either is answered, so both may find the token valid before they
  // hash. The atomic step then lets one of them through.
  const answers = await Promise.all(
    clients.map((client, index) => client.call("users.resetPassword", reset(passwords[index] ?? ""))),
  );
  const failed = answers.filter(({ error }) => error);
  expect(failed).toMatchObject([{ error: { error: "not-allowed", reason: "Invalid/Expired token" } }]);
  // Answers come in the order of the clients and so of the passwords: if the second call won, the
  // index is 1 and the third password is the chosen one.
  const chosen = passwords[answers.findIndex(({ error }) => !error)];
  // Signing in must fail with the password of the losing call, with the one from sign-up and with
  // the one from the refused attempts.
  for (const password of [...passwords, ada.password, "never stored"]) {
    const answer = await visitor?.call("login", { user: userNameOf(ada.email), password });
    expect(Boolean(answer?.["error"])).toBe(password !== chosen);
  }
});

test("whoever resets their password signs out all who came before them, with tokens and links", async () => {
  const { userId } = event.people.otherMember;
  const stranger = await event.connect("otherMember");
  const tokens = getCollection(PASSWORD_RESET_TOKENS);
  // This token is never used itself. It has to end when the other one sets the password.
  const earlier = tokens.createNew({ communityId, userId });
  const { token } = tokens.createNew({ communityId, userId });
  const link = users().createLoginToken(userId);
  const owner = await event.connect();
  const password = "the owner's own";
  const browser = randomSecret();
  const chosen = { password, confirmPassword: password, communityId, browser };
  const user = { username: "owner" };
  event.change(USERS, userId, user);
  // Ten wrong passwords at once, from a new connection each time it is called.
  const guess = async () => {
    const guesser = await event.connect();
    await Promise.all(Array.from({ length: 10 }, () => guesser.call("login", { user, password: "guess" })));
  };
  await guess();
  expect((await owner.call("users.resetPassword", { ...chosen, token }))["error"]).toBeUndefined();
  // Waits until the connection that was there before the reset is closed. If it stayed open, the
  // test would run into its time limit.
  await stranger.closed;
  expect(await owner.call("users.resetPassword", { ...chosen, token: earlier.token })).toHaveProperty(
    "error",
  );
  expect(await owner.call("login", { resume: link.token })).toHaveProperty("error");
  // Neither the guesses behind their network address before this nor those since then keep them out.
  expect(await owner.call("login", { user, password })).toHaveProperty("result");
  // Nothing forgets these attempts, unlike those before the reset. The owner gets in because the
  // browser they name was remembered when they set the password.
  await guess();
  expect(await owner.call("login", { user, password, browser })).toHaveProperty("result");
});

/** So many days later nobody has been here lately. Then so many codes are wrong that the next ones wait. */
async function guessCodes(days: number) {
  set({ signUpAccessCode: "spring" });
  // Fakes the date alone, so timers and connections go on in real time. The days count from the
  // real present, as the date is restored between tests: 2 and then 4 put the second test about
  // two days after the first.
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + days * 24 * 60 * 60_000 });
  const early = await event.connect();
  vi.setSystemTime(Date.now() + 30_000);
  // 50 connections with 6 tries each make 300 wrong codes, sent one after another, and each must
  // still be answered as a wrong code. `early` was connected half a minute before them.
  const guessers = await Promise.all(Array.from({ length: 50 }, () => event.connect()));
  for (let round = 0; round < 6; round++)
    for (const guesser of guessers) expect(await tryCode(guesser, String(round))).toBe("not-allowed");
  return { early, guessers };
}

/**
 * Answers the error's name, or undefined when the sign-up went through, as `Object(undefined)` is
 * an empty object.
 */
const tryCode = async (client: PlainClient, signUpAccessCode: string) =>
  Object((await client.call("users.signUp", { ...ada, signUpAccessCode }))["error"]).error;

test("nobody finds out an access code by trying where members are, nor keeps those out who know it", async () => {
  const { early } = await guessCodes(2);
  // Makes the event a place where a member is. The next test begins without this and expects other
  // waiting times.
  await event.connect("member");
  // A connection has one looked at after half a minute, or half a minute after it was opened, or after the last one.
  const answered: string[] = [];
  // Sends the right code without waiting for the answer, and notes the name if one comes. The
  // empty handler is for calls that fail, for example because the connection ends first.
  const tryLater = async (client: PlainClient | undefined, name: string) => {
    client?.call("users.signUp", { ...ada, signUpAccessCode: "spring" }).then(
      () => answered.push(name),
      () => {},
    );
    // By its answer the call before it has begun.
    await client?.call("users.getCurrentTime");
  };
  await tryLater(early, "here before");
  await tryLater(await event.connect(), "just come");
  const patient = await event.connect();
  vi.setSystemTime(Date.now() + 30_000);
  expect(await tryCode(patient, "spring")).toBeUndefined();
  await tryLater(patient, "asked before");
  // One call of this connection is still waiting, so a further one is refused at once, even with
  // the right code.
  expect(await tryCode(patient, "spring")).toBe("too-many-requests");
  expect(answered).toEqual([]);
  // On a bad network they go on waiting where they were.
  const lost = await event.connect();
  await tryLater(lost, "lost");
  // 29.9 of the 30 seconds have passed when the connection is lost. The new one gets its answer
  // without another half minute, so it goes on with the tenth of a second that was left.
  vi.setSystemTime(Date.now() + 29_900);
  lost.close();
  await lost.closed;
  expect(await tryCode(await event.connect(), "spring")).toBeUndefined();
});

test("where no member is, all who guess an access code are as slow as one", async () => {
  const { guessers } = await guessCodes(4);
  // Neither somebody from elsewhere, nor who was taken out, nor who has signed in for another event alone is one.
  for (const who of ["memberElsewhere", event.addPerson({ removedAt: new Date() })] as const)
    await event.connect(who);
  // A token for the realm of another event signs in successfully, but must not make its user count
  // as a member who is here.
  const { token } = createLoginToken(event.people.member.userId, { realm: elsewhere.communityId });
  expect(await (await event.connect()).call("login", { resume: token })).toHaveProperty("result");
  vi.setSystemTime(Date.now() + 30_000);
  let answers = 0;
  // All 50 guess at the same time, and `answers` goes up with each reply. Calls that fail without
  // one are ignored.
  const guesses = guessers.map((guesser) =>
    tryCode(guesser, "guess").then(
      () => answers++,
      () => {},
    ),
  );
  await Promise.race(guesses);
  const patient = await event.connect();
  // After the first answer fewer than 25 of the 50 may have one, although half a minute has passed
  // for each of them.
  expect(answers).toBeLessThan(guessers.length / 2);
  // With the first member it is a place like others, also for those who are waiting.
  await event.connect("member");
  vi.setSystemTime(Date.now() + 30_000);
  // With a member here, one who has waited half a minute is answered while most of the guessers
  // are still waiting.
  expect(await tryCode(patient, "spring")).toBeUndefined();
  expect(answers).toBeLessThan(guessers.length / 2);
});

test("a password is changed by who knows it, and a first one chosen by the user alone", async () => {
  const { member } = event.people;
  const [client, administrator] = [await event.connect("member"), await event.connect("administrator")];
  // Leaves `oldPassword` out when none is given, as for somebody who chooses their first password.
  const change = (newPassword: string, oldPassword?: string) => ({
    userId: member.userId,
    newPassword,
    communityId,
    ...(oldPassword && { oldPassword }),
  });
  const denied = { error: { error: "not-allowed" } };
  expect(await client.call("users.changePassword", change("a"))).toMatchObject({
    error: { error: "validation-error" },
  });
  expect(await administrator.call("users.changePassword", change("taken over"))).toMatchObject(denied);
  const other = await event.connect("otherMember");
  expect(await other.call("users.changePassword", change("taken over"))).toMatchObject(denied);
  // The member has no password yet, so no old one is asked for. From here on it is, as the next
  // call shows.
  expect((await client.call("users.changePassword", change("my first")))["error"]).toBeUndefined();
  expect(await client.call("users.changePassword", change("my second", "guess"))).toMatchObject({
    error: { error: "login-failed" },
  });
  // The right old password does not help the administrator, because the change is for the user
  // alone.
  expect(await administrator.call("users.changePassword", change("taken over", "my first"))).toMatchObject(
    denied,
  );
  expect(
    (await client.call("users.changePassword", change("my second", "my first")))["error"],
  ).toBeUndefined();
});

test("a link that signs in is only for who asks for it, into events of their own", async () => {
  // Gives the event a host, against which the second link is compared below.
  set({ domain: "event.example" });
  const client = await event.connect("member");
  const { member, otherMember } = event.people;
  const ask = (userId: string, where = communityId) =>
    client.call("users.generateLoginUrl", { userId, communityId: where, callerName: "test" });
  const { result } = await ask(member.userId);
  expect(result).toMatchObject({ appUrl: expect.stringContaining("authToken=") });
  const again = await event.connect();
  const token = Object(result).token;
  // The token signs in on a connection that has never been logged in, and as the user who asked
  // for it.
  expect(await again.call("login", { resume: token })).toMatchObject({ result: { id: member.userId } });
  // Asking for somebody else fails at authorization, and asking for an event without a profile
  // fails in `run`. Both give the same error.
  for (const answer of [await ask(otherMember.userId), await ask(member.userId, elsewhere.communityId)])
    expect(answer).toMatchObject({ error: { error: "permission-denied" } });
  // A browser reads a destination with two leading slashes as another host. The link must still
  // begin with the event's own.
  const link = await client.call("users.getAuthenticatedUrl", { communityId, dest: "//evil.example/inbox" });
  expect(link["result"]).toMatch(/^http:\/\/event\.example\/.*authToken=/);
  const administrator = await event.connect("administrator");
  expect(
    await administrator.call("users.generateLoginUrl", { userId: member.userId, communityId }),
  ).toMatchObject({ error: { error: "permission-denied" } });
});
