/*
 * Measures how long imports take beside two running servers, and how those servers and their
 * members fare meanwhile. The program forks itself, and the word in `process.argv[2]` decides
 * whether a process fills the data, serves or runs the import command. One run of `measure` yields
 * all the figures: it fills the event, starts the servers, opens the members, then imports people
 * and sessions twice each. The benches share that run through `result`.
 */
import { type ChildProcess, fork } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { monitorEventLoopDelay } from "node:perf_hooks";
import { setTimeout as wait } from "node:timers/promises";
import { fileURLToPath } from "node:url";
import { type FilledEvent, Members, playMembers } from "imports/startup/load-tests/testing/members";
import { writeClient } from "imports/startup/load-tests/testing/stage";
import { applySettings } from "imports/startup/server/apply-settings";
import { freePort } from "korvessa-platform/testing/free-port";
import { median } from "korvessa-platform/testing/measuring";
import { range } from "korvessa-vendor/lodash";

/**
 * The labels in `benches` repeat these sizes as text, so they have to change together.
 */
const PEOPLE = 10_000;
const SESSIONS = 500;
const AUDIENCE = 100;

/** They have the agenda open, and join a session now and then while somebody imports. */
const WATCHING = 40;
/**
 * In milliseconds: two joins a second, so each of the 40 members has a turn every 20 seconds.
 */
const JOIN_EVERY = 500;

const program = fileURLToPath(import.meta.url);

/**
 * The text is the same at each call, which lets the second import find everything unchanged. 977
 * and 1499 share no factor, so no two of the 10,000 have both names in common.
 */
const peopleFile = (): string =>
  [
    "Id,First name,Last name,E-mail,Job title,Company,Tags,About me",
    ...range(PEOPLE).map(
      (index) =>
        `B-${index},First${index % 977},Last${index % 1499},person${index}@bench.example,Engineer,Company ${index % 700},"Tag ${index % 6},Tag ${(index + 1) % 6}",I am number ${index}.`,
    ),
  ].join("\n");

const sessionsFile = (): string =>
  [
    "Id,Name,Start,Duration,Accepted",
    ...range(SESSIONS).map((index) => {
      // Neighbouring sessions overlap: session 0 has B-0 to B-99, session 1 has B-37 to B-136. The
      // remainder keeps each id within the people file: session 270 starts at B-9990 and goes on
      // from B-0 after B-9999.
      const people = range(AUDIENCE).map((place) => `B-${(index * 37 + place) % PEOPLE}`);
      return `S-${index},Session ${index},2030-05-${String(1 + (index % 28)).padStart(2, "0")} 09:00,30,"${people.join(",")}"`;
    }),
  ].join("\n");

/** The example event with some more members. */
async function fill(): Promise<void> {
  // The event module is imported only after this, so that it loads with the settings in place.
  applySettings(process.env);
  const { fillEvent } = await import("imports/startup/load-tests/testing/event");
  const filled = await fillEvent(process.env["DATA_DIR"] ?? "", WATCHING);
  // Exits in the callback, since leaving right after `send` could lose the message.
  process.send?.(filled, () => process.exit());
}

/** One of the two real servers, which also tells its longest pause since it was asked last. */
async function serve(): Promise<void> {
  const pauses = monitorEventLoopDelay({ resolution: 1 });
  pauses.enable();
  process.on("message", () => {
    // The histogram counts nanoseconds; this makes milliseconds of them.
    const pause = pauses.max / 1e6;
    pauses.reset();
    process.send?.(pause);
  });
  await import("imports/startup/server/entry");
}

/** The operator's command itself, with the words that follow. */
async function operate(): Promise<void> {
  // Takes out the word "operator", so that the command finds "import" where its first argument
  // belongs.
  process.argv.splice(2, 1);
  await import("imports/manage/entry");
}

function start(part: string, env: object): ChildProcess {
  const started = fork(program, [part], {
    env: { ...process.env, ...env },
    stdio: ["ignore", "ignore", "inherit", "ipc"],
  });
  // Keeps a child from outliving this process when a measurement fails.
  process.once("exit", () => started.kill());
  return started;
}

/** What a process says next; an error when it ends instead. */
const hear = <Said>(from: ChildProcess): Promise<Said> =>
  new Promise((resolve, reject) => {
    // Whichever comes first settles the promise; an exit after the message changes nothing. Listen
    // before asking, or the answer may be missed.
    from.once("message", (message: Said) => resolve(message));
    from.once("exit", (code) => reject(new Error(`A process has ended with ${code}`)));
  });

