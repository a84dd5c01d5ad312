import { afterAll, afterEach, beforeEach, expect, test } from "vitest";
import { Collection } from "korvessa-platform/collection/collection";
import type { Document } from "korvessa-platform/documents/types";
import { MethodError } from "korvessa-platform/errors";
import { registerMethod } from "korvessa-platform/methods/registry";
import { PlainClient } from "korvessa-platform/protocol/plain-client";
import { startTestServer } from "korvessa-platform/protocol/test-server";
import { Channel, publishEvent } from "korvessa-platform/publications/channel";
import { publish } from "korvessa-platform/publications/publish";

const server = await startTestServer();
const talks = new Collection("talks");
class Rights extends Collection {
  declare readonly record: Document;
}
const rights = new Rights("rights");

publish("talks.titles", () => talks.find({}, { fields: { title: 1, "room.name": 1 } }));
publish("talks.halls", () => talks.find({}, { fields: { hall: 1, "room.seats": 1 } }));
publish("talks.first", () => talks.find({}, { sort: { title: 1 }, skip: 1, limit: 2, fields: { title: 1 } }));
publish("talks.mine", function () {
  return talks.find({ owner: this.userId }, { fields: { title: 1 } });
});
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
publish("counter", function (start) {
  let count = Number(start);
  this.added("counters", "one", { count, isNew: true });
  const timer = setInterval(() => {
    this.changed("counters", "one", { count: ++count, isNew: undefined });
    if (count === 3) this.stop();
  }, 5);
  this.onStop(() => clearInterval(timer));
  this.ready();
});
publish("news", (channel) => new Channel(`news::${String(channel)}`));
registerMethod("signIn", function (userId) {
  this.setUserId(typeof userId === "string" ? userId : null);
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
  expect(one.messages.filter(({ msg }) => msg === "changed")).toHaveLength(4);
  expect(other.documents("talks")["a"]).toEqual({ hall: "green", room: { seats: 5 } });

  await one.unsubscribe(titles.id);
  expect(one.documents("talks")).toEqual(other.documents("talks"));
  await one.unsubscribe(halls.id);
  expect(one.documents("talks")).toEqual({});
  expect(other.documents("talks")["b"]).toEqual({ hall: "red" });
});

test("who signs in or out while subscribed gets the difference before the answer", async () => {
  await one.subscribe("talks.mine");
  await other.subscribe("talks.mine");
  expect(one.documents("talks")).toEqual({});
  await one.call("signIn", "ann");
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
  rights.update("ann", { $set: { halls: ["blue", "green"] } });
  talks.insert({ _id: "g", hall: "green" });
  await one.settle();
  expect(one.documents("talks")).toEqual({ c: { hall: "blue" }, g: { hall: "green" } });
  // Only the difference: two documents went, one came.
  expect(one.messages.slice(before).filter(({ collection }) => collection)).toHaveLength(3);

  const stopped = one.next(({ msg }) => msg === "nosub");
  rights.remove("ann");
  expect((await stopped)["error"]).toMatchObject({
    error: "permission-denied",
    reason: "You may not see this",
    details: { right: "talks" },
  });
  expect(one.documents("talks")).toEqual({});
  expect(Object.keys(other.documents("talks"))).toEqual(["a", "b"]);
  expect((await one.subscribe("talks.allowed")).error).toMatchObject({ error: "permission-denied" });
});

test("documents can arrive under another name, or without being stored at all", async () => {
  await one.subscribe("talks.search", "B");
  expect([one.documents("talks"), one.documents("found")]).toEqual([{}, { b: { title: "B" } }]);
  await other.subscribe("counter", 1);
  expect(other.documents("counters")).toEqual({ one: { count: 1, isNew: true } });
  await other.next(({ msg, cleared }) => msg === "changed" && Array.isArray(cleared));
  expect(other.documents("counters")).toEqual({ one: { count: 2 } });
  await other.next(({ msg }) => msg === "nosub");
  expect(other.documents("counters")).toEqual({});
});

test("events of a channel reach those who follow it, in order", async () => {
  const { id } = await one.subscribe("news", "sport");
  await other.subscribe("news", "weather");
  for (const number of [1, 2, 3]) publishEvent("news::sport", { number, at: new Date(number) });
  await Promise.all([one.settle(), other.settle()]);
  const eventsOf = (client: PlainClient) => client.messages.filter(({ msg }) => msg === "event");
  expect(eventsOf(one)).toEqual(
    [1, 2, 3].map((number) => ({ msg: "event", id, event: { number, at: new Date(number) } })),
  );
  await one.unsubscribe(id);
  publishEvent("news::sport", { number: 4 });
  await one.settle();
  expect([eventsOf(one).length, eventsOf(other).length]).toEqual([3, 0]);
});
