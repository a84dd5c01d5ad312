import { fork } from "node:child_process";
import type { ChildProcess } from "node:child_process";
import { once } from "node:events";
import type { AddressInfo } from "node:net";
import { fileURLToPath } from "node:url";
import { Collection } from "korvessa-platform/collection/collection";
import { stringify } from "korvessa-platform/ejson";
import { registerMethod } from "korvessa-platform/methods/registry";
import { startTestServer } from "korvessa-platform/protocol/testing/test-server";
import type { TestServer } from "korvessa-platform/protocol/testing/test-server";
import { publish } from "korvessa-platform/publications/publish";
import { WebSocket } from "korvessa-vendor/ws";

/** A server in the middle of an event, for benchmarks, and the people who use it. These live in processes of their own. */

export const READERS = 1000;

/** What a client in an event asks for and keeps while somebody looks at the home screen. */
export const SUBSCRIPTIONS = [
  "community",
  "pages",
  "meetings",
  "people",
  "rooms",
  "sponsors",
  "notifications",
  "bookmarks",
];

export const portOf = (address: AddressInfo | string | null): number =>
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

/** Every publication reads the community, and shows the first of its collection or what is the reader's own. */
export async function startEvent(): Promise<TestServer> {
  const server = await startTestServer();
  const collections = SUBSCRIPTIONS.map(
    (name) =>
      new Collection(name, {
        indexes: {
          value: [
            ["communityId", "title"],
            ["communityId", "personId", "title"],
          ],
        },
      }),
  );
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
  const bookmarks = collections.at(-1);
  registerMethod("bookmark", (person, title) =>
    bookmarks?.insert({ communityId: "c1", personId: person, title }),
  );
  return server;
}

/** The readers of a server, by the thousand. */
export class Readers {
  readonly #process: ChildProcess;

  constructor(port: number) {
    this.#process = fork(fileURLToPath(import.meta.url), ["readers", String(port)]);
  }

  /** Opens a thousand more connections, one after the other or all at once. */
  async open(subscriptions: readonly string[], within = 0): Promise<void> {
    this.#process.send({ subscriptions, within });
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
        const start = Buffer.isBuffer(data) ? data.toString("latin1", 0, 20) : "";
        if (start.startsWith('{"msg":"ready"') && ++ready === names.length) resolve();
        if (start.startsWith('{"msg":"changed"') && ++heard % READERS === 0) process.send?.("heard");
      });
    });
  };
  let opened = 0;
  process.on("message", ({ subscriptions, within }: { subscriptions: string[]; within: number }) => {
    void (async () => {
      if (within > 0)
        await Promise.all(
          Array.from({ length: READERS }, async () => {
            await new Promise((resolve) => setTimeout(resolve, Math.random() * within));
            await open(opened++, subscriptions);
          }),
        );
      else
        for (let batch = 0; batch < READERS; batch += 50)
          await Promise.all(Array.from({ length: 50 }, () => open(opened++, subscriptions)));
      process.send?.("open");
    })();
  });
}

const CALLERS = 10;
/** In milliseconds, on average. */
const CALL_EVERY = 20;

/** People who keep calling, at their own pace, and see how long it takes. */
export class Callers {
  readonly #process: ChildProcess;

  constructor(port: number) {
    this.#process = fork(fileURLToPath(import.meta.url), ["callers", String(port)]);
  }

  /** How many milliseconds the calls took, on average, that were made while the function ran. */
  async during(work: () => Promise<unknown>): Promise<number> {
    this.#process.send("begin");
    await work();
    this.#process.send("end");
    const [average] = await once(this.#process, "message");
    return Number(average);
  }

  stop(): void {
    this.#process.kill();
  }
}

async function playCallers(port: number): Promise<void> {
  let durations: number[] = [];
  let isCounted = false;
  await Promise.all(
    Array.from({ length: CALLERS }, async (_, caller) => {
      const socket = new WebSocket(`ws://127.0.0.1:${port}/websocket`);
      await once(socket, "open");
      socket.send(stringify({ msg: "connect", version: "1", support: ["1"] }));
      const begun = new Map<string, number>();
      socket.on("message", (data) => {
        const [, id] =
          /^\{"msg":"result","id":"(\d+)"/.exec(Buffer.isBuffer(data) ? data.toString() : "") ?? [];
        const start = id && begun.get(id);
        if (start && isCounted) durations.push(performance.now() - start);
      });
      let count = 0;
      const call = (): void => {
        const id = String(++count);
        if (isCounted) begun.set(id, performance.now());
        socket.send(
          stringify({ msg: "method", id, method: "bookmark", params: [`c${caller}`, `Talk ${id}`] }),
        );
        callSoon();
      };
      // At moments of their own: people who called in step would keep each other waiting.
      const callSoon = () => setTimeout(call, Math.random() * 2 * CALL_EVERY);
      callSoon();
    }),
  );
  process.on("message", (said) => {
    isCounted = said === "begin";
    if (isCounted) durations = [];
    else process.send?.(durations.reduce((sum, duration) => sum + duration, 0) / durations.length);
  });
}

// Whoever is only played ends with the benchmark.
if (process.argv[2] === "readers" || process.argv[2] === "callers")
  process.on("disconnect", () => process.exit());
if (process.argv[2] === "readers") void playReaders(Number(process.argv[3]));
if (process.argv[2] === "callers") void playCallers(Number(process.argv[3]));
