/*
 * Plays whole sign-ins against the server's accounts code: a Client stands for a connection, and
 * its calls go through callMethod, which writes the user's id back to it. Before each test a store
 * in a test folder gets a users collection and the user ada, whose password hash is shared by the
 * tests. The hashing module is wrapped, so that tests can count the hashes that were begun or let
 * the server refuse them. That count runs on from test to test, so whoever measures empties it
 * first.
 */
import { createHash } from "node:crypto";
import { readFileSync, readdirSync } from "node:fs";
import { join } from "node:path";
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { beginAttempt } from "korvessa-platform/accounts/login-attempts";
import { createLoginToken } from "korvessa-platform/accounts/login-tokens";
import { onLogin, onLogout } from "korvessa-platform/accounts/login";
import { leaveToOwner } from "korvessa-platform/accounts/owner";
import { keepCredential, readAnswersBy } from "korvessa-platform/accounts/outside-credentials";
import type * as HashingProcesses from "korvessa-platform/accounts/hashing-processes";
import { hashPassword } from "korvessa-platform/accounts/passwords";
import type { StoredPassword } from "korvessa-platform/accounts/passwords";
import { checkPassword, createUser, setPassword } from "korvessa-platform/accounts/users";
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { currentTables } from "korvessa-platform/collection/tables";
import { isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { callMethod } from "korvessa-platform/methods/call-method";
import type { Connection } from "korvessa-platform/methods/invocation";
import { registerMethod } from "korvessa-platform/methods/registry";
import { randomSecret } from "korvessa-platform/random";
import { testFolder, testStore } from "korvessa-platform/store/testing";

/** What each hash that was computed has cost. */
const hashed = vi.hoisted((): object[] => []);
/**
 * vi.mock runs before the imports, so what its factory uses has to come from vi.hoisted. It is an
 * object because the wrapped scryptAside reads the flag anew at each call.
 */
const server = vi.hoisted(() => ({ isBusy: false }));
vi.mock("korvessa-platform/accounts/hashing-processes", async (importOriginal) => {
  const real = await importOriginal<typeof HashingProcesses>();
  // Notes the options before the real work starts, so hashed tells how many hashes were begun, not
  // how many are done. A refusal by a busy server comes first and adds nothing.
  const scryptAside: typeof real.scryptAside = (task) => {
    if (server.isBusy) return Promise.reject(new Error("Too many people are signing in"));
    hashed.push(task.options);
    return real.scryptAside(task);
  };
  return { ...real, scryptAside };
});

const MINUTE = 60_000;
const PASSWORD = "correct horse";
const SHA_256 = "4104d36f8da2c254349f85836793ebe029e0c957063a34c91c2e9203187b5631";

let folder: string;
let stored: StoredPassword;
let ada: string;

beforeEach(async () => {
  folder = testFolder();
  testStore({ folder });
  new DocumentCollection("users");
  // Hashing is slow by design, so only the first test to come here pays for it; later ones find
  // stored already set. The user is created anew each time.
  stored ??= await hashPassword(PASSWORD);
  // The capitals matter: the test of addresses signs in with small letters, and the last test
  // expects them stored so.
  ada = createUser({ username: "ada", email: "Ada@Example.org", accountId: "a1" }, stored);
});
// Runs after a failed test too, so that no faked clock reaches the next one.
afterEach(() => void vi.useRealTimers());

/** A client at some address, as the server's end of a connection knows it. */
class Client implements Connection {
  static #count = 0;
  /**
   * The count goes on through all tests, so no two clients share an id. Some tests use it as a
   * user name that nobody has.
   */
  readonly id = `c${++Client.#count}`;
  readonly openedAt = Date.now();
  readonly httpHeaders = {};
  userId: string | null = null;
  isClosed = false;
  /** Of all its calls. */
  key: string | undefined;
  readonly #closings: (() => void)[] = [];

  constructor(readonly clientAddress = "10.0.0.1") {}

  close(): void {
    this.isClosed = true;
    for (const callback of this.#closings) callback();
  }

  /**
   * A connection that is already closed calls back at once; kept in the list, the callback would
   * never run, as close has already gone through it.
   */
  onClose(callback: () => void): void {
    if (this.isClosed) callback();
    else this.#closings.push(callback);
  }

  /**
   * Calls are not queued here: several that are sent without await begin together, each with the
   * userId of that moment. What the method sets is seen by the next call.
   */
  call(name: string, ...params: unknown[]): Promise<unknown> {
    return callMethod(name, params, {
      userId: this.userId,
      connection: this,
      isSimulation: false,
      setUserId: (userId) => void (this.userId = userId),
      unblock: () => {},
      key: this.key,
    });
  }

  /** Answers the token, or the error's code. */
  async logIn(options: unknown): Promise<string> {
    // A refusal becomes a value instead of a throw, so tests compare both outcomes as text, and
    // Promise.all over many sign-ins does not stop at the first refusal.
    const answer = await this.call("login", options).catch((error: unknown) => error);
    if (!isFields(answer)) throw new Error("No answer");
    return String(answer["token"] ?? answer["error"]);
  }
}

const withPassword = (password: unknown, user: unknown = "ada") => ({ user, password });

// The last case sends a query operator in place of a name. Used as a selector, it would match any
// name greater than the empty text, ada's included.
test.each([
  { name: "a name", options: withPassword(PASSWORD), isIn: true },
  { name: "an address", options: withPassword(PASSWORD, { email: "ada@example.org" }), isIn: true },
  { name: "a digest", options: withPassword({ digest: SHA_256, algorithm: "sha-256" }), isIn: true },
  { name: "a wrong password", options: withPassword("wrong"), isIn: false },
  { name: "an unknown name", options: withPassword(PASSWORD, "eve"), isIn: false },
  { name: "a selector", options: withPassword(PASSWORD, { username: { $gt: "" } }), isIn: false },
])("who comes with $name: $isIn", async ({ options, isIn }) => {
  const client = new Client();
  const answer = await client.logIn(options);
  expect(client.userId).toBe(isIn ? ada : null);
  // One code for all refusals: the answer does not tell an unknown name from a wrong password.
  if (!isIn) expect(answer).toBe("login-failed");
});

test("whoever repeats a call over another connection is signed in there too, and out", async () => {
  const clients = [new Client(), new Client()];
  const usersAfter = async (name: string, ...params: unknown[]) => {
    for (const client of clients) {
      // Both clients send one key, as a call does that is repeated over a new connection.
      // Repeating the first answer would not be enough, since the second client's userId has to
      // change as well.
      client.key = "the same";
      await client.call(name, ...params);
    }
    return clients.map(({ userId }) => userId);
  };
  expect(await usersAfter("login", withPassword(PASSWORD))).toEqual([ada, ada]);
  expect(await usersAfter("logout")).toEqual([null, null]);
});

test("whoever sends many passwords at once holds up nobody else", async () => {
  const [greedy, other] = [new Client("10.3.0.1"), new Client("10.3.0.2")];
  let checked = 0;
  // Each guess names somebody else, so no single name gathers wrong passwords. The counter rises
  // as each answer comes, which shows how many were served before the other client.
  const all = Array.from({ length: 8 }, (_, number) =>
    greedy.logIn(withPassword("guess", `name ${number}`)).then(() => checked++),
  );
  expect(await other.logIn(withPassword(PASSWORD))).not.toBe("login-failed");
  // In the order in which they came it would be the last.
  expect(checked).toBeLessThan(7);
  await Promise.all(all);
});

test("whoever guesses in many connections holds up nobody behind the same address, and costs nothing after they have gone", async () => {
  const address = "10.3.0.3";
  const [guessers, browser] = [Array.from({ length: 40 }, () => new Client(address)), randomSecret()];
  const guess = () => guessers.map((client) => client.logIn(withPassword("guess", client.id)));
  // A sign-in from another address, before any guess, makes this browser one that ada has used.
  await new Client().logIn({ ...withPassword(PASSWORD), browser });
  // Even before anybody has answered them.
  const first = guess();
  // Emptied once the forty guesses are sent, so that it counts the hashes begun from here until
  // the browser has its answer. Served in order of arrival, the browser would wait behind all
  // forty.
  hashed.length = 0;
  await new Client(address).logIn({ ...withPassword(PASSWORD), browser });
  expect(hashed.length).toBeLessThan(30);
  await Promise.all(first);
  const second = guess();
  hashed.length = 0;
  // This time no browser is named, so the owner has only the right password and the shared
  // address.
  await new Client(address).logIn(withPassword(PASSWORD));
  expect(hashed.length).toBeLessThan(30);
  // Closing has to end the guesses that still wait: at least one is answered with the closed
  // connection instead of a checked password.
  for (const guesser of guessers) guesser.close();
  expect(await Promise.all(second)).toContain("connection-closed");
});

test("many who sign in at the same moment leave room for others: nothing is done for those whose turn has not come", async () => {
  // Each has an address of their own, so no limit for a single address can be what holds them
  // back.
  const people = Array.from({ length: 200 }, (_, number) => new Client(`10.3.1.${number}`));
  const answers = people.map((client) => client.logIn(withPassword("guess", client.id)));
  const attempts = () => currentTables().open("loginAttempts").count({ selector: {} });
  // Waits for the first attempt to be written. Without giving way to the event loop in each round,
  // the sign-ins could not go on and the loop would not end.
  while (attempts() === 0) await new Promise((resolve) => setImmediate(resolve));
  expect(attempts()).toBeLessThan(20);
  for (const client of people) client.close();
  await Promise.all(answers);
  // Still few after all have been answered: those who left while waiting never wrote an attempt.
  expect(attempts()).toBeLessThan(20);
});

test("a hall that comes back at the same moment leaves room for others: a session goes on within the turn of its call", async () => {
  const token = await new Client().logIn(withPassword(PASSWORD));
  const back = new Client();
  const answer = back.logIn({ resume: token });
  // Nothing has been awaited since the call, so the user must be set in its synchronous part,
  // before any other work gets a turn.
  expect(back.userId).toBe(ada);
  expect(await answer).toBe(token);
});

/** Whoever is made to wait has their answer soon. */
function hurry(): void {
  // Only setTimeout is faked; the interval below is real and moves the faked clock by a second
  // every 10 ms, so a wait of five seconds passes in about 50 ms. A clock that a test has already
  // stopped is kept, with its pending waits.
  if (!vi.isFakeTimers()) vi.useFakeTimers({ toFake: ["setTimeout"] });
  const clock = setInterval(() => vi.advanceTimersByTime(1000), 10);
  onTestFinished(() => clearInterval(clock));
}

test("where somebody guesses, names that nobody has cost nothing, and no answer tells them by its time", async () => {
  const address = "10.3.0.4";
  for (let number = 0; number < 500; number++) beginAttempt(`name ${number}`, undefined, { address });
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  hashed.length = 0;
  const answers: string[] = [];
  const guesses = ["ada", "nobody"].map(async (name) =>
    answers.push(await new Client(address).logIn(withPassword("guess", name))),
  );
  const owner = new Client(address);
  await owner.logIn(withPassword(PASSWORD));
  expect(owner.userId).toBe(ada);
  // The faked clock has not moved yet, so both guesses are still held back, while the owner with
  // the right password is already in.
  expect(answers).toEqual([]);
  hurry();
  await Promise.all(guesses);
  expect(answers).toEqual(["login-failed", "login-failed"]);
  // One for the guess at ada and one for her own sign-in; the guess at "nobody" began none.
  expect(hashed).toHaveLength(2);
});

test("who signs in to one account again and again in many connections holds up nobody behind the same address", async () => {
  const address = "10.3.0.5";
  const browsers = [randomSecret(), randomSecret(), randomSecret()];
  const signIn = (browser?: string) => new Client(address).logIn({ ...withPassword(PASSWORD), browser });
  for (const browser of browsers) await signIn(browser);
  let isOver = false;
  // Nine loops for each of the three known browsers. Each starts its next sign-in as soon as the
  // last is answered, until the flag is set.
  const greedy = Array.from({ length: 27 }, async (_, number) => {
    while (!isOver) await signIn(browsers[number % browsers.length]);
  });
  // logIn answers an error's code as text too, so the length tells a token from a refusal:
  // "login-failed" has only 12 characters.
  expect(await signIn()).toHaveLength(43);
  isOver = true;
  await Promise.all(greedy);
});

test("an unknown name takes as long as a wrong password", async () => {
  const costs: object[] = [];
  for (const name of ["ada", "nobody"]) {
    hashed.length = 0;
    expect(await new Client().logIn(withPassword("wrong", name))).toBe("login-failed");
    // A copy, because the next round empties the same array; otherwise both entries would be one
    // list and always equal.
    costs.push([...hashed]);
  }
  // Whatever else the two answers need is nothing beside the hash.
  expect(costs).toEqual([[expect.objectContaining({ N: 2 ** 15, r: 8, p: 3 })], costs[0]]);
});

test("a session goes on with its token until somebody signs out, and the store has only its hash", async () => {
  const client = new Client();
  const token = await client.logIn(withPassword(PASSWORD));
  const again = new Client();
  expect(await again.logIn({ resume: token })).toBe(token);
  expect(again.userId).toBe(ada);
  // Read as latin1, each byte becomes one character, so binary files can be searched as well.
  const files = readdirSync(folder).map((file) => readFileSync(join(folder, file), "latin1"));
  // Shows that the tokens' table has reached the files; without this the next check would also
  // pass on an empty folder.
  expect(files.join()).toContain("loginTokens");
  expect(files.join()).not.toContain(token);
  await again.call("logout");
  expect(again.userId).toBeNull();
  // The other connection with the same token is closed too, perhaps only after the logout has been
  // answered.
  await vi.waitFor(() => expect(client.isClosed).toBe(true));
  expect(await new Client().logIn({ resume: token })).toBe("login-expired");
});

test("a link's token starts a session of its own for each who comes with it, once or until it expires", async () => {
  const { token } = createLoginToken(ada, { expiresIn: 30 * MINUTE });
  const first = await new Client().logIn({ resume: token });
  const second = await new Client().logIn({ resume: token });
  expect(new Set([token, first, second]).size).toBe(3);

  const once = createLoginToken(ada, { isSingleUse: true }).token;
  expect(await new Client().logIn({ resume: once })).not.toBe("login-expired");
  expect(await new Client().logIn({ resume: once })).toBe("login-expired");

  // One minute past the link's thirty. The link no longer works, but the session that it started
  // has a token of its own and goes on.
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + 31 * MINUTE });
  expect(await new Client().logIn({ resume: token })).toBe("login-expired");
  expect(await new Client().logIn({ resume: first })).toBe(first);
});

