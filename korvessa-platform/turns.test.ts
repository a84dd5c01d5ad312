import { setTimeout as wait } from "node:timers/promises";
import { expect, test, vi } from "vitest";
import { letPass, othersTurn, runInTurn } from "korvessa-platform/turns";

test("who needs the disk while long work pauses has been there before the work goes on", async () => {
  // However slow the machine is: a pause has an end.
  vi.useFakeTimers({ toFake: ["performance"] });
  const order: string[] = [];
  const flush = (name: string) => letPass(wait(5).then(() => order.push(name)));
  setImmediate(() => flush("the disk"));
  await othersTurn();
  order.push("long work");
  flush("the disk again");
  runInTurn(() => void order.push("what follows"));
  await vi.waitFor(() => expect(order).toHaveLength(4));
  expect(order).toEqual(["the disk", "long work", "the disk again", "what follows"]);
  vi.useRealTimers();
});
