/*
 * Measures how long the server keeps others waiting while a visitor or a member sends it generated
 * messages. For each kind of sender a stage is opened, and one connection watches while another
 * sends. Every message goes alone first; then the hundred with the longest pauses go together. The
 * function given to playParts prepares the event and the offers from which the messages are made.
 */
import { fileURLToPath } from "node:url";
import { Caller } from "imports/startup/hostile/testing/caller";
import { messagesFor, type Named } from "imports/startup/hostile/testing/messages";
import type { Offers } from "imports/startup/hostile/testing/offers";
import type { FilledEvent } from "imports/startup/load-tests/testing/members";
import { playParts, Stage } from "imports/startup/load-tests/testing/stage";
import { sortBy } from "korvessa-vendor/lodash";

/** So many people take part in the event that is searched through. */
const PEOPLE = 5000;

/** In bytes. What visitors and members may send at once is little more. */
const SENT = { visitor: 120_000, member: 1_000_000 } as const;
type Sender = keyof typeof SENT;

/** In milliseconds. Nobody waits longer for an answer. */
const PATIENCE = 20_000;

/**
 * Counts calls of send, not messages: a batch of a hundred is one call.
 */
const SENT_BY_ONE = 10;

const NAMED = 10;
/** The most costly messages, which are then sent together. */
const TOGETHER = 100;

type Measured = Named & Readonly<{ pause: number }>;
type Result = Readonly<{ alone: number; together: number }>;

/**
 * Resolves when time runs out, so a message that is never answered does not stop the run; a
 * rejection of the work still passes through. Clearing the timer keeps it from holding the process
 * open.
 */
const patiently = (work: Promise<unknown>): Promise<unknown> => {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const end = new Promise((resolve) => (timer = setTimeout(resolve, PATIENCE)));
  return Promise.race([work, end]).finally(() => clearTimeout(timer));
};

type Stock = FilledEvent & Readonly<{ offers: Offers }>;

/** Sends everything that can be said to the server, and tells how long it answered nobody else meanwhile. */
async function measure(sender: Sender): Promise<Result> {
  const stage = await Stage.open<Stock>(fileURLToPath(import.meta.url));
  const { filled, port } = stage;
  const { accountId, communityId, siteId, members, sessions, offers } = filled;
  const watcher = await Caller.connect(port);
  // The watcher only stands in as the first caller: count 0 makes the first send sign somebody in
  // before anything is sent.
  let [count, signedIn, caller] = [0, 0, watcher];
  const signIn = async (): Promise<void> => {
    // The watcher has to outlive every caller, so it is spared here.
    if (caller !== watcher) caller.socket.terminate();
    // Members take turns and start again after the last; a visitor has no token.
    const token = sender === "member" ? members[signedIn++ % members.length]?.token : undefined;
    caller = await Caller.signIn(port, token);
  };
  /** Often somebody else: some messages sign out or remove who sends them, and each connection has its share of time. */
  const send = async (...messages: readonly object[]): Promise<number> => {
    // Signs in outside the watched work, so this regular change of caller is not part of the
    // pause.
    if (count++ % SENT_BY_ONE === 0) await signIn();
    return watcher.watch(async () => {
      // An earlier message may have closed the connection.
      if (caller.isClosed) await signIn();
      await patiently(Promise.all(messages.map((message) => caller.send(message))));
    });
  };
  const scope = { accountId, communityId, siteId };
  const [first] = members;
  const known = { meetingId: sessions[0]?._id, personId: first?.personId, profileId: first?.profileId };
  const measured: Measured[] = [];
  for (const named of messagesFor(offers, { scope, known }, SENT[sender])) {
    const pause = await send(named.message);
    measured.push({ ...named, pause });
  }
  // The minus sign puts the longest pause first.
  const worst = sortBy(measured, ({ pause }) => -pause);
  console.table(worst.slice(0, NAMED).map(({ name, pause }) => ({ [`a ${sender} sends`]: name, pause })));
  // Makes the batch start with a fresh caller, since 0 % 10 is 0.
  count = 0;
  const together = await send(...worst.slice(0, TOGETHER).map(({ message }) => message));
  watcher.socket.terminate();
  await stage.close();
  return { alone: worst[0]?.pause ?? 0, together };
}

const results = new Map<Sender, Promise<Result>>();
function resultFor(sender: Sender): Promise<Result> {
  // The promise is stored before it settles, so both figures of a sender share one run, even when
  // it fails.
  const result = results.get(sender) ?? measure(sender);
  results.set(sender, result);
  return result;
}

const figures = (sender: Sender) =>
  (["alone", "together"] as const).map((key) => ({
    name: `longest pause of the server when a ${sender} sends anything it understands, ${key === "alone" ? "one by one" : "the worst hundred at once"}, in milliseconds`,
    goal: 250,
    atMost: true,
    measure: async () => (await resultFor(sender))[key],
  }));

export const benches = [...figures("visitor"), ...figures("member")];

await playParts(async (folder) => {
  const { fillEvent } = await import("imports/startup/load-tests/testing/event");
  const { findOffers } = await import("imports/startup/hostile/testing/offers");
  const { keepDocumentsIn } = await import("korvessa-platform/collection/tables");
  const { openStore } = await import("korvessa-platform/store/store");
  const filled = await fillEvent(folder, PEOPLE);
  // Opened once fillEvent is done with the folder, and closed again before the result is handed
  // back.
  const store = openStore({ folder });
  keepDocumentsIn(store);
  const { accountId, communityId } = filled;
  const offers = await findOffers({ accountId, communityId });
  await store.close();
  return { ...filled, offers };
});
