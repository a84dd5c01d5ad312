/*
 * Measures how much longer calls take while the server is busy with an import, with a change to
 * one widely read document, or with clients coming back. The three measurements share one server
 * and crowd, gathered by whichever runs first. Each hands its work to `compare`, which times calls
 * during a calm second and then during the work, and returns the ratio of the medians.
 */
import { setTimeout as wait } from "node:timers/promises";
import { median } from "korvessa-platform/testing/measuring";
import {
  Callers,
  Readers,
  SUBSCRIPTIONS,
  portOf,
  startEvent,
} from "korvessa-platform/publications/testing/crowd";
import type { TestServer } from "korvessa-platform/protocol/testing/test-server";
import { inBatches } from "korvessa-platform/store/batches";

const ROUNDS = 5;
const PEOPLE = 10_000;

/** As the clients' first delay spreads them. The server itself goes on running here. */
const RETURN_WITHIN = 4000;

type Crowd = Readonly<{ server: TestServer; readers: Readers; callers: Callers }>;

/**
 * Holds the promise, not its result, so that a measurement starting while the crowd is still
 * gathering waits for the same one.
 */
let crowd: Promise<Crowd> | undefined;

async function gather(): Promise<Crowd> {
  const server = await startEvent();
  const port = portOf(server.http.address());
  const people = server.store.open("people");
  server.store.atomic(() => {
    for (let number = 0; number < PEOPLE; number++)
      people.insert({
        _id: `imported${number}`,
        communityId: "c1",
        title: `Person ${number}`,
        about: "What everybody may know. ".repeat(20),
      });
  });
  const readers = new Readers(port);
  await readers.open(SUBSCRIPTIONS);
  await wait(1000);
  return { server, readers, callers: new Callers(port) };
}

/**
 * How much longer a call takes while something else goes on. Each round is measured beside a calm one; the middle ones
 * count, so that a busy moment of the machine does not.
 */
async function compare(
  callers: Callers,
  prepare: (round: number) => () => Promise<unknown>,
): Promise<number> {
  const [usual, meanwhile]: [number[], number[]] = [[], []];
  for (let round = 0; round < ROUNDS; round++) {
    // Preparing comes before the pause, so that what it disturbs, such as the connections that
    // `measureReturn` closes, has a second to settle before the usual time is taken.
    const work = prepare(round);
    await wait(1000);
    usual.push(await callers.during(() => wait(1000)));
    meanwhile.push(await callers.during(work));
  }
  // Of five rounds the third value in order counts: 3, 3, 4, 5 and 40 give 4, and beside a usual 2
  // the result is 2.
  return median(meanwhile) / median(usual);
}

async function measureImport(): Promise<number> {
  const { server, callers } = await (crowd ??= gather());
  const people = server.store.open("people");
  const ids = Array.from({ length: PEOPLE }, (_, number) => `imported${number}`);
  // The round's number makes each update a real change; a value that is already there would leave
  // nothing to tell.
  return compare(
    callers,
    (round) => () => inBatches(server.store, ids, (_id) => people.update({ _id }, { $set: { round } })),
  );
}

async function measureSharedDocument(): Promise<number> {
  const { server, callers } = await (crowd ??= gather());
  const community = server.store.open("community");
  return compare(callers, (round) => () => {
    community.update({ _id: "community0" }, { $set: { round } });
    return wait(500);
  });
}

async function measureReturn(): Promise<number> {
  const { server, readers, callers } = await (crowd ??= gather());
  let present = readers;
  return compare(callers, () => {
    // Each round closes the readers of the one before, the first round those of the shared crowd,
    // so that equally many come back every time.
    present.stop();
    present = new Readers(portOf(server.http.address()));
    return () => present.open(SUBSCRIPTIONS, RETURN_WITHIN);
  });
}

export const benches = [
  {
    name: "a call while an import changes 10,000 documents, with 1,000 connections ÷ usually",
    goal: 2,
    atMost: true,
    measure: measureImport,
  },
  {
    name: "a call after a change of what 8,000 subscriptions have read ÷ usually",
    goal: 2,
    atMost: true,
    measure: measureSharedDocument,
  },
  {
    name: "a call while 1,000 clients return within 4 seconds ÷ usually",
    goal: 2,
    atMost: true,
    measure: measureReturn,
  },
];
