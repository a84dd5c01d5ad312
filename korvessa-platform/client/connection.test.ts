/*
 * Runs client connections against a real server process, which the tests kill, pause and start
 * again to see what calls and subscriptions do across a loss. One process serves all tests, and
 * its notes outlive a kill, so the first test counts on finding none. Each test opens connections
 * of its own through `connect`, and they are ended together at the end. Only the last test needs
 * no server: it samples the waits between attempts.
 */
import { afterAll, expect, test, vi } from "vitest";
import { ServerConnection } from "korvessa-platform/client/connection";
import { retryDelay } from "korvessa-platform/client/link";
import { SiteProcess } from "korvessa-platform/client/testing/site-process";
import { CALL_INTERRUPTED } from "korvessa-platform/methods/repeated-calls";
import { autorun, flush } from "korvessa-platform/reactivity/computation";
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";

const site = await SiteProcess.start();
const connections: ServerConnection[] = [];
function connect(): ServerConnection {
  // A fixed wait of 50 ms keeps the losses short. Without `replicas` nothing is simulated here, so
  // each result comes from the server.
  const connection = new ServerConnection(site.url, { retryDelay: () => 50 });
  connections.push(connection);
  return connection;
}
afterAll(async () => {
  for (const connection of connections) connection.disconnect();
  await site.remove();
});

/**
 * Needed only where the status itself matters: calls and subscriptions made earlier wait until the
 * connection is open.
 */
const isUp = (connection: ServerConnection) =>
  vi.waitFor(() => expect(connection.status().status).toBe("connected"));

test("a call with a key is carried out once, also when the server is ended hard in between", async () => {
  const connection = connect();
  // Two methods share this key and both still run, so a key alone does not make a call a repeat.
  const key = { key: "a key for one call" };
  const id = await connection.callAsync("notes/add", [{ text: "once" }], key);
  const interrupted = connection.callAsync("notes/addSlowly", [{ text: "slow" }], key);
  const notAgain = connection.callAsync("notes/addSlowly", [{ text: "lost" }], { noRetry: true });
  // The expectation is attached before the kill, so that the rejection finds a handler when it
  // comes.
  const failure = expect(notAgain).rejects.toMatchObject({
    error: "invocation-failed",
    message: expect.stringContaining("noRetry"),
  });
  const onlooker = connect();
  // The kill must hit both slow calls after they have begun and before they end, which this exact
  // list shows.
  await vi.waitFor(async () => {
    const texts = await onlooker.callAsync("notes/texts", []);
    expect(texts).toEqual(["once", "slow, begun", "lost, begun"]);
  });
  await site.kill();
  // Awaited while the server is still down: a call with `noRetry` that was sent and not answered
  // fails with the loss itself, not with the next connection.
  await failure;
  await vi.waitFor(() => expect(connection.status()).toMatchObject({ status: "waiting", connected: false }));
  const madeMeanwhile = connection.callAsync("who", []);
  await site.begin();
  // This call was sent again with its key. The server had begun it and cannot tell how far it
  // came, so it answers with an error instead of adding a second note.
  await expect(interrupted).rejects.toMatchObject({ error: CALL_INTERRUPTED });
  expect(await madeMeanwhile).toBeNull();
  // The repeated key brings the first answer, the same id, from a process that never ran the call;
  // the list below has not grown.
  expect(await connection.callAsync("notes/add", [{ text: "once" }], key)).toBe(id);
  expect(await connection.callAsync("notes/texts", [])).toEqual(["once", "slow, begun", "lost, begun"]);
});

test("after a loss subscriptions go on, and those who wait for the connection are told", async () => {
  const connection = connect();
  const events: string[] = [];
  const handle = connection.subscribe("notes", { onReady: () => events.push("ready") });
  const refused = new Promise((resolve) => connection.subscribe("nothing", { onStop: resolve }));
  expect(await refused).toMatchObject({ error: 404 });
  await vi.waitFor(() => expect(handle.ready()).toBe(true));
  connection.onReconnect(() => events.push("back"));
  await site.kill();
  // Several attempts have to fail first, so that the return is not just the first retry.
  await vi.waitFor(() => expect(connection.status().retryCount).toBeGreaterThan(2));
  await site.begin();
  // The first connection does not count as a return, and `onReady` is not called a second time for
  // the same subscription.
  await vi.waitFor(() => expect(events).toEqual(["ready", "back"]));
  expect(handle.ready()).toBe(true);

  connection.disconnect();
  expect(connection.status()).toEqual({ status: "offline", connected: false, retryCount: 0 });
  connection.reconnect();
  await isUp(connection);
});

