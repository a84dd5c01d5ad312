/*
 * Times how fast a changed document reaches a crowd, against a plain socket broadcast of the same
 * text, and measures what one more idle connection costs in memory. Both measures use the one
 * server kept in `event`, because a second `startEvent` would publish the same names again, which
 * `publish` refuses. The crowds live in child processes, so their memory is not in the figures.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import { stringify } from "korvessa-platform/ejson";
import { median } from "korvessa-platform/testing/measuring";
import {
  READERS,
  Readers,
  SUBSCRIPTIONS,
  portOf,
  startEvent,
} from "korvessa-platform/publications/testing/crowd";
import { WebSocketServer } from "korvessa-vendor/ws";

const ROUNDS = 40;

let event: ReturnType<typeof startEvent> | undefined;

async function measureBroadcast(): Promise<number> {
  const server = await (event ??= startEvent());
  const readers = new Readers(portOf(server.http.address()));
  await readers.open(["meetings"]);

  const bare = new WebSocketServer({ server: createServer().listen(0, "127.0.0.1") });
  await once(bare, "listening");
  const bareReaders = new Readers(portOf(bare.address()));
  await bareReaders.open([]);

  const meetings = server.store.open("meetings");
  const ours: number[] = [];
  const theirs: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    // The round's number makes each description new, so that the update really changes the
    // document.
    const description = `Round ${round}: ${"what everybody should know. ".repeat(30)}`;
    const text = stringify({
      msg: "changed",
      collection: "meetings",
      id: "meetings1",
      fields: { description },
    });
    theirs.push(
      await bareReaders.time(() => {
        for (const client of bare.clients) client.send(text);
      }),
    );
    // The child answers at every 1,000th changed message, so one round must end before the next
    // begins.
    ours.push(await readers.time(() => meetings.update({ _id: "meetings1" }, { $set: { description } })));
  }
  readers.stop();
  bareReaders.stop();
  // Medians keep a few slow rounds from deciding: 12 ms against 8 ms gives 1.5.
  return median(ours) / median(theirs);
}

async function measureMemory(): Promise<number> {
  const server = await (event ??= startEvent());
  const readers = new Readers(portOf(server.http.address()));
  const memory = async (): Promise<number> => {
    await new Promise((resolve) => setTimeout(resolve, 12_000));
    globalThis.gc?.();
    return process.memoryUsage().rss;
  };
  await readers.open(SUBSCRIPTIONS);
  const before = await memory();
  // The first thousand has already paid for what is shared, so only this second one counts:
  // 51,200,000 bytes more would be 50 KB each.
  await readers.open(SUBSCRIPTIONS);
  const after = await memory();
  readers.stop();
  return (after - before) / READERS / 1024;
}

export const benches = [
  {
    name: "until 1,000 readers have one changed document ÷ a bare broadcast of the same text",
    goal: 1.5,
    atMost: true,
    measure: measureBroadcast,
  },
  {
    name: "memory of a further idle connection that watches the same event, in KB",
    goal: 50,
    atMost: true,
    measure: measureMemory,
  },
];