/**
 * The imports are in seconds, `pause` and `join` in milliseconds.
 */
type Result = Readonly<Record<"people" | "again" | "sessions" | "sessionsAgain" | "pause" | "join", number>>;

async function measure(): Promise<Result> {
  const folder = mkdtempSync(join(tmpdir(), "korvessa-bench-"));
  process.once("exit", () => rmSync(folder, { recursive: true, force: true }));
  const env = {
    DATA_DIR: join(folder, "data"),
    CLIENT_DIR: writeClient(folder),
    PORT: String(await freePort()),
  };
  const filled = await hear<FilledEvent>(start("architect", env));
  const servers = ["app", "admin"].map((ROLE) => start("server", { ...env, ROLE }));
  // Nothing has been asked yet, so this first message is no pause but the sign that members can be
  // let in.
  await Promise.all(servers.map((server) => hear(server)));
  const members = new Members(program);
  const visits = filled.members.map((member) => ({ member, screen: "agenda" as const }));
  await members.open(Number(env.PORT), filled, visits);
  const longestPause = async (): Promise<number> => {
    const pauses = servers.map((server) => hear<number>(server));
    for (const server of servers) server.send("look");
    return Math.max(...(await Promise.all(pauses)));
  };
  await wait(3000);
  // Thrown away: it only resets the servers' records, which hold the pauses of starting up.
  await longestPause();

  let joins = 0;
  const joining = setInterval(() => {
    const session = filled.sessions[joins % filled.sessions.length];
    // Members and sessions take turns by the same counter: join 41 is by member 1.
    if (session) members.join(joins++ % WATCHING, session._id);
  }, JOIN_EVERY);

  /** Answers the seconds, and refuses an import that has brought something else. */
  async function importFile(kind: string, content: string, expected: string): Promise<number> {
    const file = join(folder, `${kind}.csv`);
    writeFileSync(file, content);
    const begin = performance.now();
    // Not `start`, which ignores the output that is needed here. The time includes starting the
    // process.
    const command = fork(program, ["operator", "import", "harbour", file, "--as", kind], {
      env: { ...process.env, ...env },
      stdio: ["ignore", "pipe", "inherit", "ipc"],
    });
    let said = "";
    command.stdout?.on("data", (text: Buffer) => (said += text.toString()));
    // "close" comes once the output has ended too, while "exit" may come before its last words.
    await once(command, "close");
    if (!said.includes(expected)) throw new Error(`The import of ${kind} says: ${said.slice(-500)}`);
    return (performance.now() - begin) / 1000;
  }
  // People go first, as the sessions name them by the ids of this file.
  const people = await importFile("people", peopleFile(), `${PEOPLE} added, 0 updated`);
  const again = await importFile("people", peopleFile(), `0 added, 0 updated, ${PEOPLE} unchanged`);
  // Covers both imports of people, not those of sessions. The joins stop here too.
  const pause = await longestPause();
  clearInterval(joining);
  // Leaves the last joins a second to be answered.
  await wait(1000);
  const { answers, problems } = await members.report();
  if (problems.length > 0 || answers.length === 0) throw new Error(`Nobody could join: ${problems[0]}`);
  const sessions = await importFile("agenda", sessionsFile(), `${SESSIONS} added`);
  const sessionsAgain = await importFile("agenda", sessionsFile(), `0 updated, ${SESSIONS} unchanged`);
  members.stop();
  for (const server of servers) server.kill("SIGTERM");
  await Promise.all(servers.map((server) => once(server, "exit")));
  return {
    people,
    again,
    sessions,
    sessionsAgain,
    pause,
    join: median(answers.map(({ sentAt, answeredAt }) => answeredAt - sentAt)),
  };
}

let result: Promise<Result> | undefined;

const figure = (name: string, key: keyof Result, goal: number) => ({
  name: `import beside two servers: ${name}`,
  goal,
  atMost: true,
  // The first bench to be measured starts the run and the others await the same promise, so a
  // failed run fails all of them.
  measure: async () => (await (result ??= measure()))[key],
});

export const benches = [
  figure("10,000 people, in seconds", "people", 60),
  figure("the same file again, in seconds", "again", 15),
  figure("longest pause of a server meanwhile, in ms", "pause", 250),
  figure("until a member's join is answered meanwhile, in ms", "join", 100),
  figure("500 sessions with 100 people each, in seconds", "sessions", 300),
  figure("the same sessions again, in seconds", "sessionsAgain", 15),
];

playMembers();
if (process.argv[2] === "architect") await fill();
if (process.argv[2] === "server") await serve();
if (process.argv[2] === "operator") await operate();
