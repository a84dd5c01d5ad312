/*
 * Gathers example documents and updates for a wide mix of collections, from accounts, keys and
 * metrics to native app builds. Each entry passes through sample, which has the compiler match the
 * document to its schema and then returns the three parts unchanged. Most keys come from the
 * shared collection names, but tests and counts are written as plain strings, so a renamed
 * constant would not reach them. Nothing runs against a database here; the modifiers are data in
 * MongoDB's syntax, and the remarks on their results describe what that syntax means.
 */
import accountSchema from "korvessa-schema/models/account";
import { apiKey } from "korvessa-schema/models/api-key";
import diagnosticJobSchema from "korvessa-schema/models/diagnostics/diagnostic-job";
import filterSchema from "korvessa-schema/models/filters";
import jobResultSchema from "korvessa-schema/models/jobs-results/job-result";
import countSchema from "korvessa-schema/models/meta/count";
import { TimestampBundleSchema } from "korvessa-schema/models/meta/timestamp-bundle";
import { MetricSchema } from "korvessa-schema/models/metric";
import buildMetadataSchema from "korvessa-schema/models/native-apps/build-metadata/build-metadata";
import nativeBuildSchema from "korvessa-schema/models/native-apps/native-build";
import { noteSchema } from "korvessa-schema/models/note";
import removedItemsSchema from "korvessa-schema/models/offline/removed-items";
import attributeSchema from "korvessa-schema/models/profiles/attribute";
import { SystemEventSchema } from "korvessa-schema/models/system-events/system-event";
import taskCompletionSchema from "korvessa-schema/models/task-completion";
import { termsSchema } from "korvessa-schema/models/terms";
import testSchema from "korvessa-schema/models/test";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ID, OTHER_ID, sample, type Samples, STAMPS } from "./sample";

/**
 * Not every document below takes these fields. Accounts carry stamps but no communityId, tests
 * carry neither, and counts, timestamp bundles and removed items list just the fields they need.
 * Check the schema before spreading this into another entry. In the metric, value 7 equals the
 * single filteredData value, and the update sets both to 8 so that they still agree. The job
 * result's $set replaces the whole data object, so url disappears and only error remains, whereas
 * "generalInfo.appName" in the build metadata leaves appEmail in place. The bundle's $inc takes
 * version from 3 to 4.
 */
const owned = { communityId: ID, ...STAMPS };

