/*
 * Checks when answers of `findOne` and `findFetch` are remembered and when they are forgotten.
 * Object identity is the evidence: the same object twice means a remembered answer, an equal but
 * different object a new read. The tests share the `roles` collection, but each starts with a
 * store in a folder of its own. A test that expects identity first awaits `afterWriting`, because
 * nothing is remembered while the writing task still runs.
 */
import { atomic } from "korvessa-platform/collection/tables";
import { openStore } from "korvessa-platform/store/store";
import { testFolder, testStore } from "korvessa-platform/store/testing";
import { ResultCache } from "korvessa-collections/collections/helpers/result-cache";
import { stored } from "korvessa-collections/collections/helpers/stored";
import { collectionEnhanceable } from "korvessa-collections/collections/mixins/collection-enhanceable";
import common from "korvessa-collections/collections/mixins/common";
import { methodCacheable } from "korvessa-collections/collections/mixins/method-cacheable";
import { mix } from "korvessa-collections/helpers/mix";
import { schema } from "korvessa-platform/schema/schema";
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";

// Hoisted so that the setting is there before the imported modules are evaluated. Outside the app
// `methodCacheable` calls straight through, and the identity checks below would fail.
vi.hoisted(() => (globalThis.korvessaSettings = { public: { isApp: true } }));

const roleSchema = schema({ name: String });
const roles = new (mix(
  stored({ name: "cached-roles", schema: roleSchema }),
  collectionEnhanceable(),
  methodCacheable({ ttl: 30_000 }, "findOne"),
  methodCacheable({ ttl: 30_000 }, "findFetch"),
))();

let folder = "";
beforeEach(() => {
  folder = testFolder();
  testStore({ folder });
});

/** Writes are over when the task is: only then results are remembered. */
const afterWriting = () => Promise.resolve();

test("an answer is remembered until the collection changes", async () => {
  const id = roles.insert({ name: "Speaker" });
  expect(roles.findOne("unknown")).toBeUndefined();
  await afterWriting();
  const role = roles.findOne(id);
  expect(role).toEqual({ _id: id, name: "Speaker" });
  expect(roles.findOne(id)).toBe(role);
  expect(roles.findFetch({})).toBe(roles.findFetch({}));
  expect(roles.findOne(id, { skipMethodCacheable: true })).not.toBe(role);

  // The answer for this id is remembered by now, so the next read proves that a write counts at
  // once, within the same task.
  roles.update(id, { $set: { name: "Host" } });
  expect(roles.findOne(id)?.name).toBe("Host");
  await afterWriting();
  expect(roles.findFetch({})).toEqual([{ _id: id, name: "Host" }]);
});

test("documents that a test has marked are read anew each time", async () => {
  // With `isTest` set, `methodCacheable` computes the answer first and looks for the mark before
  // it turns to its cache.
  vi.stubEnv("isTest", "1");
  onTestFinished(() => void vi.unstubAllEnvs());
  const marked = new (mix(
    stored({ name: "marked-roles", schema: roleSchema }),
    common,
    methodCacheable({}, "findOne"),
  ))();
  // The insert option `disableCache` leaves the field `disabledCache` on the document, as the
  // first expectation shows; the second document goes without it.
  const [id, other] = [
    marked.insert({ name: "Host" }, { disableCache: true }),
    marked.insert({ name: "Host" }),
  ];
  await afterWriting();
  expect(marked.findOne(id)).toEqual({ _id: id, name: "Host", disabledCache: true });
  expect(marked.findOne(id)).not.toBe(marked.findOne(id));
  expect(marked.findOne(other)).toBe(marked.findOne(other));
});

test("within a transaction what it has written counts at once, and no longer when it is taken back", async () => {
  const id = roles.insert({ name: "Speaker" });
  await afterWriting();
  // Puts the role in the cache, so that the read inside the transaction has an older answer to get
  // past.
  roles.findOne(id);
  const undone = () =>
    atomic(() => {
      roles.remove(id);
      expect(roles.findOne(id)).toBeUndefined();
      throw new Error("undone");
    });
  expect(undone).toThrow("undone");
  expect(roles.findOne(id)?.name).toBe("Speaker");
});

test("a result is forgotten when another process changes what it was made of", async () => {
  const id = roles.insert({ name: "Speaker" });
  await afterWriting();
  // This cache sits on top of the one for `findOne`, so a change has to make both forget before
  // the name can differ.
  const names = new ResultCache<string>({ keyPrefix: "role-names" });
  const compute = vi.fn(() => `the ${roles.findOne(id)?.name}`);
  const name = () => names.recall(id, compute);
  expect([name(), name()]).toEqual(["the Speaker", "the Speaker"]);
  expect(compute).toHaveBeenCalledOnce();

  const elsewhere = openStore({ folder });
  onTestFinished(() => elsewhere.close());
  // A second store on the same folder plays the other process. Its change is noticed some time
  // later, hence the waiting below.
  elsewhere.open("cached-roles").update({ _id: id }, { $set: { name: "Host" } });
  await vi.waitFor(() => expect(name()).toBe("the Host"));
});
