/*
 * Checks how requests to outside systems behave when the other side redirects, is busy, breaks
 * off, stays silent or repeats what it was sent. Two plain servers on free local ports play two
 * hosts for the redirects and share one record of what they hear. The later tests mostly script an
 * outside system whose handler returns an answer or throws a refusal. They then count the requests
 * that arrived and the pauses between them: a reading under `patiently` is repeated, a bare
 * `fetchData` is not.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { fetchData } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { patiently, untilServed } from "korvessa-importer/server/adapters/common/patience";
import { request } from "korvessa-importer/server/adapters/common/request";
import { hurry } from "korvessa-importer/server/adapters/testing/hurry";
import {
  BreakOff,
  Refusal,
  startOutsideSystem,
} from "korvessa-importer/server/adapters/testing/outside-system";
import { Logger } from "korvessa-logs/logger";
import { afterAll, expect, onTestFinished, test, vi } from "vitest";

/**
 * Both servers write here, so the order of the entries shows the way a redirect took. A key that
 * was not sent is written as "undefined".
 */
const heard: string[] = [];
/** Answers at "/end" and sends everybody else there: "/here" on the same host, "/away" on the other one. */
async function start(other: () => string): Promise<{ address: string; stop(): void }> {
  const server = createServer(({ url = "", method = "", headers }, response) => {
    heard.push(`${method} ${url} ${String(headers["x-api-key"])}`);
    if (url === "/end") response.end("done");
    else response.writeHead(302, { location: url === "/away" ? `${other()}/end` : "/end" }).end();
  }).listen(0, "127.0.0.1");
  await once(server, "listening");
  const address: AddressInfo | string | null = server.address();
  const port = typeof address === "object" ? address?.port : undefined;
  return { address: `http://127.0.0.1:${port}`, stop: () => server.close() };
}

const other = await start(() => "");
/**
 * The two differ only in their port. That is enough, since `fetchWithin` compares origins and a
 * port is part of one.
 */
const system = await start(() => other.address);
afterAll(() => {
  other.stop();
  system.stop();
});

test.each([
  ["/here", ["GET /here key", "GET /end key"]],
  ["/away", ["GET /away key", "GET /end undefined"]],
])("whoever is sent from %s takes a key along only to the same host", async (path, expected) => {
  // Emptied in place, because the servers hold on to this very array.
  heard.length = 0;
  const headers = { "x-api-key": "key" };
  const { status, bytes } = await request({ url: system.address + path, headers }, "GET");
  expect([status, bytes.toString(), heard]).toEqual([200, "done", expected]);
});

const patience = () => ({ signal: new AbortController().signal });

test("who reads waits for a busy system, as long as it says, and for a broken connection; others ask once", async () => {
  const pauses = hurry();
  const answers = [
    () => new Refusal(429, "", { "retry-after": "20" }),
    () => new BreakOff(),
    () => new Refusal(503),
    ...Array.from({ length: 6 }, () => () => new Refusal(429)),
    () => new Refusal(503),
  ];
  const { root, requests } = await startOutsideSystem(() => {
    const answer = answers.shift()?.();
    if (answer) throw answer;
    return "people";
  });
  expect(await patiently(patience(), () => fetchData({ url: root }))).toBe("people");
  // Ten failures, ten pauses. The first 429 names its own 20; those after it wait 3, 9, 27 and
  // then 81 at most. The broken connection and the two 503s wait 1, 3 and 9, so each kind of
  // failure has a count of its own.
  expect(pauses).toEqual([20, 1, 3, 3, 9, 27, 81, 81, 81, 9]);
  answers.push(() => new Refusal(429));
  await expect(fetchData({ url: root })).rejects.toThrow("429");
  // Ten failures and the answer "people" make 11; the bare call adds one, as it is not repeated.
  expect(requests).toHaveLength(12);
});

test("while a feed waits for a busy system, no other one uses up what it waits for", async () => {
  hurry();
  let refusals = 4;
  const { root, requests } = await startOutsideSystem(({ path }) => {
    // The path is compared first, so that other pages do not use up the four refusals.
    if (path === "/people/2" && refusals-- > 0) throw new Refusal(429);
    return path;
  });
  const read = (name: string) =>
    patiently(patience(), async () => {
      for (let page = 0; page < 20; page++) await fetchData({ url: `${root}/${name}/${page}` });
    });
  await Promise.all(["people", "agenda"].map(read));
  const paths = requests.map(({ path }) => path);
  // Two feeds of 20 pages each, and the four refused attempts.
  expect(paths).toHaveLength(44);
  const meanwhile = paths.slice(paths.indexOf("/people/2"), paths.lastIndexOf("/people/2"));
  // One may have been on its way.
  expect(meanwhile.filter((path) => path !== "/people/2").length).toBeLessThan(2);
});

