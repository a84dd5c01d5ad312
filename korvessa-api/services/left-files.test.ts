/*
 * Tests the clean-up of files against a test store and the real disk. Three uploads are kept, two
 * of them are named by records, and all of the user's files are then declared left. The queued job
 * is carried out by hand, so its effects can be checked right after.
 */
import { existsSync } from "node:fs";
import { keepUpload, pathOf } from "korvessa-api/api/files/keep-upload";
import "korvessa-api/services/left-files";
import "korvessa-collections/collections";
import { getCollection } from "korvessa-platform/collection/registry";
import { jobHandlers } from "korvessa-platform/jobs/handlers";
import { Job } from "korvessa-platform/jobs/job";
import { testStore } from "korvessa-platform/store/testing";
import { handlesIn, leaveFiles, leaveFilesOf, ownFiles } from "korvessa-utilities/lib/files/own-files";
import { expect, test } from "vitest";

const jobs = getCollection("jobs");

async function carryOut(): Promise<void> {
  // Makes every job due now, including a clean-up that was put off until later.
  jobs.update({}, { $set: { after: new Date() } }, { multi: true });
  // Claims one job after another until none is left, so jobs that are queued and due meanwhile are
  // carried out too.
  for (let next = jobs.claim("test", 60_000); next; next = jobs.claim("test", 60_000)) {
    const job = new Job(jobs, next);
    await jobHandlers.get(next.type)?.(job);
    job.done();
  }
}

test("files that were left go from the disk, except those that another record names", async () => {
  testStore();
  const keep = async (filename: string) => {
    const content = (async function* () {
      yield Buffer.from(filename);
    })();
    const { url } = await keepUpload({ content, userId: "ann", filename, mimetype: "image/png" });
    const [handle = ""] = handlesIn({ _id: "", url });
    // True only while both the file on disk and its record exist.
    return { url, isThere: () => existsSync(pathOf(handle)) && ownFiles.findOne(handle) !== undefined };
  };
  const [portrait, logo, map] = [await keep("portrait"), await keep("logo"), await keep("map")];
  const noHooks = { noHooks: true, validate: false };
  const images = getCollection("images");
  const imageId = images.insert({ communityId: "copy", url: logo.url }, noHooks);
  // The address stands inside markup, with a resizing step before the handle. `slice(8)` takes off
  // as many characters as "/uploads" has.
  const text = `<p style="background: url('https://app.example/uploads/resize=width:40${map.url.slice(8)}')">`;
  getCollection("widgetConfigs").insert({ communityId: "copy", text }, noHooks);

  leaveFiles({ userId: "ann" });
  leaveFiles({ userId: "ann" });
  // Leaving the same files twice must not queue a second job.
  expect(jobs.find({}).count()).toBe(1);
  await carryOut();
  // No record names the portrait. The logo is named by an image, the map only within the widget's
  // text.
  expect([portrait, logo, map].map(({ isThere }) => isThere())).toEqual([false, true, true]);

  // Its last record goes later.
  images.remove(imageId, noHooks);
  leaveFilesOf([{ _id: imageId, url: logo.url }]);
  await carryOut();
  expect([portrait, logo, map].map(({ isThere }) => isThere())).toEqual([false, false, true]);
});
