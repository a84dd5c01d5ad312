/*
 * Sets two or more stores on one PostgreSQL database against each other and compares what each of
 * them finds. Stores opened on the same test folder see each other's documents, so that two of
 * them in one process stand for two servers; real processes are started where a writer or the
 * database itself must be spoken to, line by line. Conflicts are made inside a transaction's own
 * callback, where the other store writes during an early run, and failures by ending connections,
 * by mocked calls or by stopping the database. Spies on the engine and the cache tell what was
 * asked and what was remembered.
 */
import { type ChildProcessWithoutNullStreams, spawn } from "node:child_process";
import { once } from "node:events";
import { createInterface } from "node:readline";
import { expect, onTestFinished, test, vi } from "vitest";
import { onLogin } from "korvessa-platform/accounts/login";
import { createLoginToken } from "korvessa-platform/accounts/login-tokens";
import { afterwards } from "korvessa-platform/afterwards";
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { READ_PREFERENCES, type ReadPreference } from "korvessa-platform/collection/table";
import { currentTables, keepDocumentsIn } from "korvessa-platform/collection/tables";
import { stringify } from "korvessa-platform/ejson";
import type { MethodError } from "korvessa-platform/errors";
import { Backlog } from "korvessa-platform/jobs/backlog";
import { JobCollection } from "korvessa-platform/jobs/job-collection";
import { callMethod } from "korvessa-platform/methods/call-method";
import { registerMethod } from "korvessa-platform/methods/registry";
import { answerOnce } from "korvessa-platform/methods/repeated-calls";
import { randomId } from "korvessa-platform/random";
import { inBatches } from "korvessa-platform/store/batches";
import { bundle } from "korvessa-platform/store/bundle";
import type { OrderedTable } from "korvessa-platform/store/document-store";
import { moveStore, requireWhole } from "korvessa-platform/store/move";
import { openPlace } from "korvessa-platform/store/open";
import { type PostgresEngine, UnreachableError } from "korvessa-platform/store/postgres/engine";
import { UNREACHABLE } from "korvessa-platform/store/postgres/messages";
import { QueryCache } from "korvessa-platform/store/postgres/query-cache";
import { testDatabase } from "korvessa-platform/store/postgres/testing";
import { ConnectionThread } from "korvessa-platform/store/postgres/thread";
import type { SqlStore } from "korvessa-platform/store/sql-store";
import { embeddedStore, placeOf, testFolder, testStore } from "korvessa-platform/store/testing";

type Program = Readonly<{ lines: string[]; say(word: string): void }>;

/**
 * The array that is returned is the one the reader goes on filling, so a test can look at it again
 * and again within waitFor. What the child says on its error output goes to console.error, where a
 * test can silence it with a spy.
 */
function follow(child: ChildProcessWithoutNullStreams): Program {
  // The database's own program removes what it has started when nobody speaks to it any more.
  onTestFinished(async () => {
    // Listening has to begin before the input is closed, or the exit could pass unheard.
    const ended = once(child, "exit");
    child.stdin.end();
    // A child that has ended already sends no second exit event, and waiting for one would never
    // end.
    if (child.exitCode === null) await ended;
  });
  const lines: string[] = [];
  createInterface(child.stdout).on("line", (line) => lines.push(line));
  child.stderr.setEncoding("utf8").on("data", (text: string) => console.error(text.trimEnd()));
  return { lines, say: (word) => void child.stdin.write(`${word}\n`) };
}

/**
 * Resolves when the writer has printed ready and nothing else. It then waits for the word begin,
 * so that several can be started at leisure and set to work together.
 */
async function startWriter(place: string, name: string, count: number): Promise<Program> {
  const program = await bundle("korvessa-platform/store/postgres/writing-process.ts");
  const writer = follow(spawn(process.execPath, [program, place, name, String(count)]));
  await vi.waitFor(() => expect(writer.lines).toEqual(["ready"]));
  return writer;
}

test("servers that write at the same time hear of each other's changes, each once", async () => {
  const COUNT = 50;
  const folder = testFolder();
  const names = ["a", "b", "c"];
  const table = testStore({ folder }).open("notes");
  const writers = await Promise.all(names.map((name) => startWriter(placeOf(folder), name, COUNT)));
  // All are told to begin before any of them is waited for. In a single loop they would write one
  // after the other, and nothing would collide.
  for (const writer of writers) writer.say("begin");
  for (const writer of writers) await vi.waitFor(() => expect(writer.lines).toContain("done"));

  // Three writers with 50 notes each leave a count of 150. An increment that overwrote another one
  // would leave it smaller.
  expect(table.find({ selector: { _id: "count" } })).toEqual([{ _id: "count", notes: names.length * COUNT }]);
  const written = names.flatMap((name) => Array.from({ length: COUNT }, (_, number) => `${name}-${number}`));
  expect(writers.flatMap(({ lines }) => lines.filter((line) => line.startsWith("lost")))).toEqual([]);
  for (const writer of writers)
    // The last changes are on their way for a moment.
    await vi.waitFor(() => {
      // Each answer shows one moment, so every try asks anew. The last line may still be "done" or
      // an earlier answer: the first cannot be parsed and the second may be short of ids, and in
      // both cases waitFor tries again. The ids are compared as sorted lists and not as sets, so
      // that one heard twice fails as well.
      writer.say("tell");
      const { heard, shown }: { heard: string[]; shown: string[] } = JSON.parse(writer.lines.at(-1) ?? "");
      expect(heard.filter((id) => id !== "count").toSorted()).toEqual(written.toSorted());
      expect(shown.filter((id) => id !== "count").toSorted()).toEqual(written.toSorted());
    });
});

