/*
 * Follows outside work through the outbox: it is stored as a row along with the data of a call,
 * carried out before the call ends, and its row goes when it is settled. Work whose outcome is
 * unclear is left to the background run, and work cut off by a killed process to the next server.
 * The last test therefore starts a real second process on a folder that both use in turn.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { expect, test, vi } from "vitest";
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { atomic } from "korvessa-platform/collection/tables";
import { JobCollection } from "korvessa-platform/jobs/job-collection";
import { outbox } from "korvessa-platform/jobs/outbox";
import { Worker } from "korvessa-platform/jobs/worker";
import { placeOf, testFolder, testStore } from "korvessa-platform/store/testing";

/**
 * Reads the stored rows past the outbox itself, so an empty list means that nothing is left to be
 * done.
 */
const rowsOf = (store: ReturnType<typeof testStore>) => store.open("outbox").find({ selector: {} });

test("work that a call has stored is done before the call ends, and its error is the call's", async () => {
  const store = testStore();
  const meetings = new DocumentCollection("meetings");
  const mails: unknown[] = [];
  outbox.define("mail", { run: ({ to }) => void mails.push(to) });
  outbox.define("video", {
    run: () => Promise.reject(new Error("no host is free")),
    undo: ({ meetingId }, error) => meetings.update(String(meetingId), { $set: { error: String(error) } }),
  });
  // Without outside work a call stays as it is.
  expect(outbox.during(() => 1)).toBe(1);

  const ending = outbox.during(() => {
    atomic(() => {
      meetings.insert({ _id: "m" });
      outbox.add("mail", { to: "anna" });
    });
    // The row of this mail goes with its transaction, so one row is counted below and "nobody"
    // gets no mail.
    expect(() =>
      atomic(() => {
        outbox.add("mail", { to: "nobody" });
        throw new Error("refused");
      }),
    ).toThrow("refused");
    return "answer";
  });
  // The synchronous part of the call has ended, but its work has only been stored: it runs while
  // `ending` is awaited.
  expect(mails).toEqual([]);
  expect(rowsOf(store)).toHaveLength(1);
  expect(await ending).toBe("answer");
  expect(mails).toEqual(["anna"]);

  const failing = outbox.during(async () => {
    await Promise.resolve();
    outbox.add("video", { meetingId: "m" });
    outbox.add("mail", { to: "bert" });
    // Waits within the call for the work added so far. The video's error becomes that of the call,
    // while the mail added after it is still sent.
    await outbox.settled();
    return "never";
  });
  await expect(failing).rejects.toThrow("no host is free");
  expect(mails).toEqual(["anna", "bert"]);
  // `undo` was given the error that `run` rejected with. The failed work leaves no row either, so
  // it is not tried again.
  expect(meetings.findOne("m")).toMatchObject({ error: "Error: no host is free" });
  expect(rowsOf(store)).toEqual([]);
});

test("work that may have succeeded fails no call, and is tried again under the same id", async () => {
  const store = testStore();
  const tries: string[] = [];
  outbox.define("hand over", {
    run(_, { _id }) {
      tries.push(_id);
      if (tries.length === 1) throw new Error("no answer");
    },
    // Says that after an error it stays open whether the work was done. The call then gets its
    // answer, and the row is kept for another try.
    isOpenAfter: () => true,
    retry: { retries: 1, wait: 1 },
  });
  const call = outbox.during(() => {
    outbox.add("hand over", {});
    return "answer";
  });
  expect(await call).toBe("answer");
  outbox.start();
  await vi.waitFor(() => expect(rowsOf(store)).toEqual([]));
  await outbox.stop();
  // Exactly two tries, the first and its one retry, with equal ids, by which an outside system can
  // recognise the repetition.
  expect(tries).toEqual([tries[0], tries[0]]);
});

test("what a killed server was doing is finished by the next one", async () => {
  const folder = testFolder();
  const server = spawn(process.execPath, [
    "scripts/run.mjs",
    "korvessa-platform/jobs/testing/killed-server.ts",
    placeOf(folder),
  ]);
  let said = "";
  server.stdout.on("data", (text: Buffer) => (said += text.toString()));
  server.stderr.on("data", (text: Buffer) => (said += text.toString()));
  // Both pieces of work must have begun before the kill. Errors of the process are gathered in the
  // same text, so they appear in the message if this fails.
  await vi.waitFor(() => expect(said).toBe("begun\nbegun\n"));
  // This signal cannot be caught, so the server has no chance to give its work back, and the job
  // is still stored as "running".
  server.kill("SIGKILL");
  await once(server, "exit");

  testStore({ folder });
  const jobs = new JobCollection();
  // The outbox keeps its rows as jobs, so an ordinary collection and worker can take them over
  // under its name.
  const rows = new JobCollection("outbox");
  expect(jobs.findOne({})).toMatchObject({ status: "running" });
  // The outbox's lease would take its time to end.
  rows.update({}, { $set: { "lease.until": new Date() } });
  const done: unknown[] = [];
  const handlers = new Map([
    ["LONG", ({ data }: { data: unknown }) => void done.push(data)],
    ["createVideoMeeting", ({ data }: { data: unknown }) => void done.push(data)],
  ]);
  const workers = [jobs, rows].map((queue) => new Worker(queue, handlers));
  for (const worker of workers) worker.start();
  await vi.waitFor(() => expect(done).toHaveLength(2));
  await Promise.all(workers.map((worker) => worker.stop()));
  expect(done).toEqual(expect.arrayContaining([{ name: "the job" }, { meetingId: "m" }]));
  // The run that was cut off is counted in `interrupted`, and the job still completes.
  expect(jobs.findOne({})).toMatchObject({ status: "completed", interrupted: 1 });
});
