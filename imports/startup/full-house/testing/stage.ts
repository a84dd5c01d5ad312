import { fork } from "node:child_process";
import type { ChildProcess } from "node:child_process";
import { once } from "node:events";
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { createServer } from "node:http";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { monitorEventLoopDelay } from "node:perf_hooks";
import { applySettings } from "imports/startup/server/apply-settings";

/** What both full houses need: an event in a folder, and the real server, each made by a process of its own. */

const ARCHITECT = "architect";
const SERVER = "server";

/** Times in milliseconds, memory in KB. */
export type Figures = Readonly<Record<"processor" | "memory" | "pause", number>>;

/** What the server reads of a client's build when it starts; nobody opens a page here. */
const CLIENT = {
  ".vite/manifest.json": JSON.stringify({ main: { file: "assets/main.js", isEntry: true } }),
  "error-pages/error-page.js": "",
};

function writeClient(folder: string): string {
  for (const [name, content] of Object.entries(CLIENT)) {
    const path = join(folder, "client", name);
    mkdirSync(dirname(path), { recursive: true });
    writeFileSync(path, content);
  }
  return join(folder, "client");
}

async function freePort(): Promise<number> {
  const probe = createServer().listen(0, "127.0.0.1");
  await once(probe, "listening");
  const address = probe.address();
  probe.close();
  return typeof address === "object" && address ? address.port : 0;
}

/** Starts a process that plays its part in the folder, and waits for what it says first. */
async function play<Said>(
  program: string,
  part: string,
  folder: string,
  env = {},
): Promise<[ChildProcess, Said]> {
  const started = fork(program, [part], {
    env: { ...process.env, ...env, DATA_DIR: folder },
    stdio: ["ignore", "ignore", "inherit", "ipc"],
  });
  const said = new Promise<Said>((resolve, reject) => {
    started.once("message", (message: Said) => resolve(message));
    started.once("exit", (code) => reject(new Error(`The ${part} has ended with ${code}`)));
  });
  return [started, await said];
}

/** The real server on an event of its own. */
export class Stage<House> {
  private constructor(
    readonly house: House,
    readonly port: number,
    /** What the server needs before anybody comes, in KB. */
    readonly memory: number,
    readonly server: ChildProcess,
  ) {}

  /** The program is the benchmark itself, which ends with `playParts`. */
  static async open<House>(program: string): Promise<Stage<House>> {
    const folder = mkdtempSync(join(tmpdir(), "korvessa-bench-"));
    process.once("exit", () => rmSync(folder, { recursive: true, force: true }));
    const [, house] = await play<House>(program, ARCHITECT, folder);
    const port = await freePort();
    const site = { CLIENT_DIR: writeClient(folder), PORT: String(port) };
    const [server] = await play(program, SERVER, folder, site);
    return new Stage(house, port, (await look(server)).memory, server);
  }

  /** How the server fares; its longest pause since the last look. */
  look(): Promise<Figures> {
    return look(this.server);
  }

  async close(): Promise<void> {
    this.server.kill("SIGTERM");
    await once(this.server, "exit");
  }
}

async function look(server: ChildProcess): Promise<Figures> {
  const told = new Promise<Figures>((resolve) => {
    server.once("message", (figures: Figures) => resolve(figures));
  });
  server.send("look");
  return told;
}

/** The real server, which also tells how it fares. */
async function serve(): Promise<void> {
  const pauses = monitorEventLoopDelay({ resolution: 1 });
  pauses.enable();
  process.on("message", () => {
    globalThis.gc?.();
    const { user, system } = process.cpuUsage();
    const pause = pauses.max / 1e6;
    pauses.reset();
    process.send?.({ processor: (user + system) / 1000, memory: process.memoryUsage().rss / 1024, pause });
  });
  await import("imports/startup/server/entry");
}

/** In a process that was started for it: writes the event and answers what its members know of it, or serves it. */
export async function playParts(write: (folder: string) => Promise<object>): Promise<void> {
  if (process.argv[2] === SERVER) await serve();
  if (process.argv[2] !== ARCHITECT) return;
  applySettings(process.env);
  const house = await write(process.env["DATA_DIR"] ?? "");
  process.send?.(house, () => process.exit());
}