// The last value of each row is how often the work has to run: 2 when the other server's write
// concerns what was read, 1 when it does not. A note written to room s leaves the answer for room
// r as it was, so that transaction is not repeated. Only room is indexed here, which makes size a
// field that the database is not prepared to search by.
test.each([
  ["a document", { selector: { _id: "seat" } }, { _id: "seat" }, 2],
  [
    "documents by ids, one of which was not there",
    { selector: { _id: { $in: ["seat", "new"] } } },
    { _id: "new" },
    2,
  ],
  ["those of a room", { selector: { room: "r", taken: true } }, { _id: "new", room: "r", taken: true }, 2],
  ["those of another room", { selector: { room: "r" } }, { _id: "new", room: "s" }, 1],
  [
    "the first by a field that nobody searches",
    { selector: { size: 1 }, limit: 1 },
    { _id: "new", size: 1 },
    2,
  ],
])(
  "a transaction begins anew when another server changes what it has read: %s",
  (_, query, written, runs) => {
    const folder = testFolder();
    const [here, there] = [0, 1].map(() => testStore({ folder }).open("seats", { value: [["room"]] }));
    here?.insert({ _id: "seat", room: "r" });
    const counts: number[] = [];
    // The counts are kept outside the store, so they also tell of runs whose writes were dropped.
    // The other server writes in the first run only; if it did so in each, every run would meet a
    // new conflict.
    const work = () => {
      counts.push(here?.find(query).length ?? 0);
      if (counts.length === 1)
        there?.update({ _id: written._id }, { $set: { at: 1, ...written } }, { upsert: true });
      here?.insert({ _id: `found-${counts.at(-1)}` });
    };
    here?.store.atomic(work, { mayRepeat: true });
    expect(counts).toHaveLength(runs);
    // The name of the inserted document holds what the last run has counted. With the ids seat and
    // new, the first run finds 1 and the second 2, so found-2 must be stored, and the other
    // server, which now counts 2 itself, looks for just that name. A result from the outdated run
    // would be called found-1 and be missed.
    expect(there?.find({ selector: { _id: `found-${there.find(query).length}` } })).toHaveLength(1);
  },
);

test("a transaction that loses the database before it begins anew leaves the next ones in order", () => {
  const folder = testFolder();
  const [here, there] = [testStore({ folder }).open("notes"), testStore({ folder }).open("notes")];
  here.insert({ _id: "a", size: 0 });
  const grow = () => {
    here.update({ _id: "a" }, { $inc: { size: 1 } });
    // The other store writes until the mocked question has been asked. Its one increment forces
    // the first transaction to begin anew, which then fails; the second transaction meets no
    // rival. The size ends at 2, one from there and one from the second transaction, while the
    // failed one adds nothing.
    if (lost.mock.calls.length === 0) there.update({ _id: "a" }, { $inc: { size: 1 } });
  };
  const lost = vi.spyOn(here.engine, "first").mockImplementationOnce(() => {
    throw new UnreachableError("it has ended");
  });
  expect(() => here.store.atomic(grow, { mayRepeat: true })).toThrow("it has ended");
  here.store.atomic(grow, { mayRepeat: true });
  expect(there.find({ selector: {} })).toEqual([{ _id: "a", size: 2 }]);
});

test("of a transaction whose connection is lost in its middle nothing is stored", () => {
  const folder = testFolder();
  const [store, other] = [testStore({ folder }), testStore({ folder })];
  const table = store.open("accounts");
  for (const _id of ["from", "to"]) table.insert({ _id, money: 100 });
  // The number of the connection's process has to be asked for beforehand, through the store that
  // is to lose it. Later the other store ends that process from outside, between the two halves of
  // the payment.
  const pid = Number(store.engine.first("SELECT pg_backend_pid()")?.[0]);
  const move = () => {
    table.update({ _id: "from" }, { $inc: { money: -50 } });
    table.find({ selector: { money: { $gt: 1000 } } });
    other.engine.first("SELECT pg_terminate_backend(?::int)", [pid]);
    // By then the connection's thread has heard of it.
    Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 200);
    table.update({ _id: "to" }, { $inc: { money: 50 } });
  };
  // The work may not be repeated here, so the loss reaches the caller. Had the first half been
  // stored by itself, the accounts would hold 50 and 100 instead of 100 each.
  expect(() => store.atomic(move)).toThrow("The connection was lost");
  const found = other.open("accounts").find({ selector: {} });
  expect(found.map(({ money }) => money)).toEqual([100, 100]);
});

test("a method that waits does nothing more when what it began with could not be stored", async () => {
  const store = testStore();
  const notes = store.open("notes");
  const call = () => {
    const run = async () => {
      await Promise.resolve();
      return store.atomic(() => notes.insert({ _id: randomId() }));
    };
    // Both calls carry the same user and key, so they count as one call that is tried twice. The
    // first attempt leaves no answer behind, and the second has to do the work: one note in the
    // end, not none and not two.
    return answerOnce({ name: "order", userId: "u", key: "k", isPrompt: false, unblock() {} }, run, "order");
  };
  // The collection is opened before the mock is set, so that the one failing transact is left for
  // the call itself.
  store.open("methods.calls");
  vi.spyOn(store.engine as PostgresEngine, "transact").mockImplementationOnce(() => {
    throw new UnreachableError("it has ended");
  });
  await expect(call()).rejects.toThrow("it has ended");
  await call();
  expect(notes.count({ selector: {} })).toBe(1);
});

