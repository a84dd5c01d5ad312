/*
 * Measures how the server copes while 1,000 members watch an event and 200 of them join sessions,
 * 20 a second. The program forks itself with a part as its argument: one process writes the event,
 * one serves it, and four more hold the members' connections. The parent looks at the server
 * before and after the joins, then compares what the members report with the joins that were
 * answered. All figures come from one shared run, which starts when the first of them is asked
 * for.
 */
import { fork } from "node:child_process";
import type { ChildProcess } from "node:child_process";
import { once } from "node:events";
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { createServer } from "node:http";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { monitorEventLoopDelay } from "node:perf_hooks";
import { setTimeout as wait } from "node:timers/promises";
import { fileURLToPath } from "node:url";
import {
  type House,
  MEMBERS,
  Members,
  pictureOf,
  playMembers,
  type Screen,
  type Seen,
} from "imports/startup/full-house/members";
import { median } from "korvessa-platform/measuring";
import { applySettings } from "imports/startup/server/apply-settings";
import { range } from "korvessa-vendor/lodash";

const VIEWERS = 1000;
const PROCESSES = 4;
/**
 * With 1,000 members in 4 processes, each process has 250 visits and is asked for 50 joins, one
 * for each of its first 50 members, so nobody joins twice.
 */
const JOINS = 200;
const JOINS_PER_SECOND = 20;

/** How long news may take to reach everybody, in milliseconds. */
const PATIENCE = 20_000;

/** What is open: the home screen, the agenda, and for everybody else the page of the first session. */
const SCREENS: readonly Screen[] = ["home", "agenda", "session"];

const program = fileURLToPath(import.meta.url);

/**
 * Processor time is in milliseconds since the process started, memory in KB, and the pause in
 * milliseconds since the previous look.
 */
type Figures = Readonly<{ processor: number; memory: number; pause: number }>;

/** Writes the event and answers what its members know of it. */
async function fill(): Promise<void> {
  applySettings(process.env);
  // Imported only after the settings are applied, so that whatever the module reads while loading
  // finds them in place.
  const { fillHouse } = await import("imports/startup/full-house/event");
  const house = await fillHouse(process.env["DATA_DIR"] ?? "", VIEWERS);
  // Exits in the callback, when the message has been handed over; an earlier exit could lose it.
  process.send?.(house, () => process.exit());
}

/** The real server, which also tells how it fares. */
async function serve(): Promise<void> {
  const pauses = monitorEventLoopDelay({ resolution: 1 });
  pauses.enable();
  process.on("message", () => {
    // The function exists only when Node runs with its garbage collector exposed; otherwise memory
    // includes what has not been collected yet.
    globalThis.gc?.();
    const { user, system } = process.cpuUsage();
    // The histogram counts in nanoseconds, so 250,000,000 becomes 250 ms.
    const pause = pauses.max / 1e6;
    // Without the reset, a long pause during the start would still be the maximum after the joins.
    pauses.reset();
    process.send?.({ processor: (user + system) / 1000, memory: process.memoryUsage().rss / 1024, pause });
  });
  await import("imports/startup/server/entry");
}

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
  // Port 0 lets the system choose a free one; the probe is closed again so that the server can
  // listen there.
  const probe = createServer().listen(0, "127.0.0.1");
  await once(probe, "listening");
  const address = probe.address();
  probe.close();
  return typeof address === "object" && address ? address.port : 0;
}

/** Starts a process that plays its part in the folder, and waits for what it says first. */
async function play<Said>(part: string, folder: string, env = {}): Promise<[ChildProcess, Said]> {
  // DATA_DIR comes last and wins over an inherited one. Standard output is dropped, errors stay
  // visible, and the ipc channel carries the messages.
  const started = fork(program, [part], {
    env: { ...process.env, ...env, DATA_DIR: folder },
    stdio: ["ignore", "ignore", "inherit", "ipc"],
  });
  // A process that ends before it says anything rejects instead of leaving the caller waiting. An
  // exit after the first message changes nothing, as the promise is settled by then.
  const said = new Promise<Said>((resolve, reject) => {
    started.once("message", (message: Said) => resolve(message));
    started.once("exit", (code) => reject(new Error(`The ${part} has ended with ${code}`)));
  });
  return [started, await said];
}

/**
 * Answers carry no id, so one look has to finish before the next begins.
 */
async function look(server: ChildProcess): Promise<Figures> {
  const told = new Promise<Figures>((resolve) => {
    server.once("message", (figures: Figures) => resolve(figures));
  });
  server.send("look");
  return told;
}

type Result = Readonly<Record<"answer" | "number" | "face" | "processor" | "memory" | "pause", number>>;