test("while a system does not answer, others work in the place of the feed, and a server that stops ends", async () => {
  // Has to come before the reading starts: a timer that was set with the real clock would not move
  // with the false one.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  const controller = new AbortController();
  const aside = vi.fn((end: Promise<unknown>) => end);
  // Never settles, so that only the abort can end the reading.
  const silence = () => new Promise(() => {});
  const read = patiently({ signal: controller.signal, aside }, () => untilServed("silent", silence));
  expect(aside).not.toHaveBeenCalled();
  vi.advanceTimersByTime(10_000);
  expect(aside).toHaveBeenCalledOnce();
  controller.abort(new Error("The server stops"));
  await expect(read).rejects.toThrow("The server stops");
});

test("what one key has used up holds up nobody with another one", async () => {
  const { root } = await startOutsideSystem(({ path }) => {
    if (path === "/old") throw new Refusal(429, "", { "retry-after": "3000" });
    return path;
  });
  vi.spyOn(Logger, "warn").mockReturnValue(undefined);
  const controller = new AbortController();
  const { signal } = controller;
  const pauses: Date[] = [];
  // Gives back the promise it got, so the reading goes on when the wait ends; the noted date shows
  // that a wait has begun.
  const aside = (end: Promise<unknown>, until: Date) => (pauses.push(until), end);
  const read = (access: string, path: string) =>
    patiently({ signal, access, aside }, () => fetchData({ url: root + path }));
  const waiting: Promise<unknown>[] = [];
  for (const path of ["/old", "/new"]) {
    // The error becomes a value at once. Otherwise the abort would leave rejections that nobody
    // handles yet.
    waiting.push(read("old", path).catch((error: unknown) => error));
    // The refusal of "/old" must be known before "/new" is asked with the same key. That second
    // reading has to wait too, although its own path refuses nothing.
    await vi.waitFor(() => expect(pauses).toHaveLength(waiting.length));
  }
  expect(await read("new", "/new")).toBe("/new");
  controller.abort(new Error("It was stopped"));
  expect((await Promise.all(waiting)).map(String)).toEqual(Array(2).fill("Error: It was stopped"));
});

// The numbers count the first request as well: a 503 is repeated five times, a 429 thirty times, a
// 500 once. A 403, or a wait of 86400 seconds, ends the reading after one request.
test.each([
  ["is busy for too long", () => new Refusal(503, "", { "retry-after": "86400" }), 1],
  ["never serves", () => new Refusal(503), 6],
  ["gives others all that it allows", () => new Refusal(429), 31],
  ["has a fault each time", () => new Refusal(500), 2],
  ["refuses for good", () => new Refusal(403), 1],
])("a system that %s fails the reading", async (_, answer, times) => {
  hurry();
  const { root, requests } = await startOutsideSystem(() => {
    throw answer();
  });
  await expect(patiently(patience(), () => fetchData({ url: root }))).rejects.toThrow("Received status");
  expect(requests).toHaveLength(times);
});

// The key has "&" and "/" in it, so it looks different in each place: "s%26cret%2F1" in a query or
// a form, "s&amp;cret/1" in XML.
test.each([
  ["a header", { headers: { authorization: "Bearer s&cret/1" } }],
  ["the query", { qs: { key: "s&cret/1" } }],
  ["a form", { form: { key: "s&cret/1" } }],
  ["JSON", { body: JSON.stringify({ login: { key: "s&cret/1" } }) }],
  ["XML", { body: "<login><key>s&amp;cret/1</key></login>" }],
])("an error page that repeats %s gives no key away", async (_, sent) => {
  const { root } = await startOutsideSystem(({ headers, query, body }) => {
    throw new Refusal(400, `No such event: ${headers["authorization"]} ${JSON.stringify(query)} ${body}`);
  });
  const method = "qs" in sent || "headers" in sent ? "GET" : "POST";
  const detail = await fetchData({ url: root, ...sent }, method).catch(
    (error: unknown) => Object(error).detail,
  );
  // Shows that the page's own words are kept, and that there is a detail at all.
  expect(detail).toContain("No such event");
  // This piece is the same however the key is written, so it also finds a key that was removed
  // only in part.
  expect(detail).not.toContain("cret");
});