/** Ends the connections of all others. With what it had not on its disk the database loses its life's name. */
function endConnections({ engine }: SqlStore, ...lost: readonly OrderedTable[]): void {
  // The connection that asks is spared, so this must be given a store that the test goes on using.
  // The tables to be emptied should come from the same store, as the others have just lost their
  // connections.
  engine.all(
    "SELECT pg_terminate_backend(pid) FROM pg_stat_activity WHERE datname = current_database() AND pid <> pg_backend_pid()",
  );
  for (const table of lost) table.remove({});
  if (lost.length > 0) engine.run("DELETE FROM life");
  // By then they have heard of it.
  Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 200);
}

/** The next transaction is committed, but its connection ends before it hears so. */
function loseAnswer(other: SqlStore): void {
  // The method is replaced on the prototype, so the next request of any connection thread arrives
  // here. The spy is taken away first; otherwise the call of this.ask below would come back to the
  // mock without end.
  const spy = vi.spyOn(ConnectionThread.prototype, "ask").mockImplementation(function (
    this: ConnectionThread,
    request,
  ) {
    spy.mockRestore();
    const reply = this.ask(request);
    // A request without news gets its true answer, and the trap is set again for the next one. In
    // this way the first request that has news is the one whose answer is withheld.
    if (!request.hasNews) {
      loseAnswer(other);
      return reply;
    }
    // The real request has been carried out by now, and its reply is swapped for a refusal. The
    // caller sees a lost connection although the database has stored the work.
    endConnections(other);
    return { refusal: { message: "it has ended", code: UNREACHABLE }, at: 0, connection: reply.connection };
  });
}

test("nobody hears that a write is stored which the database has lost, however many ask", async () => {
  const folder = testFolder();
  const [store, other] = [testStore({ folder }), testStore({ folder })];
  const [notes, lost] = [store.open("notes"), other.open("notes")];
  notes.insert({ _id: "a" });
  // Both promises are made before the loss and nothing is awaited in between, so they are still
  // open when the write disappears. Each must be rejected. The third one is asked for after a new
  // write on a new connection and can be kept.
  const asked = [store.durable(), store.durable()];
  endConnections(other, lost);
  notes.insert({ _id: "b" });
  const said = await Promise.allSettled([...asked, store.durable()]);
  expect(said.map(({ status }) => status)).toEqual(["rejected", "rejected", "fulfilled"]);
});

test("what was stored without an answer counts for the next transaction, is shown, and concerns who follows", async () => {
  const folder = testFolder();
  const [store, other] = [testStore({ folder }), testStore({ folder })];
  const [here, there] = [store.open("counts"), other.open("counts")];
  const grow = () => {
    here.update({ _id: "count" }, { $inc: { size: 1 } }, { upsert: true });
    // An id that has never been used is in no cache, so every run has to put at least one question
    // to the database.
    here.find({ selector: { _id: randomId() } });
  };
  store.atomic(grow, { mayRepeat: true });
  const [shown, heard] = [vi.fn(), vi.fn()];
  here.watch({ selector: { size: 2 } }, shown);
  store.follow(heard);
  loseAnswer(other);
  // This increment is stored although the caller gets an error: the size goes from 1 to 2, which
  // is what the watched selector waits for. The transaction after it must start from 2 and reach
  // 3; with an outdated copy it would write 2 again.
  expect(() => store.atomic(grow, { mayRepeat: true })).toThrow("it has ended");
  expect(heard).toHaveBeenCalledTimes(1);
  await vi.waitFor(() => expect(shown).toHaveBeenCalled());
  store.atomic(grow, { mayRepeat: true });
  expect(there.find({ selector: {} })).toEqual([{ _id: "count", size: 3 }]);
});

// In the first case the insert itself throws, but note 1 is stored, so the call may not run again.
// In the second the note and the record of the call are both gone, and the next attempt writes
// note 2. In the third the beginning is gone but a later note is stored, so the call counts as
// interrupted, and asking again does not change that.
test.each([
  { lost: "only the answer", said: ["call-interrupted", "call-interrupted"], stored: ["1"] },
  { lost: "all that it had written", said: ["store-away", "done"], stored: ["2"] },
  { lost: "its beginning", said: ["call-interrupted", "call-interrupted"], stored: ["the rest"] },
])(
  "a method that waits is carried out again only when nothing of it is stored: $lost is lost",
  async (what) => {
    const folder = testFolder();
    const [other, store] = [testStore({ folder }), testStore({ folder })];
    const notes = store.open("notes");
    let runs = 0;
    const run = async () => {
      runs++;
      await Promise.resolve();
      if (runs === 1 && what.lost === "only the answer") loseAnswer(other);
      notes.insert({ _id: String(runs) });
      if (runs === 1) endConnections(other, other.open("notes"), other.open("methods.calls"));
      if (runs === 1 && what.lost === "its beginning") notes.insert({ _id: "the rest" });
      return "done";
    };
    // The same key makes the second attempt a repetition of the first. A refusal is turned into
    // its error code, so that both outcomes can be compared as plain values.
    const call = () =>
      answerOnce({ name: "order", userId: "u", key: "k", isPrompt: false, unblock() {} }, run, "order").catch(
        ({ error }: MethodError) => error,
      );
    expect([await call(), await call()]).toEqual(what.said);
    expect(notes.find({ selector: {} }).map(({ _id }) => _id)).toEqual(what.stored);
  },
);

