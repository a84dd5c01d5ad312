/*
 * Dispatches the page's actions from jsdom against a real site in a child process, and checks what
 * the promises give, what the callbacks hear and what the page tells the user. All tests share
 * that site, one store and one connection, so their order matters: the test of signing up leaves
 * Ada signed in, and the test of full meetings goes on as her.
 */
import { fork } from "node:child_process";
import { once } from "node:events";
import membershipsUpsert from "korvessa-api/api/meetings/memberships/methods/upsert";
import { openCache } from "imports/startup/client/open-cache";
import { setScope } from "imports/ui/actions/auth";
import { membershipsActions } from "imports/ui/actions/meetings/memberships";
import { messagesActions } from "imports/ui/actions/messages/messages";
import { sessionActions } from "imports/ui/actions/session";
import { userActions } from "imports/ui/actions/user";
import crudAction from "imports/ui/actions/util/crud-action";
import store from "imports/ui/store";
import type { JSDOM } from "jsdom";
import "korvessa-collections/collections/first";
import { callServerAsync, defaultConnection } from "korvessa-platform/client/default";
import { MethodError } from "korvessa-platform/errors";
import { setOnline } from "korvessa-utilities/lib/offline/offline";
import "korvessa-ui/notifications/screen-notices";
import { afterAll, expect, test, vi } from "vitest";

declare const jsdom: JSDOM;

const site = fork("scripts/run.mjs", ["imports/ui/actions/testing/site.ts"]);
/**
 * The site sends its port and the ids of its data in one message. Awaiting it here holds back
 * everything below until there is a site to talk to.
 */
const [{ port, accountId, communityId, withWaitList, full }] = await once(site, "message");
// The page begins at /people, so that the "/" and "/login" expected later can only come from a
// navigation.
jsdom.reconfigure({ url: `http://127.0.0.1:${port}/people` });
openCache();
setOnline(true);
store.dispatch(setScope({ accountId, communityId }));
// Many tests provoke failures on purpose, and their logging would bury the test output.
vi.spyOn(console, "error").mockReturnValue(undefined);

afterAll(() => {
  defaultConnection().disconnect();
  site.kill();
});

/** What the page says to the user. */
const shows = (text: string) => vi.waitFor(() => expect(document.body.textContent).toContain(text));
/**
 * Being signed in and being on the right page are compared together, since signing in or out must
 * change both.
 */
const where = () => [store.getState().auth.get("loggedIn"), window.location.pathname];
/**
 * Turns a rejection into a value to compare. A promise that is fulfilled gives "no failure", so an
 * expected failure that does not come breaks the test instead of passing unseen.
 */
const failure = (promise: Promise<unknown>) =>
  promise.then(
    () => "no failure",
    (reason: unknown) => reason,
  );

const ada = { email: "Ada@example.org", password: "first password", accountId, communityId };

test("who signs out with much that waits on the device reads why it takes a while", async () => {
  const calls = Array.from({ length: 300 }, (_, index) => {
    const call = {
      methodName: "nobody's",
      terms: "{}",
      methodDate: index,
      userId: defaultConnection().userId(),
    };
    return [call, String(index)] as const;
  });
  // Stands in for the device's store of waiting calls. It hands over the 300 calls one after the
  // other and ignores writes and removals.
  globalThis.methodsStore = {
    iterate: async (visit) => {
      for (const [call, key] of calls) await visit(call, key);
    },
    setItem: async () => undefined,
    removeItem: async () => undefined,
    waiting: () => [],
  };
  const notice = "What you did offline is being saved first.";
  // Else it is over on a fast machine before anybody could read why.
  site.kill("SIGSTOP");
  const leaving = store.dispatch(sessionActions.sessionDelete(undefined, {}));
  // The site has to go on even if the notice never shows, since a halted process would answer
  // nothing and would not act on the kill in afterAll either.
  await shows(notice).finally(() => site.kill("SIGCONT"));
  await leaving;
  await vi.waitFor(() => expect(document.body.textContent).not.toContain(notice));
  // The later tests must not meet the 300 made-up calls.
  globalThis.methodsStore = undefined;
});