test("a connection that has died without a word is replaced soon after somebody looks at the page again", async () => {
  const connection = connect();
  await isUp(connection);
  const statuses: string[] = [];
  const watching = autorun(() => void statuses.push(connection.status().status));
  // A check of a living server must leave the connection alone: the exact list of statuses below
  // would show a replacement.
  connection.check();
  expect(await connection.callAsync("who", [])).toBeNull();
  site.pause();
  connection.check();
  // The silence is noticed only after seconds, longer than the one second that `waitFor` allows by
  // default.
  await vi.waitFor(() => expect(statuses).toEqual(["connected", "connecting"]), 9000);
  site.resume();
  await isUp(connection);
  watching.stop();
});

test("what could not be read while the database was away comes when it is back", async () => {
  const onStop = vi.fn();
  const connection = connect();
  const handle = connection.subscribe("notes of a database that comes back", { onStop });
  const waits: boolean[] = [];
  const watching = autorun(() => void waits.push(connection.waitsForData()));
  await vi.waitFor(() => expect(handle.ready()).toBe(true));
  // The first false is noted before the server can have answered. Being late is no end: `onStop`
  // stays uncalled.
  await vi.waitFor(() => expect(waits).toEqual([false, true, false]));
  watching.stop();
  expect(onStop).not.toHaveBeenCalled();
});

test("a subscription ends with its computation, unless the next run asks for the same", async () => {
  const connection = connect();
  const topic = new ReactiveVariable("a");
  const unrelated = new ReactiveVariable(0);
  const ids: string[] = [];
  const stopped: string[] = [];
  const computation = autorun(() => {
    // Read only so that the computation can run again while the subscription's arguments stay the
    // same. The new `onStop` of each run does not make it another subscription.
    unrelated.get();
    const name = topic.get();
    ids.push(connection.subscribe("notes", name, { onStop: () => stopped.push(name) }).subscriptionId);
  });
  unrelated.set(1);
  flush();
  expect(ids[1]).toBe(ids[0]);
  topic.set("b");
  flush();
  expect(ids[2]).not.toBe(ids[0]);
  // Nothing in this test waits for the server: `onStop` is called by the client's own ending of
  // the subscription, within the flush.
  expect(stopped).toEqual(["a"]);
  computation.stop();
  flush();
  expect(stopped).toEqual(["a", "b"]);
});

test("a channel's events reach those who follow it", async () => {
  const connection = connect();
  const events: unknown[] = [];
  const handle = connection.subscribe("news", { onEvent: (event: unknown) => events.push(event) });
  await vi.waitFor(() => expect(handle.ready()).toBe(true));
  // The teller may still be connecting, as its call waits for that. The date has to arrive as a
  // Date, not as text.
  await connect().callAsync("tell", [{ at: new Date(5) }]);
  await vi.waitFor(() => expect(events).toEqual([{ at: new Date(5) }]));
});

test("clients return spread out, and less and less often", () => {
  // The waits are random, so the bounds are checked on 1000 draws: under 40% return within the
  // first second, a count of 3, which `giveUp` uses too, can reach beyond 20 seconds, and even 20
  // stays within a minute.
  const delays = (retryCount: number) => Array.from({ length: 1000 }, () => retryDelay(retryCount));
  const inOneSecond = delays(0).filter((delay) => delay < 1000).length;
  expect(inOneSecond).toBeLessThan(400);
  expect(Math.max(...delays(3))).toBeGreaterThan(20_000);
  expect(Math.max(...delays(20))).toBeLessThanOrEqual(60_000);
});