test("a provider's answer signs in once, and only who has its secret and began the attempt", async () => {
  readAnswersBy(async (userId) => ({ userId }));
  const verifier = "known to the browser that began";
  // The token is the hash of the verifier, so only who knows the text from the beginning can show
  // that the attempt is theirs.
  const credentialToken = createHash("sha256").update(verifier).digest("base64url");
  const oauth = { credentialToken, credentialSecret: keepCredential(credentialToken, ada), verifier };
  // None of these failures uses the credential up: the right answer below still signs in, and only
  // after that is it spent.
  for (const wrong of [{ credentialSecret: "guess" }, { verifier: "guess" }, { verifier: undefined }])
    expect(await new Client().logIn({ oauth: { ...oauth, ...wrong } })).toBe("login-expired");
  const client = new Client();
  await client.logIn({ oauth });
  expect(client.userId).toBe(ada);
  expect(await new Client().logIn({ oauth })).toBe("login-expired");
});

test("too many wrong passwords stop whoever guesses, for a while, and nobody else", async () => {
  const told = vi.spyOn(console, "warn").mockReturnValue();
  onTestFinished(() => told.mockRestore());
  const guesser = new Client("10.0.0.66");
  // All twelve are under way at once, so the limit of ten has to count attempts as they begin;
  // counted after the answer, every one would get through.
  const guesses = await Promise.all(Array.from({ length: 12 }, () => guesser.logIn(withPassword("guess"))));
  expect(guesses.filter((answer) => answer === "login-failed")).toHaveLength(10);
  expect(await guesser.logIn(withPassword(PASSWORD))).toBe("too-many-attempts");
  // Three sign-ins were refused, two of the twelve and the one with the right password, yet the
  // warning is written once.
  expect(told).toHaveBeenCalledExactlyOnceWith(
    expect.stringMatching(/ ada@example\.org, from 10\.0\.0\.66$/),
  );
  expect(getCollection("users").findOne(ada)).toHaveProperty("failedLoginAttempts.0", expect.any(Date));

  const owner = new Client("10.0.0.2");
  await owner.logIn(withPassword(PASSWORD));
  expect(owner.userId).toBe(ada);

  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + 16 * MINUTE });
  await guesser.logIn(withPassword(PASSWORD));
  expect(guesser.userId).toBe(ada);
});

