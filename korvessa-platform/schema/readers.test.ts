/*
 * Checks how the readers named by a schema and its fields become a query's field choice. Paths
 * marked 0 are withheld from documents the reader may see, paths marked 1 are the only ones given,
 * and undefined means no documents at all.
 */
import { type Reader, readableFields } from "korvessa-platform/schema/readers";
import { schema } from "korvessa-platform/schema/schema";
import { expect, test } from "vitest";

const integration = schema({ isEnabled: Boolean, password: { type: String, readers: "nobody" } });
const fields = {
  name: String,
  email: { type: String, readers: "owner" },
  card: { type: Object, readers: "everyone" },
  "card.title": String,
  "card.phone": { type: String, readers: "administrators" },
  integrations: Array,
  "integrations.$": integration,
} as const;

// Visitors may not read a members' schema, so their choice lists what is open: "card.title"
// inherits "everyone" from its parent, while "card.phone" stays closed.
test.each<[Reader, object | undefined]>([
  ["administrators", { "integrations.password": 0 }],
  ["owner", { "card.phone": 0, "integrations.password": 0 }],
  ["members", { email: 0, "card.phone": 0, "integrations.password": 0 }],
  ["everyone", { "card.title": 1 }],
])("%s get of members' documents what these fields say", (reader, expected) => {
  expect(readableFields(schema(fields, "members"), reader)).toEqual(expected);
});

test("documents are not read by others than their schema names, and by nobody when it names none", () => {
  expect(readableFields(schema(fields), "administrators")).toBeUndefined();
  expect(readableFields(schema({ name: String }, "owner"), "members")).toBeUndefined();
  // An empty choice withholds nothing, which is different from undefined.
  expect(readableFields(schema({ name: String }, "owner"), "administrators")).toEqual({});
});

test("visitors don't get the values of a community's attributes that are for signed-in people", () => {
  // Only the first entry has both a name and the flag, so it alone adds a withheld path.
  const attributes = [
    { name: "phone", displaySignedInUsers: true },
    { name: "title" },
    { displaySignedInUsers: true },
  ];
  const described = schema({ name: String, email: { type: String, readers: "owner" } }, "everyone");
  expect(readableFields(described, "everyone", attributes)).toEqual({ email: 0, phone: 0 });
  expect(readableFields(described, "members", attributes)).toEqual({ email: 0 });
});