/** The records with which the platform keeps itself going, and a few that belong to no other area. */
export const platformSamples: Samples = {
  [COLLECTIONS_NAMES.ACCOUNTS]: sample(
    accountSchema,
    { companyName: "Acme Events", slug: "acme-events", happinessOwnerId: ID, ...STAMPS },
    { $set: { companyName: "Acme", slug: "acme" } },
  ),
  [COLLECTIONS_NAMES.API_KEYS]: sample(
    apiKey,
    { token: "E3sTq0x7", can: ["read", "update"], ...owned },
    { $set: { invalidatedAt: STAMPS.updatedAt } },
  ),
  [COLLECTIONS_NAMES.METRICS]: sample(
    MetricSchema,
    {
      type: "FILE_DOWNLOADS",
      value: 7,
      filteredData: [{ key: ID, value: 7, info: { fileName: "Programme", isVideo: false } }],
      scopedData: [{ scope: OTHER_ID, value: 2, filteredData: [{ key: ID, value: 2 }] }],
      ...owned,
    },
    { $set: { "filteredData.0.value": 8, value: 8 } },
  ),
  [COLLECTIONS_NAMES.NOTES]: sample(
    noteSchema,
    { notes: "Ask about the slides", meetingId: ID, personId: OTHER_ID, ...owned },
    { $set: { notes: "Slides are there" } },
  ),
  [COLLECTIONS_NAMES.FILTERS]: sample(
    filterSchema,
    {
      name: "Sponsors in Hall A",
      key: "sponsors",
      target: "organizations",
      group: "Custom",
      searchBy: [
        { field: "labelsIds", fieldKey: "labels", comparator: "$in", value: [ID], interior: true },
        { field: "searchAll", value: "Hall A", interior: true },
      ],
      sortBy: [{ field: "name", order: 1 }],
      widgetConfigIds: [ID],
      ...owned,
    },
    { $addToSet: { campaignIds: ID }, $set: { disjunctive: true } },
  ),
  [COLLECTIONS_NAMES.PROFILES_ATTRIBUTES]: sample(
    attributeSchema,
    {
      collectionName: "people-profiles",
      name: "interests",
      label: "Interests",
      type: "Labels",
      labelSetId: ID,
      position: 4,
      isFilterable: true,
      ...owned,
    },
    { $set: { helpText: "Choose up to three" } },
  ),
  [COLLECTIONS_NAMES.TERMS]: sample(
    termsSchema,
    { key: "agenda.title", locale: "en", customTerm: "Programme", ...owned },
    { $set: { customTerm: "Schedule" } },
  ),
  [COLLECTIONS_NAMES.TASK_COMPLETIONS]: sample(
    taskCompletionSchema,
    { taskId: "add-speakers", personId: ID, completedAt: STAMPS.createdAt, ...owned },
    { $set: { completedAt: STAMPS.updatedAt } },
  ),
  tests: sample(
    testSchema,
    { name: "Sign in", type: "test-method", status: "new" },
    { $set: { status: "running" } },
  ),
  [COLLECTIONS_NAMES.DIAGNOSTIC_JOBS]: sample(
    diagnosticJobSchema,
    { name: "missing-forums", status: "completed", issuesFound: 2, issuesFixed: 1, ...owned },
    { $set: { status: "errored", errorDetails: "No community" } },
  ),
  [COLLECTIONS_NAMES.JOBS_RESULTS]: sample(
    jobResultSchema,
    { jobId: ID, type: "EXPORT", data: { url: "https://files.example/people.csv" }, ...owned },
    { $set: { data: { error: "No space" } } },
  ),
  [COLLECTIONS_NAMES.SYSTEM_EVENTS]: sample(
    SystemEventSchema,
    {
      type: "LINK_CLICK",
      eventDate: STAMPS.createdAt,
      value: 0,
      values: [3, "top", true, { column: 2 }],
      ip: "203.0.113.7",
      page_path: "/agenda",
      page_width: 1280,
      organizationIds: [ID],
      personEventId: ID,
      isStaff: false,
      location_ll: [52.5, 13.4],
      link_name: "Book a room",
      link_url: "https://example.org/rooms",
      ...owned,
    },
    { $set: { location_city: "Berlin" } },
  ),
  counts: sample(
    countSchema,
    { beforeCount: 0, filterCount: 12, totalCount: 80, communityId: ID },
    { $set: { filterCount: 13, totalCount: 81 } },
  ),
  [COLLECTIONS_NAMES.TIMESTAMP_BUNDLES]: sample(
    TimestampBundleSchema,
    { bundle: "INITIAL_DATA", version: 3, updatedAt: STAMPS.updatedAt, communityId: ID },
    { $inc: { version: 1 }, $set: { lastCollection: "terms" } },
  ),
  [COLLECTIONS_NAMES.OFFLINE_REMOVED_ITEMS]: sample(
    removedItemsSchema,
    { collectionName: "notes", itemIds: [ID], createdAt: STAMPS.createdAt, personId: OTHER_ID },
    { $addToSet: { itemIds: OTHER_ID } },
  ),
  [COLLECTIONS_NAMES.NATIVE_APPS_NATIVE_BUILDS]: sample(
    nativeBuildSchema,
    {
      buildIosApp: true,
      buildAndroidApp: false,
      buildType: "Beta",
      versionNumber: "2.4.0",
      status: "running",
      buildLogs: ["Started"],
      ...owned,
    },
    { $push: { iosBuildLogs: "Signed" }, $set: { status: "completed" } },
  ),
  [COLLECTIONS_NAMES.NATIVE_APPS_BUILD_METADATA]: sample(
    buildMetadataSchema,
    {
      appBundleId: "org.example.spring",
      generalInfo: { appName: "Spring", appEmail: "apps@example.org" },
      reviewInfo: { signInRequired: true, userName: "reviewer" },
      pushNotifications: { appId: "0b9a3c52-54a0-4dfa-9e14-2f5f2fdd7c6c" },
      screenshots: [{ platform: "ios", deviceName: "iPhone XR" }],
      appIconId: ID,
      ...owned,
    },
    { $set: { "generalInfo.appName": "Spring 2031", "pushNotifications.apiKey": "k" } },
  ),
};
