/*
 * Defines real methods on a test server and calls them through connected clients, to pin down what
 * the mixins do to an argument and in which order they run. `call` registers a new method each
 * time, sends the member's community along and hands back the client's reply, which holds either a
 * `result` or an `error`. The tests share one `things` collection, emptied before each, and the
 * people and communities of one event. A list of mixins reads from the inside out: the last one is
 * the first to see the call.
 */
import { afterAll, beforeEach, expect, test } from "vitest";
import { checkAvailability, creatable, destroyable, loginRequired, scoped, updatable } from "./index";
import { personAttached } from "./person-attached";
import { step } from "./step";
import { ValidatedMethod, type ValidatedMethodOptions } from "./validated-method";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { DocumentCollection } from "korvessa-platform/collection/collection";
import type { Fields } from "korvessa-platform/ejson";
import { schema } from "korvessa-platform/schema/schema";

/**
 * The constants below are taken from the started event, so this has to be awaited before them.
 */
const event = await TestEvent.start();
afterAll(() => event.stop());

/** Removes as collections do that can remove many at once. */
class Things extends DocumentCollection {
  /**
   * The scope's fields are added to the ids, so a listed id outside the scope matches nothing and
   * stays.
   */
  removeManyBy(_type: string, { ids }: Readonly<{ ids: unknown[] }>, scope: Fields): void {
    this.remove({ _id: { $in: ids }, ...scope });
  }
}

const things = new Things("things");
const { communityId, elsewhere } = event;
const { member, administrator } = event.people;
/**
 * Reads the table itself, so a test sees what is stored and not what a method answers.
 */
const stored = () => things.table.find({ selector: {} });
const client = await event.connect("member");

/** Defines a method and answers what a member gets who calls it. */
let count = 0;
/**
 * The counter gives each definition a name of its own: "things#1", then "things#2". `name` stands
 * after the options, so these cannot replace it, while they can replace the open rule and the
 * absent validation.
 */
async function call(options: Partial<ValidatedMethodOptions<object, unknown>>, argument: object) {
  const name = `things#${++count}`;
  new ValidatedMethod<object, unknown>({
    validate: null,
    authorizable: { loggedInOnly: true },
    ...options,
    name,
  });
  // The argument is spread last, so a test can name another community than the member's.
  return client.call(name, { communityId, ...argument });
}

beforeEach(() => void things.table.remove({}));

// A mixin listed after `scoped` runs before the community is known and before the rule; those
// listed ahead of it run after both.
test("the last mixin runs first, and the rule between the scope and all others", async () => {
  const steps: string[] = [];
  const noted = (name: string) =>
    step(({ communityId: here }, argument, next) => {
      // The community is there only once the scope has been set, so the label tells on which side
      // of it a step ran.
      steps.push(here ? `${name} in scope` : name);
      return next?.(argument);
    });
  // `push` answers the new length, at least 1, so the rule notes its turn and also lets the call
  // through.
  const authorizable = () => steps.push("rule") > 0;
  const run = () => steps.push("run");
  await call({ authorizable, run, mixins: [noted("inner"), noted("outer"), scoped, noted("first")] }, {});
  expect(steps).toEqual(["first", "rule", "outer in scope", "inner in scope", "run"]);
  // Emptied in place, because the steps and the rule keep pushing into this same array.
  steps.length = 0;
  // No `scoped` is listed here, yet the inner step must still find a community, and only after the
  // rule.
  await call({ authorizable, run, mixins: [noted("inner")] }, {});
  expect(steps).toEqual(["rule", "inner in scope", "run"]);
});

