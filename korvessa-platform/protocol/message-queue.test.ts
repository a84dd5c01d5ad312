/*
 * Checks that the async context in which one message lets the next begin reaches neither that next
 * message nor a turn begun inside it.
 */
import { AsyncLocalStorage } from "node:async_hooks";
import { MessageQueue } from "korvessa-platform/protocol/message-queue";
import { TimeBudget } from "korvessa-platform/protocol/time-budget";
import { runInTurn } from "korvessa-platform/turns";
import { expect, test, vi } from "vitest";

test("what comes next is no part of the call that lets it begin", async () => {
  const call = new AsyncLocalStorage<string>();
  const seen: unknown[] = [];
  const note = (): void => void seen.push(call.getStore());
  const queue = new MessageQueue((_message, next) => {
    note();
    call.run("the first call", () => {
      next();
      runInTurn(note);
    });
  }, new TimeBudget());
  for (const id of ["1", "2"]) queue.add({ msg: "unsub", id }, 0);
  // Two messages with two notes each make four: one before the context is entered, one from the
  // turn.
  await vi.waitFor(() => expect(seen).toHaveLength(4));
  expect(seen).toEqual([undefined, undefined, undefined, undefined]);
});
