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
import { sum } from "korvessa-vendor/lodash";

const EVENTS = 64;
/** People of each event. */
const EACH = 50;
/** Nobody comes so far: each call writes as much as the others. */
const MOST_JOINED = 10_000;
const CALLERS = 50;
const DURATION = 2000;
const ROUNDS = 2;
/** A server that has just started compiles its code as it goes, and the more of them share the calls the longer. */
const CALLS_BEFORE = 10_000;
const SERVERS = 4;

const pick = (count: number): number => Math.floor(Math.random() * count);

const idsOf = (event: number): string[] => Array.from({ length: EACH }, (_, person) => `e${event}-${person}`);

const tablesOf = (store: SqlStore) => {
  const open = (name: string) => store.open(name, { value: [["eventId", "personId"]] });
  return { events: open("events"), people: open("people"), joined: open("joined") };
};

/** A member puts a session on the agenda: some documents are read, one is added, and one counts. */
function defineJoin(store: SqlStore): void {
  const { events, people, joined } = tablesOf(store);
  const join = (eventId: unknown, personId: unknown) => {
    const read = (id: string) => people.find({ selector: { _id: id } });
    for (let number = 0; number < 10; number++)
      read(`${String(eventId)}-${(Number(personId) + number) % EACH}`);
    if (joined.count({ selector: { eventId, personId } }) > MOST_JOINED) return false;
    joined.insert({ _id: randomId(), eventId, personId, at: new Date() });
    events.update({ _id: String(eventId) }, { $inc: { members: 1 } });
    return true;
  };
  registerMethod("join", join, { isPrompt: true });
}

type Work = "join" | "ask";

/** Until when, and up to how many answers. */
type Limit = Readonly<{ end: number; most: number }>;

type Order = Readonly<{ work: Work; isFirst: boolean }>;

/** Questions that are nothing but their way to the database and back: more than these the machine has not to give. */
function askOnly({ engine }: SqlStore, { end, most }: Limit): number {
  let answered = 0;
  for (; answered < most && performance.now() < end; answered++) engine.first("SELECT 1");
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
  process.on("message", ({ work, isFirst }: Order) => {
    const limit = isFirst
      ? { end: Infinity, most: CALLS_BEFORE }
      : { end: performance.now() + DURATION, most: Infinity };
    if (work === "ask") {
      process.send?.(askOnly(store, limit));
      return;
    }
    let answered = 0;
    const caller = async (): Promise<void> => {
      while (answered < limit.most && performance.now() < limit.end) {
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

/** Has all servers do the same, and answers how often they have done it together. */
async function orderAll(servers: readonly ChildProcess[], order: Order): Promise<number> {
  const answers = servers.map((server) => once(server, "message"));
  for (const server of servers) server.send(order);
  return sum((await Promise.all(answers)).map(([own]) => Number(own)));
}

type Rates = Readonly<Record<number, number>>;

/** What four, two and one of the servers answer together in a second. They take turns through the places. */
async function answersPerSecond(places: readonly string[], work: Work): Promise<Rates> {
  let servers: ChildProcess[] = [];
  for (let number = 0; number < SERVERS; number++) {
    // Each has its own share of the processors, as on a machine of its own.
    const place = places[number % places.length] ?? "";
    const server = fork(fileURLToPath(import.meta.url), ["serve", place], { detached: true });
    await once(server, "message");
    servers.push(server);
  }
  await orderAll(servers, { work, isFirst: true });
  const rates: Record<number, number> = {};
  while (servers.length > 0) {
    let answered = 0;
    for (let round = 0; round < ROUNDS; round++)
      answered += await orderAll(servers, { work, isFirst: false });
    rates[servers.length] = Math.round(answered / ROUNDS / (DURATION / 1000));
    const staying = servers.length >> 1;
    for (const server of servers.slice(staying)) {
      server.kill();
      await once(server, "exit");
    }
    servers = servers.slice(0, staying);
  }
  return rates;
}

class Database {
  readonly #process = spawn(process.execPath, ["scripts/postgres-server.mjs"], {
    stdio: ["pipe", "pipe", "inherit"],
  });

  /** Where a server finds it. */
  async place(folder: string): Promise<string> {
    const [databaseUrl] = await once(createInterface({ input: this.#process.stdout }), "line");
    return JSON.stringify({ folder, databaseUrl: String(databaseUrl) });
  }

  async end(): Promise<void> {
    this.#process.stdin.end();
    await once(this.#process, "exit");
  }
}

async function measure(): Promise<number> {
  const folder = mkdtempSync(join(tmpdir(), "korvessa-bench-"));
  const databases = Array.from({ length: SERVERS }, () => new Database());
  try {
    const own = await Promise.all(databases.map((database) => database.place(folder)));
    const shared = own.slice(0, 1);
    const embedded = JSON.stringify({ folder: join(folder, "embedded") });
    for (const place of [embedded, ...own]) await fill(place);
    const found = {
      "embedded store": await answersPerSecond([embedded], "join"),
      PostgreSQL: await answersPerSecond(shared, "join"),
      // More than this the machine has not to give.
      "a PostgreSQL for each": await answersPerSecond(own, "join"),
      "bare questions": await answersPerSecond(shared, "ask"),
    };
    console.table(found);
    const { [SERVERS]: all = 0, 1: one = 0 } = found.PostgreSQL;
    return all / one;
  } finally {
    await Promise.all(databases.map((database) => database.end()));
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
