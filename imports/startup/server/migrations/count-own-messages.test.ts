/*
 * Runs the migration between two calls of followStore against a test search engine and a real
 * worker. The first call fills the index and leaves its finished job behind; the migration removes
 * that job, so the second call fills the index again.
 */
import "korvessa-collections/collections";
import { countOwnMessages } from "imports/startup/server/migrations/count-own-messages";
import { followStore } from "korvessa-collections/elastic-search/synchronize";
import { TestEngine } from "korvessa-collections/elastic-search/testing/engine";
import { getCollection } from "korvessa-platform/collection/registry";
import { jobHandlers } from "korvessa-platform/jobs/handlers";
import { Worker } from "korvessa-platform/jobs/worker";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import { expect, onTestFinished, test, vi } from "vitest";

/**
 * Hoisted code runs before the imports, so the settings are there when the modules load. The test
 * keeps the same object and adds the engine's address later, as it is known only after the start.
 */
const given = vi.hoisted(() => {
  const found: { elasticSearchURI?: string } = {};
  globalThis.korvessaSettings = { statistics: found, public: { clusterName: "fair" } };
  return found;
});

test("a search engine that has all messages gets them anew, once", async () => {
  const engine = new TestEngine();
  given.elasticSearchURI = await engine.start();
  const store = testStore();
  const communityId = randomId();
  getCollection("communities").table.insert({ _id: communityId });
  getCollection("messages").table.insert({ _id: randomId(), communityId, createdAt: new Date() });
  const worker = new Worker(getCollection("jobs"), jobHandlers);
  worker.start();
  onTestFinished(async () => {
    await worker.stop();
    await engine.stop();
  });
  const sent = () => engine.indexes.get("fair-messages")?.documents;
  followStore();
  await vi.waitFor(() => expect(sent()?.size).toBe(1));
  // The queue's job must have ended: a new process finds none at work.
  await vi.waitFor(() => expect(getCollection("jobs").find({ type: "ELASTIC_SEARCH_SYNC" }).count()).toBe(0));
  // Emptied by hand, so that a size of 1 below can come only from a second filling.
  sent()?.clear();
  await countOwnMessages.run(store);
  followStore();
  await vi.waitFor(() => expect(sent()?.size).toBe(1));
});