test("a collection that was first used in a part that failed is there for the rest of the transaction", () => {
  const store = testStore();
  // The collections are opened inside the work and not before it, so that their first use falls
  // into the part that fails. That part is undone, and the next one has to find or make them again
  // within the same outer transaction.
  const bringIn = (_id: string, fails: boolean) => () => {
    store.open("people").insert({ _id });
    store.open("messages").insert({ _id });
    if (fails) throw new Error("refused");
  };
  store.atomic(() => {
    expect(() => store.atomic(bringIn("a", true))).toThrow("refused");
    store.atomic(bringIn("b", false));
  });
  expect(store.open("messages").find({ selector: {} })).toEqual([{ _id: "b" }]);
});

test("what a call leaves for afterwards is done once, also when the call has begun anew", async () => {
  const folder = testFolder();
  const [here, there] = [0, 1].map(() => testStore({ folder }).open("notes"));
  let tries = 0;
  const work = () => {
    here?.find({ selector: { _id: "a" } });
    // Only the first run makes a conflict and leaves something for afterwards. That run's own
    // writes are dropped, yet what it left must still be done, and once: the three documents are
    // a, now and later.
    if (tries++ === 0) {
      there?.insert({ _id: "a" });
      afterwards(() => here?.insert({ _id: "later" }));
    }
    here?.insert({ _id: "now" });
  };
  here?.store.atomic(work, { mayRepeat: true });
  await vi.waitFor(() => expect(there?.count({ selector: {} })).toBe(3));
  expect(tries).toBe(2);
});

test("what follows from many writes is done later, and together, when another server is faster", async () => {
  const folder = testFolder();
  const [there, here] = [testStore({ folder }).open("polls"), testStore({ folder }).open("polls")];
  there.insert({ _id: "poll", answers: 0 });
  const count = vi.fn((_id: string, answers: readonly string[]) => {
    here.update({ _id }, { $inc: { answers: answers.length } });
    // A mock notes its call before it runs, so the length is 1 during the first call. There the
    // other server is faster and the increment for answer a is given up. The next call gets a and
    // b together and adds 2, which makes 3 with the other server's 1.
    if (count.mock.calls.length === 1) there.update({ _id }, { $inc: { answers: 1 } });
  });
  const backlog = new Backlog("answers", count, { atOnce: 50, after: 5, together: 10, share: 1 });
  for (const answer of ["a", "b"]) here.store.atomic(() => backlog.add(answer, "poll"), { mayRepeat: true });
  await vi.waitFor(() => expect(there.find({ selector: {} })).toEqual([{ _id: "poll", answers: 3 }]));
  expect(count.mock.calls).toEqual([
    ["poll", ["a"]],
    ["poll", ["a", "b"]],
  ]);
});

// Both ids have drafts, the removed one with no text, so they are taken out of the ids to be
// looked up and no question is left. The drafts then yield a with its later size, and nothing for
// b. The find after the transaction may ask the database again, which is why the spy is judged
// before it.
test("a transaction finds what it has written without asking the database", () => {
  const table = testStore().open("notes");
  const ask = vi.spyOn(table.engine, "all");
  const find = () => table.find({ selector: { _id: { $in: ["a", "b"] } } });
  const work = () => {
    for (const _id of ["a", "b"]) table.insert({ _id });
    table.update({ _id: "a" }, { $set: { size: 1 } });
    table.remove({ _id: "b" });
    return find();
  };
  expect(table.store.atomic(work, { mayRepeat: true })).toEqual([{ _id: "a", size: 1 }]);
  expect(ask).not.toHaveBeenCalled();
  expect(find()).toEqual([{ _id: "a", size: 1 }]);
});

test("a document comes with the news that another server has changed it", () => {
  const folder = testFolder();
  const [here, there] = [testStore({ folder }).open("notes"), testStore({ folder }).open("notes")];
  for (const _id of ["changed", "gone"]) here.insert({ _id, size: 0 });
  there.store.atomic(() => {
    // Two sizes are written in one transaction, and the reader must end up with the second.
    for (const size of [1, 2]) there.update({}, { $set: { size } }, { multi: true });
    there.remove({ _id: "gone" });
  });
  const read = vi.spyOn(here.engine, "all");
  // The first id is unknown, so looking it up needs a question, and the news comes along with the
  // answer. The changed document is then found without a question of its own, which leaves a
  // single call of engine.all.
  const find = () => {
    here.find({ selector: { _id: "new" } });
    return here.find({ selector: { _id: "changed" } });
  };
  expect(here.store.atomic(find, { mayRepeat: true })).toEqual([{ _id: "changed", size: 2 }]);
  expect(read).toHaveBeenCalledTimes(1);
  expect(here.find({ selector: {} })).toHaveLength(1);
});

