/*
 * Tests how a method call gets its context, errors and ids, and above all what becomes of a call
 * with a key when it is repeated, waits, or finds the store away. Most tests register a method,
 * run it through `callMethod` with a context made by `by`, and compare the answers with the notes
 * written or the records in "methods.calls". Registered methods outlive their test and a name
 * registered twice throws, so every registration needs a name of its own.
 */
import { readFileSync, readdirSync } from "node:fs";
import { join } from "node:path";
import { beforeEach, expect, test, vi } from "vitest";
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { StoreAwayError } from "korvessa-platform/collection/table";
import { stringify } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { callHere } from "korvessa-platform/methods/call-here";
import { callMethod } from "korvessa-platform/methods/call-method";
import { newDocumentId } from "korvessa-platform/methods/document-ids";
import { NoCallerError, callerId } from "korvessa-platform/methods/invocation";
import type { MethodContext } from "korvessa-platform/methods/invocation";
import { registerMethod } from "korvessa-platform/methods/registry";
import { ValidatedMethod } from "korvessa-platform/methods/validated-method";
import type { MethodMixin } from "korvessa-platform/methods/validated-method";
import { isPostgres, testFolder, testStore } from "korvessa-platform/store/testing";

const folder = testFolder();
const store = testStore({ folder });
const notes = new DocumentCollection("notes");
// Only the notes are emptied, which lets tests count them from zero. Stored calls are not removed
// here, so a name, user and key used before would get the old answer.
beforeEach(() => void notes.remove({}));

const pause = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds));
const by = (userId: string | null, more: Partial<MethodContext> = {}): MethodContext => ({
  userId,
  connection: null,
  isSimulation: false,
  setUserId: () => {},
  // `answerOnce` calls this before it waits for another process, so even a bare context needs it.
  unblock: () => {},
  ...more,
});

test("a method runs through its mixins, the last listed first, all with the same context", async () => {
  const steps: string[] = [];
  const step =
    (name: string): MethodMixin =>
    (options) => {
      const { run } = options;
      return {
        ...options,
        // Each mixin wraps the `run` it was handed, so the one applied last is outermost and runs
        // first. Passing `this` on by `call` is what lets the inner one still see the user.
        run(argument) {
          steps.push(`${name} for ${this.userId}`);
          return run?.call(this, argument);
        },
      };
    };
  const method = new ValidatedMethod({
    name: "greet",
    validate(argument) {
      steps.push("validate");
      if (typeof argument !== "string")
        throw new MethodError("validation-error", "Not a text", [{ name: "" }]);
    },
    mixins: [step("inner"), step("outer")],
    run: (name: string) => `Hello ${name}`,
  });
  expect(await callMethod("greet", ["Ada"], by("u1"))).toBe("Hello Ada");
  expect(steps).toEqual(["validate", "outer for u1", "inner for u1"]);
  await expect(callMethod("greet", [5], by("u1"))).rejects.toMatchObject({
    error: "validation-error",
    reason: "Not a text",
    details: [{ name: "" }],
  });
  expect(method.call("Bob")).toBe("Hello Bob");
  expect(await method.callAsync("Eve")).toBe("Hello Eve");
});

test("errors inside don't tell their text, and the log has them", async () => {
  const log = vi.spyOn(console, "error").mockReturnValue();
  registerMethod("break", () => {
    throw new Error("the key is 42");
  });
  const answer = await callMethod("break", [], by(null)).catch((error: unknown) => error);
  expect(answer).toMatchObject({ error: "internal-server-error" });
  expect(String(answer)).not.toContain("42");
  // The error is the second argument of the log call; its text may appear there but not in the
  // answer.
  expect(String(log.mock.calls[0]?.[1])).toContain("42");
  log.mockRestore();
});

test("the caller is known in a method, after waiting, and in the calls that it makes, and nowhere else", async () => {
  registerMethod("inner", function () {
    return [this.userId, callerId()];
  });
  registerMethod("outer", async () => {
    // The wait lets the two calls below overlap. A caller kept in one shared variable would by
    // then be "u2" for both.
    await pause(1);
    return callHere("inner", []);
  });
  const answers = await Promise.all([callMethod("outer", [], by("u1")), callMethod("outer", [], by("u2"))]);
  expect(answers).toEqual([
    ["u1", "u1"],
    ["u2", "u2"],
  ]);
  expect(() => callerId()).toThrow(NoCallerError);
});

