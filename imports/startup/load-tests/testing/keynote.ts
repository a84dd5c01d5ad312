/*
 * Measures how a live session bears a large audience: how soon lines of the chat and votes arrive,
 * and what memory each member costs the server. Guests live in forked processes of the same
 * program, driven by orders, with one further process for the few witnesses. A run enters
 * everybody, reads the memory, then has some write and half of them vote, waiting after each until
 * the news has reached all. The processes add up their counts from start to end, so each run takes
 * a new audience and does each part once.
 */
import { setTimeout as wait } from "node:timers/promises";
import { Helper } from "imports/startup/load-tests/testing/helper";
import {
  type Heard,
  type Keynote,
  type Order,
  playGuests,
  type Times,
} from "imports/startup/load-tests/testing/keynote-members";
import { type Figures, playParts, Stage } from "imports/startup/load-tests/testing/stage";
import { chunk, range, sum } from "korvessa-vendor/lodash";

/** Fewer show within minutes where the time goes. */
const GUESTS = Number(process.env["GUESTS"] ?? 10_000);
/**
 * These hold the guests; the witnesses' process comes on top, at this index.
 */
const PROCESSES = 5;

/** One in so many writes. */
const WRITERS = 100;
const WRITES_WITHIN = 15_000;
/**
 * With 10,000 guests, 100 write in each round, so 200 lines must reach everybody: 2,000,000
 * arrivals.
 */
const ROUNDS = 2;

const VOTERS = GUESTS / 2;
const VOTES_WITHIN = 20_000;

/** How long the last news may take, in milliseconds. */
const PATIENCE = 30_000;

/** So many members have a process that does little else: what the others take longer is the benchmark's own work. */
const WITNESSES = 50;

type Result = Readonly<Record<"line" | "memory" | "vote" | "result", number>>;

/**
 * For example, `{ 12: 3, 40: 1 }` means three after 12 ms and one after 40, which makes 4.
 */
const countOf = (times: Times): number => sum(Object.values(times));

/** The time within which this share of all came. */
function within(share: number, all: readonly Times[]): number {
  const durations = all
    .flatMap((times) => Object.entries(times).map(([time, count]) => [Number(time), count] as const))
    .toSorted(([one], [other]) => one - other);
  // Counts are taken off in order of time until the share is used up. For `{ 10: 6, 30: 3, 90: 1
  // }` and 0.95, 9.5 falls to 3.5, 0.5 and -0.5, so the answer is 90; for 0.5 it is 10. If nothing
  // came, the answer is NaN.
  let left = share * sum(durations.map(([, count]) => count));
  return durations.find(([, count]) => (left -= count) <= 0)?.[0] ?? Number.NaN;
}

const describe = (times: readonly Times[]): string =>
  `${within(0.5, times)} ms in the middle, ${within(0.95, times)} for 95 in 100, ${within(1, times)} at most`;

/**
 * The witnesses' process is last in the list, and reports keep that order, so `slice(-1)` of a
 * report is theirs. A helper takes the next message as its answer, whatever the question was, so
 * each call here has to be awaited before the next.
 */
class Audience {
  readonly #processes: readonly Helper<Order, Heard>[];

  constructor(program: string) {
    this.#processes = range(PROCESSES + 1).map(() => new Helper<Order, Heard>(program));
  }