test("signing up signs in and goes home; a second time there is a user already", async () => {
  const heard: unknown[] = [];
  const callbacks = {
    onSuccess: () => heard.push("success"),
    onError: (error: unknown) => heard.push(error),
  };
  await store.dispatch(sessionActions.sessionCreate({ ...ada, isSignUp: true }, callbacks));
  expect([where(), heard]).toEqual([[true, "/"], ["success"]]);

  await store.dispatch(sessionActions.sessionDelete(undefined, {}));
  expect(where()).toEqual([false, "/login"]);
  const again = store.dispatch(sessionActions.sessionCreate({ ...ada, isSignUp: true }, callbacks));
  // The promise and onError get the same reason, here as plain text.
  expect([await failure(again), heard.at(-1)]).toEqual(["User already exists", "User already exists"]);
  // This is still a sign-up, but with a wrong password for an existing address. It fails as a
  // login does, and does not say that the user exists.
  const wrong = store.dispatch(sessionActions.sessionCreate({ ...ada, password: "a guess" }, callbacks));
  expect(await failure(wrong)).toMatchObject({ error: "login-failed" });
  await store.dispatch(sessionActions.sessionCreate(ada, {}));
  expect(where()).toEqual([true, "/"]);
  expect(document.body.textContent).not.toContain("User already exists");

  const change = {
    newPassword: "second password",
    oldPassword: "a guess",
    userId: defaultConnection().userId(),
  };
  // Ada's password is still the first one, so "a guess" is refused and the change does not happen.
  expect(
    await failure(
      store.dispatch(userActions.changePassword({ ...change, userId: String(change.userId) }, {})),
    ),
  ).toBe("Current password doesn't match");
});

test("who joins a full meeting hears what becomes of it", async () => {
  const profileId = await callServerAsync("users.checkOrCreateProfile", [{ communityId }]);
  expect(profileId).toEqual(expect.any(String));
  const personId = String(await callServerAsync("test.personId", []));
  const join = (meetingId: string, person = personId) =>
    store.dispatch(membershipsActions.create({ personId: person, meetingId }));
  expect(await join(withWaitList)).toMatchObject({ isWaitListed: true });
  await shows("This meeting is full. You have been added to the wait list.");
  // A full meeting without a wait list rejects the action, whereas the one with a list fulfils it
  // and marks the seat as waiting.
  expect(await failure(join(full))).toMatchObject({ error: "not-allowed" });
  await shows("This meeting is filled to capacity and may not be added to your agenda.");
  // The meeting is the same full one, but the person is not Ada: the refusal is then about
  // permission and not about capacity.
  expect(await failure(join(full, "strangerStrange23"))).toMatchObject({ error: "permission-denied" });
  await shows("Sorry, this change is not allowed.");
  expect(await failure(join("nowhereNowhere234"))).toMatchObject({ error: "not-found" });
  await shows("An error occurred adding this meeting to your agenda: This meeting could not be found.");

  // Only the notice is of interest here, so the promise is left alone. The seat must survive this
  // attempt, for the next call removes it without the mandatory mark.
  void store.dispatch(membershipsActions.destroy({ personId, meetingIds: [withWaitList], mandatory: true }));
  await shows("This may not be removed from your agenda.");
  await store.dispatch(membershipsActions.destroy({ personId, meetingIds: [withWaitList] }));
  // Joining again after the removal leads back to the wait list, as it did the first time.
  expect(await join(withWaitList)).toMatchObject({ isWaitListed: true });
});

test("what the page expects of a full meeting is not told before the server has answered", async () => {
  // The method returns its local guess at once, a place on the wait list, and the refusal follows
  // through the callback in a later turn. An action that trusted the returned value would be
  // fulfilled too early.
  vi.spyOn(membershipsUpsert, "call").mockImplementationOnce((_seat, answer) => {
    setTimeout(() => answer?.(new MethodError("not-allowed", "The wait list is closed.")));
    return { numberAffected: 1, isWaitListed: true };
  });
  const joined = store.dispatch(membershipsActions.create({ personId: "any", meetingId: withWaitList }));
  expect(await failure(joined)).toMatchObject({ error: "not-allowed" });
  await shows("The wait list is closed.");
});

test("an action made of a method fails with the reason alone", async () => {
  const onError = vi.fn();
  const message = { body: "<p>Hello</p>", forumId: "nowhereNowhere234" };
  const reason = "This place for messages could not be found.";
  // The caller gets the bare text, both from the promise and in onError, and not an error object
  // around it.
  expect(await failure(store.dispatch(messagesActions.create({ message }, { onError })))).toBe(reason);
  expect(onError).toHaveBeenCalledWith(reason);
  // An action made without a method can still be dispatched, and fails only then.
  const none = crudAction(undefined);
  expect(await failure(store.dispatch(none({}, { onError })))).toBe("No method was found to call.");
});