test("news of what another server has changed never takes the place of a later change", async () => {
  const folder = testFolder();
  const [here, there] = [testStore({ folder }).open("notes"), testStore({ folder }).open("notes")];
  const heard = vi.fn();
  here.store.follow(heard);
  there.insert({ _id: "a", size: 0 });
  // From then on it also remembers what is read outside of transactions.
  await vi.waitFor(() => expect(heard).toHaveBeenCalled());
  const grow = (table: typeof here) => () => void table.update({ _id: "a" }, { $inc: { size: 1 } });
  for (let round = 1; round <= 3; round++) {
    grow(there)();
    // This one has others wait, and reads what is stored: the news of the other change comes later.
    here.store.atomic(grow(here));
    // Each round adds three: one from there, one from here, and one more from here below. In round
    // 1 the sizes are 1, 2 and 3, so 2 is expected at this point.
    expect(here.find({ selector: { _id: "a" } })).toEqual([{ _id: "a", size: 3 * round - 1 }]);
    // The lookup of a new id lets the news of the other server's change in, which is older than
    // what this store has written since. If it replaced the remembered document, the increment
    // would start from 1 instead of 2.
    const growLater = () => {
      here.find({ selector: { _id: `new ${round}` } });
      grow(here)();
    };
    here.store.atomic(growLater, { mayRepeat: true });
    expect(there.find({ selector: {} })).toEqual([{ _id: "a", size: 3 * round }]);
  }
});

test("what others keep changing is there, as it is now, before a transaction asks for it", () => {
  const folder = testFolder();
  const open = () => testStore({ folder }).open("notes");
  const [here, there] = [open(), open()];
  // It is too long to come with the news.
  const about = "about ".repeat(1000);
  here.insert({ _id: "count", joined: 0, about });
  const read = vi.spyOn(here.engine, "all");
  const findCount = () => here.find({ selector: { _id: "count" } });
  for (let joined = 1; joined <= 5; joined++) {
    there.update({ _id: "count" }, { $inc: { joined: 1 } });
    // The first one hears of the change, and the next one's first message brings what it has led to.
    for (const work of [() => [], findCount]) {
      // The calls are forgotten before each transaction, so the final check judges the last one
      // alone. It has one question for the new id and none for the count. The name of the work is
      // part of that id, so that the second transaction of a round cannot answer it from what the
      // first has read.
      read.mockClear();
      const found = here.store.atomic(
        () => {
          here.find({ selector: { _id: `new ${joined} ${work.name}` } });
          return work();
        },
        { mayRepeat: true },
      );
      if (work === findCount) expect(found).toEqual([{ _id: "count", joined, about }]);
    }
  }
  expect(read).toHaveBeenCalledTimes(1);
});

test.each([true, false])(
  "a method that answers at once does nothing when another server has carried out the same call: it reads %s",
  async (reads) => {
    const folder = testFolder();
    const servers = [0, 1].map(() => testStore({ folder }));
    const notes = () => currentTables().open("notes");
    // Methods are registered by name, so each of the two cases needs a name of its own.
    const name = `note, and read: ${reads}`;
    const run = () => {
      if (reads) notes().find({ selector: { _id: "other" } });
      const _id = randomId();
      notes().insert({ _id });
      return _id;
    };
    const answers = new Set();
    registerMethod(name, run, { isPrompt: true });
    // The same call goes to both servers and then to both again, four times with one key. The
    // method returns a random id, so a set with a single member shows that the work ran once and
    // that the others were given its answer.
    for (const server of [...servers, ...servers]) {
      keepDocumentsIn(server);
      const context = { userId: "u", connection: null, isSimulation: false, key: "k" };
      answers.add(await callMethod(name, [], { ...context, setUserId() {}, unblock() {} }));
    }
    expect(notes().find({ selector: {} })).toEqual([...answers].map((_id) => ({ _id })));
    expect(answers.size).toBe(1);
  },
);

test("whoever comes by a link while another server writes about them keeps their connection", async () => {
  const folder = testFolder();
  const other = testStore({ folder }).open("users");
  testStore({ folder });
  new DocumentCollection("users").insert({ _id: "ada" });
  const { token } = createLoginToken("ada");
  const told: unknown[] = [];
  const write = () => void other.update({ _id: "ada" }, { $set: { name: "Ada" } });
  // The listener writes to the same user while the login is under way, so that the login meets a
  // conflict. The user id must still be told just once and the connection not be closed. What
  // onLogin returns is called when the test ends.
  onTestFinished(onLogin(write));
  const connection = {
    id: "c",
    clientAddress: "",
    openedAt: 0,
    httpHeaders: {},
    close: () => void told.push("closed"),
    onClose: () => {},
  };
  const setUserId = (userId: string | null) => void told.push(userId);
  const context = { userId: null, connection, isSimulation: false, key: "k" };
  await callMethod("login", [{ resume: token }], { ...context, setUserId, unblock: () => {} });
  expect(told).toEqual(["ada"]);
});

test("large work keeps no other server from writing, and goes on after a stop", async () => {
  const folder = testFolder();
  const [store, other] = [testStore({ folder }), testStore({ folder }).open("notes")];
  const table = store.open("notes");
  const items = ["a", "b", "c"];
  const work = (stopAt?: string) => (_id: string) => {
    if (_id === stopAt) throw new Error("stopped");
    table.insert({ _id });
    other.update({ _id: "count" }, { $inc: { written: 1 } }, { upsert: true });
  };
  const options = { mark: "items", length: 0 };
  // The work stops at c, after a and b. The second run has the same mark and takes up where the
  // first has stopped: beginning at a again would fail because that document is there. The other
  // server counts 3 in the end, one for each item.
  await expect(inBatches(store, items, work("c"), options)).rejects.toThrow("stopped");
  await inBatches(store, items, work(), options);
  expect(other.find({ selector: {}, sort: { _id: 1 } })).toEqual([
    ...items.map((_id) => ({ _id })),
    { _id: "count", written: items.length },
  ]);
});

