/*
 * Takes campaigns, their runs and the logs of single recipients through the calls that a sending
 * makes, and checks what is stored after each. The first test follows one campaign from the queue
 * to its end, with a run that sums up its logs. The second writes errors into a log, and the third
 * resets a community's layout after its theme has changed. Records are held across several steps
 * in places and read again in others, since both the record in hand and the stored one must be
 * right.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { resetContentLayoutByCommunity } from "korvessa-collections/collections/communication/helpers";
import "korvessa-communication/server/setup/content-layouts";
import { samplesByCollection } from "korvessa-schema/models/samples/all";
import { expect, test, vi } from "vitest";

const campaigns = getCollection("communication-campaigns");
const runs = getCollection("communication-campaignRuns");
const logs = getCollection("communication-campaignRunLogs");

test("a campaign waits, is sent, tells how many it has reached, and is complete", () => {
  const { communityId } = testEvent();
  // The schema's own sample fills the required fields, so that each insert below names only what
  // it is about.
  const sample = {
    ...samplesByCollection["communication-campaigns"]?.document,
    communityId,
    isSystem: false,
  };
  const schedule = { repeats: "Daily", frequency: 1, startDate: new Date() };
  const insert = (fields: object) => campaigns.insert({ ...sample, ...fields });
  const now = insert({ status: "queued", schedule: null });
  const daily = insert({ status: "queued", schedule });
  // These four carry a schedule as well, so it is their status alone that keeps them out of the
  // scheduled ones.
  for (const status of ["template", "draft", "completed", "paused"]) insert({ status, schedule });
  expect(campaigns.getQueuedCampaigns().map(({ _id }) => _id)).toEqual([now]);
  expect(campaigns.getScheduledCampaigns().map(({ _id }) => _id)).toEqual([daily]);

  const campaign = campaigns.findOne(now);
  // The same record answers false here and true after the job is created: it looks the jobs up at
  // each call and keeps no answer.
  expect(campaign?.hasIncompleteJob()).toBe(false);
  getCollection("jobs").create("EXECUTE_CAMPAIGN", { communityId, campaignId: now });
  expect(campaign?.hasIncompleteJob()).toBe(true);

  const runId = runs.insert({ campaignId: now, communityId });
  // Reads the run anew each time, because the counts and dates asserted below are those in the
  // store.
  const run = () => runs.findOne(runId);
  expect(run()?.setStarted(3)).toBe(true);
  // Two of these were sent and one of the two delivered, while the failed push counts as neither.
  // With the 3 given to setStarted this makes total 3, sent 2, delivered 1.
  const flags = [{ emailSent: true, emailDelivered: true }, { emailSent: true }, { pushFailed: true }];
  const [first] = flags.map((flag) => logs.insert({ campaignRunId: runId, communityId, ...flag }));
  expect(logs.findOne(first)?.setComplete({ emailOpened: true })).toBe(true);
  run()?.addPushNotificationId("push");
  expect(run()?.setComplete()).toBe(true);
  const externalReferences = { pushNotificationIds: ["push"] };
  expect(run()).toMatchObject({
    total: 3,
    sent: 2,
    delivered: 1,
    externalReferences,
    completedAt: expect.any(Date),
  });
  expect(run()?.ranAtInTimeZone).toBeUndefined();

  expect(campaign?.setComplete()).toBe(true);
  expect(campaigns.getQueuedCampaigns()).toEqual([]);
  // The daily campaign is the only one still queued, so a search cut to one result finds it only
  // if queued campaigns come before the completed, paused and draft ones.
  expect(campaigns.findBy("search", { communityId, limit: 1 }).map(({ status }) => status)).toEqual([
    "queued",
  ]);
  runs.remove(runId);
  expect(campaign && run()?.setStarted(1)).toBeUndefined();
});

test("what has gone wrong for a recipient stands in their log", () => {
  const { communityId } = testEvent();
  const error = vi.spyOn(console, "error").mockReturnValue(undefined);
  const id = logs.insert({ campaignRunId: randomId(), communityId });
  const log = logs.findOne(id);
  // Without an error there is nothing to note: the answer is false, and the list asserted at the
  // end has no entry for it.
  expect(log?.addError("send", undefined)).toBe(false);
  // The third argument keeps this error off the console; it is stored all the same.
  expect(log?.addError("send", "boom", false)).toBe(true);
  expect(error).not.toHaveBeenCalled();
  // An error without a source is filed under UNKNOWN, and an object is written as JSON, both in
  // the log and on the console.
  expect(log?.addError(undefined, { code: 5 })).toBe(true);
  expect(error).toHaveBeenCalledWith('{"code":5}');
  const errors = ["SEND:\n\nboom", 'UNKNOWN:\n\n{"code":5}'];
  expect([log?.errors, logs.findOne(id)?.errors]).toEqual([errors, errors]);
});

test("a community's e-mails take over its colours with its theme", () => {
  const { communityId } = testEvent();
  const layouts = getCollection("communication-contentLayouts");
  // Where a community has no layout of the standard name, the reset ends after its lookup and must
  // not throw.
  resetContentLayoutByCommunity(communityId);
  const [standard, own] = ["Standard Campaign", "Ours"].map((name) =>
    layouts.insert({ name, content: "old", communityId }),
  );
  const styles = getCollection("styleSettings");
  const style = styles.insert({ communityId, type: "Global", theme: {} }, { noHooks: true });
  // Stores the colours, resets the layout by hand and answers the new content. The style is
  // written with noHooks, so the reset under test is the one called here.
  const wear = (colors: object): string | undefined => {
    styles.update(style, { $set: { theme: { colors } } }, { noHooks: true });
    resetContentLayoutByCommunity(communityId);
    return layouts.findOne(standard)?.content;
  };
  // On a dark primary colour the letters turn white; on the light #f1d87d below they turn black.
  expect(wear({ primary: "#123456" })).toContain('background-color="#123456" color="#ffffff"');
  // White letters are for dark pages: an e-mail's paper is white.
  const dark = wear({ primary: "#f1d87d", backgroundColor: "#2d272d", fontColor: "#ffffff" });
  // The theme's own white font colour is not taken over for the text, which gets #333333, while
  // its background colour does reach the body.
  expect(dark).toContain('<mj-text color="#333333"');
  expect(dark).toContain('background-color="#f1d87d" color="#000000"');
  expect(dark).toContain('<mj-body background-color="#2d272d">');
  // The reset goes by the standard name, so a layout that the community has named itself keeps its
  // content.
  expect(layouts.findOne(own)?.content).toBe("old");
});
