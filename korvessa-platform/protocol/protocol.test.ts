/*
 * Drives a test server over real websockets with clients that speak the bare protocol, and checks
 * the order of answers, the limits, the errors and the ways a connection ends. The publications
 * and methods registered at the top are the workload that the clients ask for by name. Nearly all
 * tests share one server, the notes, the log and the counter of work, and they build on running in
 * file order: whoever counts resets first or relies on nothing having been left, and clients must
 * be closed again because a later test counts the sessions. The last test stops its server and
 * therefore starts its own.
 */
import { randomBytes } from "node:crypto";
import { afterAll, expect, test, vi } from "vitest";
import { equals, stringify } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { registerMethod } from "korvessa-platform/methods/registry";
import { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { startTestServer } from "korvessa-platform/protocol/testing/test-server";
import { publish } from "korvessa-platform/publications/publish";
import { Collection } from "korvessa-platform/collection/collection";
import { runInTurn } from "korvessa-platform/turns";

const server = await startTestServer();
afterAll(() => server.stop());

const notes = new Collection("notes");
const log: string[] = [];
const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

publish("notes", () => notes.find({}));
publish("large", function (id) {
  // Random bytes hardly shrink when compressed, so the size holds on the wire: 3,000,000 bytes
  // become 4,000,000 characters of base64. Each id gives a document of its own.
  this.added("large", String(id), { text: randomBytes(3_000_000).toString("base64") });
  this.ready();
});
registerMethod("echo", (...params) => params);
registerMethod("refuse", () => {
  throw new MethodError("not-today", "Come back tomorrow", [1]);
});
registerMethod("break", () => {
  throw new Error("with a secret in its text");
});
// The body succeeds; what fails is turning its result into an answer, and the caller must hear of
// that too.
registerMethod("unsendable", () => new Map());
registerMethod("write", (id) => notes.insert({ _id: String(id), text: "new" }));
registerMethod("sign in", function () {
  this.setUserId("somebody");
});
registerMethod("end", function () {
  this.connection?.close();
});
let worked = 0;
// Holds the whole process for 10 milliseconds without yielding, so that the counter shows how many
// of these calls got their turn before some other answer.
registerMethod("work", () => {
  worked++;
  for (const end = performance.now() + 10; performance.now() < end;);
});
registerMethod("slow", async function (name, unblocks) {
  log.push(`${String(name)} begins`);
  if (unblocks) this.unblock();
  await pause(30);
  log.push(`${String(name)} ends`);
});

test("any client can connect, ask, and be told what it did wrong", async () => {
  const client = await PlainClient.open(server.http, { connect: false });
  client.send({ msg: "method", id: "1", method: "echo" });
  expect(await client.next(() => true)).toMatchObject({ msg: "error", reason: "Must connect first" });
  client.send({ msg: "connect", version: "1", support: ["1", "pre2"] });
  expect(await client.next(() => true)).toEqual({
    msg: "connected",
    session: expect.stringMatching(/^\w{17}$/),
  });
  // Values that plain JSON would lose or mistake: a date, bytes, NaN, and an object that only
  // looks like a written date and must come back as it was.
  const values = [new Date(5), new Uint8Array([1, 2]), { $date: "no date" }, NaN, null];
  expect((await client.call("echo", ...values))["result"]).toEqual(values);
  expect(await client.call("refuse")).toMatchObject({
    error: { error: "not-today", reason: "Come back tomorrow", details: [1] },
  });
  expect((await client.call("nothing"))["error"]).toMatchObject({ error: 404 });
  expect((await client.subscribe("nothing")).error).toMatchObject({ error: 404 });
  client.close();

  const old = await PlainClient.open(server.http, { connect: false });
  old.send({ msg: "connect", version: "pre1", support: ["pre1"] });
  expect(await old.next(() => true)).toEqual({ msg: "failed", version: "1" });
  await old.closed;
});

test("what still comes after the server has ended a connection is not carried out", async () => {
  const client = await PlainClient.open(server.http);
  // Both are sent without waiting, so "write" can already be under way when "end" closes the
  // connection. The ids are the places in the list, 0 and 1.
  for (const [id, method] of ["end", "write"].entries())
    client.send({ msg: "method", id: String(id), method, params: ["too late"] });
  await client.closed;
  expect(notes.findOne("too late")).toBeUndefined();
});

test("a client that reads lists gets many documents in one text, and any other one by one", async () => {
  for (let number = 0; number < 50; number++) notes.insert({ _id: `many${number}`, text: "Much alike" });
  const [plain, lists] = [
    await PlainClient.open(server.http),
    await PlainClient.open(server.http, { lists: true }),
  ];
  for (const client of [plain, lists]) await client.subscribe("notes");
  expect(lists.documents("notes")).toEqual(plain.documents("notes"));
  expect(Object.keys(lists.documents("notes"))).toHaveLength(50);
  // The 50 documents and two further messages make 52 texts. With lists the 50 shrink to one text,
  // which leaves 3.
  expect([plain.texts, lists.texts]).toEqual([52, 3]);
  for (const client of [plain, lists]) client.close();
  notes.remove({});
});

test("what a page asks for at once leaves in one go", async () => {
  // However slow the machine is: a page's turn is measured in milliseconds.
  vi.useFakeTimers({ toFake: ["performance"] });
  const client = await PlainClient.open(server.http);
  const session = [...server.live.sessions].at(-1);
  if (!session) throw new Error("Nobody is connected");
  // The outlet corks the stream at the first message it gathers and uncorks it once in a later
  // turn, so the number of uncorkings is the number of times something left.
  const leave = vi.spyOn(session.outlet.stream, "uncork");
  const last = client.next(({ msg, subs }) => msg === "ready" && equals(subs, ["5"]));
  // Handing the texts straight to the session makes all five arrive in the same tick, which the
  // network would not promise.
  for (const id of ["1", "2", "3", "4", "5"])
    session.receive(stringify({ msg: "sub", id, name: "notes", params: [] }));
  await last;
  vi.useRealTimers();
  expect(leave).toHaveBeenCalledTimes(1);
  client.close();
});

test("what fails inside does not tell its text, and always answers", async () => {
  const { error } = console;
  console.error = () => {};
  try {
    const client = await PlainClient.open(server.http);
    for (const name of ["break", "unsendable"])
      expect((await client.call(name))["error"]).toEqual({
        error: "internal-server-error",
        reason: "Internal server error",
        message: "Internal server error [internal-server-error]",
      });
    client.close();
  } finally {
    // Restored even when an expectation fails, or the later tests would lose their error output.
    console.error = error;
  }
});

test("calls run in order until one lets the next begin", async () => {
  const client = await PlainClient.open(server.http);
  await Promise.all([client.call("slow", "a"), client.call("slow", "b", true), client.call("slow", "c")]);
  // "a" never unblocks, so "b" waits for its end. "b" unblocks before its pause, so "c" begins
  // while "b" still runs. The log must be untouched until here, as nothing empties it first.
  expect(log).toEqual(["a begins", "a ends", "b begins", "c begins", "b ends", "c ends"]);
  client.close();
});

test("the data of a call's writes comes before the call counts as updated, however much else there is to tell", async () => {
  const client = await PlainClient.open(server.http);
  await client.subscribe("notes");
  const before = client.messages.length;
  const tellOthers = () => {
    const end = performance.now() + 3;
    while (performance.now() < end);
  };
  // 50 turns of 3 milliseconds put about 150 milliseconds of other work in line before the call,
  // so that a late "added" would show up behind "updated".
  for (let task = 0; task < 50; task++) runInTurn(tellOthers);
  await client.call("write", "n1");
  expect(client.messages.slice(before).map(({ msg }) => msg)).toEqual(["added", "updated", "result"]);
  client.close();
});

test("who is unknown sends only small messages; whoever has signed in may send large ones", async () => {
  const large = "x".repeat(300_000);
  const member = await PlainClient.open(server.http);
  await member.call("sign in");
  expect((await member.call("echo", large))["result"]).toEqual([large]);
  const values = Array.from({ length: 30_000 }, () => 1);
  // The list has 29,999 commas, over the 20,000 allowed. The object has only 5,999 commas but
  // 6,000 names, over the 5,000 allowed, so each of the two limits is met on its own.
  for (const many of [values, Object.fromEntries(values.slice(0, 6000).entries())]) {
    member.send({ msg: "method", id: "1", method: "echo", params: [many] });
    expect(await member.next(({ msg }) => msg === "error")).toMatchObject({ reason: "Too many values" });
    // Nobody waits for ever.
    const error = { error: "bad-request", reason: "Too many values" };
    expect(await member.call("echo", many)).toMatchObject({ error });
    // The refused text is never parsed: findAsked takes the kind and the id from its very front,
    // so "msg" and "id" have to come first for the answer to name "s".
    member.send({ msg: "sub", id: "s", name: "notes", params: [many] });
    expect(await member.next(({ msg }) => msg === "nosub")).toMatchObject({ id: "s", error });
  }
  // Who sends signs of life does not wait for an answer, so that none may cost much.
  member.send({ msg: "ping", more: "x".repeat(2000) });
  expect(await member.next(({ msg }) => msg === "error")).toMatchObject({ reason: 'Too long a "ping"' });
  const visitor = await PlainClient.open(server.http);
  visitor.send({ msg: "method", id: "1", method: "echo", params: [large] });
  // 1009 is the websocket code for a message that is too big. The same text was echoed to the
  // member above.
  expect(await visitor.closed).toBe(1009);
  member.close();
});

test("what cannot be read is not sent back when it is large, however deep it lies", async () => {
  const client = await PlainClient.open(server.http);
  const deep = `${'{"a":'.repeat(3000)}1${"}".repeat(3000)}`;
  // The deep text has 3,002 names, under the limit of 5,000, so it is not refused for their
  // number. The second is flat but long. An answer under 200 characters cannot contain either.
  for (const text of [`{"msg":"none","a":${deep}}`, `{"msg":"none","a":"${"x".repeat(5000)}"}`]) {
    client.send(text);
    expect(stringify(await client.next(({ msg }) => msg === "error")).length).toBeLessThan(200);
  }
  expect((await client.call("echo", "well"))["result"]).toEqual(["well"]);
  client.close();
});

test("one client's subscriptions hold only so much, and only some of its calls run at once", async () => {
  const client = await PlainClient.open(server.http);
  const errors: unknown[] = [];
  for (let number = 0; number < 12; number++)
    errors.push((await client.subscribe("notes", "x".repeat(100_000))).error);
  // Each message is a little longer than its 100,000 characters, so nine stay below the 1,000,000
  // that one client's subscriptions may ask for and the tenth goes over. The last one accepted
  // therefore has index 8.
  expect(errors.map((error) => error !== undefined).lastIndexOf(false)).toBe(8);

  log.length = 0;
  await Promise.all(Array.from({ length: 120 }, (_, number) => client.call("slow", number, true)));
  const running = log.map((line) => (line.endsWith("begins") ? 1 : -1));
  let count = 0;
  // A running sum of the calls under way: begins, begins, ends gives 1, 2, 1 with a peak of 2.
  // Here the peak must reach 50 exactly.
  expect(Math.max(...running.map((step) => (count += step)))).toBe(50);
  // Two lines for each of the 120 calls: those held back are run later, not dropped.
  expect(log).toHaveLength(240);
  client.close();
});

test("however much work one client asks for at once, another's call is answered meanwhile", async () => {
  const [busy, calm] = [await PlainClient.open(server.http), await PlainClient.open(server.http)];
  worked = 0;
  for (let number = 0; number < 100; number++)
    busy.send({ msg: "method", id: `w${number}`, method: "work", params: [] });
  await calm.call("echo");
  // All 100 calls would take a second; the other client has its answer before half of that is
  // done.
  expect(worked).toBeLessThan(50);
  busy.close();
  calm.close();
});

test("whoever reads is answered while a whole hall does something at the same moment", async () => {
  const open = () => PlainClient.open(server.http);
  const [reader, ...hall] = await Promise.all([open(), ...Array.from({ length: 40 }, open)]);
  worked = 0;
  // The key marks these calls as carried out only once, and the queue begins such calls under
  // another label than the reader's plain echo, so that the two kinds take turns.
  for (const [number, client] of hall.entries())
    client.send({ msg: "method", id: "w", method: "work", params: [], key: `hall ${number}` });
  await reader.call("echo");
  expect(worked).toBeLessThan(20);
  for (const client of [reader, ...hall]) client.close();
});

test("hostile clients are told or cut off, and the others notice nothing", async () => {
  const calm = await PlainClient.open(server.http);
  await calm.subscribe("notes");
  // Each text breaks another rule and must be answered with an error. "__proto__" is no known kind
  // because the checks are looked up in a Map, which has no inherited names.
  const texts = [
    "{broken",
    "[]",
    "null",
    '"text"',
    '{"msg":"__proto__"}',
    '{"msg":"method","id":{"$gt":""},"method":"echo"}',
    '{"msg":"method","id":"1","method":["echo"]}',
    '{"msg":"method","id":"1","method":"echo","params":{"0":1}}',
    '{"msg":"sub","id":"1","name":{"toString":1}}',
    '{"msg":"method","id":"1","method":"echo","params":[{"__proto__":{"isAdmin":true}}]}',
    `{"msg":"method","id":"1","method":"echo","params":${"[".repeat(50_000)}${"]".repeat(50_000)}}`,
    `{"msg":"unsub","id":"${"x".repeat(1000)}"}`,
  ];
  const rude = await PlainClient.open(server.http);
  for (const text of texts) {
    rude.send(text);
    expect((await rude.next(() => true))["msg"], text.slice(0, 80)).toBe("error");
  }
  // The first twelve errors were each answered; the same twelve again, sent without waiting, bring
  // the connection to its end.
  for (const text of texts) rude.send(text);
  await rude.closed;

  const huge = await PlainClient.open(server.http);
  huge.send(`"${"x".repeat(9 * 1024 * 1024)}"`);
  expect(await huge.closed).toBe(1009);

  const greedy = await PlainClient.open(server.http);
  // Only a refusal carries the id at its top, since "ready" lists its ids in "subs". The wait
  // therefore ends with the "nosub" for the last request.
  const lastAnswer = greedy.next(({ id }) => id === "2000");
  for (let number = 1; number <= 2000; number++)
    greedy.send({ msg: "sub", id: String(number), name: "notes", params: [] });
  expect((await calm.call("echo", "meanwhile"))["result"]).toEqual(["meanwhile"]);
  await lastAnswer;
  // A client may hold 1,000 subscriptions, so the other 1,000 of 2,000 are refused. A publication
  // for everybody would take up one of those places and change this number.
  expect(greedy.messages.filter(({ error }) => error)).toHaveLength(1000);
  greedy.close();

  const deaf = await PlainClient.open(server.http);
  // A paused socket takes nothing in, so the answers pile up in the server. 30 documents of
  // 4,000,000 characters go far beyond the 32 MiB that may wait for one client, even when
  // compressed.
  deaf.socket.pause();
  for (let number = 0; number < 30; number++)
    deaf.send({ msg: "sub", id: `${number}`, name: "large", params: [number] });
  const { sessions } = server.live;
  // The one session left is the calm client's; a client that an earlier test forgot to close would
  // keep this from coming true.
  await expect.poll(() => sessions.size, { timeout: 75_000 }).toBe(1);

  expect((await calm.call("echo", "well"))["result"]).toEqual(["well"]);
  expect(calm.messages.some(({ msg }) => msg === "error")).toBe(false);
  calm.close();
});

test("a server that stops answers the calls it has begun, and no others", async () => {
  const stopping = await startTestServer();
  const client = await PlainClient.open(stopping.http);
  const answered = client.call("slow", "last");
  // "slow" was called without unblocking, so this call still waits in the queue when the server
  // stops.
  client.send({ msg: "method", id: "later", method: "echo", params: [] });
  await client.settle();
  await Promise.all([answered, stopping.stop()]);
  // 1001 is the websocket code for an end that is going away, as a server does when it shuts down.
  expect(await client.closed).toBe(1001);
  expect(client.messages.some(({ id }) => id === "later")).toBe(false);
});
