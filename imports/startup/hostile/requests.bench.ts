import { once } from "node:events";
import { connect } from "node:net";
import { setTimeout as wait } from "node:timers/promises";
import { fileURLToPath } from "node:url";
import { Caller } from "imports/startup/hostile/testing/caller";
import type { FilledEvent } from "imports/startup/load-tests/testing/members";
import { playParts, Stage } from "imports/startup/load-tests/testing/stage";
import { sortBy } from "korvessa-vendor/lodash";

const PEOPLE = 1000;
const NAMED = 10;

/** So many are sent at once, and so many on one connection when its limit is kept. */
const REQUESTS = 10_000;
const ALLOWED = 100;
/** Over so many connections the allowed ones are sent, one after the other. */
const CONNECTIONS = 20;

/** For what a server does once nobody is there any more, in milliseconds. */
const AFTERWARDS = 300;

type Request = Readonly<{ method: string; path: string }>;
type Stock = FilledEvent & Readonly<{ requests: readonly Request[] }>;

/** Sends the same request many times without reading an answer, and leaves at once. */
async function sendAndLeave(port: number, { method, path }: Request, times: number): Promise<void> {
  const socket = connect(port, "127.0.0.1");
  // The server may end the connection before all is sent.
  socket.on("error", () => {}).pause();
  await once(socket, "connect");
  const text = `${method} ${path} HTTP/1.1\r\nHost: localhost\r\nContent-Length: 0\r\n\r\n`.repeat(times);
  await new Promise<void>((resolve) => socket.write(text, () => resolve()));
  socket.destroy();
}

type Result = Readonly<{ flood: number; returning: number }>;

async function measure(): Promise<Result> {
  const stage = await Stage.open<Stock>(fileURLToPath(import.meta.url));
  const { filled, port } = stage;
  const watcher = await Caller.connect(port);
  const measured: Readonly<{ request: string; flood: number; returning: number }>[] = [];
  for (const request of filled.requests) {
    const flood = await watcher.watch(() =>
      sendAndLeave(port, request, REQUESTS).then(() => wait(AFTERWARDS)),
    );
    const comeAgain = async (): Promise<void> => {
      for (let count = 0; count < CONNECTIONS; count++) await sendAndLeave(port, request, ALLOWED);
      await wait(AFTERWARDS);
    };
    const returning = await watcher.watch(comeAgain);
    measured.push({ request: `${request.method} ${request.path.slice(0, 60)}`, flood, returning });
  }
  watcher.socket.terminate();
  await stage.close();
  const worst = sortBy(measured, ({ flood, returning }) => -Math.max(flood, returning));
  console.table(worst.slice(0, NAMED));
  return {
    flood: Math.max(...measured.map(({ flood }) => flood)),
    returning: Math.max(...measured.map(({ returning }) => returning)),
  };
}

let result: Promise<Result> | undefined;

const figure = (key: keyof Result, what: string) => ({
  name: `longest pause of the server when somebody sends any request ${what}, in milliseconds`,
  goal: 250,
  atMost: true,
  measure: async () => (await (result ??= measure()))[key],
});

export const benches = [
  figure("flood", "10,000 times at once and leaves"),
  figure("returning", "a hundred times at once and leaves, again and again"),
];

await playParts(async (folder) => {
  const { fillEvent } = await import("imports/startup/load-tests/testing/event");
  const { pathOfAgenda } = await import("korvessa-api/api/meetings/calendar-file");
  const { QR_CODES_PATH } = await import("korvessa-platform/client/server-address");
  const { routesOffered } = await import("korvessa-platform/web/routes");
  const { toAddress } = await import("korvessa-utilities/common/secrets");
  const filled = await fillEvent(folder, PEOPLE);
  const { communityId } = filled;
  const requests = [
    ...["/", "/agenda", "/people", "/nothing.js", "/%", "/health"].map((path) => ({ method: "GET", path })),
    { method: "GET", path: `${QR_CODES_PATH}/${toAddress("a badge")}` },
    { method: "GET", path: pathOfAgenda({ communityId, isOwn: false }) },
    ...routesOffered().map(({ method, path }) => ({ method, path: path.replace(/:\w+|\*/g, "any") })),
  ];
  return { ...filled, requests };
});
