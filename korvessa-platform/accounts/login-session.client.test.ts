/*
 * Drives LoginSession over actual connections to one server, which some tests pause or kill and
 * begin again. A page is a cache, a connection and a session of its own; pages share only the
 * storage, and so act as tabs. LoginSession does not itself listen for changes there, so a test
 * calls follow() where another tab is to notice one. Local storage is emptied before each test,
 * while the server object stays the same throughout.
 */
import { afterAll, beforeEach, expect, test, vi } from "vitest";
import { LoginSession } from "korvessa-platform/accounts/login-session";
import type { SessionStorage } from "korvessa-platform/accounts/login-session";
import { Cache } from "korvessa-platform/cache/cache";
import { ServerConnection } from "korvessa-platform/client/connection";
import { SiteProcess } from "korvessa-platform/client/testing/site-process";

const site = await SiteProcess.start();
const connections: ServerConnection[] = [];
beforeEach(() => localStorage.clear());
afterAll(async () => {
  for (const connection of connections) connection.disconnect();
  await site.remove();
});

/** A page of the app: a tab beside the others, or the same one after it was loaded again. */
function openPage(storage: SessionStorage = localStorage) {
  const cache = new Cache();
  // With so short a delay, reconnecting after a kill fits into the second that vi.waitFor allows
  // by default.
  const connection = new ServerConnection(site.url, { replicas: cache.replicas, retryDelay: () => 50 });
  connections.push(connection);
  const session = new LoginSession(connection, storage);
  const events: string[] = [];
  // Added after the constructor, the hooks still miss nothing: "resume" is told only once the
  // server has answered.
  session.onLogin(({ type }) => events.push(type));
  session.onLogout(() => events.push("out"));
  return { cache, connection, session, events };
}

const ADA = { user: "ada", password: "correct horse" };

test("the session outlives the page and the connection; what is private is asked for when it is there again", async () => {
  const first = openPage();
  expect(first.connection.userId()).toBeNull();
  const signingIn = first.session.logIn("password", ADA);
  expect(first.session.isLoggingIn()).toBe(true);
  await signingIn;
  expect(first.session.isLoggingIn()).toBe(false);
  const id = first.connection.userId();
  expect(await first.connection.callAsync("who", [])).toBe(id);
  first.connection.disconnect();

  const { cache, connection, events } = openPage();
  // Known before any answer, since the constructor takes the id from the storage.
  expect(connection.userId()).toBe(id);
  const stops: unknown[] = [];
  const handle = connection.subscribe("own", { onStop: (error?: unknown) => stops.push(error) });
  await vi.waitFor(() => expect(handle.ready()).toBe(true));
  await site.kill();
  // Made while the server is down. On the next connection the stored token's login goes first, so
  // the answer is still Ada's id.
  const call = connection.callAsync("who", []);
  await site.begin();
  expect(await call).toBe(id);
  await vi.waitFor(() =>
    expect(cache.open("users").find({ selector: {} })).toEqual([{ _id: id, username: "ada" }]),
  );
  expect(stops).toEqual([]);
  // The session resumes twice, on opening and after the kill, but #hasResumed lets only the first
  // be told.
  expect(events).toEqual(["resume"]);
});

test("tabs sign in and out together", async () => {
  const [one, other] = [openPage(), openPage()];
  await one.session.logIn("password", ADA);
  await other.session.follow();
  expect(await other.connection.callAsync("who", [])).toBe(one.connection.userId());
  await one.session.logOut();
  expect(one.connection.userId()).toBeNull();
  await other.session.follow();
  expect(other.connection.userId()).toBeNull();
  expect(await other.connection.callAsync("who", [])).toBeNull();
  expect([one.events, other.events]).toEqual([
    ["password", "out"],
    ["resume", "out"],
  ]);
});

test("a session that has ended elsewhere is forgotten, a refused sign-in changes nothing", async () => {
  localStorage.setItem("korvessa.session", '{"id":"u1","token":"ended"}');
  const { connection, session } = openPage();
  // The stored id is taken over at first; only the server's refusal of the token clears it.
  expect(connection.userId()).toBe("u1");
  await vi.waitFor(() => expect(connection.userId()).toBeNull());
  expect(localStorage.getItem("korvessa.session")).toBeNull();
  await expect(session.logIn("password", { ...ADA, password: "wrong" })).rejects.toMatchObject({
    error: "login-failed",
  });
  expect(session.isLoggingIn()).toBe(false);
  expect(connection.userId()).toBeNull();
});

test("a tab that learns late that its session has ended goes on with the one that another tab has begun", async () => {
  const one = openPage();
  await one.session.logIn("password", ADA);
  const ended = '{"id":"u1","token":"ended"}';
  // One entry for each read before the refusal: the constructor's and the one that begins #resume.
  // The third read, which compares tokens after the refusal, already finds the other tab's
  // session. One more read in LoginSession would need one more entry here.
  const earlier = [ended, ended];
  const late = openPage({
    getItem: (key) => earlier.shift() ?? localStorage.getItem(key),
    setItem: (key, value) => localStorage.setItem(key, value),
    removeItem: (key) => localStorage.removeItem(key),
  });
  await vi.waitFor(() => expect(late.connection.userId()).toBe(one.connection.userId()));
  expect(localStorage.getItem("korvessa.session")).toContain(one.session.token());
  // No "out": #resume starts over with the new token and never reaches #forget, which would have
  // removed the other tab's session.
  expect(late.events).toEqual(["resume"]);
});

test("a tab that was without a connection when another one signed out does not sign out who has come since", async () => {
  const [one, other] = [openPage(), openPage()];
  await one.session.logIn("password", ADA);
  await other.session.follow();
  other.connection.disconnect();
  await one.session.logOut();
  // Has to begin before the next sign-in: follow() reads the storage at once, and must find it
  // empty to take the path of signing out.
  const following = other.session.follow();
  await one.session.logIn("password", ADA);
  other.connection.reconnect();
  await following;
  const id = one.connection.userId();
  await vi.waitFor(async () => expect(await other.connection.callAsync("who", [])).toBe(id));
  expect(await one.connection.callAsync("who", [])).toBe(id);
});

test("without a connection somebody can stay, or sign out at once; what they had to do is still done as theirs", async () => {
  const { connection, session, cache } = openPage();
  await session.logIn("password", ADA);
  const [id, token] = [connection.userId(), session.token()];
  site.pause();
  const cancel = new AbortController();
  // The signal is looked at only after the logout call has failed, so this rejects once the kill
  // has cut the connection, and not at abort().
  const staying = expect(session.logOut(cancel.signal)).rejects.toThrow("aborted");
  cancel.abort();
  await site.kill();
  await staying;
  expect(connection.userId()).toBe(id);

  const adding = connection.callAsync("notes/add", [{ text: "on the way" }]);
  // Now the connection is known to be cut off, so this returns without the server; the pending
  // note moves to a connection that signs in with the old token.
  await session.logOut();
  expect([connection.userId(), localStorage.getItem("korvessa.session")]).toEqual([null, null]);

  await site.begin();
  await adding;
  expect(await connection.callAsync("who", [])).toBeNull();
  connection.subscribe("notes");
  await vi.waitFor(() =>
    expect(cache.open("notes").find({ selector: {} })).toMatchObject([{ text: "on the way", owner: id }]),
  );
  // The logout goes out over that other connection, which nothing here awaits, so the token may
  // stay valid for a moment.
  await vi.waitFor(() =>
    expect(connection.callAsync("login", [{ resume: token }])).rejects.toMatchObject({
      error: "login-expired",
    }),
  );
});
