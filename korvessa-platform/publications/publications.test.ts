/*
 * Checks over real connections that what clients hold matches what their subscriptions ask for,
 * while documents, rights and users change. Publications and methods are registered once for the
 * whole run, since a name can be published only once; the talks, rights and two clients are made
 * anew around each test. Tests write to the collections directly, in the server's own process, and
 * then compare the documents or messages that the clients have gathered. `countOn` and
 * `writeSomething` are hooks through which a test reaches into a running publication or method.
 */
import { afterAll, afterEach, beforeEach, expect, test } from "vitest";
import { Collection } from "korvessa-platform/collection/collection";
import type { FindOptions } from "korvessa-platform/collection/collection";
import type { Cursor } from "korvessa-platform/collection/cursor";
import type { Fields } from "korvessa-platform/ejson";
import { merge } from "korvessa-vendor/lodash";
import type { Document, Selector } from "korvessa-platform/documents/types";
import { seeded } from "korvessa-platform/testing/seeded";
import { MethodError } from "korvessa-platform/errors";
import { registerMethod } from "korvessa-platform/methods/registry";
import { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { startTestServer } from "korvessa-platform/protocol/testing/test-server";
import { Channel, publishEvent } from "korvessa-platform/publications/channel";
import { publish } from "korvessa-platform/publications/publish";

const server = await startTestServer();
const talks = new Collection("talks");
/**
 * `declare` gives the records a type only and creates no field when the class is built.
 */
class Rights extends Collection {
  declare readonly record: Document;
}
const rights = new Rights("rights");

// This and the next publication each read another part of `room`, so a client with both must get
// the parts merged, and must keep one part when the other's subscription ends.
publish("talks.titles", () => talks.find({}, { fields: { title: 1, "room.name": 1 } }));
publish("talks.halls", () => talks.find({}, { fields: { hall: 1, "room.seats": 1 } }));
publish("talks.first", () => talks.find({}, { sort: { title: 1 }, skip: 1, limit: 2, fields: { title: 1 } }));
// A `function`, not an arrow, because the body needs the subscription as `this`. Reading `userId`
// here is what ties the result to who is signed in.
publish("talks.mine", function () {
  return talks.find({ owner: this.userId }, { fields: { title: 1 } });
});
// The right is read inside the body, so a change to it runs the body again. Once the right is
// gone, that run throws, and the subscriber gets the error.
publish("talks.allowed", function () {
  const right = rights.findOne(this.userId);
  if (!right) throw new MethodError("permission-denied", "You may not see this", { right: "talks" });
  return talks.find({ hall: { $in: right["halls"] } }, { fields: { hall: 1 } });
});
publish("talks.search", (text) => ({
  cursor: talks.find({ title: String(text) }),
  collectionName: "found",
  fields: { title: 1 },
}));
/**
 * Replaced by each run of the counter's body, so it belongs to the latest subscription.
 */
let countOn = (): void => {};
// Returns nothing, so the body must call `ready` itself. Starting from 1, the first `countOn`
// gives 2 and removes `isNew`, as a field present but undefined is cleared; the second gives 3 and
// stops the subscription.
publish("counter", function (start) {
  let count = Number(start);
  this.added("counters", "one", { count, isNew: true });
  countOn = () => {
    this.changed("counters", "one", { count: ++count, isNew: undefined });
    if (count === 3) this.stop();
  };
  this.ready();
});

/** What overlaps: other documents, other fields, other parts of one field, windows. */
const OVERLAPPING: readonly [selector: Selector, options: FindOptions][] = [
  [{}, { fields: { title: 1 } }],
  [{ hall: "red" }, { fields: { hall: 1, "room.name": 1 } }],
  [{ hall: { $ne: "red" } }, { fields: { "room.seats": 1, title: 1 } }],
  [{}, { sort: { title: 1 }, limit: 3 }],
  [{}, { sort: { title: -1 }, skip: 1, limit: 2, fields: { owner: 0 } }],
];
/**
 * Serves both as the publication's body and as the source of the expected result, so the two can't
 * drift apart. The kind arrives unchecked, hence the conversion and the fallback.
 */
const overlapping = (kind: unknown): Cursor<unknown> =>
  talks.find(...(OVERLAPPING[Number(kind)] ?? [null, {}]));
publish("overlapping", overlapping);

let followedRuns = 0;
publish("talks.followed", () => {
  followedRuns++;
  return {
    question: "the talks of all halls with a right",
    collectionName: "talks",
    // Halls are not made unique here: rights for "red" and for "blue" and "red" give red twice,
    // yet a talk must still arrive once.
    values: () =>
      rights
        .find({})
        .documents()
        .flatMap(({ halls }) => (Array.isArray(halls) ? halls.map(String) : [])),
    find: (halls) => talks.find({ hall: { $in: halls } }),
    fields: { title: 1 },
  };
});

publish("news", (channel) => new Channel(`news::${String(channel)}`));
// Anything but a string signs the user out.
registerMethod("signIn", function (userId) {
  this.setUserId(typeof userId === "string" ? userId : null);
});
let writeSomething = (): void => {};
// Writes on both sides of the change of user, so that news of documents and the rerun of
// subscriptions fall into the same call.
registerMethod("writeAroundSignIn", function (userId) {
  writeSomething();
  this.setUserId(String(userId));
  writeSomething();
});

let one: PlainClient;
let other: PlainClient;

beforeEach(async () => {
  talks.insert({ _id: "a", title: "A", hall: "red", owner: "ann", room: { name: "R1", seats: 5 } });
  talks.insert({ _id: "b", title: "B", hall: "red", owner: "bob" });
  talks.insert({ _id: "c", title: "C", hall: "blue", owner: "ann" });
  one = await PlainClient.open(server.http);
  other = await PlainClient.open(server.http);
});

// Whatever a test has added goes too, so the next one starts with just the three talks and no
// rights.
afterEach(() => {
  one.close();
  other.close();
  talks.remove({});
  rights.remove({});
});

afterAll(() => server.stop());

test("a document has the fields of all its subscriptions, and loses them one by one", async () => {
  const titles = await one.subscribe("talks.titles");
  const halls = await one.subscribe("talks.halls");
  await other.subscribe("talks.halls");
  expect(one.documents("talks")["a"]).toEqual({ title: "A", hall: "red", room: { name: "R1", seats: 5 } });

  talks.update("a", { $set: { title: "A2", hall: "green", owner: "eve" } });
  await Promise.all([one.settle(), other.settle()]);
  expect(one.documents("talks")["a"]).toEqual({ title: "A2", hall: "green", room: { name: "R1", seats: 5 } });
  // Three came when the second subscription added its fields to a, b and c. The update adds only
  // one, though it touches fields of both subscriptions.
  expect(one.messages.filter(({ msg }) => msg === "changed")).toHaveLength(4);
  expect(other.documents("talks")["a"]).toEqual({ hall: "green", room: { seats: 5 } });

  // Takes away `title` and `room.name` but leaves `hall` and `room.seats`, which is just what the
  // other client has.
  await one.unsubscribe(titles.id);
  expect(one.documents("talks")).toEqual(other.documents("talks"));
  await one.unsubscribe(halls.id);
  expect(one.documents("talks")).toEqual({});
  expect(other.documents("talks")["b"]).toEqual({ hall: "red" });
});

test("whatever is written and subscribed to at once, each client has what its subscriptions say", async () => {
  // A fixed seed, so that a failing step can be repeated.
  const { below: random } = seeded(11);
  const clients = [one, other].map((client) => ({ client, active: new Map<string, number>() }));
  writeSomething = () => {
    // Only eight ids, so that writes often meet a document that exists, and removals find
    // something.
    const _id = `t${random(8)}`;
    const room = { name: `R${random(3)}`, seats: random(3) };
    const fields = { title: `T${random(6)}`, hall: random(2) ? "red" : "blue", owner: `o${random(2)}`, room };
    if (random(4) === 0) talks.remove(_id);
    else
      talks.upsert(
        _id,
        random(4) === 0 ? { $set: fields, $unset: { extra: 1 } } : { $set: { ...fields, extra: 1 } },
      );
  };
  for (let step = 0; step < 120; step++) {
    // Each callback draws its random numbers before its first `await`, so the order of draws
    // doesn't depend on how fast the answers come.
    const asked = clients.map(async ({ client, active }) => {
      const [first] = active.keys();
      if (first !== undefined && random(3) === 0) {
        active.delete(first);
        await client.unsubscribe(first);
      } else if (active.size < 4) {
        const kind = random(OVERLAPPING.length);
        active.set((await client.subscribe("overlapping", kind)).id, kind);
      }
    });
    // These writes happen while the subscriptions asked for above are still on their way.
    for (let writes = random(4); writes > 0; writes--) writeSomething();
    await clients[random(2)]?.client.call("writeAroundSignIn", `u${step}`);
    for (let writes = random(4); writes > 0; writes--) writeSomething();
    // `active` learns of a new subscription only with its answer, so the comparison must wait for
    // this.
    await Promise.all(asked);
    await Promise.all(clients.map(({ client }) => client.settle()));
    for (const { client, active } of clients) {
      const expected: Fields = {};
      for (const kind of active.values())
        for (const { _id, ...fields } of overlapping(kind).documents())
          expected[_id] = merge(expected[_id] ?? {}, fields);
      expect(client.documents("talks"), `step ${step}`).toEqual(expected);
    }
  }
});

test("who signs in or out while subscribed gets the difference before the answer", async () => {
  await one.subscribe("talks.mine");
  await other.subscribe("talks.mine");
  // Nobody is signed in, and no talk is without an owner.
  expect(one.documents("talks")).toEqual({});
  await one.call("signIn", "ann");
  // No `settle` before this: the documents must be there once the call is answered.
  expect(one.documents("talks")).toEqual({ a: { title: "A" }, c: { title: "C" } });
  talks.update("b", { $set: { owner: "ann" } });
  talks.update("a", { $set: { owner: "bob" } });
  await one.settle();
  expect(one.documents("talks")).toEqual({ b: { title: "B" }, c: { title: "C" } });
  await one.call("signIn", null);
  expect([one.documents("talks"), other.documents("talks")]).toEqual([{}, {}]);
});

test("a limited, sorted window follows its documents in and out", async () => {
  await one.subscribe("talks.first");
  // The window skips the first title and shows two. With d as "A1" the order is A, A1, B, C, so d
  // and b are seen; once b is "Z" it is A, A1, C, Z, so d and c are.
  const steps: [() => unknown, string][] = [
    [() => undefined, "b,c"],
    [() => talks.insert({ _id: "d", title: "A1" }), "b,d"],
    [() => talks.update("b", { $set: { title: "Z" } }), "c,d"],
    [() => talks.remove("a"), "b,c"],
    [() => talks.update("d", { $set: { title: "Y" } }), "b,d"],
    [() => talks.remove("c"), "b"],
  ];
  for (const [write, expected] of steps) {
    write();
    await one.settle();
    // Ids are sorted before comparing, so this checks which documents are in the window, not their
    // order.
    expect(Object.keys(one.documents("talks")).sort().join(), String(write)).toBe(expected);
  }
});

test("a right that is narrowed or withdrawn takes the documents away", async () => {
  rights.insert({ _id: "ann", halls: ["red", "blue"] });
  rights.insert({ _id: "bob", halls: ["red"] });
  await one.call("signIn", "ann");
  await other.call("signIn", "bob");
  await one.subscribe("talks.allowed");
  await other.subscribe("talks.allowed");
  const before = one.messages.length;
  // c stays in a permitted hall throughout, so no message may mention it.
  rights.update("ann", { $set: { halls: ["blue", "green"] } });
  talks.insert({ _id: "g", hall: "green" });
  await one.settle();
  expect(one.documents("talks")).toEqual({ c: { hall: "blue" }, g: { hall: "green" } });
  // Only the difference: two documents went, one came.
  expect(one.messages.slice(before).filter(({ collection }) => collection)).toHaveLength(3);

  // Listening starts before the right is removed, so the end of the subscription can't be missed.
  const stopped = one.next(({ msg }) => msg === "nosub");
  rights.remove("ann");
  expect((await stopped)["error"]).toMatchObject({
    error: "permission-denied",
    reason: "You may not see this",
    details: { right: "talks" },
  });
  expect(one.documents("talks")).toEqual({});
  // The other user's right is a record of its own and must not suffer.
  expect(Object.keys(other.documents("talks"))).toEqual(["a", "b"]);
  expect((await one.subscribe("talks.allowed")).error).toMatchObject({ error: "permission-denied" });
});

test("documents can arrive under another name, or without being stored at all", async () => {
  await one.subscribe("talks.search", "B");
  // The talk is stored under `talks` but must appear only under the published name, with its title
  // alone.
  expect([one.documents("talks"), one.documents("found")]).toEqual([{}, { b: { title: "B" } }]);
  await other.subscribe("counter", 1);
  expect(other.documents("counters")).toEqual({ one: { count: 1, isNew: true } });
  countOn();
  await other.next(({ msg, cleared }) => msg === "changed" && Array.isArray(cleared));
  expect(other.documents("counters")).toEqual({ one: { count: 2 } });
  countOn();
  await other.next(({ msg }) => msg === "nosub");
  expect(other.documents("counters")).toEqual({});
});

test("events of a channel reach those who follow it, in order", async () => {
  const { id } = await one.subscribe("news", "sport");
  await other.subscribe("news", "weather");
  for (const number of [1, 2, 3]) publishEvent("news::sport", { number, at: new Date(number) });
  await Promise.all([one.settle(), other.settle()]);
  const eventsOf = (client: PlainClient) => client.messages.filter(({ msg }) => msg === "event");
  // The dates must come back as dates, not as text.
  expect(eventsOf(one)).toEqual(
    [1, 2, 3].map((number) => ({ msg: "event", id, event: { number, at: new Date(number) } })),
  );
  await one.unsubscribe(id);
  // Nobody follows the channel any more, so the count below stays at three.
  publishEvent("news::sport", { number: 4 });
  await one.settle();
  expect([eventsOf(one).length, eventsOf(other).length]).toEqual([3, 0]);
});

test("what is found through others follows them without a second run, for all subscribers", async () => {
  await Promise.all([one.subscribe("talks.followed"), other.subscribe("talks.followed")]);
  const isShown = async (titles: string): Promise<void> => {
    // Both clients must agree, as they share one question. Each talk carries only its title, so
    // flattening the values gives a plain list of titles.
    for (const client of [one, other])
      await expect
        .poll(() => Object.values(client.documents("talks")).flatMap((talk) => Object.values(Object(talk))))
        .toEqual(titles.split(" ").filter(Boolean));
  };
  await isShown("");
  rights.insert({ _id: "ann", halls: ["red"] });
  await isShown("A B");
  rights.insert({ _id: "bob", halls: ["blue", "red"] });
  await isShown("A B C");
  // The talk moves from one followed hall to another, so it must stay and only change its title.
  talks.update("a", { $set: { title: "A2", hall: "blue" } });
  await isShown("A2 B C");
  // More groups than are kept apart.
  for (let number = 0; number < 40; number++) {
    talks.insert({ _id: `t${number}`, title: `T${number}`, hall: `hall ${number}` });
    rights.insert({ _id: `r${number}`, halls: [`hall ${number}`] });
    // Settling each time makes the halls arrive one by one instead of as one large change.
    await one.settle();
  }
  // The three talks from the start and forty new ones.
  await expect.poll(() => Object.keys(other.documents("talks"))).toHaveLength(43);
  // Only red is left. The first talk has moved to blue, so b alone remains.
  rights.remove({ _id: { $ne: "ann" } });
  await isShown("B");
  // One run for each of the two subscribers, and none for all the changes to rights and talks
  // since.
  expect(followedRuns).toBe(2);
});
