/*
 * Checks the import schemas from outside, by what the store keeps, what readers get and which
 * records are refused. The first test writes a job through a collection with the schema attached,
 * then reads it back raw, decrypted and with the projection for administrators. The others need no
 * store and put plain objects through `refusalOf` or `clean`.
 */
import { testStore } from "korvessa-platform/store/testing";
import importSettingsSchema from "korvessa-schema/models/data-import/common/import-settings";
import runSummarySchema from "korvessa-schema/models/data-import/common/run-summary";
import importJobSchema from "korvessa-schema/models/data-import/import-job/import-job";
import logMessageSchema from "korvessa-schema/models/data-import/import-run-log/log-message";
import importRunSchema from "korvessa-schema/models/data-import/import-run/import-run";
import { readableFields } from "korvessa-platform/schema/readers";
import type { Schema } from "korvessa-platform/schema/schema";
import { SchemaCollection } from "korvessa-schema/schema-collection";
import { refusalOf } from "korvessa-platform/schema/testing";
import { decryptAll } from "korvessa-utilities/common/secrets";
import { expect, test, vi } from "vitest";

const ID = "aaaaaaaaaaaaaaaaa";
const job = { dataSource: "DataFeed", dataModelName: "People", status: "queued", communityId: ID };
const feed = { name: "Feed", dataSource: "aptify", active: true };

test("the credentials of a feed are stored encrypted, whatever form its settings have", () => {
  testStore();
  const jobs = new SchemaCollection("import-jobs");
  jobs.attachSchema(importJobSchema);
  const feedInfo = {
    ...feed,
    dataFeedSettings: { username: "reader", password: "hidden-1", anything: { else: 1 } },
    xmlFeedSettings: { url: "https://a.example", headerValue: "hidden-2" },
  };
  const id = jobs.insert({ ...job, feedInfo });
  // Sets a single key by its dotted path, so encryption has to work for partial updates as well as
  // for whole documents at insert.
  jobs.update(id, { $set: { "feedInfo.dataFeedSettings.accessToken": "hidden-3" } });
  const stored = jobs.findOne(id);
  // The three secrets share the prefix `hidden-`, so one search covers the free settings, the XML
  // settings and the updated key.
  expect(JSON.stringify(stored)).not.toContain("hidden-");
  const { dataFeedSettings } = feedInfo;
  expect(decryptAll(stored)).toMatchObject({
    feedInfo: { ...feedInfo, dataFeedSettings: { ...dataFeedSettings, accessToken: "hidden-3" } },
  });
  // Should there be no projection, the fallback asks for `_id` alone, and the match on `feedInfo`
  // below fails.
  const fields = readableFields(importJobSchema, "administrators") ?? { _id: 1 };
  expect(jobs.findOne(id, { fields })).toMatchObject({ feedInfo: feed });
  // `reader` is the plain user name in the settings: its absence shows that the whole settings
  // field is withheld, not just its credentials.
  expect(JSON.stringify(jobs.findOne(id, { fields }))).not.toMatch(/sealed|reader/);
});

// Refusals are listed as `path: reason`, joined by commas, and nested faults are reported
// together. An absent `performanceMetrics` is refused, while an empty array is enough.
test.each<[Schema<object>, object, string]>([
  [importJobSchema, { ...job, dataModelName: "Agenda Parents" }, ""],
  [importJobSchema, { ...job, dataModelName: "AgendaParents" }, "dataModelName: notAllowed"],
  [
    importJobSchema,
    { ...job, feedInfo: { ...feed, dataSource: "elsewhere", cadmiumFeedSettings: { apiKey: "a" } } },
    "feedInfo.dataSource: notAllowed, feedInfo.cadmiumFeedSettings.eventWebsite: required",
  ],
  [importRunSchema, { importJobId: ID, communityId: ID }, "performanceMetrics: required"],
  [importRunSchema, { importJobId: ID, communityId: ID, performanceMetrics: [] }, ""],
  [logMessageSchema, { type: "warning", message: "a" }, "type: notAllowed"],
])("%# records of imports are refused when they are wrong", (described, given, refusal) => {
  expect(refusalOf(described, given)).toBe(refusal);
});

test("the counters of a run begin at nothing", () => {
  expect(runSummarySchema.clean({ addedCount: 2 })).toMatchObject({ addedCount: 2, imagesCount: 0 });
});

test("imports cannot end in the past, also after the server has run for long", () => {
  vi.useFakeTimers({ now: Date.now() + 86_400_000 });
  // The clock stands 24 hours ahead, so this moment is still 23 hours later than the building of
  // the schemas. A limit fixed at load would let it pass; one compared with the current time
  // refuses it.
  const anHourAgo = new Date(Date.now() - 3_600_000);
  expect(refusalOf(importSettingsSchema, { stopImportsAfter: anHourAgo })).toBe("stopImportsAfter: minDate");
  const run = { importJobId: ID, communityId: ID, performanceMetrics: [] };
  // The same date is accepted here, because a run keeps the settings it was made with even after
  // their end has passed.
  expect(refusalOf(importRunSchema, { ...run, importSettings: { stopImportsAfter: anHourAgo } })).toBe("");
  vi.useRealTimers();
});
