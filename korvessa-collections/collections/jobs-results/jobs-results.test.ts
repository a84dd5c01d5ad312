/*
 * Follows one job from its creation to its stored outcome, once with success and once with an
 * error. It also checks that the job itself ends with a reference to that outcome.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { Job } from "korvessa-platform/jobs/job";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { expect, test, vi } from "vitest";

// Each row gives a title, the error if there is one, the status the job should end with and the
// data that should be stored.
test.each([
  ["its data", undefined, "completed", { url: "/a" }],
  ["the error alone", new Error("disk full"), "failed", { error: "disk full" }],
])("a job leaves %s to whoever waits for it", (_title, error, status, data) => {
  testStore();
  const jobs = getCollection("jobs");
  const id = jobs.create("EXPORT_DATA", {}, { priority: "high" });
  const running = jobs.claim("test", 1000);
  if (!running) throw new Error("The job waits for nothing");
  const called = vi.fn();
  const communityId = randomId();
  // Carries data in both rows, so the second shows that an error replaces it.
  const outcome = { type: "EXPORT_DATA", data: { url: "/a" }, communityId };
  const stored = getCollection("jobs.results").finishJob(outcome, new Job(jobs, running), called, error);
  expect(stored).toMatchObject({
    jobId: id,
    type: "EXPORT_DATA",
    data,
    communityId,
    updatedAt: expect.any(Date),
  });
  const ended = { resultId: stored?._id };
  expect(called).toHaveBeenCalledWith(ended);
  // The job holds only the id of the outcome, under `failure` or `result`.
  expect(jobs.findOne(id)).toMatchObject({ status, [error ? "failure" : "result"]: ended });
  expect(() => jobs.create("FOO")).toThrow("Job of type 'FOO' doesn't exist");
});