test.each([
  ["is ended hard", "end", "start", 3],
  ["falls silent", "pause", "goOn", 2],
])(
  "the database %s under load: no answered write is lost, none is done twice, and everybody goes on",
  async (...how) => {
    const [, away, back, rounds] = how;
    const said = vi.spyOn(console, "error").mockReturnValue();
    onTestFinished(() => said.mockRestore());
    // This test has a database server of its own, since it is stopped and started again under the
    // writer.
    const server = follow(spawn(process.execPath, ["scripts/postgres-server.mjs"]));
    await vi.waitFor(() => expect(server.lines).toHaveLength(1));
    const [databaseUrl = ""] = server.lines;
    const folder = testFolder();
    const store = await openPlace({ folder, databaseUrl });
    onTestFinished(() => store.close());
    store.open("notes");

    const writer = await startWriter(JSON.stringify({ folder, databaseUrl }), "w", 500 * rounds);
    writer.say("begin");
    const answered = () => writer.lines.filter((line) => line.startsWith("w-"));
    for (let round = 1; round <= rounds; round++) {
      const before = answered().length;
      // More than twenty further answers are awaited before each stop, so that the database goes
      // away in the midst of work and not before it.
      await vi.waitFor(() => expect(answered().length).toBeGreaterThan(before + 20));
      server.say(away);
      await vi.waitFor(() => expect(server.lines.filter((line) => line === away)).toHaveLength(round));
      await vi.waitFor(() => expect(store.isWritable).toBe(false));
      // While the database is away a question is refused and not kept waiting.
      expect(() => store.open("notes").count({ selector: {} })).toThrow("cannot be reached");
      server.say(back);
      await vi.waitFor(() => expect(store.isWritable).toBe(true));
    }
    await vi.waitFor(() => expect(writer.lines).toContain("done"));
    const stored = new Set(
      store
        .open("notes")
        .find({ selector: { writer: "w" } })
        .map(({ _id }) => _id),
    );
    expect(answered().filter((id) => !stored.has(id))).toEqual([]);
    // The writer must have lost something at least once, or the stops would have missed its work
    // and the other checks would prove little. The count equals the number of stored notes, which
    // it would exceed if a write that was tried again had been counted twice.
    expect(writer.lines.some((line) => line.startsWith("lost"))).toBe(true);
    expect(store.open("notes").find({ selector: { _id: "count" } })).toEqual([
      { _id: "count", notes: stored.size },
    ]);
  },
);

test("a database that fails as soon as its tables are there is written when it is back", async () => {
  // PostgreSQL takes this number as milliseconds. Its log writer may then rest for up to ten
  // seconds, and what was committed without waiting for the disk can be gone after a hard end.
  const program = ["scripts/postgres-server.mjs", "wal_writer_delay=10000"];
  const server = follow(spawn(process.execPath, program));
  await vi.waitFor(() => expect(server.lines).toHaveLength(1));
  const store = await openPlace({ folder: testFolder(), databaseUrl: server.lines[0] });
  onTestFinished(() => store.close());
  for (const word of ["end", "start"]) server.say(word);
  await vi.waitFor(() => expect(server.lines).toContain("start"));
  await vi.waitFor(() => expect(store.isWritable).toBe(true));
  store.open("notes").insert({ _id: "a" });
  await store.durable();
});

test("who still reads when the store is closed hears so", async () => {
  const store = testStore();
  const notes = store.open("notes");
  await store.close();
  expect(() => notes.find({ selector: {} })).toThrow("it is closed");
});

test("a statement at which the database works is waited for", () => {
  const { engine } = testStore();
  // The sleep makes the answer come five seconds late, which must not be taken for a lost
  // connection.
  expect(engine.first("SELECT 'done', pg_sleep(5)")?.[0]).toBe("done");
});

test("what is remembered of one search answers no other, however alike their values are written", () => {
  const values = [0, 2, 3, new Date(Date.UTC(2027, 4, 4, 9)), new Date(Date.UTC(2027, 4, 4, 10))];
  const store = testStore();
  const notes = store.open("notes", { value: [["value"]] });
  for (const [index, value] of values.entries()) notes.insert({ _id: `${index}`, value });
  const search = () => values.map((value) => notes.find({ selector: { value } }).map(({ _id }) => _id));
  // The searches share one transaction, so earlier answers are still remembered when the later
  // ones are asked. Each value has to find its own document, although the statement is alike for
  // several of them.
  expect(store.atomic(search, { mayRepeat: true })).toEqual(values.map((_, index) => [`${index}`]));
});

