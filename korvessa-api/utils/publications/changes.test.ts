import { afterAll, expect, test } from "vitest";
import "korvessa-api/utils/publications/changes";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { CommunitiesCollection } from "korvessa-collections/collections/communities/communities";
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { isFields, parse } from "korvessa-platform/ejson";
import { changeFeed } from "korvessa-utilities/lib/fast-methods/change-feed";

/** Pages as far as the feed looks at them. */
class Pages extends changeFeed(DocumentCollection) {
  shouldEmitEvents = true;
  eventFields = { secret: 0 } as const;
  getNamespace = ({ communityId }: Readonly<Record<string, unknown>>) => String(communityId);
}

const event = await TestEvent.start();
afterAll(() => event.stop());
const { communityId, elsewhere } = event;

const client = await event.connect();
await client.subscribe("changes", { namespace: communityId });

/** What the client has heard since the last time. */
let heard = 0;
async function events() {
  await client.settle();
  const all = client.messages.filter(({ msg }) => msg === "event").map(({ event: told }) => told);
  return all.splice(heard, (heard = all.length)).map((told) => {
    if (!isFields(told)) throw new Error("An event has fields");
    const { doc, ...rest } = told;
    return { ...rest, ...(typeof doc === "string" && { doc: parse(doc) }) };
  });
}

test("clients hear what changes in their community, also of what leaves its own selector", async () => {
  const pages = new Pages("pages");
  const names = { n: "pages", c: "pages" };
  const _id = pages.insert({ communityId, name: "a", note: "b", secret: "s" });
  pages.insert({ communityId: elsewhere.communityId, name: "elsewhere" });
  pages.insert({ communityId, name: "quiet" }, { pushToRedis: false });
  const changed = { $set: { removedAt: new Date(5), secret: "t" }, $unset: { note: 1 } };
  pages.update({ name: "a", removedAt: null }, changed);
  pages.remove({ name: "a" });
  expect(await events()).toEqual([
    { ...names, e: "i", doc: { _id, communityId, name: "a", note: "b" } },
    { ...names, e: "u", doc: { _id, communityId, name: "a", removedAt: new Date(5) }, cleared: ["note"] },
    { ...names, e: "r", docId: _id },
  ]);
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