test("who was turned away by a busy server has not mistyped their password", async () => {
  const owner = new Client("10.0.0.7");
  // Nine guesses leave one of ten. If the three refusals by the busy server counted, the next
  // wrong password would already get "too-many-attempts" instead of "login-failed".
  await Promise.all(Array.from({ length: 9 }, () => owner.logIn(withPassword("guess"))));
  const report = vi.spyOn(console, "error").mockReturnValue();
  server.isBusy = true;
  for (let i = 0; i < 3; i++) expect(await owner.logIn(withPassword(PASSWORD))).toBe("internal-server-error");
  server.isBusy = false;
  report.mockRestore();
  // The guesses before still count.
  expect(await owner.logIn(withPassword("guess"))).toBe("login-failed");
  expect(await owner.logIn(withPassword(PASSWORD))).toBe("too-many-attempts");
});

test("whoever guesses at the owner's own network address locks them out of no browser that they have used before", async () => {
  const [browser, strangers] = [randomSecret(), randomSecret()];
  const from = (name: string, password: string) =>
    new Client().logIn({ ...withPassword(password), browser: name });
  expect(await from(browser, PASSWORD)).not.toBe("login-failed");
  await Promise.all(Array.from({ length: 10 }, () => from(strangers, "guess")));
  expect(await from(strangers, PASSWORD)).toBe("too-many-attempts");
  expect(await from(browser, PASSWORD)).toHaveLength(43);
  // There, guessing ends as soon as elsewhere.
  const guesses = await Promise.all(Array.from({ length: 12 }, () => from(browser, "guess")));
  expect(guesses.filter((answer) => answer === "login-failed")).toHaveLength(10);
  // Who has only the open page finds out no more by inventing browsers.
  const { token } = createLoginToken(ada);
  // Coming in with a token does not make the browser named beside it a known one, so its spent
  // guesses stay spent.
  await new Client().logIn({ resume: token, browser: strangers });
  expect(await from(strangers, "guess")).toBe("too-many-attempts");
});

