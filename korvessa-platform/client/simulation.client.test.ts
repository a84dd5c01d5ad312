/*
 * Runs a client against a real server process and checks what a list of notes shows while calls
 * are simulated, answered, refused or cut off. Subscribed documents reach `notes` through the
 * cache, and a computation records each state in `shown`. The tests share one site and its data,
 * so they depend on their order: the first needs an empty list, and the later ones compare with
 * what they found.
 */
import { afterAll, beforeEach, expect, test, vi } from "vitest";
import { Cache } from "korvessa-platform/cache/cache";
import { ServerConnection } from "korvessa-platform/client/connection";
import { notes } from "korvessa-platform/client/testing/notes";
import { SiteProcess } from "korvessa-platform/client/testing/site-process";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { autorun } from "korvessa-platform/reactivity/computation";

const site = await SiteProcess.start();
const cache = new Cache();
const open = () => new ServerConnection(site.url, { replicas: cache.replicas, retryDelay: () => 50 });
const connection = open();
const other = new ServerConnection(site.url);

/** Every state of the list that a component would have drawn, as the texts in it. */
let shown: string[][] = [];

beforeEach(async () => {
  // Must come before the computation reads: a collection looks up the current tables at each
  // access, so from here on `notes` reads the cache.
  keepDocumentsIn(cache);
  shown = [];
  const handle = connection.subscribe("notes");
  // Waiting here makes the first recorded state the complete list instead of a half-loaded one.
  await vi.waitFor(() => expect(handle.ready()).toBe(true));
  autorun(
    () =>
      void shown.push(
        notes
          .find({})
          .documents()
          .map(({ text }) => String(text)),
      ),
  );
});

afterAll(async () => {
  connection.disconnect();
  other.disconnect();
  await site.remove();
});

const texts = () =>
  notes
    .find({})
    .documents()
    .map(({ text }) => text);

test("a call shows at once, and gives way to the server's data without a flicker", async () => {
  const answer = connection.callAsync("notes/add", [{ text: "mine" }]);
  // Nothing is awaited before this check, so the simulation must have inserted its note by the
  // time callAsync returns.
  expect(notes.findOne({ text: "mine" })).toMatchObject({ isSimulated: true });
  const id = await answer;
  expect(notes.findOne({ text: "mine" })).toMatchObject({ _id: id, isSimulated: false });
  await other.callAsync("notes/add", [{ text: "yours" }]);
  await vi.waitFor(() => expect(texts()).toEqual(["mine", "yours"]));
  // The second "mine" is the server's document replacing the simulated one. An empty list between
  // the two would be the flicker.
  expect(shown).toEqual([[], ["mine"], ["mine"], ["mine", "yours"]]);
});

test("what the server refuses comes back as it was", async () => {
  const before = texts();
  const answer = connection.callAsync("notes/remove", []);
  expect(texts()).toEqual([]);
  // The simulation has emptied the list, and the documents must be back by the time the rejection
  // arrives.
  await expect(answer).rejects.toMatchObject({ error: "not-allowed", reason: "Notes are kept" });
  expect(texts()).toEqual(before);
});

test("after a loss the list stays until the new connection has brought it, and waiting calls are done", async () => {
  const before = texts();
  await site.kill();
  const answer = connection.callAsync("notes/add", [{ text: "offline" }]);
  await vi.waitFor(() => expect(connection.status().status).toBe("waiting"));
  await site.begin();
  // The call was made while the server was down, so it can only resolve by being sent over the new
  // connection.
  await answer;
  const after = [...before, "offline"];
  expect(texts()).toEqual(after);
  // A set ignores repeated states but still fails on an additional one, such as a list emptied by
  // the reconnection.
  expect(new Set(shown.map(String))).toEqual(new Set([before, after].map(String)));
});

test("what a call without retry has shown leaves with the next connection", async () => {
  const before = texts();
  await site.kill();
  // The handler is attached at once, so a rejection that comes during `begin` is not reported as
  // unhandled.
  const failed = connection.callAsync("notes/remove", [], { noRetry: true }).catch((error: unknown) => error);
  expect(texts()).toEqual([]);
  await site.begin();
  expect(await failed).toMatchObject({ error: "invocation-failed" });
  await vi.waitFor(() => expect(texts()).toEqual(before));
});