test("equal seeds give equal ids, and each document its own", async () => {
  registerMethod("ids", () => [newDocumentId("a"), newDocumentId("a"), newDocumentId("b")]);
  const [first, again, other] = await Promise.all(
    ["one", "one", "two"].map((randomSeed) => callMethod("ids", [], by(null, { randomSeed }))),
  );
  expect(first).toEqual(again);
  // Three ids from seed "one" and three from "two" make six only if the two draws for "a" differ
  // as well.
  expect(new Set([first, other].flat()).size).toBe(6);
});

registerMethod("add", (text) => notes.insert({ text }));
registerMethod("addPromptly", (text) => notes.insert({ text }), { isPrompt: true });
registerMethod("addAndFail", (text) => {
  notes.insert({ text });
  // A refusal counts as an answer: `attempt` returns it instead of throwing, so the note written
  // before it stays and is counted as one write.
  throw new MethodError("not-enough", "Too little", { left: 1 });
});
registerMethod("addSlowly", async (text) => {
  notes.insert({ text });
  await pause(50);
  // The date and the id must survive being stored: the third call below reads them from the
  // record, while the two at once share the outcome in memory.
  return { at: new Date(5), id: notes.insert({ text }) };
});

test.each([
  { name: "add", writes: 1 },
  { name: "addPromptly", writes: 1 },
  { name: "addAndFail", writes: 1 },
  { name: "addSlowly", writes: 2 },
])("$name, repeated with its key, gives the same answer and does nothing", async ({ name, writes }) => {
  // Errors become values here, so that refusals can be compared like any other answer.
  const call = (userId: string, key: string) =>
    callMethod(name, ["a"], by(userId, { key })).catch((error: unknown) => ({ error }));
  const atOnce = await Promise.all([call("u1", "k"), call("u1", "k")]);
  const answers = [...atOnce, await call("u1", "k")];
  expect(answers).toEqual([answers[0], answers[0], answers[0]]);
  expect(notes.find({}).count()).toBe(writes);
  await call("u2", "k");
  await call("u1", "l");
  // User, name and key together identify a call. Thus u1 with "k", u2 with "k" and u1 with "l" are
  // three calls, which makes six notes for "addSlowly".
  expect(notes.find({}).count()).toBe(3 * writes);
});

test.each(["at once", "after a while"])(
  "a call that fails %s while the data is out of reach is carried out by its repeat",
  async (when) => {
    let isAway = true;
    const read = () => {
      if (isAway) throw new StoreAwayError("no way there");
      return "read";
    };
    // Thrown at once, the error takes back the transaction and no record remains. Thrown after a
    // wait, the call is already marked as held, and `finish` has to remove that mark.
    registerMethod(`read ${when}`, when === "at once" ? read : () => pause(1).then(read));
    const call = () => callMethod(`read ${when}`, [], by("u1", { key: "away" }));
    await expect(call()).rejects.toMatchObject({ error: "store-away" });
    isAway = false;
    expect(await call()).toBe("read");
  },
);

test("a call that is done counts as done, also when the data was out of reach as its answer was to be kept", async () => {
  registerMethod("order", async () => {
    await pause(1);
    notes.insert({});
    // The spy is set after the insert, because noting that a method has written uses `update` too.
    // The single failure is meant for the update that stores the answer.
    vi.spyOn(store.open("methods.calls"), "update").mockImplementationOnce(() => {
      throw new StoreAwayError("no way there");
    });
    return "ordered";
  });
  const call = () => callMethod("order", [], by("u1", { key: "order" }));
  expect(await call()).toBe("ordered");
  // `heldUntil` is unset in the same update that sets the answer, so no held call left means that
  // the answer is stored. This counts the calls of all tests, so none may leave one held.
  await vi.waitFor(() =>
    expect(store.open("methods.calls").count({ selector: { heldUntil: { $ne: null } } })).toBe(0),
  );
  expect([await call(), notes.find({}).count()]).toEqual(["ordered", 1]);
});