/** Members join sessions while everybody watches. */
async function measure(): Promise<Result> {
  const folder = mkdtempSync(join(tmpdir(), "korvessa-bench-"));
  process.once("exit", () => rmSync(folder, { recursive: true, force: true }));
  const [, house] = await play<House>("architect", folder);
  const port = await freePort();
  const site = { CLIENT_DIR: writeClient(folder), PORT: String(port) };
  const [server] = await play("server", folder, site);
  // Taken before anybody connects, as the base from which the memory for each connection is
  // counted.
  const { memory } = await look(server);

  // Deals members out in turn, and screens in turn within each process. Member 5 goes to process 1
  // (5 % 4) and opens the agenda (floor(5 / 4) = 1); member 8 goes to process 0 and opens the
  // session.
  const groups = range(PROCESSES).map((number) => ({
    process: new Members(program),
    visits: house.members.flatMap((member, index) =>
      index % PROCESSES === number
        ? { member, screen: SCREENS[Math.floor(index / PROCESSES) % SCREENS.length] ?? "home" }
        : [],
    ),
  }));
  await Promise.all(groups.map((group) => group.process.open(port, house, group.visits)));
  await wait(3000);
  // This look also resets the longest pause, so the one after the joins leaves out the opening of
  // 1,000 connections.
  const before = await look(server);
  for (const number of range(JOINS)) {
    // Every other one comes to the session whose page so many look at.
    const session = house.sessions[number % 2 === 0 ? 0 : number % house.sessions.length];
    // Mirrors the dealing above: join 7 goes to process 3 and its visit 1, which is member 7
    // again.
    groups[number % PROCESSES]?.process.join(Math.floor(number / PROCESSES), session?._id ?? "");
    // Waits 50 ms without waiting for the answer, so slow joins overlap as they would with real
    // people.
    await wait(1000 / JOINS_PER_SECOND);
  }
  const seen = await untilEqual(() => Promise.all(groups.map((group) => group.process.report())));
  const after = await look(server);
  for (const group of groups) group.process.stop();
  server.kill("SIGTERM");
  await once(server, "exit");
  // Processor time is a running total, so the difference is shared among the 200 joins; the growth
  // in memory is shared among the 1,000 viewers.
  return {
    ...evaluate(house, seen),
    processor: (after.processor - before.processor) / JOINS,
    memory: (before.memory - memory) / VIEWERS,
    pause: after.pause,
  };
}

/** The last news may still be on its way. */
async function untilEqual(report: () => Promise<Seen[]>): Promise<Seen[]> {
  // Members who know no numbers have the empty picture, so once all others agree at most two
  // different pictures are left.
  const isEqual = (seen: readonly Seen[]): boolean =>
    new Set(seen.flatMap(({ pictures }) => Object.keys(pictures))).size <= 2;
  const end = Date.now() + PATIENCE;
  for (;;) {
    await wait(1000);
    const seen = await report();
    // When patience runs out, the last report is returned as it is, and the comparison in evaluate
    // decides.
    if (isEqual(seen) || Date.now() > end) return seen;
  }
}

/** Compares what everybody has seen with what happened; throws when somebody was told something else. */
function evaluate(house: House, seen: readonly Seen[]): Pick<Result, "answer" | "number" | "face"> {
  const problems = seen.flatMap((each) => each.problems);
  if (problems.length > 0) throw new Error(`${problems.length} problems, the first: ${problems[0]}`);
  const answers = seen.flatMap((each) => each.answers);
  if (answers.length !== JOINS) throw new Error(`Only ${answers.length} of ${JOINS} calls were answered`);

  const numbers: number[] = [];
  const right = pictureOf(
    house.sessions.map(({ _id, membershipsCount }) => {
      const joined = answers.filter(({ meetingId }) => meetingId === _id);
      const sent = joined.map(({ sentAt }) => sentAt).toSorted((one, other) => one - other);
      // The joins of a session are matched to its numbers in the order they were sent. With 12
      // members before, the third join belongs to the number 15.
      for (const [place, sentAt] of sent.entries()) {
        // A process that has not heard of this number counts as 0, so the latest time among the
        // others wins.
        const news = seen.map((each) => each.news[`${_id} ${membershipsCount + place + 1}`]?.lastAt ?? 0);
        numbers.push(Math.max(...news) - sentAt);
      }
      return [_id, membershipsCount + joined.length] as const;
    }),
  );
  const pictures = seen.flatMap((each) => Object.entries(each.pictures));
  const nothing = pictureOf([]);
  // The empty picture is allowed because not everybody has the agenda open.
  const wrong = pictures.filter(([shown]) => shown !== right && shown !== nothing);
  if (wrong.length > 0) throw new Error(`Wrong numbers: ${JSON.stringify(wrong[0])} instead of ${right}`);

  const faces = answers.flatMap(({ profileId, sentAt }) => {
    // A joiner whose profile reached nobody as news adds no time, instead of a wrong one.
    const times = seen.flatMap((each) => each.news[profileId]?.lastAt ?? []);
    return times.length > 0 ? Math.max(...times) - sentAt : [];
  });
  const duration = median(answers.map(({ sentAt, answeredAt }) => answeredAt - sentAt));
  return { answer: duration, number: median(numbers), face: median(faces) };
}

/**
 * Holds the promise, not its value, so figures asked for at the same time wait for the same run,
 * and a failed run fails them all.
 */
let result: Promise<Result> | undefined;

const figure = (name: string, key: keyof Result, goal: number) => ({
  name: `1,000 watch an event, 20 a second join sessions: ${name}`,
  goal,
  atMost: true,
  measure: async () => (await (result ??= measure()))[key],
});

export const benches = [
  figure("until a join is answered, in ms", "answer", 100),
  figure("until everybody sees the new number, in ms", "number", 300),
  figure("until everybody on the session's page sees who has come, in ms", "face", 500),
  figure("longest pause of the server, in ms", "pause", 250),
  figure("the server's processor time for a join, in ms", "processor", 60),
  figure("memory for each connection, in KB", "memory", 300),
];

// A forked process finds its part here; with any other argument the module only offers its
// benches.
if (process.argv[2] === MEMBERS) playMembers();
if (process.argv[2] === "architect") await fill();
if (process.argv[2] === "server") await serve();