test("searches by a thousand ids are remembered each by itself, and not with all their ids", () => {
  const store = testStore();
  const notes = store.open("notes", { value: [["place"]] });
  for (const place of [1, 2]) notes.insert({ _id: `${place}`, place });
  // A thousand ids are more than are looked up one by one, so these searches go through a
  // statement whose answer is kept under a question.
  const many = Array.from({ length: 1000 }, (_, number) => `${number}`);
  const kept = vi.spyOn(QueryCache.prototype, "keep");
  onTestFinished(() => kept.mockRestore());
  const search = () =>
    [1, 2, 1].map((place) => notes.find({ selector: { _id: { $in: many }, place } }).map(({ _id }) => _id));
  expect(store.atomic(search, { mayRepeat: true })).toEqual([["1"], ["2"], ["1"]]);
  // The third search repeats the first and is answered from memory, so two answers are kept for
  // three searches. Each question has fewer than a thousand characters, too few to hold a thousand
  // ids.
  expect(kept).toHaveBeenCalledTimes(2);
  for (const [{ question }] of kept.mock.calls) expect(question.length).toBeLessThan(many.length);
});

test("answers that depend on many people are forgotten before they fill the memory", () => {
  const cache = new QueryCache();
  const people = Array.from({ length: 100 }, (_, person) => [person]);
  // The rows are empty, so it is the dependences that take the room: 2000 answers with 100 each
  // make 200,000. The oldest answer has to give way and the latest has to stay.
  for (let number = 0; number < 2000; number++)
    cache.keep({ question: `${number}`, rows: [], dependence: people });
  expect(cache.find("0")).toBeUndefined();
  expect(cache.find("1999")).toBeDefined();
});

test("a server starts while a backup of the database reads all tables", () => {
  const folder = testFolder();
  const store = testStore({ folder });
  store.atomic(() => {
    // Reading a table locks it lightly until the transaction ends. A starting server that wanted
    // the table for itself would have to wait for this one.
    store.engine.first("SELECT count(*) FROM changes");
    expect(() => testStore({ folder })).not.toThrow();
  });
});

test("while a backup reads a collection it serves as it is, and is changed afterwards", async () => {
  // Not with what a command answers, which may be data.
  const said = vi.spyOn(console, "warn").mockReturnValue();
  onTestFinished(() => said.mockRestore());
  const folder = testFolder();
  const { engine } = testStore({ folder });
  const next = testStore({ folder });
  next.open("notes", { value: [["name"]] }).insert({ _id: "a", name: "Ada", title: "first" });
  const [table] = engine.first(
    "SELECT quote_ident(tablename) FROM pg_tables WHERE schemaname = current_schema() AND tablename LIKE 'notes@%'",
  )!;
  // The open transaction plays the backup: once it has read the table it keeps its lock until the
  // rollback, and nobody can alter the table meanwhile.
  engine.execute("BEGIN");
  engine.first(`SELECT pg_sleep(2.1) FROM ${String(table)}`);

  const indexes = { value: [["name"], ["title"]] };
  const notes = next.open("notes", indexes);
  expect(notes.isFilling).toBe(true);
  expect(said).toHaveBeenCalledWith(expect.stringContaining("The indexes of notes have to wait"));
  expect(notes.find({ selector: { title: "first" } })).toHaveLength(1);
  notes.insert({ _id: "b", name: "Bo" });
  const long = ["Zoë", "Émil", "Eva"].map((name) => `${name} ${"of the harbour ".repeat(100)}`);
  for (const name of long) notes.insert({ _id: name, name });
  const sorted = notes.find({ selector: { name: { $in: [...long, "Bo"] } }, sort: { name: 1 } });
  // The order is that of a language and not of character codes, by which Émil would come after
  // Zoë. The names are over 1500 characters long, so long values have to be sorted and found
  // properly during the wait as well.
  expect(sorted.map(({ name }) => name)).toEqual(["Bo", long[1], long[2], long[0]]);
  expect(notes.count({ selector: { name: long[0] } })).toBe(1);
  // The first list among the names needs a change of the table, which has to wait for the backup.
  // Plain names, such as those above, can be stored meanwhile.
  const insertFirstList = () => notes.insert({ _id: "c", name: ["Cy"] });
  expect(insertFirstList).toThrow("such as a backup");

  engine.execute("ROLLBACK");
  await next.indexed("notes");
  expect(next.readLayout("notes")?.plan.value).toEqual(indexes.value);
  // What follows in the same transaction waits for others as long as ever.
  const patience = next.atomic(() => {
    insertFirstList();
    return next.engine.first("SHOW lock_timeout");
  });
  expect(patience).toEqual(["20s"]);
  expect(notes.count({ selector: { name: "Cy" } })).toBe(1);
});

test("a server whose clock goes wrong takes no jobs, and says that it cannot serve, until it is right", () => {
  const store = testStore();
  keepDocumentsIn(store);
  const jobs = new JobCollection();
  const said = ["error", "log"].map((name) => vi.spyOn(console, name as "log").mockReturnValue());
  onTestFinished(() => said.forEach((spy) => spy.mockRestore()));
  jobs.create("work");
  // Only the date is replaced, two minutes ahead, so timers go on as usual.
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + 120_000 });
  onTestFinished(() => void vi.useRealTimers());
  expect(store.isWritable).toBe(false);
  expect(() => jobs.claim("me", 1000)).toThrow("clock");
  vi.useRealTimers();
  expect(store.isWritable).toBe(true);
  expect(jobs.claim("me", 1000)).toBeDefined();
  // The state is asked for more than once while the clock is wrong, but one error is written when
  // it goes wrong and one message when it is right again.
  expect(said.map((spy) => spy.mock.calls.length)).toEqual([1, 1]);
});

