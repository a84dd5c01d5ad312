/*
 * Checks that the scheduler hands over each queued campaign by itself and once, by counting the
 * jobs that arise and recording the calls that made them.
 */
import "korvessa-collections/collections";
import "korvessa-communication/server";
import { runScheduler } from "korvessa-communication/server/run-scheduler";
import { CampaignScheduler } from "korvessa-communication/src/campaign-scheduler";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import { expect, onTestFinished, test, vi } from "vitest";

/** Each private message and each answer in a discussion is one, so thousands may wait. */
test("of many campaigns that wait to be sent each is looked at once", async () => {
  testStore();
  const campaigns = getCollection("communication-campaigns").table;
  const looked = vi.spyOn(CampaignScheduler, "createJobQueuedCampaigns");
  onTestFinished(() => looked.mockRestore());
  onTestFinished(runScheduler());
  const jobs = () => getCollection("jobs").find({ type: "EXECUTE_CAMPAIGN" }).count();
  const queue = async (_id: string) => {
    // Waiting for the job keeps the inserts apart; made in one go, they would be gathered into a
    // single call.
    const before = jobs();
    campaigns.insert({ _id, communityId: randomId(), name: "News", status: "queued" });
    await vi.waitFor(() => expect(jobs()).toBe(before + 1));
  };
  const ids = [randomId(), randomId(), randomId()] as const;
  await queue(ids[0]);
  await queue(ids[1]);
  // One campaign leaves the queue and one stays in it, so the third insert shows that the one
  // still waiting is not looked at again.
  campaigns.update({ _id: ids[0] }, { $set: { status: "sending" } });
  await queue(ids[2]);
  expect(looked.mock.calls).toEqual(ids.map((id) => [{ _id: { $in: [id] } }]));
});
