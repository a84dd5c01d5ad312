/*
 * Plays the browser's part: methods run ahead of the server under one simulated call, against
 * documents kept in a cache. The tests share that call and the `things` collection, which is
 * emptied after each.
 */
import { afterEach, expect, test } from "vitest";
import { creatable, scoped } from "./index";
import { ValidatedMethod } from "./validated-method";
import { Cache } from "korvessa-platform/cache/cache";
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { getCollection, loadCollectionsBy } from "korvessa-platform/collection/registry";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { callHere } from "korvessa-platform/methods/call-here";
import { Invocation, runFor } from "korvessa-platform/methods/invocation";
import { provideStoreScope } from "korvessa-utilities/lib/scope/client-scope";

keepDocumentsIn(new Cache());
const things = new DocumentCollection("things");
// The community "c" that the first test expects on its document comes from here, not from an
// argument.
provideStoreScope(() => ({ communityId: "c" }));
afterEach(() => void things.remove({}));

const simulation = new Invocation({
  userId: "u",
  connection: null,
  isSimulation: true,
  setUserId() {},
  // Needed although it does nothing: `ValidatedMethod` adds `unblocked` to its mixins, which calls
  // this on each run.
  unblock() {},
});
const simulate = (name: string, argument: object) => runFor(simulation, () => callHere(name, [argument]));

test("the browser runs a method ahead in its own scope, and leaves the rule to the server", () => {
  // A rule that refuses everybody, yet the document below is created, as the simulation does not
  // decide by it.
  const authorizable = () => false;
  new ValidatedMethod({ name: "a", validate: null, authorizable, mixins: [creatable("things"), scoped] });
  const _id = simulate("a", { doc: { size: 1 } });
  expect(things.find({}).fetch()).toEqual([{ _id, size: 1, communityId: "c" }]);
});

test("what it has no collection for, it leaves to the server", () => {
  new ValidatedMethod({
    name: "b",
    validate: null,
    authorizable: { loggedInOnly: true },
    mixins: [creatable("not loaded"), scoped],
  });
  // Undefined and no error: `ValidatedMethod` swallows a missing collection in a simulation.
  expect(simulate("b", { doc: {} })).toBeUndefined();
  loadCollectionsBy(() => Promise.resolve());
  new ValidatedMethod({
    name: "c",
    validate: null,
    authorizable: { loggedInOnly: true },
    // With a loader set, a collection may still be on its way. A promise thrown for that is
    // swallowed in a simulation too.
    run: () => getCollection("on its way").insert({}),
  });
  expect(simulate("c", {})).toBeUndefined();
});