test("whoever is signed in is asked for their password, however often others have guessed it behind the same address", async () => {
  registerMethod("checkOwnPassword", async function (password) {
    return (await checkPassword(ada, String(password)))?.error;
  });
  const owner = new Client();
  await owner.logIn(withPassword(PASSWORD));
  await Promise.all(Array.from({ length: 12 }, () => new Client().logIn(withPassword("guess"))));
  expect(await owner.call("checkOwnPassword", PASSWORD)).toBeUndefined();
  // Who has found the page open guesses no longer than others, in however many connections.
  const thief = new Client("10.0.0.5");
  await thief.logIn({ resume: createLoginToken(ada).token });
  // Six from each connection, at two addresses. Counted apart, all twelve would be checked; only
  // ten are, so both share one count for the signed-in user.
  const guesses = Array.from({ length: 12 }, (_, number) =>
    (number % 2 ? owner : thief).call("checkOwnPassword", "guess"),
  );
  expect((await Promise.all(guesses)).filter((answer) => answer === "login-failed")).toHaveLength(10);
});

test("a thousand people behind one network address sign in at once, also who has mistyped", () => {
  const address = "10.2.0.1";
  const people = Array.from({ length: 1000 }, (_, number) => `member ${number}`);
  const first = people.map((name) => beginAttempt(name, undefined, { address }));
  // There is no expect: the test fails if beginAttempt throws. These second attempts begin while
  // all thousand first ones still stand, as those are taken back only at the end.
  for (const name of people.slice(0, 300)) beginAttempt(name, undefined, { address }).takeBack();
  for (const { takeBack } of first) takeBack();
});