test("the scope is the community's own, whatever else the client says", async () => {
  // It needs a `this` of its own to read the scope from the call; an arrow function would not get
  // one.
  const run = function (
    this: ThisParameterType<NonNullable<ValidatedMethodOptions<object, unknown>["run"]>>,
  ) {
    const { accountId, communityId: here, siteId, personId } = this;
    return { accountId, here, siteId, personId };
  };
  const { accountId, siteId } = event;
  // The account and site sent belong to another community. The account must still be the one of
  // the member's own community.
  expect(await call({ run }, { accountId: elsewhere.accountId, siteId: elsewhere.siteId })).toMatchObject({
    result: { accountId, here: communityId, personId: member.personId },
  });
  expect(await call({ run }, { siteId })).toMatchObject({ result: { siteId } });
  // Naming another community moves the whole scope there, so the account changes with it.
  const nowhere = await call({ run }, { communityId: elsewhere.communityId });
  expect(nowhere).toMatchObject({ result: { accountId: elsewhere.accountId } });
});

test("answers are kept by user and argument, empty ones are not", async () => {
  let runs = 0;
  // `++runs` is never 0 here, so `isEmpty` alone chooses between null and the number of the run.
  const run = ({ isEmpty }: { isEmpty?: boolean }) => (++runs && isEmpty ? null : [runs]);
  // One fixed name, since `call` would define a new method for each question and no kept answer
  // could be met again.
  const name = "things#cached";
  new ValidatedMethod<{ isEmpty?: boolean }, unknown>({
    name,
    validate: null,
    authorizable: { loggedInOnly: true },
    enableCache: true,
    run,
  });
  const other = await event.connect("otherMember");
  const ask = async (by = client, argument = {}) =>
    (await by.call(name, { communityId, ...argument }))["result"];
  // The member's second question gets the kept [1]; the other member's equal question runs the
  // method again and gets [2].
  expect([await ask(), await ask(), await ask(other)]).toEqual([[1], [1], [2]]);
  await ask(client, { isEmpty: true });
  await ask(client, { isEmpty: true });
  // Two runs from above, and one for each of the two empty answers: 2 + 2 = 4.
  expect(runs).toBe(4);
});

test("creating: the caller's community and person, once for the unique fields", async () => {
  // Run from the last to the first: the scope is set, then the person is written into `doc`, then
  // the document is created.
  const mixins = [
    creatable(things, { uniqBy: ["size"], attributes: { kind: "a" } }),
    personAttached(),
    scoped,
  ];
  // The kind, community and person given here must all lose to those of the mixins; only the size
  // is the client's to choose.
  const doc = { size: 1, kind: "b", communityId: elsewhere.communityId, personId: administrator.personId };
  const { result } = await call({ mixins }, { doc });
  expect(stored()).toEqual([{ _id: result, size: 1, kind: "a", communityId, personId: member.personId }]);
  // Size 1 is taken by now, and the details name the field that clashed.
  expect(await call({ mixins }, { doc })).toMatchObject({
    error: { error: "not-allowed", details: { size: 1 } },
  });
  const silent = [creatable(things, { uniqBy: ["size"], uniqByThrows: false }), scoped];
  expect(await call({ mixins: silent }, { doc })).toMatchObject({ result: null });
  // Used as a query, `$ne: 5` would match the stored size 1 and the answer would be null. A new id
  // shows that it counts as a plain value.
  expect(await call({ mixins: silent }, { doc: { size: { $ne: 5 } } })).toMatchObject({
    result: expect.any(String),
  });
  const available = [checkAvailability(things, ["size"]), scoped];
  expect(await call({ mixins: available }, { doc })).toMatchObject({ result: false });
  expect(await call({ mixins: available }, { doc: { size: 7 } })).toMatchObject({ result: true });
});

