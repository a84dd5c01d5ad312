/*
 * Runs the whole path from a stored change to the search index against an engine in memory: real
 * queue, real jobs, real worker. The helpers store records, begin a new process and wait until
 * nothing is left to send. The tests share one engine and one store and build on each other's
 * data, so their order matters.
 */
import { afterAll, expect, test, vi } from "vitest";
import "korvessa-collections/collections";
import { followStore } from "korvessa-collections/elastic-search/synchronize";
import { TestEngine } from "korvessa-collections/elastic-search/testing/engine";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { Fields } from "korvessa-platform/ejson";
import { jobHandlers } from "korvessa-platform/jobs/handlers";
import { Worker } from "korvessa-platform/jobs/worker";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Hoisted code runs before the imports, so the settings are there when the modules load. The
 * returned object is the very one in the settings, which lets restart change the engine's address
 * later.
 */
const given = vi.hoisted(() => {
  const found: { elasticSearchURI?: string } = {};
  globalThis.korvessaSettings = { statistics: found, public: { clusterName: "fair" } };
  return found;
});

const {
  COMMUNITIES,
  ELASTIC_SEARCH_SYNC_QUEUE,
  MESSAGES,
  MESSAGES_STATUSES,
  PEOPLE_PROFILES,
  SYSTEM_EVENTS,
} = COLLECTIONS_NAMES;

const engine = new TestEngine();
const address = await engine.start();
testStore();
const workers: Worker[] = [];
afterAll(async () => {
  await Promise.all(workers.map((worker) => worker.stop()));
  await engine.stop();
});

const communityId = randomId();
const profiles = () => getCollection(PEOPLE_PROFILES).table;
const queue = () => getCollection(ELASTIC_SEARCH_SYNC_QUEUE).find({}).fetch();

/**
 * Writes through the collection's table. The _id comes last, so that fields cannot replace it.
 */
const store = (collection: string, fields: Fields = {}): string => {
  const _id = randomId();
  getCollection(collection).table.insert({ communityId, ...fields, _id });
  return _id;
};

/** Ends the present process, as far as the indexes are concerned, and begins the next one. */
async function restart(uri?: string): Promise<void> {
  // The old worker has to end before the settings change, or it could go on with a job under the
  // new ones.
  await workers.pop()?.stop();
  if (uri) given.elasticSearchURI = uri;
  else delete given.elasticSearchURI;
  followStore();
  const worker = new Worker(getCollection("jobs"), jobHandlers);
  worker.start();
  workers.push(worker);
}

/** Waits until all is sent. Nobody has to wait for the pauses between attempts. */
const allIsSent = (): Promise<void> =>
  vi.waitFor(
    () => {
      // Jobs and queue are both checked: a filling job may still wait while the queue is empty.
      const jobs = getCollection("jobs");
      jobs.update({ status: "waiting" }, { $set: { after: new Date() } }, { multi: true });
      expect(jobs.find({ status: { $in: ["waiting", "running"] } }).count()).toBe(0);
      expect(queue()).toEqual([]);
    },
    { interval: 20 },
  );

/**
 * Index names carry the cluster name from the settings above as a prefix.
 */
const indexed = (name: string): Map<string, Fields> =>
  engine.indexes.get(`fair-${name}`)?.documents ?? new Map();

// Filling an index goes from community to community, so without this record no profile would be
// found.
getCollection(COMMUNITIES).table.insert({ _id: communityId });

test("a new engine gets what is stored, then each change that matters, whatever becomes of engine and server", async () => {
  // 1200 is more than two full requests of 500, so the filling has to go in parts: 500, 500 and
  // 200.
  const ids = Array.from({ length: 1200 }, () => store(PEOPLE_PROFILES));
  const [first = "", second = "", third = ""] = ids;
  await restart(address);
  await allIsSent();
  expect([...indexed("users").keys()].sort()).toEqual(ids.toSorted());

  vi.spyOn(console, "error").mockImplementation(() => {});
  engine.isAway = true;
  const labelsIds = [randomId()];
  profiles().update({ _id: first }, { $set: { labelsIds } });
  profiles().update({ _id: second }, { $set: { removedAt: new Date() } });
  profiles().update({ _id: third }, { $set: { points: 5 } });
  const refused = () =>
    atomic(() => {
      profiles().remove({ _id: third });
      throw new Error("refused");
    });
  expect(refused).toThrow("refused");
  // Two entries and no third: points is not a field of the index, and the removal was undone with
  // its transaction.
  expect(queue()).toMatchObject([
    { type: "UPDATE", ids: [first], indexName: "users", collectionName: PEOPLE_PROFILES, communityId },
    { type: "DELETE", ids: [second] },
  ]);
  const jobs = getCollection("jobs");
  jobs.update({ status: "waiting" }, { $set: { after: new Date() } }, { multi: true });
  // A counted retry proves that sending was tried and failed. The entries must still be there, as
  // they go only after success.
  await vi.waitFor(() => expect(jobs.findOne({ retried: 1 })).toBeDefined());
  expect(queue()).toHaveLength(2);

  await restart(address);
  engine.isAway = false;
  await allIsSent();
  expect(indexed("users").get(first)).toMatchObject({ labelsIds });
  // Of 1200 profiles one was marked as removed, which leaves 1199.
  expect([indexed("users").has(second), indexed("users").size]).toEqual([false, 1199]);
});

test("a document follows the records beside it; one that the engine refuses holds up no other", async () => {
  const messageId = store(MESSAGES, { createdAt: new Date() });
  // The message's readCount is the sum over its statuses: 3 + 4 = 7, and 4 once the first is gone.
  const statuses = [3, 4].map((readCount) =>
    store(MESSAGES_STATUSES, { messageId, personId: randomId(), readCount }),
  );
  const told = vi.spyOn(console, "error").mockImplementation(() => {});
  // The first value makes the field a number in the engine, so the text in the next event is
  // refused.
  store(SYSTEM_EVENTS, { type: "PAGE_VIEW", values: [1] });
  const odd = store(SYSTEM_EVENTS, { type: "PAGE_VIEW", values: ["one"] });
  const next = store(SYSTEM_EVENTS, { type: "PAGE_VIEW", ip: "8.8.8.8" });
  await allIsSent();
  expect(indexed("messages").get(messageId)).toMatchObject({ readCount: 7, isPrivate: false, labelsIds: [] });
  expect([indexed("system-events").has(odd), told.mock.lastCall?.[0]]).toEqual([
    false,
    expect.stringContaining(odd),
  ]);
  expect(indexed("system-events").get(next)).toMatchObject({ location_country: "US", isStaff: false });

  getCollection(MESSAGES_STATUSES).table.remove({ _id: statuses[0] });
  await allIsSent();
  expect(indexed("messages").get(messageId)).toMatchObject({ readCount: 4 });
});

test("after a time without an engine the indexes are filled anew", async () => {
  // One profile goes and one comes, so the size has to be the same at the end.
  const before = indexed("users").size;
  await restart();
  const [gone] = indexed("users").keys();
  profiles().remove({ _id: gone });
  const added = store(PEOPLE_PROFILES);
  await allIsSent();
  // Without an engine the queue is emptied and not sent, so the index doesn't know of the new
  // profile.
  expect(indexed("users").has(added)).toBe(false);
  await restart(address);
  await allIsSent();
  // The old index was deleted and filled again. Otherwise the profile removed meanwhile would
  // still be in it.
  expect([indexed("users").has(String(gone)), indexed("users").has(added)]).toEqual([false, true]);
  expect(indexed("users").size).toBe(before);
});
