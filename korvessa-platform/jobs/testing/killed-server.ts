import { atomic, keepDocumentsIn } from "korvessa-platform/collection/tables";
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { JobCollection } from "korvessa-platform/jobs/job-collection";
import { outbox } from "korvessa-platform/jobs/outbox";
import { Worker } from "korvessa-platform/jobs/worker";
import { openNamedPlace } from "korvessa-platform/store/open";

/**
 * A server for the test that ends it hard. It says "begun" from within a job and from within a call's outside
 * work, and neither would ever end; so it is always in the middle of both.
 */
const store = await openNamedPlace(process.argv[3]);
keepDocumentsIn(store);
const jobs = new JobCollection();
const meetings = new DocumentCollection("meetings");

const neverEnd = (): Promise<never> => {
  process.stdout.write("begun\n");
  return new Promise(() => {});
};

new Worker(jobs, new Map([["LONG", neverEnd]]), { lease: 500 }).start();
outbox.define("createVideoMeeting", { run: neverEnd });
jobs.create("LONG", { name: "the job" });
outbox.during(() =>
  atomic(() => {
    meetings.insert({ _id: "m" });
    outbox.add("createVideoMeeting", { meetingId: "m" });
  }),
);
setInterval(() => {}, 1000);
