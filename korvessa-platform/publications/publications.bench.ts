import { fork } from "node:child_process";
import type { ChildProcess } from "node:child_process";
import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { fileURLToPath } from "node:url";
import { Collection } from "korvessa-platform/collection/collection";
import { stringify } from "korvessa-platform/ejson";
import { startTestServer } from "korvessa-platform/protocol/test-server";
import type { TestServer } from "korvessa-platform/protocol/test-server";
import { publish } from "korvessa-platform/publications/publish";
import { WebSocket, WebSocketServer } from "korvessa-vendor/ws";

const READERS = 1000;
const ROUNDS = 40;

/** What a client in an event asks for and keeps while somebody looks at the home screen. */
const SUBSCRIPTIONS = [
  "community",
  "pages",
  "meetings",
  "people",
  "rooms",
  "sponsors",
  "notifications",
  "bookmarks",
];

const median = (values: readonly number[]): number =>
  values.toSorted((one, other) => one - other)[values.length >> 1] ?? Number.NaN;

/** The readers live in a process of their own, so that their work and memory are not taken for the server's. */
async function playReaders(port: number): Promise<void> {
  let heard = 0;
  const open = async (number: number, names: readonly string[]): Promise<void> => {
    const socket = new WebSocket(`ws://127.0.0.1:${port}/websocket`, { perMessageDeflate: false });
    let ready = 0;
    await new Promise<void>((resolve, reject) => {
      socket.on("error", reject);
      socket.on("open", () => {
        socket.send(stringify({ msg: "connect", version: "1", support: ["1"] }));
        for (const name of names)
          socket.send(stringify({ msg: "sub", id: name, name, params: [`p${number}`] }));
        if (names.length === 0) resolve();
      });
      socket.on("message", (data) => {
        const text = Buffer.isBuffer(data) ? data.toString() : "";
        if (text.startsWith('{"msg":"ready"') && ++ready === names.length) resolve();
        if (text.startsWith('{"msg":"changed"') && ++heard % READERS === 0) process.send?.("heard");
      });
    });
  };
  let opened = 0;
  process.on("message", (names: string[]) => {
    void (async () => {
      for (let batch = 0; batch < READERS; batch += 50)
        await Promise.all(Array.from({ length: 50 }, () => open(opened++, names)));
      process.send?.("open");
    })();
  });
}

class Readers {
  readonly #process: ChildProcess;

  constructor(port: number) {
    this.#process = fork(fileURLToPath(import.meta.url), ["readers", String(port)]);
  }

  async open(subscriptions: readonly string[]): Promise<void> {
    this.#process.send(subscriptions);
    await once(this.#process, "message");
  }

  /** Milliseconds until all readers have what the function sends. */
  async time(send: () => void): Promise<number> {
    const heard = once(this.#process, "message");
    const start = performance.now();
    send();
    await heard;
    return performance.now() - start;
  }

  stop(): void {
    this.#process.kill();
  }
}

const portOf = (address: AddressInfo | string | null): number =>
  typeof address === "object" && address ? address.port : 0;

const documentOf = (collection: string, number: number) => ({
  _id: `${collection}${number}`,
  communityId: "c1",
  personId: `p${number}`,
  title: `Number ${number} of the ${collection}`,
  description: "An hour about what everybody should know. ".repeat(20),
  startsAt: new Date(number * 60_000),
  labels: ["one", "two", "three"],
});

async function startEvent(): Promise<TestServer> {
  const server = await startTestServer();
  const collections = SUBSCRIPTIONS.map((name) => new Collection(name));
  for (const [index, collection] of collections.entries()) {
    const name = SUBSCRIPTIONS[index] ?? "";
    server.store.atomic(() => {
      for (let number = 0; number < 50; number++) collection.insert(documentOf(name, number));
    });
    const isOwn = name === "notifications" || name === "bookmarks";
    publish(name, (person) => {
      const community = collections[0]?.findOne("community0");
      if (!community) return null;
      return collection.find(isOwn ? { communityId: "c1", personId: person } : { communityId: "c1" }, {
        sort: { title: 1 },
        limit: 30,
      });
    });
  }
  return server;
}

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
    ours.push(await readers.time(() => meetings.update({ _id: "meetings1" }, { $set: { description } })));
  }
  readers.stop();
  bareReaders.stop();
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

if (process.argv[2] === "readers") void playReaders(Number(process.argv[3]));
