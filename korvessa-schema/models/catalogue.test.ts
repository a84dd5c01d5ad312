/*
 * Holds the catalogue of sample documents against the schemas in the modules beside it. One test
 * imports those modules and lists the schemas with readers that lack a sample; the next sends each
 * sample through clean, insert, find and update on a collection of its own. The last two try what
 * must be refused: documents with a missing or malformed owner id, and widgets whose type matches
 * no attached schema.
 */
import { readdirSync } from "node:fs";
import { join } from "node:path";
import { testStore } from "korvessa-platform/store/testing";
import { talkNowTimeSlotSet } from "korvessa-schema/models/meetings/time-slot-set";
import { samplesByCollection, samplesByType } from "korvessa-schema/models/samples/all";
import styleSettingSchema from "korvessa-schema/models/style-setting";
import * as widgetConfigs from "korvessa-schema/models/widget-configs";
import { Schema } from "korvessa-platform/schema/schema";
import { SchemaCollection } from "korvessa-schema/schema-collection";
import { refusalOf } from "korvessa-platform/schema/testing";
import { decryptAll } from "korvessa-utilities/common/secrets";
import { expect, test } from "vitest";

const samples = Object.entries({ ...samplesByCollection, ...samplesByType });

testStore();

test("every schema of stored documents is in the catalogue", async () => {
  const known = new Set<unknown>(samples.map(([, { schema }]) => schema));
  // Excused from needing a sample. Both sets compare by identity, so a schema rebuilt with equal
  // fields would still count as missing.
  const shared = new Set<unknown>([styleSettingSchema, talkNowTimeSlotSet]);
  const missing: string[] = [];
  const files = readdirSync(import.meta.dirname, { recursive: true, encoding: "utf8" });
  // The lookbehind keeps `event.ts` and drops `event.test.ts`, whose import would register its
  // tests here as well.
  for (const file of files.filter((name) => /(?<!\.test)\.ts$/.test(name))) {
    const module: Record<string, unknown> = await import(join(import.meta.dirname, file));
    for (const [name, value] of Object.entries(module))
      if (value instanceof Schema && value.readers && !known.has(value) && !shared.has(value))
        missing.push(`${file}: ${name}`);
  }
  expect(missing).toEqual([]);
});

test.each(samples.map(([name, sample], index) => ({ name, index, ...sample })))(
  "$name are stored, read back as they are, and still right after a change",
  ({ index, schema, document, modifier }) => {
    const collection = new SchemaCollection(`catalogue-${index}`);
    collection.attachSchema(schema);
    // Clean encrypts secrets, so they are decrypted before the comparison. `toMatchObject` leaves
    // room for defaults that clean adds.
    const cleaned = decryptAll(schema.clean(document, { write: "insert" }));
    expect(cleaned).toMatchObject(document);
    const _id = collection.insert({ ...document });
    expect(decryptAll(collection.findOne(_id))).toEqual({ ...cleaned, _id });

    expect(collection.update(_id, modifier)).toBe(1);
    // `_id` is taken off, so that only the document's other fields are checked as if newly
    // inserted.
    const { _id: _, ...changed } = Object(collection.findOne(_id));
    expect(schema.errors(changed, { write: "insert" })).toEqual([]);
  },
);

test("all but a few documents of the platform itself are refused without the id of an owner", () => {
  const others = samples.flatMap(([name, { schema, document }]) => {
    // The owner id is first left undefined, then set to "x", which is too short. A community's
    // document must answer `communityId: required,communityId: regEx`; whatever answers otherwise
    // is listed below.
    const owner = "communityId" in document ? "communityId" : "accountId";
    const errors = [undefined, "x"].map((value) => refusalOf(schema, { ...document, [owner]: value }));
    const isRefused = errors.join() === `${owner}: required,${owner}: regEx`;
    return isRefused ? [] : [`${name}: ${errors.join(" | ")}`];
  });
  // An empty half means that the document was accepted: `accounts` passes both times,
  // `offline-removedItems` only without the id.
  expect(others).toEqual([
    "accounts:  | ",
    "terms: term: required | communityId: regEx",
    "tests:  | ",
    "offline-removedItems:  | accountId: regEx",
    "users-administrators:  | accountId: regEx",
  ]);
});

test("a widget of a type that nobody knows is refused", () => {
  const widgets = new SchemaCollection("widgetConfigs");
  // The export's name serves as the `widgetType` that selects its schema.
  for (const [widgetType, schema] of Object.entries(widgetConfigs))
    widgets.attachSchema(schema, { selector: { widgetType } });
  const widget = { widgetType: "Hero", headline: "Welcome", communityId: "aaaaaaaaaaaaaaaaa" };
  const id = widgets.insert(widget);
  const refusal = expect.objectContaining({
    details: [{ name: "widgetType", type: "notAllowed", value: "Villain" }],
  });
  expect(() => widgets.insert({ ...widget, widgetType: "Villain" })).toThrow(refusal);
  expect(() => widgets.update(id, { $set: { widgetType: "Villain" } })).toThrow(refusal);
});