  /** Everybody enters, each group by the next server; the witnesses in between. Only they read as browsers do. */
  async enter({ members, ...session }: Keynote, ports: readonly number[]): Promise<void> {
    let count = 0;
    const nextPort = () => ports[count++ % ports.length] ?? 0;
    // Beside each witness sits somebody, however few there are.
    const seats = Math.max(2, Math.ceil(GUESTS / WITNESSES));
    // With 10,000 members a row has 200: one witness and 199 others, in 50 rows. One row is in
    // before the next begins.
    for (const [row, [witness, ...others]] of chunk(members, seats).entries()) {
      // Shifting by the row moves the smaller group along. Of 199 others one process gets 39 and
      // the rest 40, and after 50 rows each has 1,990.
      const groupOf = (process: number) => others.filter((_, seat) => (seat + row) % PROCESSES === process);
      const groups = [...range(PROCESSES).map(groupOf), witness ? [witness] : []];
      await Promise.all(
        this.#processes.map((each, index) =>
          each.ask({
            enter: groups[index] ?? [],
            session,
            port: nextPort(),
            readCompressed: index === PROCESSES,
          }),
        ),
      );
    }
  }

  /** Each process of guests is told the same. */
  async all(order: Order): Promise<void> {
    // Witnesses neither write nor vote. An answer comes once the process has finished the order,
    // so this lasts as long as the work does.
    await Promise.all(this.#processes.slice(0, PROCESSES).map((each) => each.ask(order)));
  }

  /** What the witnesses have heard comes last. */
  async report(): Promise<readonly Heard[]> {
    const heard = await Promise.all(this.#processes.map((each) => each.ask({ report: true })));
    const problems = heard.flatMap((each) => each.problems);
    // One problem in any process ends the run, since figures with refused calls or ended
    // connections would say little.
    if (problems.length > 0) throw new Error(`${problems.length} problems, the first: ${problems[0]}`);
    return heard;
  }

  /** Asks until everybody has heard all, or for too long. */
  async reportWhen(isComplete: (heard: readonly Heard[]) => boolean): Promise<readonly Heard[]> {
    const end = Date.now() + PATIENCE;
    for (;;) {
      const heard = await this.report();
      // When the time is up, the incomplete report is returned without an error, so callers
      // compare the numbers again themselves.
      if (isComplete(heard) || Date.now() > end) return heard;
      await wait(1000);
    }
  }

  leave(): void {
    for (const each of this.#processes) each.stop();
  }
}

const effort = (before: Figures, after: Figures, count: number): string =>
  `  ${Math.round((after.processor - before.processor) / count)} ms of the server's processor time for each, pauses of up to ${Math.round(after.pause)} ms`;

/** Everybody follows the chat while some write. */
async function chat(audience: Audience, stage: Stage<Keynote>): Promise<number> {
  const before = await stage.look();
  // 20 in each process for 10,000 guests, and at least one however few there are.
  const write = Math.max(1, Math.round(GUESTS / WRITERS / PROCESSES));
  await audience.all({ write, within: WRITES_WITHIN, rounds: ROUNDS });
  const written = write * PROCESSES * ROUNDS;
  // Authors and witnesses count as readers too. Surplus lines also end the waiting, and the
  // comparison below then throws for too many as for too few.
  const heard = await audience.reportWhen(
    (all) => sum(all.map(({ lines }) => countOf(lines))) >= written * GUESTS,
  );
  const after = await stage.look();
  const lines = heard.map((each) => each.lines);
  const came = sum(lines.map(countOf));
  console.log(`${written} lines: ${describe(lines)}; for the witnesses ${describe(lines.slice(-1))};`);
  console.log(effort(before, after, written));
  if (came !== written * GUESTS)
    throw new Error(`Of ${written * GUESTS} lines that members should have read, ${came} have come`);
  return within(0.95, lines);
}

/** Half of them vote while everybody watches the results. */
async function vote(audience: Audience, stage: Stage<Keynote>): Promise<Pick<Result, "vote" | "result">> {
  const before = await stage.look();
  const voters = Math.floor(VOTERS / PROCESSES);
  await audience.all({ vote: voters, within: VOTES_WITHIN });
  // Some votes are sent twice under the same key, but the expected total counts each voter once,
  // so a repeated vote that was counted twice makes the run fail.
  const all = stage.filled.poll.answers + voters * PROCESSES;
  // Complete when, in each process, as many see the full total as there are guests in it.
  const heard = await audience.reportWhen((each) =>
    each.every(({ results }) => results[all] === countOf(results)),
  );
  const after = await stage.look();
  const votes = heard.map((each) => each.votes);
  const results = heard.flatMap((each) => Object.keys(each.results));
  // Witnesses report 0 here, as they never vote, which the maximum ignores.
  const last = Math.max(...heard.map(({ lastVoteAt }) => lastVoteAt));
  const final = Math.max(...heard.map(({ lastResultAt }) => lastResultAt)) - last;
  console.log(
    `${voters * PROCESSES} votes: ${describe(votes)}; the result ${Math.round(final)} ms after the last;`,
  );
  console.log(effort(before, after, voters * PROCESSES));
  if (results.some((result) => Number(result) !== all))
    throw new Error(`Instead of ${all} votes members see ${[...new Set(results)].join(", ")}`);
  return { vote: within(0.95, votes), result: final };
}

async function measure(program: string, servers: number): Promise<Result> {
  const stage = await Stage.open<Keynote>(program, servers);
  const audience = new Audience(program);
  const start = Date.now();
  await audience.enter(stage.filled, stage.ports);
  console.log(`${GUESTS} have entered within ${Math.round((Date.now() - start) / 1000)} s`);
  await wait(3000);
  // Read before anybody writes or votes, so the figure covers entering and the open page alone.
  // What the stage held before is taken off below.
  const { memory } = await stage.look();
  const line = await chat(audience, stage);
  const voted = await vote(audience, stage);
  audience.leave();
  await stage.close();
  return { line, memory: (memory - stage.memory) / GUESTS, ...voted };
}

/** What a keynote shows on so many servers; `program` is the benchmark's own, which ends with `playKeynote`. */
export function benchesFor(program: string, servers = 1) {
  let result: Promise<Result> | undefined;
  const where = servers > 1 ? `one session on ${servers} servers with PostgreSQL` : "one session";
  const figure = (name: string, key: keyof Result, goal: number) => ({
    name: `${GUESTS.toLocaleString("en")} in ${where}, ${name}`,
    goal,
    atMost: true,
    // The first figure asked for starts the run and the other three await the same promise, so a
    // run that fails does so for all four.
    measure: async () => (await (result ??= measure(program, servers)))[key],
  });
  return [
    figure("one in 100 writes: until 95 in 100 have a line with its author's name, in ms", "line", 500),
    figure("memory for each of them, in KB", "memory", 250),
    figure("half of them vote within 20 s: until 95 in 100 are answered, in ms", "vote", 500),
    figure("until all have the final result after the last vote, in ms", "result", 2000),
  ];
}

/**
 * `playGuests` returns at once unless this process was forked as a helper. The event's code brings
 * the server's modules with it, so it is imported only when a folder is to be written.
 */
export async function playKeynote(): Promise<void> {
  playGuests();
  await playParts(async (folder) => {
    const { writeKeynote } = await import("imports/startup/load-tests/testing/keynote-event");
    return writeKeynote(folder, GUESTS);
  });
}
