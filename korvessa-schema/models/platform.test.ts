/*
 * Checks schemas from several areas of the platform, first by a table of documents and the
 * refusals that they must cause, then by tests of values that a schema derives or guards. Some of
 * these call `clean` and `errors` directly, as a change is cleaned before it is checked. The tests
 * of API keys and metrics need a store: they call `testStore`, attach the schema to a collection
 * and read back what was written.
 */
import { testStore } from "korvessa-platform/store/testing";
import accountSchema from "korvessa-schema/models/account";
import { apiKey } from "korvessa-schema/models/api-key";
import filterSchema from "korvessa-schema/models/filters";
import buildMetadataSchema from "korvessa-schema/models/native-apps/build-metadata/build-metadata";
import attributeSchema from "korvessa-schema/models/profiles/attribute";
import { MetricSchema } from "korvessa-schema/models/metric";
import nativeBuildSchema from "korvessa-schema/models/native-apps/native-build";
import { noteSchema } from "korvessa-schema/models/note";
import removedItemsSchema from "korvessa-schema/models/offline/removed-items";
import { SystemEventSchema } from "korvessa-schema/models/system-events/system-event";
import { termsSchema } from "korvessa-schema/models/terms";
import testSchema from "korvessa-schema/models/test";
import type { Schema } from "korvessa-platform/schema/schema";
import { SchemaCollection } from "korvessa-schema/schema-collection";
import { refusalOf } from "korvessa-platform/schema/testing";
import { decryptAll, lookupHash } from "korvessa-utilities/common/secrets";
import { expect, test } from "vitest";

const ID = "aaaaaaaaaaaaaaaaa";
const owned = { communityId: ID };
const event = { ...owned, type: "PAGE_VIEW", eventDate: new Date("2030-05-01T08:00Z") };
/**
 * Complete but for what a case changes: with `buildType` turned from "Beta" to "beta", the only
 * refusal left is that of the type, which shows that case matters.
 */
const build = { ...owned, buildIosApp: true, buildAndroidApp: true, buildType: "Beta", status: "queued" };

// The third value lists each refused field with its reason, and is empty where the document is
// accepted. The terms show a rule that depends on the owner: without a `communityId` the record
// needs `term`, even when `customTerm` is given, and with one it needs `customTerm`. A `term` of
// spaces counts as missing.
test.each<[Schema<object>, object, string]>([
  [accountSchema, { companyName: "A" }, "slug: invalidSubdomain"],
  [accountSchema, { companyName: "a".repeat(101) }, "companyName: maxString"],
  [apiKey, { ...owned, token: "a", can: ["publish"] }, "can.0: notAllowed"],
  [noteSchema, { ...owned, meetingId: ID, personId: ID, notes: "" }, ""],
  [
    noteSchema,
    { ...owned, meetingId: ID, notes: "a".repeat(100_000) },
    "notes: maxString, personId: required",
  ],
  [filterSchema, { ...owned, name: "A", searchBy: [{ field: "name" }] }, "searchBy.0.comparator: required"],
  [termsSchema, { key: "a", term: "   " }, "term: required"],
  [termsSchema, { key: "a", customTerm: "A" }, "term: required"],
  [termsSchema, { ...owned, key: "a", term: "A" }, "customTerm: required"],
  [attributeSchema, { ...owned, collectionName: "meetings", type: "Labels", label: "Track" }, ""],
  [testSchema, { name: "A", type: "test-method", status: "failed" }, "status: notAllowed"],
  [SystemEventSchema, { ...event, type: "page_view", value: -1 }, "type: notAllowed, value: minNumber"],
  [
    SystemEventSchema,
    { ...event, link_url: "rooms", labelIds: ["a"], location_ll: ["north"] },
    "link_url: regEx, labelIds.0: regEx, location_ll.0: expectedType",
  ],
  [removedItemsSchema, { itemIds: [] }, "collectionName: required, createdAt: required"],
  [nativeBuildSchema, { ...build, buildType: "beta" }, "buildType: notAllowed"],
  [buildMetadataSchema, owned, ""],
  [
    buildMetadataSchema,
    { ...owned, screenshots: [{ platform: "iOS" }], screenshotUrls: [{ _id: "1", name: "A" }] },
    "screenshots.0.platform: notAllowed, screenshotUrls.0.url: required",
  ],
])("%# refuses what is wrong", (schema, document, refusal) => {
  // Compares the whole text, so one refusal too many fails a case as surely as one too few.
  expect(refusalOf(schema, document)).toBe(refusal);
});

