import { setTimeout as wait } from "node:timers/promises";
import { fileURLToPath } from "node:url";
import type { FilledEvent } from "imports/startup/load-tests/testing/members";
import { playParts, Stage } from "imports/startup/load-tests/testing/stage";
import { Caller } from "imports/startup/hostile/testing/caller";
import { costlyMessages } from "imports/startup/hostile/testing/costly-messages";
import { median } from "korvessa-platform/testing/measuring";

/** So many people take part in the event that the visitor searches through. */
const PEOPLE = 5000;
/** Milliseconds for which the visitor goes on, and between two calls of a member meanwhile. */
const DURATION = 20_000;
const CALL_EVERY = 100;
/** So many messages of the visitor are on their way at any time. */
const AT_ONCE = 20;

type Result = Readonly<{ first: number; pause: number; answer: number }>;

async function measure(): Promise<Result> {
  const stage = await Stage.open<FilledEvent>(fileURLToPath(import.meta.url));
  const { filled, port } = stage;
  const visitor = await Caller.connect(port);
  const member = await Caller.signIn(port, filled.members[0]?.token);
  const messages = costlyMessages(filled);
  await stage.look();
  // A server that has just started compiles its own code first, and reads its data from the disk.
  for (const message of messages) await visitor.send(message);
  const { pause: first } = await stage.look();

  const end = Date.now() + DURATION;
  let next = 0;
  const flood = async (caller: Caller): Promise<void> => {
    while (Date.now() < end && !caller.isClosed) await caller.send(messages[next++ % messages.length] ?? {});
  };
  /** Whoever is sent away comes back at once. */
  const attack = async (): Promise<void> => {
    while (Date.now() < end) {
      const caller = await Caller.connect(port);
      await Promise.all(Array.from({ length: AT_ONCE }, () => flood(caller)));
    }
  };
  void attack();
  const answers: number[] = [];
  while (Date.now() < end) {
    const start = performance.now();
    await member.send({ msg: "method", method: "users.getCurrentTime", params: [{}] });
    answers.push(performance.now() - start);
    await wait(CALL_EVERY);
  }
  const { pause } = await stage.look();
  visitor.socket.terminate();
  member.socket.terminate();
  await stage.close();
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

await playParts(async (folder) => {
  const { fillEvent } = await import("imports/startup/load-tests/testing/event");
  return fillEvent(folder, PEOPLE);
});
