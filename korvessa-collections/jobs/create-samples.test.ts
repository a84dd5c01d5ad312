/*
 * Carries out the CREATE_SAMPLES jobs that inserting a community leaves behind, then checks how
 * many samples of each kind exist and that a second run changes nothing. The handler is called
 * directly, without a worker, on a copy of the job's data with smaller sizes.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { jobHandlers } from "korvessa-platform/jobs/handlers";
import { Job } from "korvessa-platform/jobs/job";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import "korvessa-collections/jobs";
import { changesBy } from "korvessa-collections/testing/changes";
import "korvessa-communication/server/setup/communication";
import { expect, test, vi } from "vitest";

// Hoisted code runs before the imports, so the settings are in place when the imported modules
// load.
vi.hoisted(() => {
  globalThis.korvessaSettings = { public: { environment: "development" } };
});

const jobs = getCollection("jobs");

/** Does the jobs as they were asked for, but with fewer samples. */
async function createSamples(): Promise<void> {
  for (const document of jobs.find({ type: "CREATE_SAMPLES" }).fetch()) {
    // Drops the last zero of each size of two or more digits: 200 becomes 20, while 5 and 105 stay
    // as they are.
    const data = JSON.parse(JSON.stringify(document.data).replace(/"size":(\d+)0\b/g, '"size":$1'));
    await jobHandlers.get("CREATE_SAMPLES")?.(new Job(jobs, { ...document, data }));
  }
}

test("in development a new event is filled with people, companies and sessions, once", async () => {
  testStore();
  for (const method of ["log", "warn"] as const) vi.spyOn(console, method).mockReturnValue(undefined);
  const accountId = getCollection("accounts").insert({ companyName: "Acme" });
  const startsAt = new Date("2030-05-01T08:00:00Z");
  const endsAt = new Date("2030-05-02T16:00:00Z");
  const event = { accountId, name: "Spring Fair", timeZone: "Europe/Berlin", startsAt, endsAt };
  const communityId = getCollection("communities").insert(event);
  await createSamples();

  const samplesOf = (name: string) =>
    getCollection(name).table.find({ selector: { communityId, isSample: true } });
  const names = ["people-profiles", "resources-locations", "organizations-profiles", "meetings", "labels"];
  expect(names.map((name) => samplesOf(name).length)).toEqual([20, 3, 5, 5, 12]);
  for (const { _id, startsAt: start } of samplesOf("meetings")) {
    const members = getCollection("meetings-memberships").find({ meetingId: _id }).fetch();
    expect(members.length).toBeGreaterThanOrEqual(7);
    expect(members.length).toBeLessThanOrEqual(10);
    // A session may start at the very beginning of the event but not at its end.
    expect(start).toSatisfy((time: Date) => time >= startsAt && time < endsAt);
  }
  // The jobs are found by type whatever their status, so the second call does the same ones again.
  expect(await changesBy(createSamples)).toEqual({});
});