test("the slug of an account and the key of a filter follow their names", () => {
  // Runs of spaces or hyphens shrink to one hyphen: "Acme  Events--Group" has two of each and
  // gives "acme-events-group".
  expect(accountSchema.clean({ companyName: "Acme  Events--Group" })).toMatchObject({
    slug: "acme-events-group",
  });
  // In an update the derived key has to land inside `$set` beside the name; otherwise a renamed
  // filter would keep its former key.
  const renamed = filterSchema.clean({ $set: { name: "Hall B" } }, { isModifier: true, write: "update" });
  expect(renamed).toEqual({ $set: { name: "Hall B", key: "hallB" } });
});

test("a changed term keeps the wording that its record needs", () => {
  // Cleans first and checks the result, as a write would, and returns just the names of the
  // refused fields. Note that the same setting is called `isModifier` for `clean` and `modifier`
  // for `errors`.
  const refusal = (modifier: object): string[] => {
    const cleaned = termsSchema.clean(modifier, { isModifier: true, write: "update" });
    return termsSchema.errors(cleaned, { modifier: true, write: "update" }).map(({ name }) => name);
  };
  // A change is judged by what it touches: `term` is not reported as missing here, though the
  // modifier does not name it. Below, an empty `term` passes beside a filled `customTerm`, but is
  // refused when it comes alone.
  expect(refusal({ $set: { customTerm: "Programme" } })).toEqual([]);
  expect(refusal({ $set: { customTerm: "Programme", term: "" } })).toEqual([]);
  expect(refusal({ $set: { customTerm: " " } })).toEqual(["customTerm"]);
  expect(refusal({ $set: { term: "" } })).toEqual(["term"]);
});

test("the token of an API key is stored encrypted, and the key is found by the token", () => {
  testStore();
  const keys = new SchemaCollection("api-keys");
  keys.attachSchema(apiKey);
  const id = keys.insert({ ...owned, token: "first", can: ["read"] });
  // The hash has to follow the token on updates too, or the lookup by "second" below would find
  // nothing.
  keys.update(id, { $set: { token: "second" } });
  const stored = keys.findOne({ tokenHash: lookupHash("second") });
  expect(stored).not.toMatchObject({ token: "second" });
  expect(decryptAll(stored)).toMatchObject({ _id: id, token: "second" });
  // A change that leaves the token out must not disturb its hash: the key can still be looked up
  // after it is invalidated.
  keys.update(id, { $set: { invalidatedAt: new Date() } });
  expect(keys.findOne({ tokenHash: lookupHash("second") })).toMatchObject({ _id: id });
});

test("one figure of a metric changes without the others", () => {
  testStore();
  const metrics = new SchemaCollection("metrics");
  metrics.attachSchema(MetricSchema);
  const filteredData = ["a", "b"].map((key) => ({ key, value: 1 }));
  const id = metrics.insert({ ...owned, type: "DOWNLOADS", value: 2, filteredData });
  // `$[metric]` stands for the elements that the filter `metric.key` picks, here the one with key
  // "b". The whole element is replaced, so the new value has to repeat its key.
  const $set = { "filteredData.$[metric]": { key: "b", value: 5, info: { fileName: "Slides" } } };
  metrics.update(id, { $set }, { arrayFilters: [{ "metric.key": "b" }] });
  // The element "a" keeps its value 1 and its place, while "b" goes from 1 to 5 and gains `info`.
  expect(metrics.findOne(id)).toMatchObject({
    filteredData: [{ key: "a", value: 1 }, $set["filteredData.$[metric]"]],
  });
});
