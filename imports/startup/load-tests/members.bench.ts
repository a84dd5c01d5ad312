import { setTimeout as wait } from "node:timers/promises";
import { fileURLToPath } from "node:url";
import {
  type FilledEvent,
  Members,
  playMembers,
  type Screen,
  type Seen,
} from "imports/startup/load-tests/testing/members";
import { playParts, Stage } from "imports/startup/load-tests/testing/stage";
import { median } from "korvessa-platform/testing/measuring";
import { range, uniq } from "korvessa-vendor/lodash";

const VIEWERS = 1000;
const PROCESSES = 4;
const JOINS = 200;
const JOINS_PER_SECOND = 20;

/** How long news may take to reach everybody, in milliseconds. A busy machine is slow, and the figures say so. */
const PATIENCE = 120_000;

/** What is open: the home screen, the agenda, and for everybody else the page of the first session. */
const SCREENS: readonly Screen[] = ["home", "agenda", "session"];

const program = fileURLToPath(import.meta.url);

type Result = Readonly<Record<"answer" | "number" | "face" | "processor" | "memory" | "pause", number>>;

/** Members join sessions while everybody watches. */
async function measure(): Promise<Result> {
  const stage = await Stage.open<FilledEvent>(program);
  const { filled, port, memory } = stage;

  const groups = range(PROCESSES).map((number) => ({
    process: new Members(program),
    visits: filled.members.flatMap((member, index) =>
      index % PROCESSES === number
        ? { member, screen: SCREENS[Math.floor(index / PROCESSES) % SCREENS.length] ?? "home" }
        : [],
    ),
  }));
  await Promise.all(groups.map((group) => group.process.open(port, filled, group.visits)));
  await wait(3000);
  const before = await stage.look();
  for (const number of range(JOINS)) {
    // Every other one comes to the session whose page so many look at.
    const session = filled.sessions[number % 2 === 0 ? 0 : number % filled.sessions.length];
    groups[number % PROCESSES]?.process.join(Math.floor(number / PROCESSES), session?._id ?? "");
    await wait(1000 / JOINS_PER_SECOND);
  }
  const seen = await untilEqual(() => Promise.all(groups.map((group) => group.process.report())));
  const after = await stage.look();
  for (const group of groups) group.process.stop();
  await stage.close();
  return {
    ...evaluate(filled, seen),
    processor: (after.processor - before.processor) / JOINS,
    memory: (before.memory - memory) / VIEWERS,
    pause: after.pause,
  };
}

/** The numbers of a session that are on anybody's screen. */
const shownOf = (seen: readonly Seen[], meetingId: string): number[] =>
  uniq(seen.flatMap(({ shown }) => shown[meetingId] ?? []));

/** The last answers and news may still be on their way. */
async function untilEqual(report: () => Promise<Seen[]>): Promise<Seen[]> {
  const isEqual = (seen: readonly Seen[]): boolean =>
    seen.flatMap(({ answers }) => answers).length === JOINS &&
    seen.flatMap(({ shown }) => Object.keys(shown)).every((id) => shownOf(seen, id).length === 1);
  const end = Date.now() + PATIENCE;
  for (;;) {
    await wait(1000);
    const seen = await report();
    if (isEqual(seen) || Date.now() > end) return seen;
  }
}

/** Compares what everybody has seen with what happened; throws when somebody was told something else. */
function evaluate(filled: FilledEvent, seen: readonly Seen[]): Pick<Result, "answer" | "number" | "face"> {
  const problems = seen.flatMap((each) => each.problems);
  if (problems.length > 0) throw new Error(`${problems.length} problems, the first: ${problems[0]}`);
  const answers = seen.flatMap((each) => each.answers);
  if (answers.length !== JOINS) throw new Error(`Only ${answers.length} of ${JOINS} calls were answered`);

  const numbers = filled.sessions.flatMap(({ _id, membershipsCount }) => {
    const joined = answers.filter(({ meetingId }) => meetingId === _id);
    const right = membershipsCount + joined.length;
    const shown = shownOf(seen, _id);
    if (shown.some((number) => number !== right))
      throw new Error(`${right} have joined the session ${_id}, and screens say ${shown.join(", ")}`);
    const sent = joined.map(({ sentAt }) => sentAt).toSorted((one, other) => one - other);
    return sent.map((sentAt, place) => {
      const news = seen.map((each) => each.news[`${_id} ${membershipsCount + place + 1}`]?.lastAt ?? 0);
      return Math.max(...news) - sentAt;
    });
  });

  const faces = answers.flatMap(({ profileId, sentAt }) => {
    const times = seen.flatMap((each) => each.news[profileId]?.lastAt ?? []);
    return times.length > 0 ? Math.max(...times) - sentAt : [];
  });
  const duration = median(answers.map(({ sentAt, answeredAt }) => answeredAt - sentAt));
  return { answer: duration, number: median(numbers), face: median(faces) };
}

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

playMembers();
await playParts(async (folder) => {
  const { fillEvent } = await import("imports/startup/load-tests/testing/event");
  return fillEvent(folder, VIEWERS);
});
