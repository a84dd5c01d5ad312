/*
 * Runs sign-up, address changes, reading of credentials, the platform's administrator and reset
 * tokens through the registered collections on a test store. The collections are fetched once,
 * while each test begins with a new store beneath them and the same two events of one account.
 * Most tests go through `findOrCreatePersonProfile` and then count or read the records it left,
 * jobs included. One test shares its store with a second process.
 */
import { spawn } from "node:child_process";
import { checkPassword } from "korvessa-platform/accounts/users";
import { hashPassword } from "korvessa-platform/accounts/passwords";
import type { FindOptions } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { bundle } from "korvessa-platform/store/bundle";
import { testFolder, testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { MANY, signUpMany } from "korvessa-collections/collections/users/testing";
import generateUserName from "korvessa-utilities/lib/accounts/generate-user-name";
import { decryptAes } from "korvessa-vendor/crypto";
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";

// Has to run before the imports: the key for login codes is an imported constant, and without it
// `updateLoginQrCodeUrl` returns early and queues no job.
vi.hoisted(() => (globalThis.korvessaSettings = { public: {}, loginQrCodeSecret: "badge key" }));

const communities = getCollection("communities");
const users = getCollection("users");
const people = getCollection("people");
const profiles = getCollection("people-profiles");
const jobs = getCollection("jobs");
const tokens = getCollection("password-reset-tokens");

const accountId = randomId();
const [fair, summit] = [randomId(), randomId()];
const DAY = 24 * 60 * 60 * 1000;

beforeEach(() => {
  testStore();
  vi.spyOn(console, "log").mockReturnValue(undefined);
  vi.spyOn(console, "warn").mockReturnValue(undefined);
  insertEvents();
});

/**
 * The blanks and the capital in the access code are there to be ignored by the comparison. A test
 * that opens another store has to call this again, as the events are gone with the former one.
 */
function insertEvents(): void {
  for (const _id of [fair, summit])
    communities.insert(
      {
        _id,
        accountId,
        name: "Event",
        domain: "event.example",
        hasLaunched: true,
        signUpAccessCode: " Spring ",
      },
      { noHooks: true },
    );
}

test("signing up makes a user, a person and a profile, or nothing", async () => {
  const ada = { email: "Ada@example.org", accountId, communityId: fair };
  const password = await hashPassword("first");
  // The password is hashed beforehand, since the records are made in one synchronous step. Only
  // with `checkSignUpCode` is the access code compared at all.
  const signUp = (code?: string, communityId = fair) =>
    users.findOrCreatePersonProfile(
      { ...ada, communityId },
      { firstName: "Ada", signUpAccessCode: code },
      {},
      password,
      { checkSignUpCode: true },
    );
  for (const code of [undefined, "", "winter"])
    expect(() => signUp(code)).toThrow("Your access code is not correct. Your account was not created.");
  // The code is checked before the first write, so a refusal leaves neither records nor queued
  // work.
  expect([users, people, profiles, jobs].map((each) => each.find({}).count())).toEqual([0, 0, 0, 0]);

  // " Spring " is trimmed, and both sides are compared in small letters: "spring" equals "spring".
  const first = signUp("SPRING");
  expect(first).toMatchObject({ isNewUser: true, isNewProfile: true });
  const { userId, personId } = first;
  expect(users.findOne(userId)?.username).toBe(generateUserName("ada@example.org", accountId));
  expect(people.findOne(personId)).toMatchObject({ userId, firstName: "Ada", emailHash: expect.any(String) });
  // No answer means that the password fits.
  expect(await checkPassword(userId, "first")).toBeUndefined();

  // The list must match in length and order: first the badge code, whose content is the plain user
  // id, then the one for signing in, whose content is encrypted.
  const codes = jobs.find({ type: "GENERATE_QR_CODE" }).map(({ data }) => Object(data));
  expect(codes).toMatchObject([
    { _id: userId, content: userId, field: "qrCodeUrl" },
    { _id: userId, collectionName: "users", field: "loginQrCode" },
  ]);
  expect(decryptAes(codes[1].content, "badge key")).toContain("authToken=");

  // Coming again yields the same three ids; in the other event of the account only a profile is
  // added.
  expect(signUp("spring")).toEqual({ ...first, isNewUser: false, isNewProfile: false });
  expect(signUp("spring", summit)).toMatchObject({ userId, personId, isNewUser: false, isNewProfile: true });
  // An address counts within one account, so elsewhere it makes another user. Without a community
  // there is no profile.
  const elsewhere = users.findOrCreatePersonProfile({ ...ada, accountId: randomId(), communityId: null });
  expect(elsewhere).toMatchObject({ isNewUser: true, profileId: undefined });
  expect(elsewhere.userId).not.toBe(userId);
  // `isNewUser` requires an address, so it is false here although nobody was known.
  expect(users.findOrCreatePersonProfile({ accountId, communityId: fair }).isNewUser).toBe(false);
});

test("two processes that sign up the same people at once make each of them once", async () => {
  // Both processes open the same folder, which is how they meet.
  const folder = testFolder();
  testStore({ folder });
  insertEvents();
  const program = await bundle("korvessa-collections/collections/users/second-process.ts");
  const other = spawn(process.execPath, [program, folder, accountId, fair]);
  onTestFinished(() => void other.kill("SIGKILL"));
  let said = "";
  other.stdout.on("data", (text: Buffer) => (said += text.toString()));
  other.stderr.on("data", (text: Buffer) => (said += text.toString()));
  // The child says "ready" after it has begun to listen for the start time. Choosing that time
  // earlier would let its loading use up the head start.
  await vi.waitFor(() => expect(said).toContain("ready"));
  const startsAt = Date.now() + 50;
  other.stdin.write(String(startsAt));
  // Person 0 is due at `startsAt`, person 1 at 25 ms later, person 59 at 1475 ms. The waiting
  // blocks this process, so the child's output is read only afterwards.
  const newHere = signUpMany({ accountId, communityId: fair }, startsAt);
  await vi.waitFor(() => expect(said).toMatch(/\d+ new/));
  const newThere = Number(/(\d+) new/.exec(said)?.[1]);
  // However the two share them out, say 35 and 25, each person is new to exactly one.
  expect(newHere + newThere).toBe(MANY);
  expect([users, people, profiles].map((each) => each.find({}).count())).toEqual([MANY, MANY, MANY]);
});

test("a profile that was about to be removed comes back as it was", () => {
  const ada = { email: "ada@example.org", accountId, communityId: fair };
  const { profileId = "" } = users.findOrCreatePersonProfile(ada, { firstName: "Ada" });
  profiles.update(profileId, { $set: { removedAt: new Date() } });
  // The profile counts as new because only those without `removedAt` are counted as present, yet
  // its id and its first name stay.
  expect(users.findOrCreatePersonProfile(ada, { firstName: "Eve" })).toMatchObject({
    profileId,
    isNewProfile: true,
  });
  expect(profiles.findOne(profileId)).toMatchObject({ firstName: "Ada" });
  expect(profiles.findOne(profileId)?.removedAt).toBeUndefined();
});

test("a user's name and hash follow their address, which nobody else of the account has", () => {
  const join = (email: string) => users.findOrCreatePersonProfile({ email, accountId, communityId: fair });
  const { userId, personId } = join("ada@example.org");
  const { emailHash } = people.findOne(personId) ?? {};
  join("bob@example.org");
  const move = (address: string) => users.updateWithHooks(userId, { $set: { emails: [{ address }] } });
  // The address is compared in small letters with those of other users, so Bob's is found despite
  // its capital.
  expect(() => move("Bob@example.org")).toThrow(
    "There already exists a user with the specified email address",
  );
  // Has to come before the move below, which gives Ada's address up.
  expect(() => users.create({ accountId, email: "ADA@example.org" })).toThrow("There already exists a user");
  move("eve@example.org");
  expect(users.findOneByEmail("Eve@example.org", accountId)).toMatchObject({
    _id: userId,
    username: generateUserName("eve@example.org", accountId),
  });
  expect(people.findOne(personId)?.emailHash).not.toBe(emailHash);
  // The former address leads to nobody now, so two addresses find one person.
  const found = users.getPeopleByEmails(["eve@example.org", "ada@example.org"], accountId);
  expect(found.map(({ _id }) => _id)).toEqual([personId]);
});

test("queries leave credentials out unless the server asks for them", async () => {
  const _id = await users.asyncCreate({ accountId, email: "ada@example.org", password: "first" });
  users.update(_id, { $set: { loginQrCode: "/codes/1.png" } });
  // As text, the whole result can be searched for credentials at whatever depth they lie.
  const read = (options?: FindOptions) =>
    JSON.stringify(users.findBy("id", { id: _id, accountId }, options).fetch());
  expect(read()).toContain("ada@example.org");
  expect(read()).not.toMatch(/scrypt|codes/);
  expect(read({ skipRestrictedFields: true })).toMatch(/scrypt.*codes/);
  expect(read({ fields: { username: 1 } })).not.toContain("ada@example.org");
});

test("the platform's administrator is one for the whole account, stays when others go, and is in no list", () => {
  expect(users.findKorvessaAdmin(accountId, fair)).toBeNull();
  expect(users.find({}).count()).toBe(0);
  const userId = users.findKorvessaAdmin(accountId, fair, true);
  expect(users.findKorvessaAdmin(accountId, summit)).toBe(userId);
  // The second event finds the person by account and needs no `create`: one user, one person, two
  // profiles.
  expect([users, people, profiles].map((each) => each.find({}).count())).toEqual([1, 1, 2]);
  expect(profiles.find({ "membership.isVisible": { $ne: false } }).count()).toBe(0);

  users.findOrCreatePersonProfile({ email: "ada@example.org", accountId, communityId: fair });
  vi.spyOn(console, "error").mockReturnValue(undefined);
  // Takes Ada's profile and spares the administrator's, which goes only with the explicit option
  // below.
  profiles.remove({ communityId: fair });
  expect(profiles.find({ communityId: fair }).map(({ membership }) => membership?.isKorvessaAdmin)).toEqual([
    true,
  ]);
  profiles.remove({ communityId: fair }, { allowKorvessaAdminRemoval: true });
  expect(profiles.find({ communityId: fair }).count()).toBe(0);
});

test("a reset token works once and for a day; the store has only its hash", () => {
  const [userId, communityId] = [randomId(), fair];
  const { token, tokenId } = tokens.createNew({ userId, communityId });
  const stored = tokens.table.find({ selector: { _id: tokenId } })[0]?.["token"];
  expect(stored).not.toBe(token);
  const isValid = (presented: unknown) =>
    tokens.findValid({ token: presented, communityId })?.userId === userId;
  // The stored hash fails because it is hashed once more. `{ $ne: null }` would match every token
  // as a condition, but whatever is no text turns the whole selector into null.
  expect([token, stored, "", { $ne: null }, undefined].map(isValid)).toEqual([
    true,
    false,
    false,
    false,
    false,
  ]);
  expect(tokens.findValid({ token, communityId: summit })).toBeUndefined();
  // The order matters: the first call marks the record, the second finds none unused, and then the
  // token is invalid.
  expect([tokens.markUsed(tokenId), tokens.markUsed(tokenId), isValid(token)]).toEqual([1, 0, false]);
  expect(tokens.findOne({ token, communityId })?.usedAt).toBeInstanceOf(Date);

  const old = tokens.createNew({ userId, communityId });
  // One second past the limit, as `findValid` wants a creation less than a day ago.
  const createdAt = new Date(Date.now() - DAY - 1000);
  tokens.update(old.tokenId, { $set: { createdAt } }, { noHooks: true });
  expect(isValid(old.token)).toBe(false);
});
