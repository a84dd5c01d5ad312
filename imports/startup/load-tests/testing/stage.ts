import { type ChildProcess, fork, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { monitorEventLoopDelay } from "node:perf_hooks";
import { createInterface } from "node:readline";
import { applySettings } from "imports/startup/server/apply-settings";
import { freePort } from "korvessa-platform/testing/free-port";
import { sum } from "korvessa-vendor/lodash";

/** What the benches need: an event in a folder, and the real server, each made by a process of its own. */

const ARCHITECT = "architect";
const SERVER = "server";

/** Times in milliseconds, memory in KB. */
export type Figures = Readonly<Record<"processor" | "memory" | "pause", number>>;

const CLIENT = {
  ".vite/manifest.json": JSON.stringify({ main: { file: "assets/main.js", isEntry: true } }),
  "error-pages/error-page.js": "",
};

/** Writes what a server reads of a client's build when it starts; nobody opens a page here. Answers the build's folder. */
export function writeClient(folder: string): string {
  for (const [name, content] of Object.entries(CLIENT)) {
    const path = join(folder, "client", name);
    mkdirSync(dirname(path), { recursive: true });
    writeFileSync(path, content);
  }
  return join(folder, "client");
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

/** Has several servers share what lies in the folder, and answers the settings that they need for it. */
async function moveToDatabase(folder: string): Promise<object> {
  const database = spawn(process.execPath, ["scripts/postgres-server.mjs"], {
    stdio: ["pipe", "pipe", "inherit"],
  });
  const [databaseUrl] = await once(createInterface({ input: database.stdout }), "line");
  const [{ openStore }, { openPlace }, { moveStore }] = await Promise.all([
    import("korvessa-platform/store/store"),
    import("korvessa-platform/store/open"),
    import("korvessa-platform/store/move"),
  ]);
  const [from, to] = [openStore({ folder }), await openPlace({ folder, databaseUrl: String(databaseUrl) })];
  moveStore(from, to);
  await Promise.all([from.close(), to.close()]);
  return { databaseUrl, secretsKey: readFileSync(join(folder, "secrets.key"), "utf8") };
}

/** The real server on an event of its own, or several of them. */
export class Stage<Filled> {
  private constructor(
    readonly filled: Filled,
    readonly ports: readonly number[],
    /** What the servers need before anybody comes, in KB. */
    readonly memory: number,
    readonly servers: readonly ChildProcess[],
  ) {}

  /** The program is the benchmark itself, which ends with `playParts`. */
  static async open<Filled>(program: string, count = 1): Promise<Stage<Filled>> {
    const folder = mkdtempSync(join(tmpdir(), "korvessa-bench-"));
    process.once("exit", () => rmSync(folder, { recursive: true, force: true }));
    const [, filled] = await play<Filled>(program, ARCHITECT, folder);
    const settings = join(folder, "settings.json");
    writeFileSync(settings, JSON.stringify(count > 1 ? await moveToDatabase(folder) : {}));
    const client = writeClient(folder);
    const [ports, servers]: [number[], ChildProcess[]] = [[], []];
    while (servers.length < count) {
      const port = await freePort();
      const site = { CLIENT_DIR: client, PORT: String(port), SETTINGS: settings };
      const [server] = await play(program, SERVER, folder, site);
      ports.push(port);
      servers.push(server);
    }
    return new Stage(filled, ports, (await lookAt(servers)).memory, servers);
  }

  get port(): number {
    return this.ports[0] ?? 0;
  }

  /** How the servers fare together; their longest pause since the last look. */
  look(): Promise<Figures> {
    return lookAt(this.servers);
  }

  async close(): Promise<void> {
    for (const server of this.servers) {
      server.kill("SIGTERM");
      await once(server, "exit");
    }
  }
}

async function lookAt(servers: readonly ChildProcess[]): Promise<Figures> {
  const all = await Promise.all(servers.map(look));
  return {
    processor: sum(all.map(({ processor }) => processor)),
    memory: sum(all.map(({ memory }) => memory)),
    pause: Math.max(...all.map(({ pause }) => pause)),
  };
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
  const pauses = monitorEventLoopDelay({ resolution: 10 });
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
  const filled = await write(process.env["DATA_DIR"] ?? "");
  process.send?.(filled, () => process.exit());
}
