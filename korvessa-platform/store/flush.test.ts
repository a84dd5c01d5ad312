import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setImmediate as turn } from "node:timers/promises";
import { Flush } from "korvessa-platform/store/flush";
import { expect, onTestFinished, test } from "vitest";

test("what is written while the log closes is flushed all the same", async () => {
  const folder = mkdtempSync(join(tmpdir(), "korvessa-flush-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, "store.db");
  writeFileSync(`${file}-wal`, "");
  const flush = new Flush(file);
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