test("updating reaches the caller's community alone, and of a flattened field the given leaves", async () => {
  const _id = event.store("things", { communityId, profile: { name: "a", membership: { x: 1, y: 1 } } });
  const foreign = event.store("things", { communityId: elsewhere.communityId });
  const mixins = [updatable(things, "fields", { flatten: ["profile"] }), scoped];
  // The foreign community in the fields tries to move the document away; the stored one must keep
  // its own.
  const changes = { fields: { profile: { membership: { x: 2 } }, communityId: elsewhere.communityId } };
  expect(await call({ mixins }, { selector: { _id }, changes })).toMatchObject({ result: 1 });
  // The selector names the foreign document and its community correctly, but `updatable` writes
  // the caller's community over it, so 0 documents match.
  const selector = { _id: foreign, communityId: elsewhere.communityId };
  expect(await call({ mixins }, { selector, changes })).toMatchObject({ result: 0 });
  // Only `profile.membership.x` goes from 1 to 2. The name and `y` were not given and survive, as
  // `profile` is flattened.
  expect(stored()).toEqual([
    { _id, communityId, profile: { name: "a", membership: { x: 2, y: 1 } } },
    { _id: foreign, communityId: elsewhere.communityId },
  ]);
});

test("removing takes the named documents of the caller's community, and never all", async () => {
  const [mine, rest] = [1, 2].map(() => event.store("things", { communityId }));
  const foreign = event.store("things", { communityId: elsewhere.communityId });
  const mixins = [destroyable(things), scoped];
  // Both ids are listed, but only `mine` lies in the caller's community.
  await call({ mixins }, { ids: [mine, foreign] });
  // Without ids nothing may go, rather than the whole community's documents.
  await call({ mixins }, {});
  expect(stored().map(({ _id }) => _id)).toEqual([rest, foreign]);
  // An operator in place of an id is refused before it can widen the selection.
  expect(await call({ mixins }, { ids: [{ $ne: "" }] })).toMatchObject({
    error: { error: "validation-error" },
  });
  // A plain `DocumentCollection` lacks the `removeManyBy` that `Things` adds, so the call has to
  // fail.
  const other = [destroyable(new DocumentCollection("plain")), scoped];
  expect(await call({ mixins: other }, { ids: [mine] })).toMatchObject({ error: { error: "error" } });
});

test("a visitor is told to sign in, or silently answered null", async () => {
  const visitor = await event.connect();
  // The rule admits visitors, so that the refusals below come from `loginRequired`. Listed after
  // `scoped`, it runs ahead of the scope.
  const options = { authorizable: { loggedInOnly: false }, validate: null, run: () => 1 } as const;
  new ValidatedMethod({ ...options, name: "things#loud", mixins: [scoped, loginRequired()] });
  new ValidatedMethod({
    ...options,
    name: "things#silent",
    mixins: [scoped, loginRequired({ silent: true })],
  });
  expect(await visitor.call("things#loud")).toMatchObject({ error: { error: "login-required" } });
  expect(await visitor.call("things#silent")).toMatchObject({ result: null });
  expect(await client.call("things#loud")).toMatchObject({ result: 1 });
});

test("a cleaned argument reaches the method as its schema describes it", async () => {
  // `communityId` is described because `call` adds it; cleaning would drop it as unknown
  // otherwise.
  const described = schema({ size: Number, communityId: { type: String, optional: true } });
  const run = (argument: object) => argument;
  const given = { size: "5", unknown: true };
  expect(await call({ schema: described, isCleaned: true, run }, given)).toMatchObject({
    result: { size: 5, communityId },
  });
  // Uncleaned, the same argument fails: the size is a string and `unknown` is not in the schema.
  expect(await call({ schema: described, run }, given)).toMatchObject({
    error: { error: "validation-error" },
  });
});

test("no text of an argument is longer than what people write", async () => {
  // The schema sets no length of its own, so the limit met below is the general one of
  // `requireShortTexts`.
  const described = schema({ notes: Array, "notes.$": String, communityId: String });
  const run = () => "stored";
  const withText = (length: number) => ({ notes: ["short", "x".repeat(length)] });
  expect(await call({ schema: described, run }, withText(100_000))).toMatchObject({ result: "stored" });
  // One character over the limit. The path counts from 0, so "notes.1" is the second note.
  expect(await call({ schema: described, run }, withText(100_001))).toMatchObject({
    error: { error: "validation-error", details: [{ name: "notes.1", type: "maxString" }] },
  });
});
