import { fork } from "node:child_process";
import type { ChildProcess } from "node:child_process";
import { once } from "node:events";
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { monitorEventLoopDelay } from "node:perf_hooks";
import { setTimeout as wait } from "node:timers/promises";
import { fileURLToPath } from "node:url";
import type { FilledEvent } from "imports/startup/load-tests/testing/members";
import { costlyMessages } from "imports/startup/hostile/testing/costly-messages";
import { applySettings } from "imports/startup/server/apply-settings";
import { stringify } from "korvessa-platform/ejson";
import { median } from "korvessa-platform/testing/measuring";
import { freePort } from "korvessa-platform/testing/free-port";
import { WebSocket } from "korvessa-vendor/ws";

/** So many people take part in the event that the visitor searches through. */
const PEOPLE = 5000;
/** Milliseconds for which the visitor goes on, and between two calls of a member meanwhile. */
const DURATION = 20_000;
const CALL_EVERY = 100;
/** So many messages of the visitor are on their way at any time. */
const AT_ONCE = 20;

/** With this code the server ends a connection that sends too much. */
const TOO_LARGE = 1009;

const program = fileURLToPath(import.meta.url);

/** Writes the event and answers what its members know of it. */
async function fill(): Promise<void> {
  applySettings(process.env);
  const { fillEvent } = await import("imports/startup/load-tests/testing/event");
  const filled = await fillEvent(process.env["DATA_DIR"] ?? "", PEOPLE);
  process.send?.(filled, () => process.exit());
}

/** The real server. It tells its longest pause since it was last asked. */
async function serve(): Promise<void> {
  const pauses = monitorEventLoopDelay({ resolution: 10 });
  pauses.enable();
  process.on("message", () => {
    process.send?.(pauses.max / 1e6);
    pauses.reset();
  });
  await import("imports/startup/server/entry");
}

async function play<Said>(part: string, env: NodeJS.ProcessEnv): Promise<[ChildProcess, Said]> {
  const started = fork(program, [part], {
    env: { ...process.env, ...env },
    stdio: ["ignore", "ignore", "inherit", "ipc"],
  });
  const said = new Promise<Said>((resolve, reject) => {
    started.once("message", (message: Said) => resolve(message));
    started.once("exit", (code) => reject(new Error(`The ${part} has ended with ${code}`)));
  });
  return [started, await said];
}

async function pauseOf(server: ChildProcess): Promise<number> {
  const told = once(server, "message");
  server.send("look");
  return Number((await told)[0]);
}

/** A connection that says what it likes, and hears which of it was answered. */
class Caller {
  #count = 0;
  readonly #open = new Map<string, () => void>();

  private constructor(readonly socket: WebSocket) {
    // What is refused altogether would cost nothing, and measure nothing.
    socket.on("close", (code) => {
      if (code === TOO_LARGE) throw new Error("The server has taken a message for too large");
    });
    socket.on("message", (data) => {
      const text = Buffer.isBuffer(data) ? data.toString() : "";
      const [, kind = "", id = ""] =
        /^\{"msg":"(result|nosub|ready)","(?:id|subs)":\[?"(\w+)"/.exec(text) ?? [];
      if (kind === "ready") socket.send(stringify({ msg: "unsub", id }));
      else if (kind) this.#answered(id);
    });
  }

  static async connect(port: number): Promise<Caller> {
    const caller = new Caller(new WebSocket(`ws://127.0.0.1:${port}/websocket`));
    await once(caller.socket, "open");
    caller.socket.send(stringify({ msg: "connect", version: "1", support: ["1"], lists: false }));
    return caller;
  }

  #answered(id: string): void {
    this.#open.get(id)?.();
    this.#open.delete(id);
  }

  /** Resolves with the answer; a subscription ends again as soon as all of it is there. */
  send(message: object): Promise<void> {
    const id = `m${++this.#count}`;
    this.socket.send(stringify({ ...message, id }));
    return new Promise((resolve) => this.#open.set(id, resolve));
  }
}

type Result = Readonly<{ first: number; pause: number; answer: number }>;

async function measure(): Promise<Result> {
  const folder = mkdtempSync(join(tmpdir(), "korvessa-bench-"));
  process.once("exit", () => rmSync(folder, { recursive: true, force: true }));
  const client = join(folder, "client");
  for (const [name, content] of [
    [".vite/manifest.json", JSON.stringify({ main: { file: "assets/main.js", isEntry: true } })],
    ["error-pages/error-page.js", ""],
  ] as const) {
    mkdirSync(dirname(join(client, name)), { recursive: true });
    writeFileSync(join(client, name), content);
  }
  const [, filled] = await play<FilledEvent>("architect", { DATA_DIR: folder });
  const port = await freePort();
  const [server] = await play("server", { DATA_DIR: folder, CLIENT_DIR: client, PORT: String(port) });
  const [visitor, member] = [await Caller.connect(port), await Caller.connect(port)];
  await member.send({ msg: "method", method: "login", params: [{ resume: filled.members[0]?.token }] });
  const messages = costlyMessages(filled);
  await pauseOf(server);
  // A server that has just started compiles its own code first, and reads its data from the disk.
  for (const message of messages) await visitor.send(message);
  const first = await pauseOf(server);

  const end = Date.now() + DURATION;
  let next = 0;
  const flood = async (): Promise<void> => {
    while (Date.now() < end) await visitor.send(messages[next++ % messages.length] ?? {});
  };
  for (let count = 0; count < AT_ONCE; count++) void flood();
  const answers: number[] = [];
  while (Date.now() < end) {
    const start = performance.now();
    await member.send({ msg: "method", method: "users.getCurrentTime", params: [{}] });
    answers.push(performance.now() - start);
    await wait(CALL_EVERY);
  }
  const pause = await pauseOf(server);
  visitor.socket.terminate();
  member.socket.terminate();
  server.kill("SIGTERM");
  await once(server, "exit");
  return { first, pause, answer: median(answers) };
}

let result: Promise<Result> | undefined;

const figure = (name: string, key: keyof Result, goal: number) => ({
  name: `one visitor sends the most costly messages without pause: ${name}`,
  goal,
  atMost: true,
  measure: async () => (await (result ??= measure()))[key],
});

export const benches = [
  figure("longest pause of a server that has just started, in milliseconds", "first", 250),
  figure("longest pause of the server, in milliseconds", "pause", 250),
  figure("until a member's call is answered, in milliseconds", "answer", 100),
];

if (process.argv[2] === "architect") void fill();
if (process.argv[2] === "server") void serve();