test("an account that is attacked from everywhere stays open to its owner", async () => {
  hurry();
  // A hundred addresses with one attempt each, so the account is under pressure though no single
  // address has guessed often.
  for (let i = 0; i < 100; i++) beginAttempt("ada", ada, { address: `10.1.0.${i}` });
  const owner = new Client("10.0.0.3");
  expect(await owner.logIn(withPassword("mistyped"))).toBe("login-failed");
  await owner.logIn(withPassword(PASSWORD));
  expect(owner.userId).toBe(ada);
  const stranger = new Client("10.0.0.4");
  // One after the other, as each await ends before the next begins. While the account is guessed
  // at from everywhere, a new address has two wrong tries instead of ten.
  const answers = [await stranger.logIn(withPassword("a")), await stranger.logIn(withPassword("b"))];
  expect([...answers, await stranger.logIn(withPassword("c"))]).toEqual([
    "login-failed",
    "login-failed",
    "too-many-attempts",
  ]);
});

test("a new password ends the other sessions, or leaves them", async () => {
  registerMethod("changePassword", function (password, endsSessions) {
    return setPassword(ada, String(password), { endsSessions: endsSessions === true });
  });
  const [mine, other] = [new Client(), new Client()];
  for (const client of [mine, other]) await client.logIn(withPassword(PASSWORD));
  await mine.call("changePassword", "battery", false);
  expect(await checkPassword(ada, PASSWORD)).toMatchObject({ error: "login-failed" });
  expect(await checkPassword(ada, "battery")).toBeUndefined();
  expect(other.isClosed).toBe(false);
  await mine.call("changePassword", "staple", true);
  await vi.waitFor(() => expect(other.isClosed).toBe(true));
  expect(mine.isClosed).toBe(false);
});

