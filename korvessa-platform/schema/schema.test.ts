/*
 * Checks schemas from definition to use: the inferred document types, merging and changing fields,
 * and the cleaning and checking of documents and update modifiers. The expectTypeOf assertions are
 * settled by the type checker, the others when the tests run.
 */
import { change, type DocumentOf, Integer, oneOf, schema } from "korvessa-platform/schema/schema";
import { expect, expectTypeOf, onTestFinished, test, vi } from "vitest";

const address = schema({ city: { type: String, optional: true }, zip: String });

const person = schema({
  name: { type: String, max: 10 },
  age: { type: Integer, optional: true },
  kind: { type: String, allowedValues: ["member", "guest"], defaultValue: "guest" },
  tags: { type: Array, optional: true },
  "tags.$": String,
  address: { type: address, optional: true },
  key: { type: String, optional: true, autoValue: ({ sibling }) => sibling("name").value },
  contact: { type: oneOf(String, address), optional: true },
  settings: { type: Object, blackbox: true, optional: true },
}).extend(schema({ communityId: { type: String, optional: true } }));

test("the type of a document follows from its definition", () => {
  expectTypeOf<DocumentOf<typeof person>>().toEqualTypeOf<{
    name: string;
    age?: number | undefined;
    kind: "member" | "guest";
    tags?: string[] | undefined;
    address?: { city?: string | undefined; zip: string } | undefined;
    key?: string | undefined;
    contact?: string | { city?: string | undefined; zip: string } | undefined;
    settings?: Record<string, unknown> | undefined;
    communityId?: string | undefined;
  }>();
  const named = change(person.pick("name", "age"), { age: { optional: false } });
  expectTypeOf<DocumentOf<typeof named>>().toEqualTypeOf<{ name: string; age: number }>();
});

test("a field that another schema names again is as optional as that one says, and keeps its other options", () => {
  // A bare Integer makes age required, since extend resets optional to false first. The name keeps
  // its max of 10, so its 20 characters are still refused.
  const described = person.extend(schema({ age: Integer, name: { type: String, optional: true } }));
  expectTypeOf<DocumentOf<typeof described>>().toExtend<{ name?: string | undefined; age: number }>();
  expect(described.errors({ kind: "guest", name: "much too long a name" })).toMatchObject([
    { name: "name", type: "maxString" },
    { name: "age", type: "required" },
  ]);
});

test("a document is cleaned, completed and checked", () => {
  // Conversion turns "36" into 36 and zip 5 into "5", and key is taken from the trimmed name. The
  // empty text in settings survives because a blackbox is not cleaned inside.
  expect(
    person.parse({ name: " Ada ", age: "36", unknown: 1, address: { zip: 5, x: 1 }, settings: { a: "" } }),
  ).toEqual({
    name: "Ada",
    age: 36,
    kind: "guest",
    key: "Ada",
    address: { zip: "5" },
    settings: { a: "" },
  });
  // Nothing is cleaned here, so the number in tags is not converted to text first and is reported
  // under its index.
  expect(
    person
      .errors({ name: "much too long a name", kind: "boss", tags: [1] })
      .map(({ name, type }) => [name, type]),
  ).toEqual([
    ["name", "maxString"],
    ["kind", "notAllowed"],
    ["tags.0", "expectedType"],
  ]);
});

test("an update's modifier is cleaned and checked, and data never becomes an operator", () => {
  const free = schema({
    data: { type: Object, blackbox: true, optional: true, autoValue: ({ value }) => value },
  });
  // The inner $inc is a key of the stored data, and must come back in place even though an
  // automatic value returns it.
  const modifier = { $set: { data: { $inc: { points: 5 } } } };
  expect(free.clean(modifier, { isModifier: true, write: "update" })).toEqual(modifier);
  // An emptied text moves from $set to $unset, so the update removes the field.
  expect(person.clean({ $set: { name: "", age: "3" } }, { isModifier: true })).toMatchObject({
    $set: { age: 3 },
    $unset: { name: "" },
  });
  expect(person.errors({ $unset: { name: "" } }, { modifier: true })).toMatchObject([
    { name: "name", type: "required" },
  ]);
});

test("dates are dates, whatever clock a test has set", () => {
  // This schema takes the real Date constructor; the one made in the loop takes the constructor
  // that the fake timers put in its place. Both must accept the same date.
  const early = schema({ startsAt: Date });
  vi.useFakeTimers({ now: Date.UTC(2030, 0) });
  // Registered before the expectations, so the real clock returns even when one fails.
  onTestFinished(() => void vi.useRealTimers());
  const startsAt = new Date();
  for (const event of [early, schema({ startsAt: Date })])
    expect(event.parse({ startsAt })).toEqual({ startsAt });
});
