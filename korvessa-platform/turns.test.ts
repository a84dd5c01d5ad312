/*
 * Checks in which order work gets its turn. The tasks of each test push names into one array,
 * which then shows the order in which they really ran.
 */
import { setTimeout as wait } from "node:timers/promises";
import { IncomingMessage } from "node:http";
import { Socket } from "node:net";
import { expect, test, vi } from "vitest";
import { letPass, Line, othersTurn, runInTurn } from "korvessa-platform/turns";

test("who needs the disk while long work pauses has been there before the work goes on", async () => {
  // However slow the machine is: a pause has an end.
  vi.useFakeTimers({ toFake: ["performance"] });
  const order: string[] = [];
  const flush = (name: string) => letPass(wait(5).then(() => order.push(name)));
  // This immediate is queued before the one in `othersTurn`, whose first look finds nothing to
  // wait for: only its second round lets the disk pass.
  setImmediate(() => flush("the disk"));
  await othersTurn();
  order.push("long work");
  flush("the disk again");
  runInTurn(() => void order.push("what follows"));
  await vi.waitFor(() => expect(order).toHaveLength(4));
  expect(order).toEqual(["the disk", "long work", "the disk again", "what follows"]);
  vi.useRealTimers();
});

test("however many pages one address asks for, another's comes next", async () => {
  const [line, order] = [new Line(), new Array<string>()];
  const pages = [1, 1, 1, 2].map((place, index) => {
    // On a socket `remoteAddress` is a getter without a setter, so an own property gives the
    // unconnected one its address.
    const socket = Object.defineProperty(new Socket(), "remoteAddress", { value: `10.0.0.${place}` });
    return line.make(new IncomingMessage(socket), () => order.push(`${place}/${index}`));
  });
  await Promise.all(pages);
  // The second was the next one when the other address came.
  expect(order).toEqual(["1/0", "1/1", "2/3", "1/2"]);
});
