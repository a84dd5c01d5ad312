import { type ChildProcess, fork, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createInterface } from "node:readline";
import { fileURLToPath } from "node:url";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { callMethod } from "korvessa-platform/methods/call-method";
import { registerMethod } from "korvessa-platform/methods/registry";
import { randomId } from "korvessa-platform/random";
import { openNamedPlace } from "korvessa-platform/store/open";
import type { SqlStore } from "korvessa-platform/store/sql-store";

const EVENTS = 64;
/** People of each event. */
const EACH = 50;
const CALLERS = 50;
const DURATION = 2000;
const ROUNDS = 2;

const pick = (count: number): number => Math.floor(Math.random() * count);

const idsOf = (event: number): string[] => Array.from({ length: EACH }, (_, person) => `e${event}-${person}`);

const tablesOf = (store: SqlStore) => {
  const open = (name: string) => store.open(name, { value: [["eventId", "personId"]] });
  return { events: open("events"), people: open("people"), joined: open("joined") };
};

/** A member puts a session on the agenda: some documents are read, one is added, and one counts. */
function defineJoin(store: SqlStore): void {
  const { events, people, joined } = tablesOf(store);
  registerMethod("join", (eventId, personId) => {
    const read = (id: string) => people.find({ selector: { _id: id } });
    for (let number = 0; number < 10; number++)
      read(`${String(eventId)}-${(Number(personId) + number) % EACH}`);
    if (joined.count({ selector: { eventId, personId } }) > 20) return false;
    joined.insert({ _id: randomId(), eventId, personId, at: new Date() });
    events.update({ _id: String(eventId) }, { $inc: { members: 1 } });
    return true;
  });
}

type Work = "join" | "ask";

/** Questions that are nothing but their way to the database and back: more than these the machine has not to give. */
function askOnly({ engine }: SqlStore): number {
  const end = performance.now() + DURATION;
  let answered = 0;
  for (; performance.now() < end; answered++) engine.first("SELECT 1");
  return answered;
}

/** A server's work for its callers, without their connections. */
async function serve(place: string | undefined): Promise<void> {
  const store = await openNamedPlace(place);
  keepDocumentsIn(store);
  defineJoin(store);
  // Those who are there were read before.
  const { people } = tablesOf(store);
  const meet = (event: number) => people.find({ selector: { _id: { $in: idsOf(event) } } });
  store.atomic(() => Array.from({ length: EVENTS }, (_, event) => meet(event)), { mayRepeat: true });
  // Servers of the same event hear of each other's writes.
  store.follow(() => {});
  process.on("message", (work: Work) => {
    if (work === "ask") {
      process.send?.(askOnly(store));
      return;
    }
    const end = performance.now() + DURATION;
    let answered = 0;
    const caller = async (): Promise<void> => {
      while (performance.now() < end) {
        const context = {
          userId: "u",
          connection: null,
          isSimulation: false,
          key: randomId(),
          setUserId() {},
          unblock() {},
        };
        await callMethod("join", [`e${pick(EVENTS)}`, pick(EACH)], context);
        await store.durable();
        answered++;
      }
    };
    void Promise.all(Array.from({ length: CALLERS }, caller)).then(() => process.send?.(answered));
  });
  process.once("disconnect", () => process.exit());
  process.send?.("ready");
}

async function fill(place: string): Promise<void> {
  const store = await openNamedPlace(place);
  const { events, people } = tablesOf(store);
  const about = "What this person does, and what they would like to talk about. ".repeat(8);
  for (let event = 0; event < EVENTS; event++)
    store.atomic(() => {
      events.insert({ _id: `e${event}`, members: 0 });
      idsOf(event).forEach((_id, personId) => people.insert({ _id, eventId: `e${event}`, personId, about }));
    });
  await store.durable();
  await store.close();
}

/** What so many servers answer together in a second. */
async function answersPerSecond(place: string, count: number, work: Work): Promise<number> {
  const servers: ChildProcess[] = [];
  for (let number = 0; number < count; number++) {
    // Each has its own share of the processors, as on a machine of its own.
    const server = fork(fileURLToPath(import.meta.url), ["serve", place], { detached: true });
    await once(server, "message");
    servers.push(server);
  }
  let answered = 0;
  for (let round = 0; round <= ROUNDS; round++) {
    const answers = servers.map((server) => once(server, "message"));
    for (const server of servers) server.send(work);
    const counts = await Promise.all(answers);
    // In the first round each server compiles its code.
    if (round > 0) answered += counts.reduce((sum, [own]) => sum + Number(own), 0);
  }
  for (const server of servers) server.kill();
  return answered / ROUNDS / (DURATION / 1000);
}

async function measure(): Promise<number> {
  const folder = mkdtempSync(join(tmpdir(), "korvessa-bench-"));
  const database = spawn(process.execPath, ["scripts/postgres-server.mjs"], {
    stdio: ["pipe", "pipe", "inherit"],
  });
  try {
    const [databaseUrl] = await once(createInterface({ input: database.stdout }), "line");
    const places = [
      ["embedded", JSON.stringify({ folder: join(folder, "embedded") }), "join"],
      ["PostgreSQL", JSON.stringify({ folder, databaseUrl: String(databaseUrl) }), "join"],
      ["bare questions to it", JSON.stringify({ folder, databaseUrl: String(databaseUrl) }), "ask"],
    ] as const;
    const found: Record<string, Record<string, number>> = {};
    for (const [name, place, work] of places) {
      if (work === "join") await fill(place);
      const row: Record<string, number> = {};
      for (const count of [1, 2, 4])
        row[`${count} processes`] = Math.round(await answersPerSecond(place, count, work));
      found[name] = row;
    }
    console.table(found);
    const { "1 processes": one = 0, "4 processes": four = 0 } = found["PostgreSQL"] ?? {};
    return four / one;
  } finally {
    database.stdin.end();
    await once(database, "exit");
    rmSync(folder, { recursive: true, force: true });
  }
}

export const benches = [
  {
    name: "writing calls a second on PostgreSQL, spread over events: four server processes ÷ one",
    goal: 2.5,
    atMost: false,
    measure,
  },
];

if (process.argv[2] === "serve") void serve(process.argv[3]);
