/*
 * One process plays the caller, the jobs service and the account registry, and calls itself over a
 * real HTTP port, so hand-overs cross the network as between servers. Settings come first, then
 * the listening port, then the modules that read both. The tests run in order over one store, so
 * rows left in the outbox reach later tests.
 */
import type { AddressInfo } from "node:net";
import { afterAll, beforeEach, expect, test, vi } from "vitest";
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { MethodError } from "korvessa-platform/errors";
import { JobCollection } from "korvessa-platform/jobs/job-collection";
import { callMethod } from "korvessa-platform/methods/call-method";
import { registerMethod } from "korvessa-platform/methods/registry";
import { startTestServer } from "korvessa-platform/protocol/testing/test-server";

/**
 * Hoisted above the imports, so the platform finds its settings when it loads. The returned object
 * is the very one held as `public`, which lets the addresses be added later.
 */
const publicSettings = vi.hoisted(() => {
  const given: Record<string, string> = { clusterName: "us1" };
  globalThis.korvessaSettings = {
    jobsSecretKey: "the jobs secret",
    hypervisorApiSecretKey: "the registry's secret",
    public: given,
  };
  return given;
});

const server = await startTestServer();
afterAll(() => server.stop());
const address: AddressInfo | string | null = server.http.address();
const url = `http://127.0.0.1:${typeof address === "object" ? address?.port : ""}`;

// This process is its own jobs service and registry, and reaches them as if they were another's.
Object.assign(publicSettings, { jobsAppUrl: url, hypervisorApiHost: url });
// `remote-call` copies the addresses into constants when it loads. A static import would run
// before the assignment above, leave `jobsService.url` undefined and have `createJob` store jobs
// directly, without a hand-over.
await import("korvessa-platform/jobs/remote-jobs");
const { default: createJob } = await import("korvessa-utilities/lib/ddp/remote/create-job");
const { callService, remoteCall } = await import("korvessa-utilities/lib/ddp/remote/remote-call");
const registry = await import("korvessa-utilities/lib/hypervisor/hypervisor-api");

const jobs = new JobCollection("jobs");
const communities = new DocumentCollection("communities");
new DocumentCollection("accounts").insert({ _id: "a", companyName: "Acme" });
for (const _id of ["one", "two"]) communities.insert({ _id, accountId: "a" });
communities.insert({ _id: "closed", accountId: "a", disabledAt: new Date() });

const told: unknown[] = [];
registerMethod("korvessa/accounts#update", (args) => void told.push(args));
registerMethod("korvessa/accounts#get", () => {
  throw new MethodError("not-found", "There is no such account");
});

const visitor = { userId: null, connection: null, isSimulation: false, setUserId() {}, unblock() {} };
let count = 0;
/**
 * Runs the work as a method call under a fresh name, `work1`, `work2` and so on, so that
 * `createJob` has a running call to belong to. The promise settles when that call ends.
 */
function during(work: () => unknown): Promise<unknown> {
  const name = `work${++count}`;
  registerMethod(name, work);
  return callMethod(name, [], visitor);
}

beforeEach(() => void vi.spyOn(console, "error").mockReturnValue());

test("a job reaches the jobs service before the call that made it ends, and its id comes back", async () => {
  const ids: unknown[] = [];
  await during(() => void createJob({ type: "A", params: { x: new Date(5) } }, (_, id) => ids.push(id)));
  expect(jobs.find({}).fetch()).toMatchObject([{ _id: ids[0], type: "A", data: { x: new Date(5) } }]);
});

test("a job that is handed over again is made once, also when the first call is forgotten", async () => {
  const service = { url, secret: "the jobs secret" };
  const handOver = () => callService("jobs.create", { type: "B" }, service, { key: "the hand-over" });
  const id = await handOver();
  expect(await handOver()).toBe(id);
  server.store.open("methods.calls").remove({});
  expect(await handOver()).toBe(id);
  expect(jobs.find({ type: "B" }).count()).toBe(1);
});

test("a call that needs nothing of its job waits for no other server", async () => {
  await during(() => void createJob({ type: "D" }));
  const [handOver] = server.store.open("outbox").find({ selector: { "data.job.type": "D" } });
  expect(handOver).toMatchObject({ status: "waiting" });
  // Otherwise this row would turn up in the next test, which expects exactly one in the whole
  // outbox.
  server.store.open("outbox").remove({ _id: handOver?._id });
});

test("trouble at the jobs service fails no call, and the job stays to be handed over; no log tells its content", async () => {
  const log = vi.spyOn(console, "error").mockReturnValue();
  vi.spyOn(jobs, "create").mockImplementationOnce(() => {
    throw new Error("The disk is full");
  });
  // The empty callback makes the call wait for the first attempt, so the failure has happened when
  // the outbox is read.
  await during(() => void createJob({ type: "C", params: { content: "sign-in code" } }, () => {}));
  expect(server.store.open("outbox").find({ selector: {} })).toMatchObject([
    { type: "HAND_OVER_JOB", status: "waiting", data: { job: { type: "C" } } },
  ]);
  // `callService` drops `params` from the arguments it logs, so of this job only `{"type":"C"}` is
  // written.
  const written = JSON.stringify(log.mock.calls);
  expect(written).toContain("jobs.create");
  expect(written).not.toContain("sign-in code");
});

test("the registry hears of an account's communities, with its secret and without the one that leaves", async () => {
  await during(() => registry.removeCommunity("one"));
  const secretKey = "the registry's secret";
  expect(told).toEqual([{ secretKey, accountId: "a", communityIds: ["two"], name: "Acme" }]);
});

test("what the other server refuses reaches the caller, and the secret no log", async () => {
  const log = vi.spyOn(console, "error").mockReturnValue();
  await expect(registry.getAccount("b")).rejects.toMatchObject({ error: "not-found" });
  // The secret joins the arguments only in what is sent, so neither its value nor the name
  // `secretKey` is in the logged text.
  const written = JSON.stringify(log.mock.calls);
  expect(written).toContain("accounts#get");
  expect(written).not.toContain("secret");
});

test("without a secret nobody is called", () => {
  // Thrown at once and not through a promise, since `remoteCall` checks the secret before it
  // calls.
  expect(() => remoteCall("x", {}, url, undefined)).toThrow("No security information");
});

test("who stops waits for no server that is away", async () => {
  const away = { url: "http://127.0.0.1:1", secret: "any" };
  // The signal fires after 50 ms, long before the 30 seconds `callService` would wait, and its
  // reason becomes the rejection.
  await expect(callService("x", {}, away, { signal: AbortSignal.timeout(50) })).rejects.toThrow("timeout");
});
