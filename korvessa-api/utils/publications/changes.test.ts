/*
 * Checks over a real client connection what a visitor who subscribes to a community's changes is
 * told. A test server holds two events; the client subscribes before anything is written, the
 * tests then write to the collections on the server, and events() hands back what has arrived
 * since it was last called. All tests share that client and its count of heard events, so each one
 * has to read the events it causes.
 */
import { afterAll, expect, test } from "vitest";
import "korvessa-api/utils/publications/changes";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { CommunitiesCollection } from "korvessa-collections/collections/communities/communities";
import { isFields, parse } from "korvessa-platform/ejson";
import { ImagesCollection } from "korvessa-collections/collections/images";

const event = await TestEvent.start();
afterAll(() => event.stop());
const { communityId, elsewhere } = event;

const client = await event.connect();
await client.subscribe("changes", { namespace: communityId });

/** What the client has heard since the last time. */
let heard = 0;
/**
 * Waits for the client to settle first, so that the events of the preceding writes are in its
 * messages before they are counted.
 */
async function events() {
  await client.settle();
  const all = client.messages.filter(({ msg }) => msg === "event").map(({ event: told }) => told);
  // The arguments are evaluated from left to right: the old count is the start, then the new total
  // is stored and serves as a delete count, which splice cuts to what is left. With 3 heard and 4
  // received, splice(3, 4) returns the one new event.
  return all.splice(heard, (heard = all.length)).map((told) => {
    if (!isFields(told)) throw new Error("An event has fields");
    const { doc, ...rest } = told;
    return { ...rest, ...(typeof doc === "string" && { doc: parse(doc) }) };
  });
}

test("clients hear what changes in their community, also of what leaves its own selector", async () => {
  const names = { n: "images", c: "images" };
  const picture = (altText: string, here = communityId) => ({
    url: "https://files.example/a",
    communityId: here,
    altText,
    caption: "Caption",
    userId: event.people.member.userId,
  });
  const _id = ImagesCollection.insert(picture("a"));
  ImagesCollection.insert(picture("elsewhere", elsewhere.communityId));
  ImagesCollection.insert(picture("quiet"), { pushToRedis: false });
  // The update takes the image out of its own selector, as altText is no longer "a", yet the event
  // must still arrive.
  ImagesCollection.update({ altText: "a" }, { $set: { altText: "b" }, $unset: { caption: "" } });
  ImagesCollection.remove({ altText: "b" });
  const told = await events();
  expect(told).toMatchObject([
    { ...names, e: "i", doc: { _id, communityId, altText: "a", caption: "Caption" } },
    { ...names, e: "u", doc: { _id, communityId, altText: "b" }, cleared: ["caption"] },
    { ...names, e: "r", docId: _id },
  ]);
  expect(JSON.stringify(told)).not.toContain("userId");
});

test("a community's keys and codes stay on the server", async () => {
  const secrets = { signUpAccessCode: "the code", tokenEncryptionKey: "the key" };
  CommunitiesCollection.update(communityId, { $set: { name: "New name", ...secrets } }, { noHooks: true });
  const [told] = await events();
  expect(told).toMatchObject({ e: "u", n: "communities", doc: { _id: communityId, name: "New name" } });
  expect(JSON.stringify(told)).not.toMatch(/signUpAccessCode|tokenEncryptionKey/);
});

test("nobody follows a community that does not exist", async () => {
  const { error } = await client.subscribe("changes", { namespace: "nowhereNowhere234" });
  expect(error).toMatchObject({ error: "scope-not-found" });
});
