/*
 * Checks how closing a Flush gets along with writers that go on meanwhile: none of their waits may
 * fail, and the closing must still come to an end.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setImmediate as turn } from "node:timers/promises";
import { Flush } from "korvessa-platform/store/flush";
import { expect, onTestFinished, test } from "vitest";

function openFlush(): Flush {
  const folder = mkdtempSync(join(tmpdir(), "korvessa-flush-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, "store.db");
  // Flush opens the log for reading and does not create it, so it has to exist beforehand.
  writeFileSync(`${file}-wal`, "");
  return new Flush(file);
}

test("what is written while the log closes is flushed all the same", async () => {
  const flush = openFlush();
  flush.written();
  await flush.wait();
  const closing = flush.close();
  const waiting: Promise<void>[] = [];
  for (let turns = 0; turns < 20; turns++) {
    flush.written();
    waiting.push(flush.wait());
    await turn();
  }
  const outcomes = await Promise.allSettled(waiting);
  expect(outcomes.filter(({ status }) => status === "rejected")).toEqual([]);
  await closing;
});

test("somebody who never stops writing does not keep the log from closing", async () => {
  const flush = openFlush();
  let isClosed = false;
  const write = async (): Promise<void> => {
    while (!isClosed) {
      flush.written();
      await flush.wait();
    }
  };
  const writing = Promise.all([write(), write()]);
  // The writers stop only once this has resolved, so a close that waited for them to fall silent
  // would hang here.
  await flush.close();
  isClosed = true;
  await writing;
});