test("a password that ends while it is looked at signs nobody in", async () => {
  // Not awaited, so the password changes hands while its hash is still being computed. A sign-in
  // that relied only on what it had read at the start would succeed.
  const coming = new Client().logIn(withPassword(PASSWORD));
  leaveToOwner(ada, "ada@fair.example");
  expect(await coming).toBe("login-failed");
});

test("hooks hear who comes how and who goes, and can refuse", async () => {
  const events: unknown[] = [];
  const ends = [
    onLogin(({ type, userId }) => {
      events.push([type, userId]);
      // The fifth event is the second sign-in by password. It is noted before the throw, so the
      // refused one stands in the list too.
      if (events.length === 5) throw new MethodError("not-today");
    }),
    onLogout(({ userId }) => events.push(["out", userId])),
  ];
  const client = new Client();
  const token = await client.logIn(withPassword(PASSWORD));
  await client.logIn({ resume: token });
  await client.logIn({ resume: createLoginToken(ada).token });
  await client.call("logout");
  expect(await client.logIn(withPassword(PASSWORD))).toBe("not-today");
  expect(client.userId).toBeNull();
  expect(events).toEqual([
    ["password", ada],
    ["resume", ada],
    ["token", ada],
    ["out", ada],
    ["password", ada],
  ]);
  for (const end of ends) end();
});

test("a user name is given once, and a user has the application's fields", () => {
  const users = getCollection("users");
  // The address given at the start with capitals is kept in small letters and as not verified;
  // accountId is stored as it came.
  expect(users.findOne(ada)).toMatchObject({
    accountId: "a1",
    emails: [{ address: "ada@example.org", verified: false }],
    createdAt: expect.any(Date),
  });
  expect(() => createUser({ username: "ada" })).toThrow("already a user");
});
