/*
 * Runs the COUNT job in a real worker and waits until the stored figures match the profiles and
 * meetings just written. Writes come first, then expectCounts polls; each failed poll moves
 * waiting COUNT jobs forward to now, so the test need not sit out the interval between runs.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { jobHandlers } from "korvessa-platform/jobs/handlers";
import { Worker } from "korvessa-platform/jobs/worker";
import { runStartup } from "korvessa-platform/startup";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import "korvessa-collections/jobs";
import { onTestFinished, test, vi } from "vitest";

test("a server soon knows how many take part, and how many carry each label", async () => {
  const { communityId, ann, bob, eve } = testEvent();
  const labels = getCollection("labels");
  const make = (name: string, collectionName: "people-profiles" | "meetings") =>
    labels.insert({ name, communityId, collectionName });
  const [press, staff, track] = [
    make("Press", "people-profiles"),
    make("Staff", "people-profiles"),
    make("Track", "meetings"),
  ];
  const profiles = getCollection("people-profiles");
  const give = (personId: string, labelsIds: string[]) =>
    profiles.update({ personId, communityId }, { $set: { labelsIds } });
  const meetings = getCollection("meetings");
  const talk = { communityId, name: "Talk", startsAt: at(1, "09:00"), duration: 60, labelsIds: [track] };

  const jobs = getCollection("jobs");
  // The worker is handed the COUNT handler alone, so jobs of other types that these writes may ask
  // for are not carried out here.
  const worker = new Worker(jobs, new Map([...jobHandlers].filter(([name]) => name === "COUNT")));
  onTestFinished(() => worker.stop());
  runStartup();
  worker.start();
  const expectCounts = (counts: Record<string, unknown>) =>
    vi.waitFor(() => {
      const known = {
        people: getCollection("communities").findOne(communityId)?.profilesCount,
        press: labels.findOne(press)?.usedCount,
        staff: labels.findOne(staff)?.usedCount,
        track: labels.findOne(track)?.usedCount,
      };
      // Both sides are compared as text, so callers must give the keys in the order people, press,
      // staff, track. A figure that is still undefined drops out of the text and counts as a
      // mismatch.
      if (JSON.stringify(known) !== JSON.stringify(counts)) {
        // A minute passes.
        jobs.update({ type: "COUNT", status: "waiting" }, { $set: { after: new Date() } });
        throw new Error(`Counted are ${JSON.stringify(known)}`);
      }
    });

  give(ann, [press, staff]);
  give(bob, [press]);
  const meetingId = meetings.insert(talk);
  const personId = getCollection("people").insert(
    { userId: "a".repeat(17) },
    { noHooks: true, validate: false },
  );
  profiles.insert({ communityId, personId, labelsIds: [press] });
  await expectCounts({ people: 4, press: 3, staff: 1, track: 1 });
  // Press loses ann and the removed profile, 3 to 1; staff keeps ann and gains eve, 1 to 2.
  give(ann, [staff]);
  give(eve, [staff]);
  profiles.remove({ personId, communityId });
  meetings.remove({ _id: meetingId, communityId });
  await expectCounts({ people: 3, press: 1, staff: 2, track: 0 });
});
