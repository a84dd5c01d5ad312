/*
 * Sends a campaign to a thousand readers through a real SMTP conversation with a test server in
 * this process. The first test measures how long the sending keeps the event loop from other work.
 * The second kills a sending process after 400 mails and lets this one finish the rest. Both share
 * the mail server with its list of mails and its patience, so each begins with prepare, which
 * empties the list.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testFolder, testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { startJobs } from "korvessa-collections/testing/jobs";
import "korvessa-communication/server";
import { CampaignScheduler } from "korvessa-communication/src/campaign-scheduler";
import { TestAudience } from "korvessa-communication/testing/audience";
import createUserCampaign from "korvessa-communication/utilities/create-user-campaign";
import { afterAll, expect, onTestFinished, test, vi } from "vitest";

/**
 * Hoisted code runs before the static imports, so the settings are in place when the modules load.
 * That is also why the server is imported inside.
 */
const smtp = await vi.hoisted(async () => {
  const { SmtpServer } = await import("korvessa-communication/testing/smtp-server");
  const server = await SmtpServer.start();
  globalThis.korvessaSettings = {
    mail: { server: server.address, from: "hello@korvessa.example" },
    public: {},
  };
  return server;
});
afterAll(() => smtp.close());

const READERS = 1000;
const campaigns = getCollection("communication-campaigns");
const logs = getCollection("communication-campaignRunLogs");

/** A campaign by mail and notification to everybody of an event with a thousand people. */
function prepare() {
  smtp.mails.length = 0;
  const audience = new TestAudience();
  const { communityId } = audience;
  const people = audience.addReaders(READERS);
  const campaignTemplateId = campaigns.insert({
    communityId,
    name: "News",
    status: "template",
    modalities: ["email", "notification"],
    contentLayoutId: randomId(),
    longFormContent: { subject: "News", content: "<mj-text><p>Hello</p></mj-text>" },
    shortFormContent: { content: "Hello" },
  });
  const id = createUserCampaign({ communityId, campaignTemplateId, sendToEveryone: true });
  // One mail for each address: comparing with this map shows a forgotten reader as well as one who
  // got two.
  return { id, communityId, once: new Map(people.map(({ address }) => [address, 1])) };
}

const isCompleted = (id: string | null) =>
  vi.waitFor(() => expect(campaigns.findOne(id)?.status).toBe("completed"), { interval: 20 });

test("a campaign to a thousand people lets others work", { timeout: 300_000 }, async () => {
  testStore();
  const { id, communityId, once: everybody } = prepare();
  const waits: number[] = [];
  const start = performance.now();
  let last = start;
  // Due every millisecond, so a longer gap means that something held the event loop: 50 ms of
  // unbroken work shows up as a wait of about 50.
  const timer = setInterval(() => {
    waits.push(performance.now() - last);
    last = performance.now();
  }, 1);
  CampaignScheduler.worker();
  startJobs();
  await isCompleted(id);
  clearInterval(timer);
  expect(smtp.countByRecipient()).toEqual(everybody);
  expect(getCollection("notifications").find({ communityId }).count()).toBe(READERS);
  const sorted = waits.toSorted((one, other) => one - other);
  // The middle of the sorted waits is the usual delay, which a few long ones do not move.
  expect(sorted[Math.floor(sorted.length / 2)]).toBeLessThan(20);
  // A busy machine stretches the longest wait, and the whole work with it.
  expect(sorted.at(-1)).toBeLessThan(Math.max(500, (last - start) / 10));
});

test(
  "a server's hard end in the middle sends nobody a mail twice and forgets nobody",
  { timeout: 300_000 },
  async () => {
    const folder = testFolder();
    const store = testStore({ folder });
    const { id, communityId, once: everybody } = prepare();
    // The other process works in the same folder, so this one lets go of the store first.
    await store.close();

    smtp.patience = 400;
    const script = "korvessa-communication/testing/killed-sender.ts";
    // A process of its own, because a hard kill would otherwise end the test too.
    const server = spawn(process.execPath, ["scripts/run.mjs", script, folder, smtp.address], {
      stdio: ["ignore", "ignore", "inherit"],
    });
    // Ends the sender even if an expectation fails before the kill below.
    onTestFinished(() => void server.kill("SIGKILL"));
    await vi.waitFor(() => expect(smtp.mails).toHaveLength(400), { timeout: 240_000 });
    testStore({ folder });
    // The mail server keeps all further mails waiting; the last answers have arrived when they are noted.
    await vi.waitFor(() => expect(logs.find({ communityId, emailSent: true }).count()).toBe(400));
    server.kill("SIGKILL");
    // Nothing is awaited between the kill and this listener, so the exit can't be missed. The
    // sender must be gone before the jobs start here.
    await once(server, "exit");
    expect(campaigns.findOne(id)?.status).toBe("sending");

    // Lifted before the jobs start, or the remaining 600 mails would wait as well.
    smtp.patience = Infinity;
    startJobs();
    await isCompleted(id);
    // The list was not emptied in between, so it counts the mails of both processes.
    expect(smtp.countByRecipient()).toEqual(everybody);
    expect(getCollection("notifications").find({ communityId }).count()).toBe(READERS);
    expect(getCollection("communication-campaignRuns").findOne({ campaignId: id })).toMatchObject({
      total: READERS,
      sent: READERS,
    });
  },
);
