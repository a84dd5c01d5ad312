/*
 * Makes random documents and modifiers and demands that `schema` cleans and refuses them just as
 * SimpleSchema does. Both schemas are built from the same definitions, `own` and `address`, so a
 * difference points to the implementations. The makers give values that are partly right, partly
 * convertible and partly wrong. `someOf` picks documents from them, `modifier` spreads such picks
 * over operators, and the test at the end compares both results round by round.
 */
import { seeded } from "korvessa-platform/testing/seeded";
import { type Fields, isFields, stringify } from "korvessa-platform/ejson";
import { Integer, schema } from "korvessa-platform/schema/schema";
import { SimpleSchema } from "korvessa-vendor/testing/simpl-schema";
import { expect, test } from "vitest";

const address = {
  street: { type: String, optional: true, max: 5 },
  zip: { type: String },
  floor: { type: Number, optional: true, defaultValue: 3 },
};

const own = {
  name: { type: String, max: 6 },
  age: { type: Integer, optional: true, min: 0, max: 50 },
  isGuest: { type: Boolean, optional: true },
  kind: { type: String, allowedValues: ["a", "b"], defaultValue: "a" },
  tags: { type: Array, optional: true, maxCount: 3 },
  "tags.$": { type: String, max: 3 },
  free: { type: Object, blackbox: true, optional: true },
  place: { type: Object, optional: true },
  "place.x": { type: Number },
  "place.label": { type: String, optional: true, defaultValue: "here" },
};

const ours = schema({
  ...own,
  home: { type: schema(address), optional: true },
  rooms: { type: Array, optional: true },
  "rooms.$": schema(address),
});

const theirs = new SimpleSchema({
  ...own,
  home: { type: new SimpleSchema(address), optional: true },
  rooms: { type: Array, optional: true },
  "rooms.$": new SimpleSchema(address),
});

const { below, pick } = seeded(7);
const anyOf = <Value>(...values: readonly Value[]): Value => pick(values);

const scalar = (): unknown =>
  anyOf<unknown>("", " a ", "abc", "much too long", "5", 7, 99, 3.5, true, "true", null);
const home = (): Fields => ({
  zip: anyOf<unknown>("a", 5, " b "),
  floor: scalar(),
  [anyOf("street", "x")]: scalar(),
});
const makers: Readonly<Record<string, () => unknown>> = {
  name: scalar,
  age: scalar,
  isGuest: scalar,
  // An empty kind is removed by cleaning, and in a document the default "a" then takes its place;
  // null stays and counts as missing.
  kind: () => anyOf("a", "b", "c", "", null),
  tags: () => [anyOf<unknown>("a", " b", 5, "long"), "c"],
  free: () => anyOf<unknown>({ a: "", b: { $set: 1 } }, 5),
  place: () => ({ x: anyOf<unknown>(1, "4", "x"), unknown: 1 }),
  home,
  rooms: () => [home(), home()],
  unknown: scalar,
};
/**
 * Dotted paths make sense in modifiers, so documents are made from `makers` alone.
 */
const inner = {
  ...makers,
  "place.x": scalar,
  "place.unknown": scalar,
  "home.zip": scalar,
  "rooms.0.zip": scalar,
};

const someOf = (of: typeof makers, share: number): Fields =>
  Object.fromEntries(
    Object.entries(of).flatMap(([name, make]) => (below(share) === 0 ? [[name, make()]] : [])),
  );

function modifier(): Fields {
  // Groups that get no field stay empty, so both sides must treat empty operators alike.
  const changes: Record<string, Fields> = { $set: {}, $unset: {}, $push: {}, $inc: {} };
  const taken = new Set<string>();
  for (const [path, value] of Object.entries(someOf(inner, 4))) {
    // One path for each root: with "home" already taken, "home.zip" is left out, so no two
    // operators change the same field.
    const root = path.split(".")[0] ?? "";
    if (taken.has(root)) continue;
    taken.add(root);
    if (below(4) === 0) changes["$unset"] = { ...changes["$unset"], [path]: "" };
    else changes["$set"] = { ...changes["$set"], [path]: value };
  }
  if (!taken.has("tags")) changes["$push"] = { tags: anyOf<unknown>("x", { $each: ["a", 5] }, " long ") };
  if (!taken.has("age")) changes["$inc"] = { age: anyOf<unknown>(1, "2", "x") };
  return changes;
}

const sorted = (value: unknown): unknown => {
  if (Array.isArray(value)) return value.map(sorted);
  if (!isFields(value)) return value;
  return Object.fromEntries(
    Object.keys(value)
      .toSorted()
      .map((key) => [key, sorted(value[key])]),
  );
};
/**
 * Order, limits and messages do not count here: an error is its name and type, as in "age:
 * maxNumber".
 */
const names = (errors: readonly { name: string; type: string }[]): string[] =>
  errors.map(({ name, type }) => `${name}: ${type}`).toSorted();

test.each([
  { what: "documents", isModifier: false, make: () => someOf(makers, 2) },
  { what: "modifiers", isModifier: true, make: modifier },
])("random $what are cleaned and refused as by the validation library", ({ isModifier, make }) => {
  for (let round = 0; round < 1000; round++) {
    const value = make();
    // This text shows afterwards that cleaning left the given value alone, and it names the input
    // when a comparison fails.
    const before = stringify(value);
    const cleaned = ours.clean(value, { isModifier });
    expect(stringify(value)).toBe(before);
    expect(sorted(cleaned), before).toEqual(sorted(theirs.clean(value, { isModifier })));
    const context = theirs.newContext();
    // The library judges what `ours` has cleaned, so both validate the very same value.
    context.validate(cleaned, { modifier: isModifier });
    expect(names(ours.errors(cleaned, { modifier: isModifier })), before).toEqual(
      names(context.validationErrors()),
    );
  }
});
