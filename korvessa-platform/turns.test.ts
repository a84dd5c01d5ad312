import { setTimeout as wait } from "node:timers/promises";
import { IncomingMessage } from "node:http";
import { Socket } from "node:net";
import { expect, test, vi } from "vitest";
import { beginCall, letPass, Line, othersTurn, runInTurn } from "korvessa-platform/turns";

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

/** Three things of one address and then one of another, all at once. */
const BROUGHT = [1, 1, 1, 2].map((place, index) => ({
  address: `10.0.0.${place}`,
  name: `${place}/${index}`,
}));

test("however many pages one address asks for, another's comes next", async () => {
  const [line, order] = [new Line(), new Array<string>()];
  const pages = BROUGHT.map(({ address, name }) => {
    const socket = Object.defineProperty(new Socket(), "remoteAddress", { value: address });
    return line.make(new IncomingMessage(socket), () => order.push(name));
  });
  await Promise.all(pages);
  // The second was the next one when the other address came.
  expect(order).toEqual(["1/0", "1/1", "2/3", "1/2"]);
});

test("however many calls one address makes, another's comes next", async () => {
  const order: string[] = [];
  // The others come while a long one is carried out.
  const end = performance.now() + 25;
  beginCall(() => {
    while (performance.now() < end);
  });
  for (const { address, name } of BROUGHT) beginCall(() => order.push(name), address);
  await vi.waitFor(() => expect(order).toHaveLength(BROUGHT.length));
  expect(order).toEqual(["1/0", "2/3", "1/1", "1/2"]);
});