test("however many calls wait, other servers go on hearing of each that it is being carried out", async () => {
  let end = () => {};
  const ended = new Promise<void>((resolve) => (end = resolve));
  registerMethod("wait", () => ended);
  const answers = Array.from({ length: 120 }, (_, number) =>
    callMethod("wait", [], by("u1", { key: `wait ${number}` })),
  );
  const [latest] = store.open("methods.calls").find({ selector: {}, sort: { heldUntil: -1 }, limit: 1 });
  // No record starts beyond the latest `heldUntil`, so only a renewal by `holdAll` can lift one
  // over it. It runs every second, and all 120 must be renewed.
  const heldAgain = { heldUntil: { $gt: latest?.["heldUntil"] } };
  await vi.waitFor(() => expect(store.open("methods.calls").count({ selector: heldAgain })).toBe(120), 5000);
  // Once the last call has ended, `letGo` stops the timer that renews them.
  end();
  await Promise.all(answers);
});

test("a repeat waits for another server's call also when the database has answered neither for a while", async () => {
  registerMethod("book", () => "booked");
  const book = () => callMethod("book", [], by("u1", { key: "silence" }));
  await book();
  const calls = store.open("methods.calls");
  const [done] = calls.find({ selector: {}, sort: { at: -1 }, limit: 1 });
  const heldUntil = new Date(Date.now() - 1000);
  // Turns the finished call back into one that another process seems to have dropped: no answer,
  // and held until a second ago. It is not in `underWay`, so the repeat gets to `follow`.
  calls.update({ _id: done?._id }, { $set: { heldUntil }, $unset: { answer: 1 } });
  const repeated = book();
  await pause(100);
  // The answer returns after 100 ms. `follow` gives a lapsed call 2000 ms before its second look,
  // so it finds the answer instead of reporting an interruption.
  calls.update({ _id: done?._id }, { $set: { answer: done?.["answer"] } });
  expect(await repeated).toBe("booked");
});

test("a call that has waited is done, however long its writes take to reach the disk", async () => {
  registerMethod("check in", () => pause(1).then(() => notes.insert({ _id: "a" })));
  // 2100 ms is just longer than `PATIENCE` of 2000 ms, which may run out only for a store that is
  // away, not for a slow disk.
  vi.spyOn(store, "durable").mockImplementationOnce(() => pause(2100));
  expect(await callMethod("check in", [], by("u1", { key: "slow" }))).toBe("a");
});

test("a call that nobody has made before is carried out at once, so that others get their turn between two", async () => {
  const carriedOut: string[] = [];
  registerMethod("vote", (choice) => void carriedOut.push(String(choice)));
  const answers = ["one", "two"].map((key) => callMethod("vote", [key], by("u1", { key })));
  // Nothing is awaited before this check, so both bodies must have run inside `callMethod` itself.
  expect(carriedOut).toEqual(["one", "two"]);
  await Promise.all(answers);
});

test("what a visitor sends does not come to lie on the disk with the refusal", async () => {
  registerMethod("refuse all", (given) => {
    throw new MethodError("validation-error", `Wrong: ${String(given)}`, [{ value: given }]);
  });
  const large = "x".repeat(100_000);
  const size = () => stringify(store.open("methods.calls").find({ selector: {} })).length;
  const before = size();
  const call = () => callMethod("refuse all", [large], by(null, { key: "large" }));
  await expect(call()).rejects.toMatchObject({ error: "validation-error", details: [{ value: large }] });
  // Only the code is compared: the stored refusal was over 2000 characters, so it kept 1000 of its
  // reason and lost its details.
  await expect(call()).rejects.toMatchObject({ error: "validation-error" });
  expect(size() - before).toBeLessThan(5000);
});

test.skipIf(isPostgres)("a stored answer can be read only by who repeats the call", async () => {
  registerMethod("secret", () => "a login token");
  await callMethod("secret", [], by("u1", { key: "the call's key" }));
  // Without this the files might not hold the call yet, and the checks for missing text would
  // prove nothing.
  await store.durable();
  const stored = readdirSync(folder)
    .map((file) => readFileSync(join(folder, file), "latin1"))
    .join();
  // Shows that the record did reach the files, which gives the two checks after it their meaning.
  expect(stored).toContain("methods.calls");
  expect(stored).not.toContain("a login token");
  expect(stored).not.toContain("the call's key");
});