test("a server whose clock goes wrong does not start", () => {
  // The first store is made while the clock is still right, so that it is the second one that is
  // refused.
  const folder = testFolder();
  testStore({ folder });
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() - 60_000 });
  onTestFinished(() => void vi.useRealTimers());
  expect(() => testStore({ folder })).toThrow(
    /^This machine's clock and the database's differ by \d+ seconds: have both follow a time server$/,
  );
});

test("an embedded store moves into the database letter by letter, and only into an empty one", () => {
  const [from, to] = [embeddedStore(), testStore()];
  const indexes = { value: [["name"]], list: ["tags"], text: ["name"] };
  // These values are hard to keep in PostgreSQL: its text holds no null character, half a
  // surrogate pair is not valid UTF-8, and a very long value does not fit into an ordinary index
  // entry.
  const notes = [
    { _id: "b", name: "nul\0l", last: 1, first: { z: 1, a: [new Date(5), null] } },
    { _id: "a\0", name: "half \ud800", tags: ["x", "x"] },
    { _id: "l".repeat(3000), name: "long ".repeat(2000), tags: ["y".repeat(5000)] },
  ];
  for (const note of notes) from.open("notes", indexes).insert(note);
  expect(moveStore(from, to)).toBe(notes.length);
  const table = to.open("notes");
  // Compared as text, so that the order of the documents and of their fields counts too, which
  // toEqual would overlook within a document.
  expect(stringify(table.find({ selector: {} }))).toBe(stringify(notes));
  for (const note of notes)
    expect(table.find({ selector: { _id: note._id, name: note.name } })).toEqual([note]);
  expect(table.count({ selector: { tags: "y".repeat(5000) } })).toBe(1);
  expect(() => moveStore(from, to)).toThrow("holds documents already");
});

test("a move that was broken off keeps servers out, and goes on with the next one", () => {
  const [from, to] = [embeddedStore(), testStore()];
  const notes = Array.from({ length: 450 }, (_, number) => ({ _id: `note ${number}`, number }));
  for (const collection of ["first", "second"])
    from.atomic(() => notes.forEach((note) => from.open(collection).insert(note)));
  const breakOff = (): never => {
    throw new Error("broken off");
  };
  expect(() => moveStore(from, to, breakOff)).toThrow("broken off");
  // It may as well end in the middle of a collection.
  to.atomic(() => notes.slice(0, 250).forEach((note) => to.open("second").insert(note)));
  expect(() => requireWhole(to)).toThrow("move-store");
  // What was moved before the break is counted as well, 450 notes for each of the two collections.
  // The 250 notes already in the second one must neither stop the move nor appear twice.
  expect(moveStore(from, to)).toBe(2 * notes.length);
  expect(() => requireWhole(to)).not.toThrow();
  expect(to.open("second").find({ selector: {} })).toEqual(notes);
});

test("what may be a moment old is read on the standby machine, as long as there is one", async () => {
  // Another database stands for it, so that its answers can be told apart.
  const [folder, standby] = [testFolder(), testFolder()];
  testStore({ folder: standby }).open("notes").insert({ _id: "there" });
  const openWith = async (replicaUrl: string) => {
    const store = await openPlace({ folder, databaseUrl: testDatabase(folder), replicaUrl });
    onTestFinished(() => store.close());
    return store;
  };
  const store = await openWith(testDatabase(standby));
  const table = store.open("notes");
  table.insert({ _id: "here" });
  const read = (readPreference: ReadPreference) => {
    const [found] = table.find({ selector: {}, readPreference });
    return found?._id;
  };
  // The answers stand in the order of READ_PREFERENCES, and the third and fourth come from the
  // standby. Within a transaction even secondary reads here, where the transaction's own writes
  // are.
  expect(READ_PREFERENCES.map(read)).toEqual(["here", "here", "there", "there", "here"]);
  expect(store.atomic(() => read("secondary"))).toBe("here");
  expect(await store.reader.count("notes", { selector: { _id: "there" } })).toBe(1);
  // Nothing is expected to answer at this place. A mere preference for the standby then falls back
  // on the main database, while insisting on it fails.
  const alone = (await openWith("postgresql://korvessa@127.0.0.1:1/none")).open("notes");
  expect(alone.count({ selector: { _id: "here" }, readPreference: "secondaryPreferred" })).toBe(1);
  expect(() => alone.count({ selector: {}, readPreference: "secondary" })).toThrow("cannot be reached");
});

test("whoever only reads a collection leaves it to others to fill its indexes", async () => {
  const folder = testFolder();
  const databaseUrl = testDatabase(folder);
  // The same database stands for the standby, but over connections that may not write. If a reader
  // tried to fill the indexes, PostgreSQL would refuse it.
  const replicaUrl = `${databaseUrl}%20-c%20default_transaction_read_only=on`;
  const store = await openPlace({ folder, databaseUrl, replicaUrl });
  onTestFinished(() => store.close());
  const notes = store.open("notes", { value: [["name"]] });
  notes.insert({ _id: "a", name: "Ada" });
  const filling = { to: 0, columns: ["name"], list: [], text: false };
  const plan = JSON.stringify({ ...store.readLayout("notes")?.plan, filling });
  // The plan is altered by hand so that the index on name looks unfinished. Both ways of reading
  // must still find the one document.
  store.engine.run("UPDATE collections SET plan = ? WHERE name = 'notes'", [plan]);
  const selector = { name: "Ada" };
  expect(await store.reader.count("notes", { selector })).toBe(1);
  expect(notes.count({ selector, readPreference: "secondary" })).toBe(1);
});
